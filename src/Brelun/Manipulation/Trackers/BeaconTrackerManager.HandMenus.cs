/*
 * Builds the edit menus for head and hands and derives from them which body parts get trackers by
 * default. The first call of GetDefaultBodyParts makes the menus and keeps the result, even an
 * empty one. ShowEditModeCHUI reads only the list filled by that call, so it has to come after it.
 */
namespace Brelun.Manipulation;

/// <summary>Only a body part that has a menu for edit mode takes part in editing.</summary>
public sealed partial class BeaconTrackerManager
{
    private static readonly (BPNode Node, string Name)[] s_candidates =
        [(BPNode.CenterEye, "hand ui head"), (BPNode.RightHand, "hand ui right"), (BPNode.LeftHand, "hand ui left")];

    private readonly List<(BPNode Node, SceneObject Menu)> m_editModeHandUIs = [];
    private BPNode[]? m_defaultBodyParts;

    public BPNode[] GetDefaultBodyParts() => m_defaultBodyParts ??= MakeHandMenus();

    public void ShowEditModeCHUI()
    {
        foreach ((BPNode node, SceneObject menu) in m_editModeHandUIs)
            m_localPlayer.OrNull()?.ShowHandUI(menu, node);
    }

    public void ClearEditModeCHUI()
    {
        foreach (BPNode node in GetDefaultBodyParts())
            m_localPlayer.OrNull()?.ShowHandUI(null, node);
    }

    private BPNode[] MakeHandMenus()
    {
        foreach ((BPNode node, string name) in s_candidates)
        {
            // A part without a prefab is left out of the defaults, so pointer mode gives it no
            // tracker either.
            if (BodyPartManager.Instance.GetEditHandUIPrefabFor(node) is not { } template)
                continue;
            SceneObject menu = World.Instantiate(template);
            menu.Name = name;
            menu.SetActive(false);
            m_editModeHandUIs.Add((node, menu));
        }
        return [.. m_editModeHandUIs.Select(entry => entry.Node)];
    }
}
