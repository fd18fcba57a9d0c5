/*
 * Unpacks eight packed colours at once into float lanes, blends or adjusts them, and packs them
 * again. From or All makes the lanes, Towards and Adjusted return new ones, and ToColours ends the
 * chain. Channels may leave 0..1 in between, as ToColours is where they are clamped. Red sits in
 * the lowest byte and alpha in the highest, both when unpacking and when packing.
 */
using System.Runtime.Intrinsics;

namespace Brelun.VoxelEngine;

/// <summary>Eight colours side by side, 0..1 each, so that one instruction works on all of them.</summary>
internal readonly struct ColourLanes(Vector256<float> r, Vector256<float> g, Vector256<float> b, Vector256<float> a)
{
    internal static ColourLanes From(Vector256<uint> colours)
    {
        return new ColourLanes(Channel(colours), Channel(colours >> 8), Channel(colours >> 16), Channel(colours >> 24));

        static Vector256<float> Channel(Vector256<uint> shifted) =>
            Vector256.ConvertToSingle((shifted & Vector256.Create(0xFFu)).AsInt32()) * (1 / 255f);
    }

    /// <summary>Rounds halves to even.</summary>
    internal Vector256<uint> ToColours()
    {
        return Byte(r) | Byte(g) << 8 | Byte(b) << 16 | Byte(a) << 24;

        static Vector256<uint> Byte(Vector256<float> channel)
        {
            // Has to come before the mask, which keeps just the low eight bits: 256 would wrap to
            // 0.
            Vector256<float> clamped = Vector256.Min(Vector256.Max(channel, Vector256<float>.Zero), Vector256<float>.One);
            return (clamped * 255 + Vector256.Create(ColourMath.k_toWhole)).AsUInt32() & Vector256.Create(0xFFu);
        }
    }

    /// <summary>Blends each lane with another colour, by a part of its own.</summary>
    internal ColourLanes Towards(in ColourLanes other, Vector256<float> parts)
    {
        parts = Vector256.Min(Vector256.Max(parts, Vector256<float>.Zero), Vector256<float>.One);
        return new ColourLanes(r + (other.R - r) * parts, g + (other.G - g) * parts, b + (other.B - b) * parts, a + (other.A - a) * parts);
    }

    internal static ColourLanes All(Vector4 colour) =>
        new(Vector256.Create(colour.X), Vector256.Create(colour.Y), Vector256.Create(colour.Z), Vector256.Create(colour.W));

    private Vector256<float> R => r;
    private Vector256<float> G => g;
    private Vector256<float> B => b;
    private Vector256<float> A => a;

    /// <summary>Multiplies brightness and saturation, turns the hue by a part of the circle, and makes them opaque.</summary>
    internal ColourLanes Adjusted(float brightness, float saturation, float hue)
    {
        // Value is the largest channel, range its distance from the smallest.
        Vector256<float> value = Vector256.Max(r, Vector256.Max(g, b)), range = value - Vector256.Min(r, Vector256.Min(g, b));
        // Greys have no hue, any will do.
        Vector256<float> scale = Vector256<float>.One / Vector256.Max(range, Vector256.Create(1e-9f));
        // The hue in sixths of the circle: red lies at 0, green at 2, blue at 4. It may be
        // negative here, Channel wraps it.
        Vector256<float> sixths = Vector256.ConditionalSelect(
            Vector256.Equals(value, r), (g - b) * scale,
            Vector256.ConditionalSelect(Vector256.Equals(value, g), (b - r) * scale + Vector256.Create(2f), (r - g) * scale + Vector256.Create(4f)));
        sixths += Vector256.Create(hue * 6);
        value *= brightness;
        // The smallest channel is value - range, so brightness must scale both, but saturation the
        // range alone.
        range *= brightness * saturation;
        return new ColourLanes(Channel(5), Channel(3), Channel(1), Vector256<float>.One);

        // For pure red sixths is 0: starts 5, 3 and 1 give shares -1, 1 and 1, so red keeps the
        // full value while green and blue lose the whole range. Turned by a hue of 1/3, sixths is
        // 2 and green keeps it instead.
        Vector256<float> Channel(float start)
        {
            Vector256<float> at = sixths + Vector256.Create(start);
            // Floor rather than truncation, so that negative hues wrap into the circle too.
            at -= Vector256.Floor(at * (1 / 6f)) * 6;
            Vector256<float> share = Vector256.Min(at, Vector256.Create(4f) - at);
            return value - range * Vector256.Min(Vector256.Max(share, Vector256<float>.Zero), Vector256<float>.One);
        }
    }
}
