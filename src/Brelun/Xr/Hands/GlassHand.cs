namespace Brelun.Xr;

/// <summary>Turns the user's own hand beside it to glass while it covers a thing and touches none.</summary>
public sealed class GlassHand : Component
{
    private const float k_halfWidth = 0.042f, k_radius = 0.03f, k_farthestThing = 5;
    private const int k_things = 1 << Layers.StaticObj | 1 << Layers.DynamicObj;

    /// <summary>Places along the hand that are tried, from the fingertip to the wrist and on to the end of the cuff.</summary>
    private static readonly float[] s_places = [0.2f, 0.6f, 1, 1.3f];

    private readonly Collider?[] m_touched = new Collider?[1];
    private HandModel m_hand = null!;

    protected override void OnCreated() => m_hand = Get<HandModel>()!;

    protected override void OnLateFrame()
    {
        Vector3 tip = m_hand.Fingertip, wrist = Transform.Position;
        m_hand.BlendToGlass(Covers(tip, wrist) && !Touches(tip, wrist), World.Clock.FrameDelta);
    }

    private bool Covers(Vector3 tip, Vector3 wrist)
    {
        if (!GameCamera.main.IsAlive())
            return false;
        Vector3 eye = GameCamera.main.Transform.Position;
        foreach (float place in s_places)
        {
            Vector3 covering = tip + (wrist - tip) * place;
            if (World.Physics.SphereCast(new Ray(covering, (covering - eye).NormalisedOrZero()), k_halfWidth, k_farthestThing, out _, k_things))
                return true;
        }
        return false;
    }

    private bool Touches(Vector3 tip, Vector3 wrist) => World.Physics.OverlapCapsule(tip, wrist, k_radius, m_touched, k_things) > 0;
}
