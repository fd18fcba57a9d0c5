using Jitter2.Collision;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>
/// Tells the solver where balls touch what they are deep in. It finds its way out of a round shape step by step, which takes long there, and the longer the
/// larger they are. From the middle of a ball it is one step.
/// </summary>
internal static class DeepBalls
{
    /// <summary>How deep a ball has to be in something, as a part of its radius. What only lies against it is left to the solver.</summary>
    private const float k_deep = 0.02f;

    /// <summary>Tells the solver where they touch, if one is a ball deep in the other.</summary>
    [AnyThread]
    internal static bool Touch(SolidPart a, SolidPart b)
    {
        if (a.BallRadius == 0 && b.BallRadius == 0 || JBoundingBox.Disjoint(a.WorldBoundingBox, b.WorldBoundingBox))
            return false;
        Solid first = a.RigidBody!, second = b.RigidBody!;
        if (first == second || first.MotionType != MotionType.Dynamic && second.MotionType != MotionType.Dynamic)
            return false;
        // As the solver orders them.
        if (a.ShapeId > b.ShapeId)
            (a, b, first, second) = (b, a, second, first);
        bool isFirst = a.BallRadius > 0;
        (SolidPart ball, SolidPart other) = isFirst ? (a, b) : (b, a);
        JVector middle = MiddleOf(ball);
        if (!FindSurface(middle, other, out JVector surface, out JVector way, out float distance) || distance > ball.BallRadius * (1 - k_deep))
            return false;
        JVector onBall = middle + way * ball.BallRadius;
        if (isFirst)
            first.World.RegisterContact(a.ShapeId, b.ShapeId, first, second, onBall, surface, way);
        else
            first.World.RegisterContact(a.ShapeId, b.ShapeId, first, second, surface, onBall, -way);
        return true;
    }

    /// <param name="way">From the point towards the other, also from inside.</param>
    /// <param name="distance">Negative inside.</param>
    private static bool FindSurface(JVector point, SolidPart other, out JVector surface, out JVector way, out float distance)
    {
        if (other.BallRadius > 0)
        {
            JVector between = MiddleOf(other) - point;
            float length = between.Length();
            way = length > 0 ? between * (1 / length) : JVector.UnitY;
            distance = length - other.BallRadius;
            surface = point + way * distance;
            return true;
        }
        Solid body = other.RigidBody!;
        (JQuaternion turn, JVector place) = (body.Orientation, body.Position);
        if (NarrowPhase.Distance(default(Point), other, JQuaternion.Identity, turn, point, place, out _, out surface, out way, out distance))
            return distance > 0;
        bool isInside = NarrowPhase.MprEpa(default(Point), other, JQuaternion.Identity, turn, point, place, out _, out surface, out way, out distance);
        distance = -distance;
        return isInside;
    }

    private static JVector MiddleOf(SolidPart ball) => ball.RigidBody!.Position + JVector.Transform(ball.Translation, ball.RigidBody.Orientation);

    private readonly struct Point : ISupportMappable
    {
        public void SupportMap(in JVector direction, out JVector result) => result = default;

        public void GetCenter(out JVector point) => point = default;
    }
}
