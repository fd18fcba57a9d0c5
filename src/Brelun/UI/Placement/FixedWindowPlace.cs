namespace Brelun.UI;

/// <summary>On devices with a narrow view: windows open where this object is instead of below the horizon.</summary>
public sealed class FixedWindowPlace : Component
{
    private static readonly Vector3 s_besideTheView = new(-0.22f, 0, 0.5f);

    protected override void OnCreated() => UIManager.Instance.OrNull()?.UseFixedUIPlacement(Transform);

    /// <summary>Below an eye: at its left, so that the middle of the view stays free.</summary>
    public static void AddTo(BuildScope eye) =>
        eye.Child("Window place", s_besideTheView, Rotation.LookRotation(s_besideTheView)).Add<FixedWindowPlace>();
}
