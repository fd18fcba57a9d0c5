/*
 * Attaches a hand menu to a place on the hand and passes it the body part that controls it. ShowUI
 * fixes the menu in place before the base activates it and starts the beam; ReleaseUI detaches it
 * before the base lets go. OnFrame keeps the beam's visibility in step with whether the menu has
 * an active page.
 */
namespace Brelun.UI;

/// <summary>Holds the hand menu of a body part at its place on the hand.</summary>
public sealed class PlayerAvatarHandUI : UIProjectionSource
{
    /// <summary>Where the menu sits.</summary>
    [Authored] public SceneObject m_uiPosition = null!;

    private BodyPart? m_ownerBodyPart;

    internal static PlayerAvatarHandUI AddTo(BuildScope bodyPart)
    {
        SceneObject sceneObject = bodyPart.Child("Hand menu");
        return sceneObject.Add<PlayerAvatarHandUI>(source =>
        {
            source.m_myProjector = HologramProjector.AddTo(bodyPart, sceneObject);
            source.m_uiPosition = bodyPart.Child("Place", parent: sceneObject);
        });
    }

    public void SetOwner(BodyPart owner)
    {
        if (m_ownerBodyPart is not null && m_ownerBodyPart != owner)
            Log.Warning("New owner bodypart?, what's going on");
        // The new owner is taken even after the warning. It reaches a window only when TakeInHand
        // next runs.
        m_ownerBodyPart = owner;
    }

    /// <summary>The round menu being shown.</summary>
    public HandUIWindow? GetCHUI() => GetCurrentUI()?.Get<HandUIWindow>();

    public override void ShowUI(SceneObject? theUI)
    {
        if (theUI.IsAlive())
            TakeInHand(theUI);
        base.ShowUI(theUI);
    }

    public override void ReleaseUI()
    {
        // Detached first, while GetCurrentUI still knows the window.
        GetCurrentUI()?.SetParent(null);
        base.ReleaseUI();
    }

    /// <summary>While the menu has no page there is nothing to project.</summary>
    protected override void OnFrame() => SetVisualsEnabled(GetCHUI()?.GetCurrentActivePage() is not null);

    private void TakeInHand(SceneObject theUI)
    {
        if (theUI.Get<HandUIWindow>() is not { } window)
        {
            // The window is then left where it is, but ShowUI goes on and shows it.
            Log.Error("can't show a hand UI that doesn't have a HandUIWindow component");
            return;
        }
        // The pose in the world is dropped on purpose: the window takes on the position, turn and
        // scale of its place.
        theUI.SetParent(m_uiPosition, keepWorldPose: false);
        theUI.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        theUI.Transform.LocalScale = Vector3.One;
        if (m_ownerBodyPart is not null)
            window.SetControllingBodyPart(m_ownerBodyPart.m_bodyPartNode);
    }
}
