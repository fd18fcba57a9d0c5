/*
 * Each late frame gathers the rigid bodies, casts a ray down from each visible one that casts
 * shadows, and lays a flat disc where the ray meets the room close below it. The discs are pooled
 * in m_spots: Place fills them from the front and adds one when they run out, and those left over
 * are switched off. Darkness comes from a fixed row of materials, chosen by the gap between thing
 * and surface.
 */
namespace Brelun.Xr;

/// <summary>A soft dark spot under everything that stands on the room or nearly touches it.</summary>
public sealed class ContactSpots : Component
{
    private const float k_strength = 0.35f;
    /// <summary>
    /// Gap in metres at which a spot has faded out; it also bounds how far the ray looks below the
    /// thing.
    /// </summary>
    private const float k_highest = 0.08f;

    /// <summary>Steps of darkness, so that spots share few materials.</summary>
    private const int k_steps = 16;

    private const float k_largest = 0.6f;
    /// <summary>
    /// Lifts the disc off the surface, which would otherwise flicker through it at equal depth.
    /// </summary>
    private const float k_aboveSurface = 0.0008f;

    /// <summary>For a thing of one metre in radius: fades out a little beyond it.</summary>
    private static readonly Mesh s_spot = SoftDisc.Make("Spot", 20, (0.45f, 1f), (0.75f, 0.55f), (0.95f, 0.18f), (1.15f, 0f));

    /// <summary>
    /// One more than k_steps, since both ends count: step 0 is clear, step 8 has an alpha of 0.175
    /// and step 16 the full 0.35.
    /// </summary>
    private static readonly Material[] s_materials = [.. Enumerable.Range(0, k_steps + 1).Select(step =>
        new Material(Shading.Unlit, Colour.Hex("#2A1C14").WithAlpha(k_strength * step / k_steps)) { IsTransparent = true, DrawOrder = 2510 })];

    private readonly List<RigidBody> m_bodies = [];
    private readonly List<MeshRenderer> m_spots = [];

    protected override void OnLateFrame()
    {
        m_bodies.Clear();
        World.FindAll(m_bodies);
        int count = 0;
        // The count moves on only when Place succeeds, so a thing that is too high or too large
        // leaves its number to the next one.
        foreach (RigidBody body in m_bodies)
            if (body.SceneObject.GetBelow<MeshRenderer>() is { CastsShadows: true, IsEnabled: true, Mesh: { } mesh } look)
                if (Place(count, look.Transform, mesh.Bounds))
                    count++;
        for (int i = count; i < m_spots.Count; i++)
            m_spots[i].IsEnabled = false;
    }

    /// <summary>Whether the thing is near enough to what is below it.</summary>
    private bool Place(int number, Transform thing, Bounds box)
    {
        Matrix4x4 toWorld = thing.ToWorld;
        Vector3 middle = Vector3.Transform(box.Center, toWorld);
        Vector3 x = Vector3.TransformNormal(new Vector3(box.Extents.X, 0, 0), toWorld);
        Vector3 y = Vector3.TransformNormal(new Vector3(0, box.Extents.Y, 0), toWorld);
        Vector3 z = Vector3.TransformNormal(new Vector3(0, 0, box.Extents.Z), toWorld);
        // Half the height of the box as it is turned now. A box with half sides of 0.1, tilted by
        // 45 degrees about z, gives 0.071 + 0.071 = 0.141.
        float halfHeight = MathF.Abs(x.Y) + MathF.Abs(y.Y) + MathF.Abs(z.Y);
        if (halfHeight > k_largest || !World.Physics.Raycast(new Ray(middle, -Vector3.UnitY), halfHeight + k_highest, out RayHit hit, Layers.k_room, triggers: false))
            return false;

        // The side that lies flattest gives the direction, whatever the thing stands on.
        (Vector3 length, Vector3 width) = MathF.Abs(y.Y) >= MathF.Max(MathF.Abs(x.Y), MathF.Abs(z.Y)) ? (z, x)
            : MathF.Abs(x.Y) > MathF.Abs(z.Y) ? (y, z) : (y, x);
        // The ray starts in the middle, so half the height is taken off. With a distance of 0.14
        // and a half height of 0.1 the gap is 0.04, height is 0.5 and the material is number 8.
        // The clamp keeps the index in range when the surface reaches into the box.
        float height = Scalar.Clamp01((hit.Distance - halfHeight) / k_highest);
        MeshRenderer spot = number < m_spots.Count ? m_spots[number] : AddSpot();
        spot.IsEnabled = true;
        spot.Material = s_materials[(int)MathF.Round((1 - height) * k_steps)];
        // Only the horizontal part counts, as the disc lies flat; a tilted thing thus gets a
        // shorter spot.
        length.Y = width.Y = 0;
        // Normalizing a vector of no length would give a rotation that is not a number.
        if (length.LengthSquared() < 1e-8f)
            length = Vector3.UnitZ * 0.001f;
        spot.Transform.Position = hit.Point + Vector3.UnitY * k_aboveSurface;
        spot.Transform.Rotation = Rotation.LookRotation(Vector3.Normalize(length));
        // The disc is made for a radius of one metre, so half the sides of the thing serve
        // directly as its scale.
        spot.Transform.LocalScale = new Vector3(width.Length(), 1, length.Length());
        return true;
    }

    private MeshRenderer AddSpot()
    {
        MeshRenderer spot = World.CreateObject("Spot", SceneObject).Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = s_spot;
            renderer.CastsShadows = false;
        });
        m_spots.Add(spot);
        return spot;
    }
}
