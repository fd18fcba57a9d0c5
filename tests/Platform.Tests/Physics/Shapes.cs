/*
 * Builds the objects and meshes that the physics tests put into a world. Box and Ball both go
 * through Place, which creates the object and sets its layer and position, and then add a collider
 * that gets its size in the callback. They return the collider, so a test reaches the object
 * through SceneObject and can add a rigid body to it. Ground makes a mesh only and puts nothing
 * into the world.
 */
using System.Numerics;
using Platform.Graphics;
using Platform.Physics;

namespace Platform.Tests.Physics;

/// <summary>Things to put into a scene, in one line each.</summary>
internal static class Shapes
{
    internal static BoxCollider Box(this World world, Vector3 position, Vector3 size, int layer = 0, SceneObject? parent = null)
    {
        SceneObject thing = Place(world, position, layer, parent);
        return thing.Add<BoxCollider>(box => box.Size = size);
    }

    internal static SphereCollider Ball(this World world, Vector3 position, float radius, int layer = 0)
    {
        SceneObject thing = Place(world, position, layer, null);
        return thing.Add<SphereCollider>(ball => ball.Radius = radius);
    }

    internal static SceneObject Place(this World world, Vector3 position, int layer = 0, SceneObject? parent = null)
    {
        SceneObject thing = world.CreateObject("thing", parent);
        thing.Layer = layer;
        thing.Transform.Position = position;
        return thing;
    }

    /// <summary>A flat square of (cells x cells x 2) triangles that faces up.</summary>
    internal static Mesh Ground(float size, int cells, Func<float, float, float>? height = null)
    {
        var vertices = new Vector3[(cells + 1) * (cells + 1)];
        for (int i = 0; i < vertices.Length; i++)
        {
            // The index runs along x first, then z, and the square is centred on the origin. With
            // size 4 and cells 2, vertex 5 has column 2 and row 1, which gives x = 2 and z = 0.
            // The row needs the integer division before the one by a float.
            float x = (i % (cells + 1) / (float)cells - 0.5f) * size, z = (i / (cells + 1) / (float)cells - 0.5f) * size;
            vertices[i] = new Vector3(x, height?.Invoke(x, z) ?? 0, z);
        }
        var indices = new List<int>();
        for (int row = 0; row < cells; row++)
            for (int column = 0; column < cells; column++)
            {
                // a and b lie on this row, c and d on the next one towards +z. The order a, c, b
                // gives a normal along +y, since z cross x is y; swapping two corners would turn
                // the triangle's face down.
                int a = row * (cells + 1) + column, b = a + 1, c = a + cells + 1, d = c + 1;
                indices.AddRange([a, c, b, b, c, d]);
            }
        return new Mesh("ground") { Vertices = vertices, SubMeshes = [[.. indices]] };
    }
}
