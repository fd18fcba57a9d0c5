/*
 * Ties three toggles to the meshing modes by index and keeps the button's text in step with the
 * active one. A click ends in OnMeshingChanged, which renames the button before the listeners run.
 * SetMeshingMode is the way in from code: it moves the toggles and renames the button, but runs no
 * listeners itself. Self shading has its own toggle and its own listeners.
 */
using Brelun.VoxelEngine;

namespace Brelun.Content;

/// <summary>Chooses how voxels become a surface, and whether they shade each other.</summary>
public sealed class MeshingModeSelect : UIButton3DPopupMenu
{
    /// <summary>How much darker the corners between cubes are that shade each other, from 0 to 1.</summary>
    internal const float k_selfShading = 0.2f;

    /// <summary>
    /// The position in both arrays is the toggle's index and so the mode: "Rounded" and "Default"
    /// both stand at 1, which is Marching. Reordering one array alone would put wrong names on the
    /// modes.
    /// </summary>
    private static readonly string[] s_solidLabels = ["Cubes", "Rounded", "Smooth"], s_flatLabels = ["Pixels", "Default", "Trilinear"];

    [Authored] public UIToggleGroup m_meshingToggles = null!;
    [Authored] public UIToggle3D m_selfShadingToggle = null!;

    /// <summary>The button names the mode alone.</summary>
    [Authored(optional: true)] public bool m_hasShortTitle;

    public readonly ListenerList OnMeshingChangedEvents = new();
    public readonly ListenerList OnSelfShadingChangedEvents = new();

    private bool m_is3DModel = true;

    private string[] Labels => m_is3DModel ? s_solidLabels : s_flatLabels;

    public static MeshingModeSelect Add(Ui ui, Action onMeshingChanged, Action onSelfShadingChanged)
    {
        // The callbacks capture the variable and not its value, so they find the popup once Popup
        // has returned. One that ran while the content is still being built would meet null.
        MeshingModeSelect select = null!;
        UIToggleGroup modes = null!;
        UIToggle3D shading = null!;
        select = ui.Popup<MeshingModeSelect>("Style: Cubes", null, () =>
        {
            modes = ui.Options(() => select.OnMeshingChanged(), s_solidLabels);
            shading = ui.Toggle("Self shading", () => select.OnSelfShadingToggleChanged());
        });
        (select.m_meshingToggles, select.m_selfShadingToggle) = (modes, shading);
        select.OnMeshingChangedEvents.Add(onMeshingChanged);
        select.OnSelfShadingChangedEvents.Add(onSelfShadingChanged);
        return select;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // The popup is not open yet: its toggles exist all the same.
        m_meshingToggles.ForceInitialize();
    }

    /// <summary>
    /// Index 2 gives Smooth, and so does having no active toggle, because ActiveIndex answers 2
    /// then.
    /// </summary>
    public MeshingMode GetMeshingMode() => ActiveIndex() switch
    {
        0 => MeshingMode.Greedy,
        1 => MeshingMode.Marching,
        _ => MeshingMode.Smooth,
    };

    public void SetMeshingMode(MeshingMode mode)
    {
        m_meshingToggles.SetToggleVisualByIndex(mode switch
        {
            MeshingMode.Greedy => 0,
            MeshingMode.Marching => 1,
            _ => 2,
        });
        UpdateMainButtonText();
    }

    /// <summary>Names the modes for models or for pictures, which have other names for the same ones.</summary>
    public void SetToMode(bool is3DModel)
    {
        // Has to come before the loop, since Labels picks its array by this flag.
        m_is3DModel = is3DModel;
        for (int i = 0; i < Labels.Length; i++)
            m_meshingToggles.m_togglesToPreregister[i].SetButtonText(Labels[i]);
        UpdateMainButtonText();
    }

    /// <summary>
    /// With index 1 active on a model the button reads "Style: Rounded", or "Rounded" with the
    /// short title. Without an active toggle the old text stays.
    /// </summary>
    public void UpdateMainButtonText()
    {
        if (m_meshingToggles.HasActiveToggle())
            SetButtonText((m_hasShortTitle ? "" : "Style: ") + Labels[ActiveIndex()]);
    }

    public bool GetSelfShading() => m_selfShadingToggle.IsToggled();
    internal float GetSelfShadingIntensity() => GetSelfShading() ? k_selfShading : 0;
    public void SetSelfShading(bool isOn) => m_selfShadingToggle.SetToggleVisual(isOn);

    public void OnMeshingChanged()
    {
        UpdateMainButtonText();
        OnMeshingChangedEvents.Run();
    }

    public void OnSelfShadingToggleChanged() => OnSelfShadingChangedEvents.Run();

    private int ActiveIndex() => m_meshingToggles.HasActiveToggle() ? m_meshingToggles.GetActiveToggleIndex() : 2;
}
