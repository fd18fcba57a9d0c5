using Brelun.Physics;

namespace Brelun.Sharing;

/// <summary>A wall that slides to its place and pushes what is in its way.</summary>
public sealed class StageWall : Component, I_SeenThrough
{
    private const float k_closeEnough = 0.05f;

    private TempRigidbody? m_myRigidBody;
    private Vector3 m_targetPos;

    /// <summary>The upright face that is seen.</summary>
    internal Transform m_side = null!;
    internal Transform? m_bottom;

    /// <summary>Metres a second at which the wall slides to its place.</summary>
    public float m_lerpSpeed = 15;

    protected override void OnCreated() => IsEnabled = false;

    public void MoveTo(Vector3 stageRelativePos, bool instantly)
    {
        if (instantly)
        {
            Transform.LocalPosition = stageRelativePos;
            return;
        }
        m_targetPos = stageRelativePos;
        m_myRigidBody = Get<TempRigidbody>() ?? SceneObject.Add<TempRigidbody>();
        IsEnabled = true;
    }

    public void DisableMyself()
    {
        m_myRigidBody.OrNull()?.DestroyYourself();
        m_myRigidBody = null;
        IsEnabled = false;
    }

    protected override void OnFrame()
    {
        Vector3 target = GameUtils.StageToWorldPoint(m_targetPos);
        bool hasBody = m_myRigidBody.IsAlive();
        if (hasBody && Vector3.Distance(Transform.Position, target) > k_closeEnough)
        {
            m_myRigidBody!.MovePosition(Transform.Position.MoveTowards(target, m_lerpSpeed * World.Clock.Delta));
            return;
        }
        if (!hasBody)
            Log.Error($"{SceneObject.Name} moves without a rigid body");
        DisableMyself();
        Transform.LocalPosition = m_targetPos;
    }
}
