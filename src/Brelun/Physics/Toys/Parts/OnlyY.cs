namespace Brelun.Physics;

/// <summary>Takes height and turn from the object that it was below, but not its place.</summary>
[Agreed]
public sealed class OnlyY : Component
{
    private SceneObject? m_myparent;

    protected override void OnStart()
    {
        m_myparent = SceneObject.Parent;
        SceneObject.SetParent(SceneObject.Parent?.Parent);
    }

    protected override void OnLateFrame()
    {
        if (m_myparent.OrNull() is not { } parent)
            return;
        Transform.LocalPosition = new Vector3(0, parent.Transform.Position.Y, 0);
        Transform.Rotation = parent.Transform.Rotation;
    }
}
