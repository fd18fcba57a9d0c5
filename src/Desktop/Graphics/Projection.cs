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

    /// <summary>Straight down the sun's rays on a sphere.</summary>
    internal static Matrix4x4 FromSun(Vector3 toSun, Vector3 center, float radius) =>
        ViewFrom(center, Rotation.LookRotation(-toSun)) * Matrix4x4.CreateScale(1 / radius);

    private static Matrix4x4 ViewFrom(Vector3 position, Quaternion rotation) =>
        Matrix4x4.CreateTranslation(-position) * Matrix4x4.CreateFromQuaternion(rotation.Inverse());
}
