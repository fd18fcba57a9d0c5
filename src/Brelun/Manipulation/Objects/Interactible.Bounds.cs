namespace Brelun.Manipulation;

public partial class Interactible
{
    private bool m_forceReturnBeaconBoundsAsMeshBounds;

    /// <summary>The box around what is drawn, at scale 1, as if the object were not turned; null until somebody asks again.</summary>
    private Bounds? m_meshBoundsUnscaled;

    /// <summary>Size of the box that hands find.</summary>
    public Vector3 GetBoundingBoxSize()
    {
        if (m_myBeacon.IsAlive())
            return m_myBeacon.GetBounds().Size * m_currentScale;
        Log.Error("no beacon yet!, can't give you size");
        return Vector3.One;
    }

    public void SetBeaconCustomBounds(Bounds bounds)
    {
        m_BoundsType = BoundsType.Custom;
        m_CustomBounds = bounds;
        m_myBeacon.OrNull()?.SetCustomBounds(bounds);
    }

    /// <summary>
    /// The box around all that is drawn, as if the object were not turned. The centre is relative to the object.
    /// </summary>
    public Bounds GetMeshBounds(bool returnBeaconBoundsifEmpty)
    {
        if (!m_forceReturnBeaconBoundsAsMeshBounds && (m_meshBoundsUnscaled ??= MeasureMesh()) is { } unscaled)
            return new Bounds(unscaled.Center * m_currentScale, unscaled.Extents * m_currentScale);
        return m_forceReturnBeaconBoundsAsMeshBounds || returnBeaconBoundsifEmpty ? Bounds.FromSize(Vector3.Zero, GetBoundingBoxSize()) : default;
    }

    /// <summary>The box that hands find, in the frame of its unturned thing.</summary>
    internal Bounds GetBeaconBox() => m_myBeacon!.GetBounds().Transformed(m_myBeacon.Transform.ToWorld * Unturned);

    /// <summary>Whether it may be led into walls: it is drawn in just now, and whoever fills its box with a wall needs that there.</summary>
    internal bool MayStandInRoom => m_forceReturnBeaconBoundsAsMeshBounds;

    /// <summary>To be called when the size of what is drawn has changed: it is then measured anew.</summary>
    public void MeshSizeChanged() => m_meshBoundsUnscaled = null;

    public void SetForceReturnBeaconBoundsAsMeshBounds(bool isForced)
    {
        m_forceReturnBeaconBoundsAsMeshBounds = isForced;
        MeshSizeChanged();
    }

    /// <summary>From the world into its own frame, but as large as there.</summary>
    internal Matrix4x4 Unturned => Matrix4x4.CreateTranslation(-Transform.Position) * Matrix4x4.CreateFromQuaternion(Transform.Rotation.Inverse());

    /// <summary>The box around all that is drawn; null when there is nothing.</summary>
    private Bounds? MeasureMesh()
    {
        Matrix4x4 unturned = Unturned;
        Bounds? drawn = null;
        foreach (Renderer renderer in SceneObject.GetAllBelow<Renderer>())
        {
            Bounds bounds = renderer is MeshRenderer { Mesh: { } mesh }
                ? mesh.Bounds.Transformed(renderer.Transform.ToWorld * unturned)
                : renderer.WorldBounds.Transformed(unturned);
            if (!renderer.IsBacking && bounds.Extents != Vector3.Zero)
                drawn = drawn?.With(bounds) ?? bounds;
        }
        return drawn is { } box ? new Bounds(box.Center / m_currentScale, box.Extents / m_currentScale) : null;
    }
}
