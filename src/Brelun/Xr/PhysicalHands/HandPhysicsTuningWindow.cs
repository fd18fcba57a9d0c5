/*
 * Runs the tuning window: shows the chosen tab, fills the fields and carries changes to what they
 * belong to. The layout must have filled m_numbers, m_tabs and m_contents before OnStart shows the
 * first state. After that an entry goes through its row's writer, for some rows one of the Apply
 * methods or ChangePointers, and RefreshText reads all rows back from their sources.
 */
using Brelun.Physics;

namespace Brelun.Xr;

/// <summary>Numbers of bare hands and pointers, changed while one feels what they do.</summary>
public sealed partial class HandPhysicsTuningWindow : UIWindow3D
{
    internal readonly List<(UIInputNumericWithButtons Field, Func<float?> Read)> m_numbers = [];

    [Authored] private UIToggle3D m_dynamicDetectionToggle = null!;
    [Authored] private UIText3D m_referenceTimestepLabel = null!;

    private HandPhysicsConfiguration Bones => World.Service<HandPhysicsConfiguration>();

    /// <summary>
    /// Looked up at each use and not kept, because switching hand tracking off destroys the module
    /// and switching it on makes another.
    /// </summary>
    private HandTrackingModule? FindModule() => World.Find<HandTrackingModule>();

    /// <summary>The right hand's pointer, or else the left one's.</summary>
    private static BodyPartCursor? Pointer => FindBodyPartCursor(BPNode.RightHand) ?? FindBodyPartCursor(BPNode.LeftHand);

    private static BodyPartCursor? FindBodyPartCursor(BPNode hand) =>
        PlayerManager.Instance.GetLocalPlayer().OrNull()?.GetBodyPart(hand).OrNull()?.GetCursor();

    protected override void OnStart()
    {
        RefreshText();
        ShowTab();
    }

    private void ShowTab()
    {
        for (int i = 0; i < m_contents.Length; i++)
            m_contents[i].SetActive(i == m_tabs.GetActiveToggleIndex());
    }

    private void RefreshText()
    {
        foreach ((UIInputNumericWithButtons field, Func<float?> read) in m_numbers)
        {
            float? value = read();
            // A row without a source, such as the solver rounds while there is no module, is
            // locked and emptied rather than left with an old number.
            field.SetInteractionEnabled(value is not null);
            if (value is { } number)
                field.SetNumericValue(number);
            else
                field.SetTextString("");
        }
        m_dynamicDetectionToggle.SetToggleVisual(Bones.IsDynamicDetection);
        m_referenceTimestepLabel.SetText($"Ref timestep: {FindModule()?.m_iterationsReferenceTimestep ?? 0:0.#######}");
    }

    /// <summary>Sets the rounds of the solver at the room's present step. What is left out stays as it is.</summary>
    private void ApplyIterations(float? solver = null, float? velocity = null)
    {
        if (FindModule() is not { } module)
            return;
        // The module takes both counts at once, so the one left out is filled from what it has
        // now. The casts cut off decimals: 12.7 becomes 12.
        module.SetHandPhysicsQuality((int)(solver ?? module.m_handSolverIterations), (int)(velocity ?? module.m_handSolverVelocityIterations),
            PhysicsManager.Instance.GetTimestep());
        RefreshText();
    }

    private void ApplyHalfLives(float? position = null, float? rotation = null)
    {
        if (FindModule() is { } module)
            module.UpdateStabilizerValues_Internal(position ?? module.m_stabilizerPositionValue, rotation ?? module.m_stabilizerRotationValue);
    }

    private static void ChangePointers(Action<BodyPartCursorConfig> change)
    {
        // Both hands get the change, though the fields show only the one that Pointer finds. A
        // hand without a cursor is passed over.
        foreach (BPNode hand in (ReadOnlySpan<BPNode>)[BPNode.RightHand, BPNode.LeftHand])
            if (FindBodyPartCursor(hand) is { } cursor)
            {
                change(cursor.Config);
                cursor.InitCursorStabilizer_Internal();
            }
    }

    private void OnCollisionDetectionChanged() => Bones.IsDynamicDetection = m_dynamicDetectionToggle.IsToggled();
    private void OnClosePressed() => GameManager.Instance.HideHandTuningConsole();
}
