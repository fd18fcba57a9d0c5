using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>A convex collider as a part of a solid body. The shape behind it may serve many parts.</summary>
internal sealed class SolidPart : TransformedShape
{
    private readonly float m_radius;

    internal SolidPart(Collider collider, RigidBodyShape shape, Vector3 place, Quaternion turn)
        : base((shape as TransformedShape)?.OriginalShape ?? shape, place.ToUnits(), Stretched(shape, turn))
    {
        Layer = collider.SceneObject.Layer;
        Place = place;
        Turn = turn;
        shape.CalculateBoundingBox(JQuaternion.Identity, default, out JBoundingBox box);
        Vector3 size = (box.Max - box.Min).ToMetres();
        Thickness = MathF.Min(size.X, MathF.Min(size.Y, size.Z));
        m_radius = size.Length() / 2;
        BallRadius = shape is SphereShape ball ? ball.Radius : 0;
    }

    /// <summary>The stretch and turn of a shape in one, because the solver asks for corners all the time.</summary>
    private static JMatrix Stretched(RigidBodyShape shape, Quaternion turn)
    {
        var matrix = JMatrix.CreateFromQuaternion(turn.ToJitter());
        return shape is TransformedShape stretched ? matrix * stretched.Transformation : matrix;
    }

    internal int Layer { get; }

    /// <summary>Where it is in the body's object, in metres, and how it is turned there.</summary>
    internal Vector3 Place { get; }

    internal Quaternion Turn { get; }
    internal float Thickness { get; }

    /// <summary>Radius of a ball in solver units; 0 for what is no ball.</summary>
    internal float BallRadius { get; }

    internal float ReachFrom(Vector3 center) => Vector3.Distance(Place, center) + m_radius;

    /// <summary>Puts the part to its place about the centre of mass, in which the solver's bodies have their origin.</summary>
    internal void Shift(Vector3 center) => Translation = (Place - center).ToUnits();

    /// <summary>Volume, its middle and the tensor, all about the object's origin.</summary>
    internal void Measure(out JSymmetricMatrix inertia, out JVector middle, out float volume)
    {
        JVector shifted = Translation;
        Translation = Place.ToUnits();
        CalculateMassInertia(out inertia, out middle, out volume);
        Translation = shifted;
    }
}
