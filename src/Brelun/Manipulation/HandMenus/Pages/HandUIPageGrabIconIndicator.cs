namespace Brelun.Manipulation;

/// <summary>Arrows that show what the hand menu does to the held thing, on the disc or at the thing itself.</summary>
public sealed partial class HandUIPageGrabIconIndicator : Component
{
    /// <summary>Metres that the arrows stand before the thing, towards the eyes: it would hide them.</summary>
    private const float k_before = 0.15f;

    [Authored(optional: true)] public SceneObject? m_topIcon, m_bottomIcon, m_leftIcon, m_rightIcon;

    /// <summary>Shows with any of the arrows.</summary>
    [Authored(optional: true)] public SceneObject? m_iconBase;

    [Authored(optional: true)] public UIText3D? m_textLabel;

    /// <summary>The label grows with its distance from the eyes.</summary>
    [Authored(optional: true)] public bool m_autoAdjustTextSize = true;

    /// <param name="textToShow">Null for no label.</param>
    public void SetState(bool top, bool bottom, bool left, bool right, string? textToShow)
    {
        m_topIcon.OrNull()?.SetActive(top);
        m_bottomIcon.OrNull()?.SetActive(bottom);
        m_leftIcon.OrNull()?.SetActive(left);
        m_rightIcon.OrNull()?.SetActive(right);
        m_iconBase.OrNull()?.SetActive(top && m_topIcon.IsAlive() || bottom && m_bottomIcon.IsAlive() || left && m_leftIcon.IsAlive() || right && m_rightIcon.IsAlive());
        if (m_textLabel.OrNull() is not { } label)
            return;
        label.SetActive(textToShow is not null);
        if (textToShow is null)
            return;
        label.SetText(textToShow);
        if (!m_autoAdjustTextSize)
            return;
        float distance = Vector3.Distance(GameCamera.main.Transform.Position, label.Transform.Position);
        label.Transform.LocalScale = new Vector3(distance > 1 ? distance : distance > 0 ? MathF.Sqrt(distance) : 1);
    }

    /// <summary>Puts the arrows at the end of a pointer, facing along it. They have their own size there, also while the menu is small.</summary>
    public void PlaceAt(BodyPartCursor cursor)
    {
        Vector3 place = cursor.GetGrabPosition().MoveTowards(GameCamera.main.Transform.Position, k_before);
        Transform.SetPose(place, Rotation.LookRotation(cursor.GetCursorDirection(), cursor.GetCursorUp()));
        Transform.LocalScale /= Transform.WorldScale / UIManager.Instance.GetParentUITransformScale();
    }
}
