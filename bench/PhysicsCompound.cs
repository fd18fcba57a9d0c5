/*
 * Times one world step plus one downward ray against a kinematic body made of 216 convex mesh
 * parts. SetUp builds the parts once. Moved and Scaled then change the root's position or scale
 * and leave the step and the ray to Frame. They share m_frame, which rises before each use, so two
 * calls in a row never set the same value.
 */
using BenchmarkDotNet.Attributes;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Bench;

/// <summary>A held thing of many parts, as a finely cut voxel model, and a ray that looks for it.</summary>
[MemoryDiagnoser]
public class PhysicsCompound
{
    private const int k_parts = 216;

    private readonly World m_world = new();
    private SceneObject m_thing = null!;
    private int m_frame;

    [GlobalSetup]
    public void SetUp()
    {
        using World.Visit visit = m_world.Enter();
        m_world.Physics.SetLayersCollide(1, 1);
        m_thing = m_world.CreateObject("Thing");
        m_thing.Add<RigidBody>(body => body.IsKinematic = true);
        var random = new Random(1);
        for (int i = 0; i < k_parts; i++)
        {
            Vector3[] corners = [.. Enumerable.Range(0, 60).Select(_ => new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * 0.1f)];
            var mesh = new Mesh("Part") { Vertices = corners, SubMeshes = [[.. Enumerable.Range(0, corners.Length)]] };
            SceneObject part = m_world.CreateObject("Part", m_thing);
            part.Layer = 1;
            // Lays the parts on a 6 x 6 x 6 grid, 0.1 apart: i = 43 lands in cell (1, 1, 1).
            part.Transform.LocalPosition = new Vector3(i % 6, i / 6 % 6, i / 36) * 0.1f;
            part.Add<MeshCollider>(collider => (collider.Mesh, collider.IsConvex) = (mesh, true));
        }
    }

    [Benchmark]
    public bool Moved()
    {
        // The offset cycles from 0 to 0.099, so the thing never drifts away from the ray.
        m_thing.Transform.LocalPosition = new Vector3(++m_frame % 100 * 0.001f);
        return Frame();
    }

    [Benchmark]
    public bool Scaled()
    {
        m_thing.Transform.LocalScale = new Vector3(1 + ++m_frame % 100 * 0.001f);
        return Frame();
    }

    private bool Frame()
    {
        m_world.Step(1 / 72f);
        return m_world.Physics.Raycast(new Ray(new Vector3(0.3f, 9, 0.3f), -Vector3.UnitY), 20, out _);
    }
}
