namespace Brelun.Manipulation;

/// <summary>
/// Brings windows before everything while something large stands between them and the eyes: nobody loses the way out behind a thing,
/// whoever holds it there. What the user carries past them is seen.
/// </summary>
internal sealed class CoveredWindows : Component
{
    private const float k_pause = 0.25f;

    /// <summary>How far from a window's middle its corners are looked at, as a share of its size.</summary>
    private const float k_toCorner = 0.35f;

    /// <summary>Of a window's middle and corners.</summary>
    private const int k_many = 2;

    private static readonly Predicate<Collider> s_isNotInOwnHand = static collider =>
        collider.SceneObject.GetAbove<Interactible>() is not { IsInOwnHand: true };

    private readonly Cooldown m_pause = new();

    protected override void OnFrame()
    {
        if (m_pause.IsOnCooldown())
            return;
        m_pause.StartCooldown(k_pause);
        Camera camera = GameCamera.main;
        SceneObject windows = UIManager.Instance.GetUIParentTransform().SceneObject;
        bool areCovered = false;
        for (int i = 0; i < windows.Children.Count && !areCovered; i++)
            areCovered = IsCovered(windows.Children[i]);
        if (areCovered && camera.Foreground.OrNull() is null)
            camera.Foreground = windows;
        else if (!areCovered && camera.Foreground == windows)
            camera.Foreground = null;
    }

    private bool IsCovered(SceneObject window)
    {
        if (UIWindowBody.GroundOf(window) is not { } ground)
            return false;
        Vector3 eye = GameCamera.main.Transform.Position, corner = ground.Size * k_toCorner;
        int covered = 0;
        foreach (Vector2 place in (ReadOnlySpan<Vector2>)[default, new(-1, -1), new(-1, 1), new(1, -1), new(1, 1)])
        {
            Vector3 point = ground.Transform.ToWorldPoint(ground.Center + corner * new Vector3(place, 0));
            // From inside, a thing is not met on the way out.
            if (IsMet(eye, point) || IsMet(point, eye))
                covered++;
        }
        return covered >= k_many;
    }

    private bool IsMet(Vector3 from, Vector3 to) =>
        World.Physics.Raycast(new Ray(from, (to - from).NormalisedOrZero()), Vector3.Distance(from, to), out _, Layers.k_things, filter: s_isNotInOwnHand);
}
