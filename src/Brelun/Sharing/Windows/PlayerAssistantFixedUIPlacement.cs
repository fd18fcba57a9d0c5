namespace Brelun.Sharing;

/// <summary>Puts windows where one transform is, without showing itself.</summary>
public sealed partial class PlayerAssistantFixedUIPlacement : UIProjectionSource, I_UIProjectionAssistant
{
    private Transform m_uiPlacementReferenceTransform = null!;

    public void SetOwner(Player player)
    {
        PlayerAssistant.HangBeside(player, SceneObject);
        m_uiPlacementReferenceTransform = UIManager.Instance.m_fixedUIReferenceTransform!;
        SetVisualsEnabled(false);
    }

    public void GetConfiguration(out bool fixedUIRotation) => fixedUIRotation = true;
    public Vector3 GetIdealUIPosition() => m_uiPlacementReferenceTransform.Position;
    public Quaternion GetUIRotation() => m_uiPlacementReferenceTransform.Rotation;
    public bool IsShowingUI() => GetCurrentUI() is not null;

    /// <summary>Shows or hides the companion, which never draws a beam here, whatever is asked for.</summary>
    public override void SetVisualsEnabled(bool areEnabled) => base.SetVisualsEnabled(false);

    public void SetToIdle()
    {
        if (this.IsAlive())
            ReleaseUI();
    }

    public void DestroyYourself() => SceneObject.Destroy();
}
