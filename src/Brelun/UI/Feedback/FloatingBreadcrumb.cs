/*
 * Moves its object in a straight line from start to end, then stops the particle systems below it
 * and destroys it k_timeToFade seconds later. InitializeWith must be called before the first
 * frame, or the remaining distance of zero ends the trail at once.
 */
namespace Brelun.UI;

/// <summary>A trail of specks from one point to another.</summary>
public sealed class FloatingBreadcrumb : Component
{
    private const float k_timeToFade = 0.05f;

    private float m_speed = 0.1f;
    private Vector3 m_direction;
    private float m_remainingDistance;
    private bool m_shuttingDown;

    public void InitializeWith(Vector3 start, Vector3 end, float speed, float scale)
    {
        // Equal points give no direction. The remaining distance stays zero, so the next frame
        // ends the trail.
        if (start == end)
        {
            Log.Error("Start and end positions were the same!");
            return;
        }
        Transform.Position = start;
        Transform.LocalScale *= scale;
        m_speed = MathF.Abs(speed);
        m_direction = Vector3.Normalize(end - start);
        m_remainingDistance = Vector3.Distance(start, end);
    }

    protected override void OnFrame()
    {
        if (m_remainingDistance > 0)
        {
            float step = m_speed * World.Clock.FrameDelta;
            Transform.Position += m_direction * step;
            m_remainingDistance -= step;
        }
        else if (!m_shuttingDown)
        {
            // OnFrame goes on until the object is gone; the flag lets the ending start just once.
            m_shuttingDown = true;
            foreach (ParticleSystem particles in SceneObject.GetAllBelow<ParticleSystem>())
                particles.Stop();
            After(k_timeToFade, SceneObject.Destroy);
        }
    }
}
