using Platform.Text;

namespace Brelun.Menus;

/// <summary>A small picture of an importable item, for grids. It grows under the pointer and says its name.</summary>
public partial class ImportPreviewCard : UIButton3D, I_GridDisplayItem
{
    /// <summary>Where a large card stands: before its neighbours.</summary>
    private static readonly Vector3 s_before = new(0, 0, -UiStyle.k_popupLift / 2);

    [Authored] public SceneObject m_cardContainer = null!;

    /// <summary>How much a large card grows.</summary>
    private const float k_largeGrowth = 1.04f;

    private UIGridDisplay? m_myGrid;
    private bool m_didSetButtonText;

    /// <summary>Its size while nobody points at it, and under a pointer.</summary>
    private float m_size = 1, m_grownSize = Ui.k_cardGrowth;

    public BrelunImport? Import { get; protected set; }

    public virtual void InitializeWith(BrelunImport anImport)
    {
        Import = anImport;
        Get<OptionsLender>()?.Withdraw();
    }

    public virtual void SetGridToCallback(UIGridDisplay? grid)
    {
        m_myGrid = grid;
        m_size = grid?.CardSize ?? 1;
        m_grownSize = MathF.Max(Ui.k_cardGrowth, m_size * k_largeGrowth);
        m_highlightOffset = Ui.OffsetOfName(m_grownSize);
        SetSize(m_size, Vector3.Zero);
    }

    /// <summary>Whether its picture may still come.</summary>
    public virtual bool IsLoading() => false;

    public virtual void StopLoading() { }

    /// <summary>Makes the card look chosen while the import window shows the same.</summary>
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
        SetSize(m_grownSize, s_before);
    }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        bool isPulled = m_myModel!.GetClickedState();
        base.OnPointerExit(eventData);
        SetSize(m_size, Vector3.Zero);
        // The window beside says from where it can be pulled.
        if (isPulled)
            m_myGrid.OrNull()?.OnItemPressed(this);
    }

    public override void OnPointerDown(BodyPartPointerEventData eventData)
    {
        base.OnPointerDown(eventData);
        StartRoutine(WaitForPull(eventData.m_bodyPart));
    }

    /// <summary>Waits until a hand that presses the card pulls at it: then what the window beside shows comes along.</summary>
    private IEnumerator<float> WaitForPull(BPNode hand)
    {
        while (BodyPartManager.Instance.GetActionActive(hand, BPAction.Select))
        {
            yield return 0;
            if (PlayerManager.Instance.GetLocalPlayer()?.GetBodyPart(hand).OrNull()?.GetCursor().OrNull() is not { } cursor || !IsBeside(cursor))
                continue;
            UIInputManager.Instance.LeaveWidget(hand);
            UIManager.Instance.PullOutOfImportWindow(hand);
            yield break;
        }
    }

    /// <summary>Whether the pointer has gone off the card, farther than a click slips.</summary>
    private bool IsBeside(BodyPartCursor cursor)
    {
        const float slip = 1.5f;
        Vector3 origin = cursor.GetCursorOrigin(), direction = cursor.GetCursorDirection(), ahead = Transform.Forward;
        float distance = Vector3.Dot(Transform.Position - origin, ahead) / Vector3.Dot(direction, ahead);
        return Vector3.Distance(origin + direction * MathF.Max(distance, 0), Transform.Position) > slip * UiStyle.s_cardPicture.X * Transform.WorldScale.X;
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
