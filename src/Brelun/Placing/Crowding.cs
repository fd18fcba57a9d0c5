namespace Brelun.Placing;

/// <summary>Among others a thing becomes smaller rather than to go far from where it is wanted.</summary>
internal sealed class Crowding(HeldThing thing)
{
    /// <summary>Metres that it goes farther rather than to vanish.</summary>
    private const float k_shrinking = 0.5f;

    /// <summary>Metres that a toy goes farther before it becomes smaller at all.</summary>
    private const float k_toy = 0.05f;

    /// <summary>Metres that it goes farther before it is less than half as large.</summary>
    private const float k_half = 0.5f, k_tiny = 0.06f;

    /// <summary>Part of it that may be outside the picture.</summary>
    private const float k_mayBeOutside = 0.1f;

    /// <summary>Parts of its size that it may have. Room on the table is looked for with every second one.</summary>
    internal static readonly float[] s_sizes = [1, 0.85f, 0.7f, 0.6f, 0.5f, 0.4f, 0.35f];

    /// <summary>Metres for hiding all of another thing, or being hidden: it can be smaller instead.</summary>
    private const float k_hiding = 0.55f;

    private readonly Func<Vector3, float> m_hides = thing.FindWhatItHides(), m_hidden = thing.FindWhatHidesIt();

    /// <summary>What it costs a thing to become smaller, in metres.</summary>
    internal static float PriceOf(in HeldThing thing, float size) => k_shrinking * (1 - size) + (thing.Falls && size < 1 ? k_toy : 0) + (size < k_half ? k_tiny : 0);

    /// <summary>What is wrong with a place, in metres.</summary>
    /// <param name="way">From where it is wanted.</param>
    internal float PriceOf(Vector3 place, float way) =>
        way + FindHidden(place) + MathF.Max(thing.FindPartOutside(place) - k_mayBeOutside, 0)
        + PlacePrice.OfHidden(thing.CountHidden(place)) + PlacePrice.OfBeingBehind(thing, place, m_hidden(place));

    /// <summary>Metres for what a thing hides there, or others of it. What stands on another one hides some of that.</summary>
    internal float FindHidden(Vector3 place)
    {
        const float gap = 0.01f;
        return Dragging.MeetsRoom(thing.SceneObject.World.Physics, place + thing.ToFoot + Vector3.UnitY * gap, -Vector3.UnitY, 2 * gap, out _)
            ? k_hiding * MathF.Max(MathF.Max(m_hides(place), m_hidden(place)) - PlacePrice.k_mayHide, 0) : 0;
    }
}
