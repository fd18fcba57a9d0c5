using Brelun.Physics;

namespace Brelun.Manipulation;

/// <summary>Place, turn and scale. All places and turns are within the parent.</summary>
public partial class Interactible
{
    internal const string k_scaleKey = "INT_SC";
    private const string k_lockKey = "INT_LK";

    /// <summary>Metres of the longest side that a thing may have: a few larger ones, one in the other, hold up everybody.</summary>
    private const float k_longestSide = 1000;

    /// <summary>Metres that count as the longest side of what has no box yet.</summary>
    private const float k_usualSide = 0.1f;

    private float m_beforeNewParentScale = 1;

    /// <summary>What it shows is still on its way, in units of its own: any scale may be right.</summary>
    private bool m_awaitsModel;

    /// <summary>Moves the object for all. False when it can't be moved.</summary>
    public bool LocalTranslateTo(Vector3 localPosition)
    {
        if (!m_translationSupport)
            return false;
        NoteWork();
        TranslateTo(localPosition);
        if (m_networkView.IsAlive())
            m_posToBroadcast = localPosition;
        return true;
    }

    public bool LocalRotateTo(Quaternion localRotation)
    {
        if (!m_rotationSupport)
            return false;
        NoteWork();
        RotateTo(localRotation);
        if (m_networkView.IsAlive())
            m_rotToBroadcast = localRotation;
        return true;
    }

    public bool LocalScaleTo(float newScale)
    {
        if (!m_scaleSupport)
            return false;
        NoteWork(isMove: false);
        if (m_networkView.IsAlive())
            m_scaleOrder.Send(m_networkView, nameof(ScaleTo), newScale);
        ScaleTo(newScale);
        return true;
    }

    public virtual void TranslateTo(Vector3 localPosition)
    {
        if (!localPosition.IsFinite())
            Log.Error($"Invalid position for {SceneObject.Name}: {localPosition}");
        else if (m_placementOverride.OrNull() is { } placement)
            placement.SetPosition(localPosition);
        else if (m_tempRigidbody.OrNull() is { } body)
            body.MovePosition(Transform.ParentToWorld(localPosition));
        else
            Transform.LocalPosition = localPosition;
    }

    public virtual void RotateTo(Quaternion localRotation)
    {
        if (!localRotation.IsFinite())
            Log.Error($"Invalid rotation for {SceneObject.Name}: {localRotation}");
        else if (m_placementOverride.OrNull() is { } placement)
            placement.SetRotation(localRotation);
        else if (m_tempRigidbody.OrNull() is { } body)
            body.MoveRotation(Transform.ParentToWorld(localRotation));
        else
            Transform.LocalRotation = localRotation;
    }

    public virtual void ScaleTo(float newScale)
    {
        float delta = newScale / m_currentScale;
        if (!(newScale > 0 && m_currentScale > 0 && delta > 0 && float.IsFinite(newScale) && float.IsFinite(delta)))
        {
            Log.Error($"Invalid scale: C: {m_currentScale} - N: {newScale}");
            return;
        }
        if (delta > 1 && !m_awaitsModel && newScale * LongestSideUnscaled > k_longestSide)
        {
            Log.Warning($"{SceneObject.Name} can't grow any more");
            return;
        }
        m_currentScale = m_scaleToSetOnStart = newScale;
        Grow(m_modelTransform ??= FindModel(), delta);
        Grow(m_myBeacon.OrNull()?.Transform, delta);
        m_extensions.Tell(extension => extension.ScaleTo(newScale, delta));
        m_onScaleChangedListeners.Run();
        if (!IsRestoringScale)
            SettleLater();
    }

    internal void AwaitModel() => m_awaitsModel = true;

    /// <param name="longestSide">Of what it shows, before it is scaled.</param>
    internal void TakeModel(float longestSide)
    {
        m_awaitsModel = false;
        if (m_currentScale * longestSide > k_longestSide)
            ScaleTo(k_longestSide / longestSide);
    }

    /// <summary>Metres of the longest side, as far as it is known.</summary>
    internal float LongestSide => m_currentScale * LongestSideUnscaled;

    private float LongestSideUnscaled => m_myBeacon.OrNull()?.GetBounds().Size is { } size ? MathF.Max(size.X, MathF.Max(size.Y, size.Z)) : k_usualSide;

    /// <summary>The scale comes from a file or another peer, as do those of all other objects.</summary>
    public bool IsRestoringScale { get; private set; }

    private void RestoreScale(float scale)
    {
        m_scaling.Forget();
        IsRestoringScale = true;
        ScaleTo(scale);
        IsRestoringScale = false;
    }

    /// <summary>Takes another factor for a model that changed its own size: what depends on that is told both.</summary>
    public void LocalResetModelScale(float newScale)
    {
        if (!(newScale > 0 && float.IsFinite(newScale)))
        {
            Log.Error($"Attempt to set invalid model scale {newScale}");
            return;
        }
        if (Scalar.Approximately(newScale, m_currentScale))
            return;
        float oldScale = m_currentScale;
        LocalScaleTo(newScale);
        SceneObject.Notify("InteractibleModelScaleReset", new Vector2(oldScale, newScale));
    }

    public virtual void OnBeforeNewParent()
    {
        Get<PosePlayback>()?.Stop();
        m_beforeNewParentScale = Transform.LocalScale.X;
    }

    /// <summary>Takes over the factor from a scale that the new parent brought about.</summary>
    public virtual void OnAfterNewParent()
    {
        // What is on its way or waits to be sent is within the old one.
        if (m_myBeacon.IsAlive() && m_networkView.OrNull() is { IsMine: true })
            ShareWhereItIs();
        float factor = Transform.LocalScale.X / m_beforeNewParentScale;
        if (!(factor > 0 && float.IsFinite(factor)))
            return;
        m_currentScale *= factor;
        m_scaleToSetOnStart *= factor;
    }

    void I_SaveHook.SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
    {
        persistence.SaveData(k_scaleKey, m_currentScale);
        persistence.SaveData(k_lockKey, m_isLockedToTransform);
        if (OwnScale is { } own)
            persistence.SaveData(k_ownScaleKey, own);
        if (m_placesBefore.Length > 0)
            persistence.SaveData(k_placesKey, PlaceBefore.Write(m_placesBefore));
    }

    void I_LoadHook.LoadDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
    {
        if (persistence.LoadData(k_scaleKey) is float scale)
            m_scaleToSetOnStart = scale;
        if (persistence.LoadData(k_ownScaleKey) is float own)
            ReadOwnScale(own);
        if (persistence.LoadData(k_lockKey) is bool isLocked)
            TransfLock(isLocked);
        if (persistence.LoadData(k_placesKey) is int[] places)
            m_placesBefore = PlaceBefore.Read(places);
    }

    /// <summary>
    /// Notes as handiwork what is done to it in a hand. Much else moves and scales things too: what finds its place by
    /// itself, or is put back on the table.
    /// </summary>
    private void NoteWork(bool isMove = true)
    {
        if (m_handsOn == 0)
            return;
        World.Service<Handiwork>().Note(isMove && MovesFreely ? Handiwork.DEED.MOVED : Handiwork.DEED.CHANGED, m_networkView);
        SharePlaces([]);
        NotePlaceLeft();
    }

    private static void Grow(Transform? transform, float factor)
    {
        if (transform is null || factor == 1)
            return;
        transform.LocalPosition *= factor;
        transform.LocalScale *= factor;
    }
}
