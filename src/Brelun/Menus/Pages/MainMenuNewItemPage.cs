/*
 * Offers new things as tiles and opens the interface for making the pressed one in front of the
 * user. OnCreated notes the places of the tiles while all are still where the grid put them.
 * OnEnabled then shows those whose service is available and moves them up into the first places. A
 * press ends in CreateNewServiceItem, which checks the service once more and works out where the
 * thing goes.
 */
using static Brelun.Services.ServiceManager;

namespace Brelun.Menus;

/// <summary>Starts something new before the user. It offers what there are tools for.</summary>
public sealed class MainMenuNewItemPage : UIPage3D, I_UiLayout<MainMenuNewItemPage>
{
    private const float k_distance = 0.8f, k_tileHeight = 0.074f;

    [Authored] public UIButton3D m_newVoxelButton = null!, m_newPaintingButton = null!, m_newGroupButton = null!, m_newLabelButton = null!;

    private Vector3[] m_places = [];

    /// <summary>
    /// Keep this in the order of the grid: m_places is read in the same order, and gaps are closed
    /// by it. Two tiles share VOXEL_EDIT, so they come and go together.
    /// </summary>
    private (UIButton3D Button, SERVICE_IDS Service)[] Buttons =>
    [
        (m_newVoxelButton, SERVICE_IDS.VOXEL_EDIT),
        (m_newPaintingButton, SERVICE_IDS.VOXEL_EDIT),
        (m_newLabelButton, SERVICE_IDS.TEXT_EDIT),
        (m_newGroupButton, SERVICE_IDS.GROUP_EDIT),
    ];

    public static void Layout(MainMenuNewItemPage page, Ui ui) => ui.Grid(2, () =>
    {
        // This tile and the next open the same service; only the parameter, 0 or 1, tells model
        // from painting.
        page.m_newVoxelButton = ui.Tile("Voxel model", Icons.Cube, () => CreateNewServiceItem(SERVICE_IDS.VOXEL_EDIT, 0), k_tileHeight);
        page.m_newPaintingButton = ui.Tile("Painting", Icons.Painting, () => CreateNewServiceItem(SERVICE_IDS.VOXEL_EDIT, 1), k_tileHeight);
        page.m_newLabelButton = ui.Tile("Text label", Icons.Label, () => CreateNewServiceItem(SERVICE_IDS.TEXT_EDIT, null), k_tileHeight);
        page.m_newGroupButton = ui.Tile("Group", Icons.Group, () => CreateNewServiceItem(SERVICE_IDS.GROUP_EDIT, null), k_tileHeight);
        page.m_newVoxelButton.m_explanation = "A figure of small cubes";
        page.m_newPaintingButton.m_explanation = "A flat picture of small cubes";
        page.m_newLabelButton.m_explanation = "Words that stand in the room";
        page.m_newGroupButton.m_explanation = "Things that move together";
    });

    /// <summary>
    /// Read once, before OnEnabled moves a button. Later the places would be those of buttons
    /// already moved.
    /// </summary>
    protected override void OnCreated() => m_places = [.. Buttons.Select(choice => choice.Button.Transform.LocalPosition)];

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Dictionary<int, ServiceMetaData> services = ServiceManager.Instance.GetAvailableServicesMetaData();
        int next = 0;
        foreach ((UIButton3D button, SERVICE_IDS service) in Buttons)
        {
            bool isOffered = services.ContainsKey((int)service);
            button.SetActive(isOffered);
            // Only a shown tile uses up a place. Without TEXT_EDIT the group is the third one
            // shown and gets m_places[2], where the label was.
            if (isOffered)
                button.Transform.LocalPosition = m_places[next++];
        }
    }

    internal static void CreateNewServiceItem(SERVICE_IDS service, object? parameter)
    {
        if (ServiceManager.Instance.GetServiceMetaData((int)service) is null)
            return;
        Transform eye = GameCamera.main.Transform;
        // The point lies 0.8 ahead along the user's gaze, so also up or down with it, and is
        // converted from world to stage coordinates.
        Vector3 place = GameUtils.WorldToStagePoint(eye.Position + eye.Forward * k_distance);
        ServiceManager.Instance.DisplayCreateNewServiceItemInterface((int)service, parameter, place, Vector3.One, Quaternion.Identity);
    }
}
