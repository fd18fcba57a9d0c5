using Brelun.Xr;
using Platform.Graphics;

namespace Brelun.Tests.Xr;

public sealed class GloveTests
{
    [Fact]
    public void Its_surfaces_look_outwards()
    {
        foreach (Mesh mesh in GloveMeshes.Bones.ToArray().OfType<Mesh>().Append(GloveMeshes.Palm(false)).Append(GloveMeshes.Palm(true)))
        {
            double volume = 0;
            foreach (int[] part in mesh.SubMeshes)
                for (int i = 0; i < part.Length; i += 3)
                    volume += Vector3.Dot(mesh.Vertices[part[i]], Vector3.Cross(mesh.Vertices[part[i + 1]], mesh.Vertices[part[i + 2]])) / 6;
            Assert.True(volume > 0, $"{mesh.Name}: {volume}");
        }
    }
}
