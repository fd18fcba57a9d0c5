namespace Brelun.Manipulation;

/// <summary>
/// The round menu on a hand: a disc that the thumb moves over, closed by a ring, with its title at the rim. It lies flat:
/// y is the height above the disc.
/// </summary>
[FrameOrder(FrameOrder.HandMenus)]
public partial class HandUIWindow : UIWindow3D, I_BodyPartConfigChangedObserver
{
    /// <summary>Metres from the cursor up to a floating text.</summary>
    private const float k_aboveValue = 0.1f;

    private I_HandUIWindowEvents? m_eventCallbackHandler;

    /// <summary>Hears of every change of page.</summary>
    public interface I_HandUIWindowEvents
    {
        void OnBeforeShowPage(HandUIWindow theWindow);
    }

    /// <summary>The hand that it rides on.</summary>
    protected BPNode m_bodyPartNode { get; private set; } = BPNode.TrackingReference;

    protected BodyPart? m_bodyPart { get; private set; }
    protected BodyPartCursor? m_bodyPartCursor => m_bodyPart.OrNull()?.GetCursor().OrNull();
    [Agreed]
    public BodyPartCursor? GetBodyPartCursor() => m_bodyPartCursor;

    /// <summary>What the middle of the menu does, while there is nothing else on it: a key and a few words say as much.</summary>
    internal virtual string? OnlyDeed => null;

    /// <summary>A window is on loan to the hand.</summary>
    internal virtual bool HasContextMenu => false;

    public virtual void SetControllingBodyPart(BPNode node)
    {
        m_bodyPartNode = node;
        m_bodyPart = PlayerManager.Instance.GetLocalPlayer()?.GetBodyPart(node);
    }

    /// <summary>Puts a page of another window on the hand.</summary>
    private protected void Wear(HandUIPage page)
    {
        page.SetParentWindow(this);
        page.SceneObject.SetParent(SceneObject, keepWorldPose: false);
        page.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        page.Transform.LocalScale = Vector3.One;
    }

    public void SetEventHandler(I_HandUIWindowEvents? handler)
    {
        if (handler is not null && m_eventCallbackHandler.IsAlive())
            Log.Error("I already had a handler, you should null me out first if that's what you want to do");
        m_eventCallbackHandler = handler;
    }

    public override void OnActivate()
    {
        base.OnActivate();
        BodyPartConfigChanged(m_bodyPartNode);
        Register();
    }

    public override void OnDeactivate()
    {
        base.OnDeactivate();
        Unregister();
        ResetToNoContextMenuAvailable();
    }

    protected override void OnDestroyed() => Unregister();

    /// <summary>Turns to a page. One that asks for a disc shows within the ring.</summary>
    public override bool ShowPage(I_UIPage? page)
    {
        if (m_titleText.OrNull() is { } title && title.HasVisibleText())
        {
            title.SetText("");
            title.SetActive(false);
        }
        m_frameYOffset = m_currentDiskRadius = 0;
        m_eventCallbackHandler.OrNull()?.OnBeforeShowPage(this);
        bool isShown = base.ShowPage(page);
        if (page is null)
            ClearPageDecorations();
        else if (page.GetActive())
            ShowFrames(page);
        return isShown && page is not null;
    }

    public virtual void BodyPartInputTypeChanged(BPNode node)
    {
        if (node != m_bodyPartNode)
            return;
        BPInputType inputType = BodyPartManager.Instance.GetBodyPartInputType(node);
        foreach (HandUIPage page in Pages.OfType<HandUIPage>())
            page.BodyPartInputTypeChanged(inputType);
    }

    public void SetContextMenuAvailable(Colour colour) => m_bodyPartCursor?.SetContextMenuAvailable(colour);
    public void ResetToNoContextMenuAvailable() => m_bodyPartCursor?.SetNoContextAvailable();

    public void DisplayFloatingText(string text) => FloatingTextManager.Instance.OrNull()?.Display(text, Transform.Position + new Vector3(0, 0.05f, 0));

    /// <summary>Shows a text over the hand's cursor, above the value and the arrows that may stand there.</summary>
    public void DisplayFloatingTextAtCursorLoc(string text)
    {
        if (m_bodyPartCursor is { } cursor)
            FloatingTextManager.Instance.OrNull()?.Display(text, cursor.GetGrabPosition() + new Vector3(0, k_aboveValue, 0));
        else
            DisplayFloatingText(text);
    }

    /// <summary>Shows a window beside the hand's cursor. Without a window, the one shown closes.</summary>
    /// <param name="target">What it belongs to.</param>
    public void ShowPopoutContextWindow(UIWindow3D? contextWindow, Transform? target)
    {
        if (contextWindow is null)
        {
            m_bodyPart.OrNull()?.ShowContextWindow(null, null);
            return;
        }
        m_bodyPart.OrNull()?.ShowContextWindow(contextWindow.SceneObject, target);
        // Below the window, whose middle is to be pressed.
        var foot = new Vector3(0, -contextWindow.GetRect().Height / 2 - UiStyle.k_betweenGroups, 0);
        FloatingTextManager.Instance.OrNull()?.Display(contextWindow.GetTitle(), contextWindow.Transform.ToWorldPoint(foot));
    }
}
