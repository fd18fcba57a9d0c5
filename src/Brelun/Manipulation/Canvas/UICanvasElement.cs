namespace Brelun.Manipulation;

/// <summary>
/// What flat panels are made of. They answer to the same interfaces as the widgets of windows, as far as a flat panel can.
/// </summary>
public abstract class UICanvasElement : Component, I_UIElement
{
    /// <summary>Size in the element's own measure.</summary>
    [Authored(optional: true)] public Vector2? m_sizeDelta;

    private object? m_metadata1, m_metadata2;

    public virtual void SetActive(bool value) => SceneObject.SetActive(value);
    public bool GetActive() => SceneObject.IsActive;
    public SceneObject GetSceneObject() => SceneObject;
    public virtual void SetInteractionEnabled(bool isEnabled) => throw Unsupported(nameof(SetInteractionEnabled));

    public virtual Rect GetRect()
    {
        Vector3 place = Transform.Position;
        if (m_sizeDelta is { } size)
            return new Rect(place.X, place.Y, size.X * Transform.LocalScale.X, size.Y * Transform.LocalScale.X);
        Log.Error($"Cannot find rect transform for {GetType().Name.ToLowerInvariant()}");
        return default;
    }

    [Agreed]
    public void SetMetadata1(object? value) => m_metadata1 = value;
    [Agreed]
    public void SetMetadata2(object? value) => m_metadata2 = value;
    [Agreed]
    public object? GetMetadata1() => m_metadata1;
    [Agreed]
    public object? GetMetadata2() => m_metadata2;

    protected NotSupportedException Unsupported(string what) => new($"{GetType().Name} has no {what}");
}
