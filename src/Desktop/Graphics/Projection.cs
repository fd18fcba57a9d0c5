namespace Desktop.Graphics;

/// <summary>Matrices for OpenGL's clip space, whose depth runs from -1 to 1.</summary>
internal static class Projection
{
    internal static Matrix4x4 Of(Camera camera, float aspect)
    {
        float y = 1 / camera.HalfHeight;
        float depth = camera.Far - camera.Near;
        var project = new Matrix4x4(
            y / aspect, 0, 0, 0,
            0, y, 0, 0,
            0, 0, (camera.Far + camera.Near) / depth, 1,
            0, 0, -2 * camera.Far * camera.Near / depth, 0);
        return ViewFrom(camera.Transform.Position, camera.Transform.Rotation) * project;
    }

    /// <summary>
    /// Down the sun's rays on a level square. Depth is height, so level surfaces lie level in what the sun sees; it reaches
    /// from as far below the square as above it.
    /// </summary>
    internal static Matrix4x4 FromSun(Vector3 toSun, Vector3 center, float radius)
    {
        (float x, float z) = (-toSun.X / toSun.Y, -toSun.Z / toSun.Y);
        var alongRays = new Matrix4x4(
            1, 0, 0, 0,
            x, z, -1, 0,
            0, 1, 0, 0,
            0, 0, 0, 1);
        return Matrix4x4.CreateTranslation(-center) * alongRays * Matrix4x4.CreateScale(1 / radius, 1 / radius, 0.5f / radius);
    }

    private static Matrix4x4 ViewFrom(Vector3 position, Quaternion rotation) =>
        Matrix4x4.CreateTranslation(-position) * Matrix4x4.CreateFromQuaternion(rotation.Inverse());
}
