namespace Brelun.Xr;

/// <summary>The user's eyes.</summary>
public partial class GameCamera : Singleton<GameCamera>
{
    private Camera m_camera = null!;

    /// <summary>The head's camera, which everybody takes as the place the user looks from.</summary>
    public static Camera main => Instance.m_camera;

    [Pending]
    public void SeeThroughDisplayChanged() { }

    protected override void OnCreated() => m_camera = Get<Camera>()!;
}
