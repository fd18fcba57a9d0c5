/*
 * Polls the room and lays out a row of coloured heads with a line of text that counts the people.
 * Each frame OnFrame compares a hash of the players with the one kept from the last layout, and
 * only a difference leads to Show. Enabling the component lays it out in any case.
 */
namespace Brelun.UI;

/// <summary>A flat head for everybody in the room, in the colour that the others see. One's own comes first.</summary>
public sealed class UIPeople : Component
{
    private const float k_apart = 0.016f, k_closeTogether = 0.0124f;

    /// <summary>Number of people up to which the heads have air between them.</summary>
    private const int k_few = 8;

    [Authored] public MeshRenderer[] m_heads = null!;
    [Authored] public UIText3D m_words = null!;

    private int m_shown;

    protected override void OnEnabled() => Show();

    protected override void OnFrame()
    {
        if (Facts() != m_shown)
            Show();
    }

    private int Facts()
    {
        // A join, a leave or a change of seat alters the hash; an empty room gives 0.
        int facts = 0;
        for (int i = 0; i < World.Room.Players.Count; i++)
            facts = HashCode.Combine(facts, World.Room.Players[i].Number, World.Room.Players[i].Seat);
        return facts;
    }

    private void Show()
    {
        m_shown = Facts();
        // False sorts before true, so the local player leads. OrderBy is stable and keeps the
        // others in room order.
        RoomPlayer[] people = [.. World.Room.Players.OrderBy(static player => !player.IsLocal)];
        m_words.SetText(people.Length switch
        {
            <= 1 => "Here: only you",
            2 => "Here: you and 1 other",
            _ => $"Here: you and {people.Length - 1} others",
        });
        // Eight heads end at 7 x 0.016 = 0.112, nine at 8 x 0.0124 = 0.0992.
        float pitch = people.Length > k_few ? k_closeTogether : k_apart;
        for (int i = 0; i < m_heads.Length; i++)
        {
            // People beyond the last head are counted in the text only.
            m_heads[i].SceneObject.SetActive(i < people.Length);
            if (i >= people.Length)
                continue;
            m_heads[i].Material = World.Service<UiAssets>().Flat(PersonColours.s_flat[people[i].Seat]);
            m_heads[i].Transform.LocalPosition = new Vector3(i * pitch, 0, 0);
        }
    }
}
