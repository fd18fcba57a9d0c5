namespace Platform.Xr;

/// <summary>Keeps its object, a camera, where the head is.</summary>
public sealed class TrackedPoseDriver : Component
{
    /// <summary>What is asked for the pose in place of the headset, while there is one.</summary>
    public I_PoseProvider? PoseProvider { get; set; }

    protected override void OnCreated()
    {
        World.ReadingInput.Add(Follow, order: 10);
        Follow();
    }

    protected override void OnDestroyed() => World.ReadingInput.Remove(Follow);

    private void Follow()
    {
        if (!IsActiveAndEnabled)
            return;
        PoseParts known = PoseProvider.OrNull() is { } provider ? provider.GetPoseFromProvider(out Pose pose) : World.Xr.GetHeadPose(out pose);
        if ((known & PoseParts.Position) != 0)
            Transform.LocalPosition = pose.Position;
        if ((known & PoseParts.Rotation) != 0)
            Transform.LocalRotation = pose.Rotation;
    }
}

public interface I_PoseProvider
{
    /// <summary>Answers which parts of the pose are known.</summary>
    PoseParts GetPoseFromProvider(out Pose pose);
}
