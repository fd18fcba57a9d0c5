using Brelun.Physics;
using Platform.Graphics;

namespace Brelun.Tests.Physics;

public class GravityFieldTests : RoomTest
{
    private readonly World m_world;
    private readonly PhysicsComponent m_planet;

    public GravityFieldTests()
    {
        m_world = Start();
        In(m_world, Brick.AddToCatalogue);
        In(m_world, () => PhysicsManager.Instance.SetGravityMagnitude(0));
        m_planet = In(m_world, () => Brick.Spawn(new Vector3(0, 50, 0)));
        Run(0.2f);
        In(m_world, () => m_planet.SetIsFrozen(true));
    }

    private PhysicsComponent AddMoon(Vector3 place)
    {
        PhysicsComponent moon = In(m_world, () => Brick.Spawn(new Vector3(0, 50, 0) + place));
        Run(0.2f);
        return moon;
    }

    /// <summary>Field, its falloff, whether it repels, where the other brick is, and the acceleration that it gets there.</summary>
    public static TheoryData<ForceField_Type, ForceField_Force_Type, bool, Vector3, Vector3> Places => new()
    {
        { ForceField_Type.SPHERE, ForceField_Force_Type.SQUARED, false, new(0.5f, 0, 0), new(-0.675f, 0, 0) },
        { ForceField_Type.SPHERE, ForceField_Force_Type.CONSTANT, false, new(0, 0.9f, 0), new(0, -0.9f, 0) },
        { ForceField_Type.SPHERE, ForceField_Force_Type.SQUARED, true, new(0.5f, 0, 0), new(0.675f, 0, 0) },
        { ForceField_Type.SPHERE, ForceField_Force_Type.CONSTANT, false, new(1.01f, 0, 0), default },
        // The cube is 10 cm thick, so the plane lies 5 cm below its middle and the field reaches 1.1 m from there.
        { ForceField_Type.FLAT, ForceField_Force_Type.SQUARED, false, new(0, 0.5f, 0), new(0, -0.675f, 0) },
        { ForceField_Type.FLAT, ForceField_Force_Type.CONSTANT, true, new(0, 0.5f, 0), new(0, 0.9f, 0) },
        { ForceField_Type.FLAT, ForceField_Force_Type.CONSTANT, false, new(0.5f, 0.5f, 0), default },
    };

    [Theory]
    [MemberData(nameof(Places))]
    public void Bodies_inside_are_pulled(ForceField_Type type, ForceField_Force_Type force, bool repels, Vector3 place, Vector3 expected)
    {
        PhysicsComponent moon = AddMoon(place);
        In(m_world, () =>
        {
            m_planet.SetGravitationStrength(0.9f);
            m_planet.SetGravitationalFieldForceType(force);
            m_planet.SetIsAntigravityField(repels);
            m_planet.SetGravitationalFieldType(type);
        });
        Run(0.1f);
        Assert.True(Vector3.Distance(expected, moon.GetGravity()) < 0.02f, $"{moon.GetGravity()} instead of {expected}");
        Run(0.3f);
        Assert.Equal(expected != default, !moon.IsSleeping() && moon.GetVelocity().Length() > 0.1f);

        In(m_world, () => m_planet.SetGravitationalFieldType(ForceField_Type.NONE));
        Run(0.1f);
        Assert.Null(m_planet.Get<ForceField>());
        Assert.Equal(0, moon.GetGravity().Length());
    }

    [Fact]
    public void Bodies_inside_can_be_braked()
    {
        PhysicsComponent moon = AddMoon(new Vector3(0.5f, 0, 0));
        In(m_world, () =>
        {
            m_planet.SetGravitationStrength(0);
            m_planet.SetGravitationDrag(2);
            m_planet.SetGravitationalFieldType(ForceField_Type.SPHERE);
            moon.SetUnscaledDrag(0);
        });
        Run(0.1f);
        In(m_world, () => moon.SetVelocity_FixedUpdate(new Vector3(0, 0.5f, 0)));
        Run(0.5f);
        Assert.Equal(0.5f * MathF.Exp(-1), moon.GetVelocity().Y, 0.02f);
    }

    [Fact]
    public void Its_reach_is_shown_as_long_as_it_is_wanted()
    {
        In(m_world, () =>
        {
            m_planet.SetShowGravitationalField(true);
            m_planet.SetGravitationalFieldType(ForceField_Type.SPHERE);
        });
        Run(0.1f);
        ForceFieldVisual sphere = Assert.Single(m_world.FindAll<ForceFieldVisual>());
        Assert.Equal((m_planet.SceneObject, new Vector3(2)), (sphere.SceneObject.Parent, sphere.Transform.LocalScale));
        Material? pulls = sphere.Get<Renderer>()!.Material;
        In(m_world, () => m_planet.SetIsAntigravityField(true));
        Run(0.1f);
        Assert.NotSame(pulls, sphere.Get<Renderer>()!.Material);

        In(m_world, () => m_planet.SetGravitationalFieldType(ForceField_Type.FLAT));
        Run(0.1f);
        Vector3 box = Assert.Single(m_world.FindAll<ForceFieldVisual>()).Transform.LocalScale;
        Assert.True(Vector3.Distance(new Vector3(0.1f, 1.1f, 0.1f), box) < 0.01f, $"{box}");
        In(m_world, () => m_planet.SetGravitationalFieldType(ForceField_Type.NONE));
        Run(0.1f);
        Assert.Empty(m_world.FindAll<ForceFieldVisual>());
    }
}
