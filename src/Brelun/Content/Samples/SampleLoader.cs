namespace Brelun.Content;

/// <summary>Puts content straight into an object that hands can take, for scenes that try out loading by itself.</summary>
public abstract class SampleLoader : Component
{
    /// <summary>The beacon comes with the object's first frame.</summary>
    private const float k_untilBeacon = 0.01f;

    protected Interactible Interactible => Get<Interactible>()!;

    /// <summary>Makes a model the one thing that the object holds, and answers with its size.</summary>
    protected Vector3 Take(SceneObject model)
    {
        Transform place = model.Transform;
        Quaternion turn = place.LocalRotation;
        model.SetParent(SceneObject);
        place.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        Bounds bounds = GameUtils.GetUnturnedBounds(place);
        model.Add<BoxCollider>(box => (box.Center, box.Size, box.IsTrigger) = (bounds.Center, bounds.Size, true));
        model.Layer = Layers.Floor;
        place.LocalRotation = turn;
        Interactible.SetModelTransform(place);
        After(k_untilBeacon, () => Interactible.GetBeacon()!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT));
        return bounds.Size;
    }
}
