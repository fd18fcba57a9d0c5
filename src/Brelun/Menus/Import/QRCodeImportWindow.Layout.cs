namespace Brelun.Menus;

public sealed partial class QRCodeImportWindow
{
    private const float k_smallWidth = 0.1f, k_smallCase = 0.08f;

    /// <summary>Mass of the flying window for each metre of its way: from wherever it comes, it arrives in one to two seconds.</summary>
    private const float k_massOfMetre = 0.2f, k_drag = 2;

    private static readonly Template s_small = Ui.Part<SmallAsset>("Small", (small, ui) =>
    {
        ui.Frame(k_smallWidth, hasText: true);
        small.m_thing = ui.ThingButton(k_smallCase, small.Open);
        small.m_title = ui.Button("What it<br>is called", small.Open);
    });

    internal static readonly Template Template = new("Found thing", scope =>
    {
        QRCodeImportWindow window = scope.Add<QRCodeImportWindow>();
        scope.Add<RigidBody>(body => (body.Drag, body.UsesGravity, body.IsInterpolated) = (k_drag, false, true));
        window.m_myParticles = scope.Child("Specks").Add<ParticleSystem>(particles =>
        {
            particles.Material = FloatingTextManager.s_speckMaterial;
            (particles.Rate, particles.Burst, particles.Lifetime) = (0, 60, 1);
            (particles.StartSpeed, particles.StartSize) = (0.25f, 0.004f);
            particles.Stop();
        });
        window.m_smallContent = scope.Child(s_small);
        SmallAsset small = window.m_smallContent.Get<SmallAsset>()!;
        (window.m_smallThing, window.m_smallTitle) = (small.m_thing, small.m_title);
    });

    /// <summary>The small window: the thing and its name, to be pressed anywhere.</summary>
    private sealed class SmallAsset : Component
    {
        [Authored] public ButtonWithCase m_thing = null!;
        [Authored] public UIButton3D m_title = null!;

        internal void Open() => SceneObject.GetAbove<QRCodeImportWindow>()!.ExpandView();
    }
}
