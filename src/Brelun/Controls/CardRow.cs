using Platform.Input;

namespace Brelun.Controls;

/// <summary>Cards in a corner of the picture, side by side: one for each key that one may want now.</summary>
/// <param name="corner">(1, 1) for the upper right one.</param>
internal sealed class CardRow(Vector2 corner)
{
    private readonly List<(Cap Cap, BoxCollider? About)> m_wanted = [];
    private readonly List<(Cap Cap, UIBeforeCamera Card, Rect? About)> m_shown = [];

    /// <param name="Name">What stands on it.</param>
    /// <param name="Key">None for a button of a game controller.</param>
    private readonly record struct Cap(string Words, string Name, Key Key, bool WithCtrl);

    /// <summary>Adds a card for the next <see cref="Update"/>.</summary>
    /// <param name="about">What it speaks of: it doesn't come between that and the mouse.</param>
    internal void Add(string words, string name, Key key = Key.None, bool withCtrl = false, BoxCollider? about = null) =>
        m_wanted.Add((new Cap(words, name, key, withCtrl), about));

    internal void Clear() => m_wanted.Clear();

    /// <summary>Shows what was added since the last time, and nothing else.</summary>
    internal void Update()
    {
        int same = 0;
        while (same < m_shown.Count && same < m_wanted.Count && m_shown[same].Cap == m_wanted[same].Cap && m_shown[same].Card.IsAlive())
            same++;
        for (int i = same; i < m_shown.Count; i++)
            m_shown[i].Card.OrNull()?.SceneObject.Destroy();
        m_shown.RemoveRange(same, m_shown.Count - same);
        for (int i = same; i < m_wanted.Count; i++)
            m_shown.Add(Show(m_wanted[i].Cap, m_wanted[i].About));
        m_wanted.Clear();
        Rect? lost = FindLost();
        foreach ((_, UIBeforeCamera card, Rect? about) in m_shown)
            card.Own = lost ?? about;
        if (same < m_shown.Count && m_shown[^1] is { About: not null, Card: var last })
            Uncover(last);
    }

    /// <summary>Aside of what it speaks of, a card may come over other things. Who presses there means them: it goes to another corner.</summary>
    private void Uncover(UIBeforeCamera card)
    {
        BoxCollider[] things = [.. Beacon.FindColliders(World.Current)];
        if (WindowsInView.FindAreas(things).Exists(card.Area.Touches))
            card.ChooseCorner([.. things, .. WindowsInView.FindBodies(World.Current)], corner * new Vector2(-1, 1), -corner, corner * new Vector2(1, -1));
    }

    /// <summary>What stands from the corner on and would be lost behind the cards: they come after it. What a hand leads there only passes.</summary>
    private Rect? FindLost()
    {
        const float step = 0.02f, margin = 0.016f, smallestPart = 0.05f;
        if (m_shown is not [(_, { } first, _), ..])
            return null;
        Pose eyes = GameUtils.EyePose;
        Vector2 edge = corner * (WindowsInView.HalfPicture - new Vector2(margin));
        float width = 0;
        foreach ((_, UIBeforeCamera card, _) in m_shown)
            width += card.Area.Width;
        // Once the mouse is on a thing there, one card more speaks of that: it would come under the mouse.
        if (m_shown[^1].About is null)
            width += 2 * first.Area.Width;
        var row = new Vector2(width, first.Area.Height);
        Rect lost = Rect.Around(edge, Vector2.Zero);
        for (float way = step; way < row.X; way += step)
        {
            Vector3 seen = eyes.Rotation.Rotate(new Vector3(edge - corner * new Vector2(way, row.Y / 2), 1));
            if (!first.World.Physics.Raycast(new Ray(eyes.Position, Vector3.Normalize(seen)), BodyPartCursor.k_reach, out RayHit hit, 1 << Layers.Interactible)
                || hit.SceneObject.Get<Beacon>() is not { } beacon || beacon.GetOwner()?.Get<Interactible>() is not { IsInHand: false })
                continue;
            Rect area = WindowsInView.AreaSeenFrom(eyes, beacon.GetCollider());
            if (area.SharedWith(Rect.Around(edge - corner * row / 2, row)) < smallestPart * area.Surface)
                continue;
            lost = lost.With(area);
            row.X = lost.Width + width;
        }
        // Toys may stand side by side all along the lower edge: then the cards stay in their corner.
        return lost.Surface > 0 && lost.Width < WindowsInView.HalfPicture.X ? lost : null;
    }

    private (Cap Cap, UIBeforeCamera Card, Rect? About) Show(Cap cap, BoxCollider? about)
    {
        Template card = cap.WithCtrl ? Ui.KeySlab(cap.Words, ["Ctrl", cap.Name], Key.LeftControl, cap.Key)
            : Ui.KeySlab(cap.Words, [cap.Name], cap.Key == Key.None ? [] : [cap.Key]);
        return (cap, UIBeforeCamera.Show(card, corner), about is null ? null : WindowsInView.AreaSeenFrom(GameUtils.EyePose, about));
    }
}
