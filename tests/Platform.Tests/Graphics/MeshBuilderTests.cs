/*
 * Checks that MeshBuilder appends a finished mesh behind vertices it already has, and fills in
 * what that mesh lacks.
 */
using System.Numerics;
using Platform.Graphics;
using Platform.Maths;

namespace Platform.Tests.Graphics;

public sealed class MeshBuilderTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_mesh_is_taken_over_with_colours_and_a_picture_or_without(bool isPainted)
    {
        var mesh = new Mesh { Vertices = [Vector3.Zero, Vector3.UnitY, Vector3.UnitX], Normals = [.. Enumerable.Repeat(-Vector3.UnitZ, 3)], SubMeshes = [[0, 1, 2]] };
        if (isPainted)
            (mesh.Colours, mesh.TexturePoints) = ([.. Enumerable.Repeat(new Colour32(1, 2, 3, 4), 3)], [Vector2.One, Vector2.UnitX, Vector2.UnitY]);
        var builder = new MeshBuilder();
        // This vertex takes index 0, so the triangle 0, 1, 2 of the added mesh must become 1, 2,
        // 3.
        builder.AddVertex(Vector3.One, Vector3.UnitY);
        builder.Add(mesh);
        Mesh made = builder.ToMesh();
        Assert.Equal([1, 2, 3], made.SubMeshes[0]);
        Assert.Equal(mesh.Vertices, made.Vertices[1..]);
        // An unpainted mesh gets white and zero texture points, so that each vertex still has its
        // entry in both lists.
        Assert.Equal(isPainted ? mesh.Colours[0] : Colour32.White, made.Colours[^1]);
        Assert.Equal(isPainted ? Vector2.UnitY : default, made.TexturePoints[^1]);
    }
}
