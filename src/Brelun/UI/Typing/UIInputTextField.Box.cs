using Platform.Text;

namespace Brelun.UI;

/// <summary>
/// What is seen: the text in a box that grows with it. Both hang in a container that unfolded keys carry while they
/// serve the field; there the box is as wide as the keyboard's place for it.
/// </summary>
public partial class UIInputTextField
{
    private const char k_maskCharacter = '•';

    /// <summary>What a field shows that can't be used and has no value. An empty one would look as if it were missing.</summary>
    private const string k_noValue = "-";

    /// <summary>Boxes grow by so much at a time, so that few shapes are needed.</summary>
    private const float k_growth = 0.004f;

    private SceneObject m_detachableContainer = null!;
    private float m_textZOffset;

    /// <summary>Middle and size of the box as it is shown.</summary>
    protected Rect ShownBox { get; private set; }

    protected SceneObject DetachableContainer => m_detachableContainer;

    /// <summary>Width that the box leaves to other parts in the keyboard's place.</summary>
    protected virtual float WidthBesides => 0;

    public Transform GetDetachableInputContainer() => m_detachableContainer.Transform;

    public void TakeBackDetachableInputContainer(Transform container)
    {
        container.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        container.LocalScale = Vector3.One;
    }

    /// <summary>Sets the width. The left edge stays where it is.</summary>
    public void SetWidth(float width)
    {
        InitializeOnDemand();
        Transform.LocalPosition += new Vector3((width - m_boxSize.X) / 2, 0, 0);
        m_boxSize.X = width;
        ShowValue();
    }

    private UIKeyboard? UnfoldedKeys => m_connectedKeyboard.OrNull() is { IsFolded: false } keyboard ? keyboard : null;

    /// <summary>Width of the box, unless a longer text widens it.</summary>
    private float OwnWidth => UnfoldedKeys is { } keyboard ? keyboard.InputWidth - WidthBesides : m_boxSize.X;

    /// <summary>At the keys there is room for one line.</summary>
    private int OwnLines => UnfoldedKeys is null ? m_linesAtRest : 1;

    private float OwnHeight => UnfoldedKeys is null ? m_boxSize.Y : UiStyle.k_widgetHeight;

    private float FoldedKeysWidth => IsEditing && UnfoldedKeys is null ? UIKeyboard.k_foldedWidth : 0;

    private float LettersWidth(float boxWidth) => boxWidth - m_textInset - 2 * m_edgePadding;

    private void BuildContainer()
    {
        m_detachableContainer = World.CreateObject("DetachableContainer", SceneObject);
        m_textZOffset = m_text.Transform.LocalPosition.Z;
        m_text.SceneObject.SetParent(m_detachableContainer);
        m_inputBox.SetParent(m_detachableContainer);
    }

    /// <summary>What shows before anything is typed.</summary>
    internal void SetEmptyText(string text)
    {
        m_emptyFieldText = text;
        ShowValue();
    }

    private void ShowValue()
    {
        bool isPlaceholder = !IsEditing && m_editingTextString.Length == 0;
        ShowDemand();
        string shown = !isPlaceholder ? ShownOf(m_editingTextString) : LooksOff && m_emptyFieldText.Length == 0 ? k_noValue : m_emptyFieldText;
        m_text.SetColour(isPlaceholder || (LooksOff && !m_keepsColour) ? UiStyle.s_dim : UiStyle.s_cream);
        m_text.m_mostLines = IsEditing ? 0 : m_linesAtRest;
        m_text.m_lineWidth = m_linesAtRest > 0 ? LettersWidth(m_boxSize.X) : 0;
        m_text.m_typingWidth = IsEditing ? LettersWidth(OwnWidth) - FoldedKeysWidth : 0;
        m_text.m_typingLines = OwnLines;
        if (IsEditing && !m_isSelected)
            m_text.ShowTyped(ShownOf(TextBefore), ShownOf(TextAfter));
        else
            m_text.ShowAtRest(shown);
        ShowStandIn(shown);
        m_text.Transform.LocalScale = isPlaceholder ? new Vector3(1, 1, 0.25f) : Vector3.One;
        AdjustBackgroundPanel(isPlaceholder ? 0 : m_textZOffset);
        ShowSelection();
    }

    private string ShownOf(string text) => m_isMasked ? new string(k_maskCharacter, text.Length) : m_holdsMarkup ? text : text.AsLetters();

    /// <summary>
    /// The box never becomes smaller than its own size, and grows to where the text goes on. While one types it stays as
    /// it is, and the text moves.
    /// </summary>
    protected virtual void AdjustBackgroundPanel(float textZ)
    {
        Bounds text = m_text.GetTextBoundsUnscaled();
        float width = OwnWidth;
        Vector2 growth = IsEditing ? default : new Vector2(
            Growth(text.Size.X + m_textInset + 2 * m_edgePadding - width),
            Growth(text.Size.Y + 2 * m_edgePadding - OwnHeight));
        int side = m_text.m_alignment switch
        {
            TextJustify.Left => -1,
            TextJustify.Right => 1,
            _ => 0,
        };
        float middle = -side * growth.X / 2;
        ShowBox(new Rect(middle, 0, width + growth.X, OwnHeight + growth.Y));
        m_connectedKeyboard.OrNull()?.PlaceUnfoldButton(width / 2);
        float edge = (width + growth.X) / 2 - m_edgePadding;
        float besides = FoldedKeysWidth * (side + 1) / 2;
        m_text.Transform.LocalPosition = new Vector3(middle + side * edge + m_textInset - besides, FreeLines * TextStyle.k_linePitch * m_text.m_size / 2, textZ);

        static float Growth(float missing) => missing > 0 ? MathF.Ceiling(missing / k_growth) * k_growth : 0;
    }

    /// <summary>Lines without text: it begins in the uppermost one.</summary>
    private int FreeLines => OwnLines > 1 ? OwnLines - TextService.Instance.Measure(m_text).Lines : 0;

    private void ShowBox(Rect box)
    {
        if (box == ShownBox)
            return;
        ShownBox = box;
        var size = new Vector2(box.Width, box.Height);
        m_inputBox.Transform.LocalPosition = new Vector3(box.X, box.Y, 0);
        m_inputBox.Get<MeshRenderer>()!.Mesh = World.Service<UiAssets>().MeshOf(UiStyle.Field(size));
        if (m_inputBox.Get<BoxCollider>() is { } collider)
            collider.Size = new Vector3(size, collider.Size.Z);
        if (m_icon.IsAlive())
            m_icon.Transform.LocalPosition = new Vector3(-size.X / 2 + UiStyle.k_iconInset + UiStyle.k_smallIcon / 2, 0, 0);
    }
}
