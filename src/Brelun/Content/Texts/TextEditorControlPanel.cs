namespace Brelun.Content;

/// <summary>The window of <see cref="TextEditorService"/>. The text in the room follows every key and every step of a slider.</summary>
public sealed partial class TextEditorControlPanel : UIWindow3D
{
    private TextEditorService? m_owner;

    public void SetOwner(TextEditorService owner) => m_owner = owner;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_colliderWidget.EnableBallCollider(false);
    }

    protected override void OnFrame()
    {
        if (m_owner.OrNull() is { } owner)
            m_laserPointer.PointAt(owner.GetNearestPoint(m_laserPointer.Transform.Position));
    }

    /// <summary>Shows the text as it is.</summary>
    public void RefreshUI()
    {
        if (m_owner.OrNull() is not { } owner)
            return;
        m_textInputField.SetTextString(owner.GetText());
        m_sizeSlider.SetValueVisual(owner.GetSize());
        m_depthSlider.SetValueVisual(owner.GetDepth());
        m_fontToggleGroup.SetToggleVisualByIndex(owner.GetFontId());
        m_frontColorPicker.SetColor(owner.GetFrontColor());
        m_sideColorPicker.SetColor(owner.GetSideColor());
        RefreshFontName();
        m_colliderWidget.SetCollisionModeVisual(owner.GetCollisionMode());
        m_materialWidget.SetSelectedMaterialIndex(owner.GetMaterial());
    }

    public void RefreshFontName() => m_fontText.SetText(TextService.Instance.GetFontName(m_fontToggleGroup.GetActiveToggleIndex()) + "<br>font");

    /// <summary>What moves can't have the exact collider.</summary>
    public void TextHasPhysics(bool hasPhysics) => m_colliderWidget.EnableExactCollider(!hasPhysics);

    public void ShouldShowLaserPointer(bool isShown) => m_laserPointer.SceneObject.SetActive(isShown);

    /// <summary>
    /// The place for a new text, beside the window. Upright, and otherwise turned as the view is: there rows of letters
    /// don't slant.
    /// </summary>
    public Transform GetNewItemSpawnTransform()
    {
        Transform place = m_newItemSpawnTransform.Transform;
        place.Rotation = Rotation.LookRotation(GameCamera.main.Transform.Forward with { Y = 0 });
        return place;
    }

    [Agreed]
    public Beacon? GetDragHandleBeacon() => Get<InteractibleWindowDragHandle>()?.GetBeacon();

    /// <summary>Lets the next keys be for the text.</summary>
    internal void BeginTyping() => UIManager.Instance.ConnectKeyboardTo(m_textInputField);

    internal void EndTyping() => m_textInputField.DisconnectKeyboard();

    private void OnTextChanged() => m_owner!.SetText(m_textInputField.GetTextString());
    private void OnSizeChanged() => m_owner!.SetSize(m_sizeSlider.GetValue());
    private void OnDepthChanged() => m_owner!.SetDepth(m_depthSlider.GetValue());
    private void OnFrontColorPicked() => m_owner!.SetFrontColor(m_frontColorPicker.GetColor());
    private void OnSideColorPicked() => m_owner!.SetSideColor(m_sideColorPicker.GetColor());
    private void OnMaterialPicked() => m_owner!.SetMaterial(m_materialWidget.GetSelectedMaterialIndex());

    private void OnFontPicked()
    {
        m_owner!.SetFont(m_fontToggleGroup.GetActiveToggleIndex());
        RefreshFontName();
    }

    private void OnColliderPicked()
    {
        m_owner!.ChangeCollisionMode(m_colliderWidget.GetCollisionModeBrelun());
        m_colliderWidget.WarnOfExactCollider();
    }
}
