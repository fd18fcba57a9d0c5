namespace Brelun.Xr;

/// <summary>Keeps the phone's screen in view as long as the glasses are worn.</summary>
public sealed class PhoneInCorner : Component
{
    private static readonly Vector2 s_corner = new(1, -1);

    private UIBeforeCamera? m_screen;

    protected override void OnStart()
    {
        m_screen = UIBeforeCamera.Show(BrelunNRealPhoneScreenController.Template, s_corner);
        m_screen.HasOwnPointer = true;
    }

    protected override void OnDestroyed() => m_screen.OrNull()?.SceneObject.Destroy();
}
