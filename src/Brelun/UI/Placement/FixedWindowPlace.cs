namespace Brelun.UI;

/// <summary>On devices with a narrow view: windows open where this object is instead of below the horizon.</summary>
public sealed class FixedWindowPlace : Component
{
    // Even the widest window stays on screen there, and the table stays in sight.
    private static readonly Vector3 s_besideTheView = new(-0.17f, 0.08f, 0.53f);

    protected override void OnCreated() => UIManager.Instance.OrNull()?.UseFixedUIPlacement(Transform);

    /// <summary>Below an eye: at its upper left, so that the middle of the view stays free.</summary>
    public static void AddTo(BuildScope eye) =>
        eye.Child("Window place", s_besideTheView, Rotation.LookRotation(s_besideTheView with { Y = 0 })).Add<FixedWindowPlace>();
}
