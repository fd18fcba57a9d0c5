using System.Numerics;
using Platform.Graphics;

namespace Tests.Shared;

/// <summary>Upright sheets, each half as far from the next as the one before: made so that no division into halves of space ends soon.</summary>
public static class DeepMesh
{
    public static Mesh Make()
    {
        var places = new List<float>();
        float x = -1;
        for (int left = 3000; left > 4; x *= 0.49f)
            for (int many = left / 16 + 1; many > 0; many--, left--)
                places.Add(x);
        return new Mesh("sheets")
        {
            Vertices = [.. places.SelectMany(at => (Vector3[])[new(at, 0, 0), new(at, 0, 1), new(at, 1, 1), new(at, 1, 0)])],
            SubMeshes = [[.. places.SelectMany((_, i) => (int[])[4 * i, 4 * i + 1, 4 * i + 2, 4 * i, 4 * i + 2, 4 * i + 3])]],
        };
    }
}
