/*
 * Builds the tuning window: a row of four tabs, and below it one group of rows for each. A number
 * row is a pair of functions, one that reads from the live source and one that writes back to it,
 * so the settings themselves stay where they are. AddNumber makes the field and puts it with its
 * reader into m_numbers, which RefreshText walks after an entry. Bone numbers go into the shared
 * HandPhysicsConfiguration, those under Hands to the tracking module and the pointers.
 */
namespace Brelun.Xr;

public sealed partial class HandPhysicsTuningWindow
{
    private const float k_width = 0.25f;
    private const float k_nameWidth = 0.085f;

    [Authored] private UIToggleGroup m_tabs = null!;

    // One for each tab.
    [Authored] private SceneObject[] m_contents = null!;

    public static readonly Template Template = Ui.Window<HandPhysicsTuningWindow>("Hand tuning", theme: 1, (window, ui) =>
    {
        ui.Frame("Hand tuning", k_width, window.OnClosePressed);
        // The rows keep this one object but ask it for its groups at each use: a change replaces
        // the whole group, and a kept one would be stale.
        HandPhysicsConfiguration bones = window.Bones;
        window.m_tabs = ui.Choice(window.ShowTab, "Hands", "Fingers", "Thumb", "Wrist");
        window.m_tabs.m_togglesToPreregister[0].IsOn = true;
        // The order must be that of the tab names above, because ShowTab shows the content whose
        // index is that of the active tab.
        ui.Stack(() => window.m_contents =
        [
            ui.Group("Hands", () => window.AddHands(ui)),
            window.AddGroup(ui, "Fingers", () => bones.Finger, group => bones.Finger = group),
            window.AddGroup(ui, "Thumb", () => bones.Thumb, group => bones.Thumb = group),
            window.AddGroup(ui, "Wrist", () => bones.Wrist, group => bones.Wrist = group, () =>
                window.AddDrive(ui, "Pull", bones.Wrist.Mass, () => bones.WristPosition, drive => bones.WristPosition = drive)),
        ]);
    });

    private void AddHands(Ui ui)
    {
        AddNumber(ui, "Solver rounds", 1, 200, 1, () => FindModule()?.m_handSolverIterations, value => ApplyIterations(solver: value));
        AddNumber(ui, "Velocity rounds", 1, 200, 1, () => FindModule()?.m_handSolverVelocityIterations, value => ApplyIterations(velocity: value));
        m_referenceTimestepLabel = ui.Detail("");
        m_dynamicDetectionToggle = ui.Toggle("Dynamic detection", OnCollisionDetectionChanged);
        AddNumber(ui, "Steady place", 0, 1, 0.005f, () => FindModule()?.m_stabilizerPositionValue, value => ApplyHalfLives(position: value));
        AddNumber(ui, "Steady turn", 0, 1, 0.01f, () => FindModule()?.m_stabilizerRotationValue, value => ApplyHalfLives(rotation: value));
        AddNumber(ui, "Ray samples", 1, 500, 1, () => Pointer?.Config.cursorNumSamples, value =>
            ChangePointers(config => config.cursorNumSamples = (int)MathF.Round(value)));
        AddNumber(ui, "Ray blend", 0, 100, 0.1f, () => Pointer?.Config.cursorLerpFactor, value => ChangePointers(config => config.cursorLerpFactor = value));
        AddNumber(ui, "Ray boost", 0, 100, 0.1f, () => Pointer?.Config.cursorLerpBoost, value => ChangePointers(config => config.cursorLerpBoost = value));
    }

    private SceneObject AddGroup(Ui ui, string name, Func<HandPhysicsConfiguration.Group> get, Action<HandPhysicsConfiguration.Group> set,
        Action? more = null) => ui.Group(name, () =>
    {
        AddNumber(ui, "Top speed", 0.1f, 10, 0.1f, () => get().MaxVelocity, value => set(get() with { MaxVelocity = value }));
        AddNumber(ui, "Top turn", 1, 100, 1, () => get().MaxAngularVelocity, value => set(get() with { MaxAngularVelocity = value }));
        // Turning works against inertia, not mass: 0.03 kg for a finger gives 0.000015, and a
        // frequency of 40 makes a spring of 0.000015 * 40 * 40 = 0.024.
        AddDrive(ui, "Turn", get().Inertia, () => get().Rotation, drive => set(get() with { Rotation = drive }));
        more?.Invoke();
    });

    /// <param name="mass">Of what it drives: from it, frequency and damping become a spring and its damper.</param>
    private void AddDrive(Ui ui, string name, float mass, Func<HandDrive> get, Action<HandDrive> set)
    {
        // Spring and damper are both made anew, so that the damping ratio stays: a mass of 0.3 at
        // 70 with ratio 1 gives 1470 and 42, at 35 it gives 367.5 and 21. At 0 the spring is gone
        // and RatioOf answers 1, whatever the ratio was.
        AddNumber(ui, $"{name}: swings", 0, 1000, 1, () => get().FrequencyOf(mass), value =>
            set(HandDrive.FromFrequency(mass, value, get().RatioOf(mass), get().MaxForce)));
        AddNumber(ui, $"{name}: damped", 0, 10, 0.1f, () => get().RatioOf(mass), value =>
            set(HandDrive.FromFrequency(mass, get().FrequencyOf(mass), value, get().MaxForce)));
        AddNumber(ui, $"{name}: force", 0, 1000, 0.1f, () => get().MaxForce, value => set(get() with { MaxForce = value }));
    }

    /// <param name="read">Null as long as nothing has that number: only bare hands have some.</param>
    private void AddNumber(Ui ui, string name, float least, float most, float step, Func<float?> read, Action<float> write) => ui.Row(() =>
    {
        ui.Label(name, k_nameWidth);
        UIInputNumericWithButtons field = null!;
        field = ui.NumberField(least, most, step, () =>
        {
            // Text that is no number writes nothing, and RefreshText then puts the present value
            // back.
            if (field.GetNumericValue(out float value))
                write(value);
            RefreshText();
        });
        field.m_mostDecimals = 3;
        m_numbers.Add((field, read));
    });
}
