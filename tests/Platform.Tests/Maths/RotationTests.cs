/*
 * Checks the conventions of Rotation: angles in degrees, Z as forward, Y as up. FromEuler and
 * ToEuler have to undo each other, and LookRotation has to turn Z to a given direction.
 */
using System.Numerics;
using Platform.Maths;

namespace Platform.Tests.Maths;

public class RotationTests
{
    /// <summary>
    /// Turning about Y by 90 brings Z to X. Turning about X by 270 raises it, so positive pitch
    /// looks down.
    /// </summary>
    [Theory]
    [InlineData(0, 90, 0, "+x")]
    [InlineData(270, 0, 0, "+y")]
    [InlineData(0, 180, 0, "-z")]
    public void Forward_turns_the_left_handed_way(float x, float y, float z, string axis)
    {
        Vector3 unit = axis[1] switch { 'x' => Vector3.UnitX, 'y' => Vector3.UnitY, _ => Vector3.UnitZ };
        Close(axis[0] == '-' ? -unit : unit, Rotation.FromEuler(x, y, z).Rotate(Vector3.UnitZ));
    }

    [Fact]
    public void Euler_angles_come_back_as_the_same_rotation()
    {
        var random = new Random(3);
        for (int i = 0; i < 1000; i++)
        {
            // Straight up yaw and roll are one, and close to it they nearly are.
            float pitch = i % 3 == 0 ? 90 + (i % 100 - 50) * 0.01f : random.NextSingle() * 360;
            // A third of the pitches lie between 89.5 and 90.49, the others anywhere.
            Quaternion q = Rotation.FromEuler(pitch, random.NextSingle() * 360, random.NextSingle() * 360);
            Vector3 euler = q.ToEuler();
            // Compares rotations instead of angles, since different angles can stand for the same
            // rotation.
            Assert.True(q.AngleTo(Rotation.FromEuler(euler)) < 0.1f, $"{euler}");
            Assert.InRange(MathF.Min(euler.X, MathF.Min(euler.Y, euler.Z)), 0, 360);
        }
    }

    [Fact]
    public void Look_rotation_brings_forward_and_up_where_they_belong()
    {
        Vector3 forward = Vector3.Normalize(new Vector3(1, -2, 0.5f));
        Quaternion q = Rotation.LookRotation(forward, Vector3.UnitY);
        Close(forward, q.Rotate(Vector3.UnitZ));
        // Forward isn't at right angles to up, so up can't be met exactly. It has to point
        // upwards, with the X axis level.
        Assert.True(q.Rotate(Vector3.UnitY).Y > 0);
        Assert.Equal(0, q.Rotate(Vector3.UnitX).Y, 5);
        // No direction gives no turn, and straight up still works, though it leaves the roll open.
        Assert.Equal(Quaternion.Identity, Rotation.LookRotation(Vector3.Zero));
        Close(Vector3.UnitY, Rotation.LookRotation(Vector3.UnitY).Rotate(Vector3.UnitZ));
    }

    private static void Close(Vector3 expected, Vector3 actual) => Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{expected} {actual}");
}
