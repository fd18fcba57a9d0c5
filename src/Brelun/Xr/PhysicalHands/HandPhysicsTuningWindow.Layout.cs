namespace Brelun.Xr;

public sealed partial class HandPhysicsTuningWindow
{
    private const float k_columnWidth = 0.2f;
    private const float k_nameWidth = 0.085f;

    public static readonly Template Template = Ui.Window<HandPhysicsTuningWindow>("Hand tuning", theme: 1, (window, ui) =>
    {
        ui.Frame("Hand tuning", 4.3f * k_columnWidth, window.OnClosePressed);
        HandPhysicsConfiguration bones = window.Bones;
        ui.Row(() =>
        {
            ui.Column(k_columnWidth, () =>
            {
                ui.Text("Hands");
                window.AddNumber(ui, "Solver rounds", 1, 200, 1, () => window.FindModule()?.m_handSolverIterations ?? 0, value => window.ApplyIterations(solver: value));
                window.AddNumber(ui, "Velocity rounds", 1, 200, 1, () => window.FindModule()?.m_handSolverVelocityIterations ?? 0, value => window.ApplyIterations(velocity: value));
                window.m_referenceTimestepLabel = ui.Detail("");
                window.m_dynamicDetectionToggle = ui.Toggle("Dynamic detection", window.OnCollisionDetectionChanged);
                window.AddNumber(ui, "Steady place", 0, 1, 0.005f, () => window.FindModule()?.m_stabilizerPositionValue ?? 0, value => window.ApplyHalfLives(position: value));
                window.AddNumber(ui, "Steady turn", 0, 1, 0.01f, () => window.FindModule()?.m_stabilizerRotationValue ?? 0, value => window.ApplyHalfLives(rotation: value));
                window.AddNumber(ui, "Ray samples", 1, 500, 1, () => Pointer?.Config.cursorNumSamples ?? 0, value => ChangePointers(config => config.cursorNumSamples = (int)MathF.Round(value)));
                window.AddNumber(ui, "Ray blend", 0, 100, 0.1f, () => Pointer?.Config.cursorLerpFactor ?? 0, value => ChangePointers(config => config.cursorLerpFactor = value));
                window.AddNumber(ui, "Ray boost", 0, 100, 0.1f, () => Pointer?.Config.cursorLerpBoost ?? 0, value => ChangePointers(config => config.cursorLerpBoost = value));
            });
            window.AddGroup(ui, "Fingers", () => bones.Finger, group => bones.Finger = group);
            window.AddGroup(ui, "Thumb", () => bones.Thumb, group => bones.Thumb = group);
            window.AddGroup(ui, "Wrist", () => bones.Wrist, group => bones.Wrist = group, () =>
                window.AddDrive(ui, "Pull", bones.Wrist.Mass, () => bones.WristPosition, drive => bones.WristPosition = drive));
        });
    });

    private void AddGroup(Ui ui, string name, Func<HandPhysicsConfiguration.Group> get, Action<HandPhysicsConfiguration.Group> set, Action? more = null) => ui.Column(k_columnWidth, () =>
    {
        ui.Text(name);
        AddNumber(ui, "Top speed", 0.1f, 10, 0.1f, () => get().MaxVelocity, value => set(get() with { MaxVelocity = value }));
        AddNumber(ui, "Top turn", 1, 100, 1, () => get().MaxAngularVelocity, value => set(get() with { MaxAngularVelocity = value }));
        AddDrive(ui, "Turn", get().Inertia, () => get().Rotation, drive => set(get() with { Rotation = drive }));
        more?.Invoke();
    });

    /// <param name="mass">Of what it drives: from it, frequency and damping become a spring and its damper.</param>
    private void AddDrive(Ui ui, string name, float mass, Func<HandDrive> get, Action<HandDrive> set)
    {
        AddNumber(ui, $"{name}: swings", 0, 1000, 1, () => get().FrequencyOf(mass), value => set(HandDrive.FromFrequency(mass, value, get().RatioOf(mass), get().MaxForce)));
        AddNumber(ui, $"{name}: damped", 0, 10, 0.1f, () => get().RatioOf(mass), value => set(HandDrive.FromFrequency(mass, get().FrequencyOf(mass), value, get().MaxForce)));
        AddNumber(ui, $"{name}: force", 0, 1000, 0.1f, () => get().MaxForce, value => set(get() with { MaxForce = value }));
    }

    private void AddNumber(Ui ui, string name, float least, float most, float step, Func<float> read, Action<float> write) => ui.Row(() =>
    {
        ui.Label(name, k_nameWidth);
        UIInputNumericWithButtons field = null!;
        field = ui.NumberField(least, most, step, () =>
        {
            if (field.GetNumericValue(out float value))
                write(value);
            RefreshText();
        });
        field.m_mostDecimals = 3;
        m_numbers.Add((field, read));
    });
}
