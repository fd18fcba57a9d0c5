using Brelun.Content.Cloud;
using Platform.Text;

namespace Brelun.Menus;

/// <summary>A small picture of an importable item, for grids. It grows under the pointer and says its name.</summary>
public partial class ImportPreviewCard : UIButton3D, I_GridDisplayItem
{
    /// <summary>Before its neighbours while it is larger than they are.</summary>
    private static readonly Vector3 s_before = new(0, 0, -UiStyle.k_popupLift / 2);

    [Authored] public SceneObject m_cardContainer = null!;

    private UIGridDisplay? m_myGrid;
    private bool m_didSetButtonText;

    public BrelunImport? Import { get; protected set; }

    public virtual void InitializeWith(BrelunImport anImport)
    {
        Import = anImport;
        Get<OptionsLender>()?.Withdraw();
    }

    public virtual void SetGridToCallback(UIGridDisplay? grid) => m_myGrid = grid;

    /// <summary>Its picture may still come.</summary>
    public virtual bool IsLoading() => false;

    public virtual void StopLoading() { }

    /// <summary>Looks chosen while the import window shows the same.</summary>
    public void SetIsShownInWindow(bool isShown)
    {
        UiAssets assets = World.Service<UiAssets>();
        m_myModel!.m_defaultMaterial = isShown ? assets.On : assets.Rest;
        m_myModel.SetStateMaterial();
    }

    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        base.OnPointerEnter(eventData);
        if (!m_didSetButtonText && Import is { title.Length: > 0 } import)
        {
            m_didSetButtonText = true;
            SetButtonText(import.title.AsLetters());
        }
        SetSize(Ui.k_cardGrowth, s_before);
    }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        bool isPulled = m_myModel!.GetClickedState();
        base.OnPointerExit(eventData);
        SetSize(1, Vector3.Zero);
        // The window beside says from where it can be pulled.
        if (isPulled)
            m_myGrid.OrNull()?.OnItemPressed(this);
    }

    public override void OnPointerClick(BodyPartPointerEventData eventData)
    {
        base.OnPointerClick(eventData);
        m_myGrid.OrNull()?.OnItemPressed(this);
    }

    private void SetSize(float size, Vector3 place)
    {
        m_cardContainer.Transform.LocalScale = new Vector3(size, size, 1);
        m_cardContainer.Transform.LocalPosition = place;
    }
}
