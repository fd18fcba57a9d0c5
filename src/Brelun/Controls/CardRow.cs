using Platform.Input;

namespace Brelun.Controls;

/// <summary>Cards in a corner of the picture, side by side: one for each key that one may want now.</summary>
/// <param name="corner">(1, 1) for the upper right one.</param>
internal sealed class CardRow(Vector2 corner)
{
    private readonly List<(Cap Cap, BoxCollider? About)> m_wanted = [];
    private readonly List<(Cap Cap, UIBeforeCamera Card)> m_shown = [];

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
            m_shown.Add((m_wanted[i].Cap, Show(m_wanted[i].Cap, m_wanted[i].About)));
        m_wanted.Clear();
    }

    private UIBeforeCamera Show(Cap cap, BoxCollider? about)
    {
        Template card = cap.WithCtrl ? Ui.KeySlab(cap.Words, ["Ctrl", cap.Name], Key.LeftControl, cap.Key)
            : Ui.KeySlab(cap.Words, [cap.Name], cap.Key == Key.None ? [] : [cap.Key]);
        UIBeforeCamera shown = UIBeforeCamera.Show(card, corner);
        shown.Own = about is null ? null : WindowsInView.AreaSeenFrom(GameUtils.EyePose, about);
        return shown;
    }
}
