/*
 * Shows a likeness of the field's box and text in the form while UnfoldedKeys is not null, and
 * hides it otherwise. ShowStandIn makes it when first needed, keeps it in m_standIn and afterwards
 * only renews its text and line limits.
 */
using Platform.Text;

namespace Brelun.UI;

/// <summary>While text and box are at the keys, their place in the form goes on showing the text.</summary>
public partial class UIInputTextField
{
    private SceneObject? m_standIn;

    private void ShowStandIn(string text)
    {
        bool isAway = UnfoldedKeys is not null;
        m_standIn.OrNull()?.SetActive(isAway);
        if (!isAway)
            return;
        m_standIn = m_standIn.OrNull() ?? MakeStandIn();
        UIText3D letters = m_standIn.GetBelow<UIText3D>(inactiveToo: true)!;
        (letters.m_lineWidth, letters.m_mostLines) = (LettersWidth(m_boxSize.X), Math.Max(m_linesAtRest, 1));
        letters.SetText(text);
    }

    private SceneObject MakeStandIn()
    {
        UiAssets assets = World.Service<UiAssets>();
        SceneObject made = World.CreateObject("Stand-in", SceneObject);
        made.Add<MeshRenderer>(box =>
        {
            (box.Mesh, box.Material, box.CastsShadows) = (assets.MeshOf(UiStyle.Field(m_boxSize)), assets.Field, false);
        });
        UIText3D letters = World.CreateObject("Text", made).Add<UIText3D>();
        m_text.Clone(letters);
        bool isLeft = letters.m_alignment == TextJustify.Left;
        // X counts from the middle of the box: with a width of 0.2, a padding of 0.005 and no
        // inset, left-aligned text starts at -0.095.
        letters.Transform.LocalPosition = new Vector3(isLeft ? m_edgePadding + m_textInset - m_boxSize.X / 2 : 0, 0, m_textZOffset);
        return made;
    }
}
