using Platform.Input;

namespace Brelun.Controls;

/// <summary>
/// Cards in a corner of the picture, side by side: one for each key that one may want now. While something stands there that they would hide, all of
/// them are in another corner.
/// </summary>
/// <param name="corners">(1, 1) for the upper right one. The first is their own.</param>
internal sealed class CardRow(params Vector2[] corners)
{
    /// <summary>Seconds after which they look again for what stands there. So long it has to stay.</summary>
    private const double k_patience = 0.25;

    /// <summary>Heights of a card that they need side by side, with the one that speaks of what the mouse is on: it comes and goes.</summary>
    private const float k_usual = 9.5f;

    private readonly List<Cap> m_wanted = [];
    private readonly List<(Cap Cap, UIBeforeCamera Card)> m_shown = [];
    private readonly List<Beacon> m_things = [];
    private Vector2 m_corner = corners[0], m_next = corners[0];
    private double m_lookedAt;

    /// <summary>Where the user was then: for who looks around they stay where they are.</summary>
    private Pose m_eyes;

    /// <param name="Name">What stands on it.</param>
    /// <param name="Key">None for a button of a game controller.</param>
    private readonly record struct Cap(string Words, string Name, Key Key, bool WithCtrl);

    /// <summary>Adds a card for the next <see cref="Update"/>.</summary>
    internal void Add(string words, string name, Key key = Key.None, bool withCtrl = false) => m_wanted.Add(new Cap(words, name, key, withCtrl));

    internal void Clear() => m_wanted.Clear();

    /// <summary>Shows what was added since the last time, and nothing else.</summary>
    internal void Update()
    {
        int same = 0;
        while (same < m_shown.Count && same < m_wanted.Count && m_shown[same].Cap == m_wanted[same] && m_shown[same].Card.IsAlive())
            same++;
        for (int i = same; i < m_shown.Count; i++)
            m_shown[i].Card.OrNull()?.SceneObject.Destroy();
        m_shown.RemoveRange(same, m_shown.Count - same);
        for (int i = same; i < m_wanted.Count; i++)
            m_shown.Add((m_wanted[i], Show(m_wanted[i])));
        m_wanted.Clear();
        if (m_shown is [var (_, first), ..] && first.World.Clock.Time - m_lookedAt is < 0 or > k_patience)
            ChooseCorner(first);
    }

    private void ChooseCorner(UIBeforeCamera first)
    {
        (Pose before, m_eyes) = (m_eyes, GameUtils.EyePose);
        m_lookedAt = first.World.Clock.Time;
        if (before != m_eyes)
            return;
        float width = 0, height = first.Area.Height;
        foreach ((_, UIBeforeCamera card) in m_shown)
            width += card.Area.Width;
        var row = new Vector2(MathF.Max(width, k_usual * height), height);
        first.World.FindAll(m_things);
        Vector2 next = corners[0];
        foreach (Vector2 corner in corners)
            if (IsFree(first.World, Rect.Around(corner * (WindowsInView.HalfPicture - row / 2), row)))
            {
                next = corner;
                break;
            }
        m_things.Clear();
        if (next == m_next)
            m_corner = next;
        m_next = next;
        foreach ((_, UIBeforeCamera card) in m_shown)
            card.Side = m_corner;
    }

    /// <summary>Whether cards would hide no window and nothing that somebody has put down. What a hand leads there only passes.</summary>
    private bool IsFree(World world, Rect row)
    {
        const float smallestPart = 0.05f;
        const int points = 8;
        for (int i = 0; i < points; i++)
        {
            var seen = new Vector3(row.X + row.Width * (i + 0.5f) / points, row.Middle.Y, 1);
            var sight = new Ray(m_eyes.Position, Vector3.Normalize(m_eyes.Rotation.Rotate(seen)));
            if (world.Physics.Raycast(sight, BodyPartCursor.k_reach, out _, Layers.k_interface, filter: Aim.s_canPointAt))
                return false;
        }
        foreach (Beacon thing in m_things)
            if (thing.GetOwner()?.Get<Interactible>() is { IsInHand: false } && m_eyes.ToLocal(thing.Transform.Position).Z > 0
                && WindowsInView.AreaSeenFrom(m_eyes, thing.GetCollider()) is var area && area.SharedWith(row) > smallestPart * MathF.Min(area.Surface, row.Surface))
                return false;
        return true;
    }

    private UIBeforeCamera Show(in Cap cap) => UIBeforeCamera.Show(cap.WithCtrl ? Ui.KeySlab(cap.Words, ["Ctrl", cap.Name], Key.LeftControl, cap.Key)
        : Ui.KeySlab(cap.Words, [cap.Name], cap.Key == Key.None ? [] : [cap.Key]), m_corner);
}
