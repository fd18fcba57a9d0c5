/*
 * Times a 0.02 s world step with 50 small boxes on a wavy triangle mesh, and the same step while
 * the mesh's object carries a kinematic body. For each value of Triangles, SetUp makes a new
 * world, builds the mesh with Hills, adds the boxes and runs 100 steps before timing starts.
 * CleanUp disposes that world.
 */
using BenchmarkDotNet.Attributes;
using Platform.Graphics;
using Platform.Physics;

namespace Bench;

/// <summary>An engine step with 50 awake 3 cm boxes on a mesh of 2 x 2 m, and a toy's mesh taken in hand.</summary>
public class PhysicsDenseMesh
{
    private World m_world = null!;
    private SceneObject m_model = null!;

    [Params(10_000, 50_000)]
    public int Triangles { get; set; }

    [GlobalSetup]
    public void SetUp()
    {
        m_world = new World();
        m_world.Physics.SetLayersCollide(0, 0);
        m_world.Physics.SleepThreshold = 0;
        m_model = m_world.CreateObject("model");
        // Each cell gives two triangles, and the cast rounds down: 10,000 asks for 70 cells a side
        // and gets 9,800 triangles.
        m_model.Add<MeshCollider>(collider => collider.Mesh = Hills(2, (int)MathF.Sqrt(Triangles / 2f)));
        for (int i = 0; i < 50; i++)
        {
            SceneObject toy = m_world.CreateObject("toy");
            toy.Transform.Position = new Vector3(i % 7 * 0.2f - 0.6f, 0.1f, i / 7 * 0.2f - 0.6f);
            toy.Add<BoxCollider>(box => box.Size = new Vector3(0.03f));
            toy.Add<RigidBody>();
        }
        for (int i = 0; i < 100; i++)
            Step();
    }

    [GlobalCleanup]
    public void CleanUp() => m_world.Dispose();

    [Benchmark]
    public void Step() => m_world.Step(0.02f);

    [Benchmark]
    public void StepWhileTakenAndLetGo()
    {
        RigidBody held = m_model.Add<RigidBody>(body => body.IsKinematic = true);
        m_world.Step(0.02f);
        // Taking the body off again lets the next call add one to the same model.
        held.DestroyNow();
    }

    private static Mesh Hills(float size, int cells)
    {
        var vertices = new Vector3[(cells + 1) * (cells + 1)];
        for (int i = 0; i < vertices.Length; i++)
        {
            float x = (i % (cells + 1) / (float)cells - 0.5f) * size, z = (i / (cells + 1) / (float)cells - 0.5f) * size;
            vertices[i] = new Vector3(x, 0.02f * MathF.Sin(x * 5) * MathF.Sin(z * 5), z);
        }
        var corners = new List<int>();
        for (int row = 0; row < cells; row++)
            for (int column = 0; column < cells; column++)
            {
                // a and b lie on one row, c and d on the next. With 70 cells the first cell gives
                // (0, 71, 1) and (1, 71, 72), wound the same way.
                int a = row * (cells + 1) + column, b = a + 1, c = a + cells + 1, d = c + 1;
                corners.AddRange([a, c, b, b, c, d]);
            }
        return new Mesh("hills") { Vertices = vertices, SubMeshes = [[.. corners]] };
    }
}
