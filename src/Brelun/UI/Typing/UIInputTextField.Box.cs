using Platform.Text;

namespace Brelun.UI;

/// <summary>What is seen: the text in a box that grows with it. Both hang in a container that the keyboard carries.</summary>
public partial class UIInputTextField
{
    private const char k_maskCharacter = '•';

    private SceneObject m_detachableContainer = null!;
    private SceneObject m_inputBoxContainer = null!;
    private Vector3 m_backgroundPanelSize;
    private Vector3 m_hackInitialBoxPosition;
    private float m_textZOffset;

    protected SceneObject DetachableContainer => m_detachableContainer;

    public Transform GetDetachableInputContainer() => m_detachableContainer.Transform;

    public void TakeBackDetachableInputContainer(Transform container)
    {
        container.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        container.LocalScale = Vector3.One;
    }

    private void BuildContainers()
    {
        m_textZOffset = m_text.Transform.LocalPosition.Z;
        m_hackInitialBoxPosition = m_inputBox.Transform.LocalPosition;
        m_detachableContainer = World.CreateObject("DetachableContainer", SceneObject);
        m_inputBoxContainer = World.CreateObject("BoxContainer", m_detachableContainer);
        m_inputBoxContainer.Transform.LocalPosition = m_hackInitialBoxPosition;
        m_text.SceneObject.SetParent(m_detachableContainer);
        m_inputBox.SetParent(m_inputBoxContainer, keepWorldPose: false);
        m_inputBox.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        m_backgroundPanelSize = GameUtils.GetMeshBoundsIn(m_inputBoxContainer.Transform, m_inputBox).Size;
        float edge = m_backgroundPanelSize.X / 2 - m_edgePadding;
        m_text.Transform.LocalPosition = new Vector3(SideOfText * edge + m_textInset, 0, 0);
    }

    /// <summary>-1 for text that begins at the left edge, 1 for text that ends at the right one.</summary>
    private int SideOfText => m_text.m_alignment switch
    {
        TextJustify.Left => -1,
        TextJustify.Right => 1,
        _ => 0,
    };

    private void ShowValue()
    {
        bool isPlaceholder = !IsEditing && m_editingTextString.Length == 0;
        string shown = isPlaceholder ? m_emptyFieldText
            : m_isMasked ? new string(k_maskCharacter, m_editingTextString.Length)
            : m_editingTextString;
        m_text.m_frontColor = isPlaceholder ? UiStyle.s_dim : UiStyle.s_cream;
        m_text.SetText(IsEditing ? shown + "[]" : shown);
        Transform text = m_text.Transform;
        text.LocalScale = isPlaceholder ? new Vector3(1, 1, 0.25f) : Vector3.One;
        text.LocalPosition = text.LocalPosition with { Z = isPlaceholder ? 0 : m_textZOffset };
        AdjustBackgroundPanel();
    }

    /// <summary>The box never shrinks below its own size. It grows to the side that the text grows to.</summary>
    protected virtual void AdjustBackgroundPanel()
    {
        Bounds text = m_text.GetTextBoundsUnscaled();
        Vector3 needed = text.Size + new Vector3(m_textInset + 2 * m_edgePadding, 2 * m_edgePadding, 0);
        Vector3 growth = Vector3.Max(needed - m_backgroundPanelSize, Vector3.Zero) with { Z = 0 };
        Vector3 place = m_hackInitialBoxPosition;
        place.X -= SideOfText * growth.X / 2;
        if (growth.Y > 0)
            place.Y = text.Center.Y + m_text.Transform.LocalPosition.Y;
        m_inputBoxContainer.Transform.LocalPosition = place;
        m_inputBoxContainer.Transform.LocalScale = new Vector3(Ratio(growth.X, m_backgroundPanelSize.X), Ratio(growth.Y, m_backgroundPanelSize.Y), 1);

        static float Ratio(float growth, float size) => size > 0 ? 1 + growth / size : 1;
    }

    /// <summary>The x of the box's right edge, and how far the left one is from it.</summary>
    protected (float Center, float HalfWidth) BoxExtent()
    {
        Transform box = m_inputBoxContainer.Transform;
        return (box.LocalPosition.X, m_backgroundPanelSize.X * box.LocalScale.X / 2);
    }
}
