namespace Brelun.Manipulation;

/// <summary>What the touchpad page shows for one of its modes. The face of the other mode lies below it.</summary>
public sealed partial class HandUIPageGrabbingTouchpadLayer : Component
{
    /// <summary>Deflection from which on an arrow shows.</summary>
    private const float k_leastDeflection = 0.3f;

    /// <summary>How deep the lower layer lies.</summary>
    [Authored(optional: true)] public float m_layerHeight = 0.00571f;

    /// <summary>The arrows on the disc, and those at the held thing.</summary>
    [Authored] public HandUIPageGrabIconIndicator m_iconIndicator = null!;

    [Authored(optional: true)] public HandUIPageGrabIconIndicator? m_cursorIconIndicator;

    /// <summary>Parts that turn as the thing does; without them nothing shows that it turns.</summary>
    [Authored(optional: true)] public Transform? m_iconRotationContainer, m_cursorIconRotationContainer;

    /// <summary>Texts in the middle of the disc while no arrow shows.</summary>
    [Authored(optional: true)] public UIText3D? m_mainButtonDynamicText, m_mainButtonStaticText;

    /// <summary>A hint while the touchpad is not touched.</summary>
    [Authored] public UIText3D m_tooltipText = null!;

    /// <summary>Shows only while the layer is on top.</summary>
    [Authored] public SceneObject m_extrasForLayerUp = null!;

    private bool m_isOnTop;
    private string? m_cursorText;

    public void SetControllingBodypart(BPNode node)
    {
        BodyPartInputTypeChanged(BodyPartManager.Instance.GetBodyPartInputType(node));
        if (node != BPNode.LeftHand)
            return;
        Transform hint = m_tooltipText.Transform;
        hint.LocalPosition *= new Vector3(-1, 1, 1);
        hint.LocalEuler *= new Vector3(1, -1, -1);
    }

    public void BodyPartInputTypeChanged(BPInputType inputType) => m_tooltipText.SetText(inputType == BPInputType.Hand
        ? UIManager.Instance.GetMoveCHUITooltipHandTracking()
        : UIManager.Instance.GetMoveCHUITooltipMotionController());

    public void SetTouchpadActive(bool isTouched)
    {
        if (m_isOnTop)
            m_tooltipText.SetActive(!isTouched);
    }

    public void SetToTopLayer()
    {
        m_isOnTop = true;
        Transform.LocalPosition = Vector3.Zero;
        m_extrasForLayerUp.SetActive(true);
        ShowTexts(true);
    }

    public void SetToBottomLayer()
    {
        m_isOnTop = false;
        Transform.LocalPosition = new Vector3(0, -m_layerHeight, 0);
        m_tooltipText.SetActive(false);
        m_cursorText = null;
        SetIconState(false, false, false, false);
        m_extrasForLayerUp.SetActive(false);
        ShowTexts(false);
    }

    /// <summary>Sets the text at the cursor and in the middle; null for none at the cursor.</summary>
    public void ShowText(string? text)
    {
        m_cursorText = text;
        if (text is not null)
            m_mainButtonDynamicText.OrNull()?.SetText(text);
    }

    /// <param name="text">Null for none.</param>
    /// <param name="direction">Only its larger part counts.</param>
    public void SetTransforming(string? text, Vector2 direction, BodyPartCursor cursor)
    {
        if (!m_isOnTop)
            return;
        m_cursorIconIndicator.OrNull()?.PlaceAt(cursor);
        direction = MathF.Abs(direction.X) > MathF.Abs(direction.Y) ? direction with { Y = 0 } : direction with { X = 0 };
        bool canTurn = m_iconRotationContainer is not null && m_cursorIconRotationContainer is not null;
        bool right = canTurn && direction.X >= k_leastDeflection, left = canTurn && direction.X < -k_leastDeflection;
        if (right || left)
        {
            Quaternion turn = Rotation.AngleAxis(-direction.X * World.Clock.Delta * GameManager.m_interactibleRotationSpeed, Vector3.UnitY);
            m_iconRotationContainer!.LocalRotation *= turn;
            m_cursorIconRotationContainer!.LocalRotation *= turn;
        }
        ShowText(text);
        SetIconState(direction.Y >= k_leastDeflection, direction.Y < -k_leastDeflection, left, right);
        ShowTexts(MathF.Abs(direction.X + direction.Y) < k_leastDeflection);
    }

    public void SetNotTransforming()
    {
        if (!m_isOnTop)
            return;
        SetIconState(false, false, false, false);
        ShowTexts(true);
    }

    private void SetIconState(bool top, bool bottom, bool left, bool right)
    {
        m_iconIndicator.SetState(top, bottom, left, right, null);
        bool isActive = top || bottom || left || right;
        m_cursorIconIndicator.OrNull()?.SetState(top, bottom, left, right, isActive ? m_cursorText : null);
    }

    private void ShowTexts(bool areShown)
    {
        m_mainButtonDynamicText.OrNull()?.SetActive(areShown);
        m_mainButtonStaticText.OrNull()?.SetActive(areShown);
    }
}
