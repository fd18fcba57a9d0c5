namespace Brelun.Placing;

/// <summary>Among others a thing becomes smaller rather than to go far from where it is wanted.</summary>
internal sealed class Crowding(HeldThing thing)
{
    /// <summary>Metres that it goes farther rather than to vanish: something new, of which nobody has seen the size yet, and what was there before.</summary>
    private const float k_newShrinking = 0.2f, k_shrinking = 0.5f;

    /// <summary>Metres that it goes farther before it is less than half as large.</summary>
    private const float k_half = 0.5f, k_tiny = 0.06f;

    /// <summary>Part of it that may be outside the picture.</summary>
    private const float k_mayBeOutside = 0.1f;

    /// <summary>Parts of its size that it may have. Room on the table is looked for with every second one.</summary>
    internal static readonly float[] s_sizes = [1, 0.85f, 0.7f, 0.6f, 0.5f, 0.4f, 0.35f];

    /// <summary>The same for something new: models come much larger than toys.</summary>
    private static readonly float[] s_newSizes = [1, 0.7f, 0.5f, 0.35f, 0.25f, 0.18f], s_everySecond = [.. s_sizes.Where(static (_, i) => i % 2 == 0)];

    /// <summary>Metres for hiding all of another thing, or being hidden: it can be smaller instead.</summary>
    private const float k_hiding = 0.55f;

    private readonly Func<Vector3, float> m_hides = thing.FindWhatItHides(), m_hidden = thing.FindWhatHidesIt();

    /// <summary>Notes the part of its own size that a thing has. A size that it didn't get among others is its own.</summary>
    internal static float NotePart(Interactible thing)
    {
        const float same = 0.01f;
        float part = thing.m_currentScale / Dragging.FindOwnScale(thing);
        if (Array.Find(s_sizes, fit => MathF.Abs(part - fit) < same) is > 0 and var known)
            return known;
        thing.OwnScale = null;
        return 1;
    }

    /// <summary>The part of its size in which a thing finds the best place near to where its foot is meant; null if it finds none.</summary>
    /// <param name="find">Its place in a size, near to a wanted one, and what is wrong with that, in metres.</param>
    internal static (float Part, Vector3 Place)? Fit(HeldThing whole, Vector3 foot, Func<HeldThing, Vector3, (Vector3 Place, float Price)?> find, bool isNew = false)
    {
        ((float, Vector3)? best, float least) = (null, float.PositiveInfinity);
        foreach (float part in isNew ? s_newSizes : s_everySecond)
        {
            float shrinking = PriceOf(part, isNew);
            HeldThing thing = whole.Scaled(part);
            if (shrinking >= least)
                break;
            if (find(thing, foot - thing.ToFoot) is { } found && (found.Price == 0 && !isNew ? 0 : found.Price + shrinking) is var price && price < least)
                (best, least) = ((part, found.Place), price);
        }
        return best;
    }

    /// <summary>What it costs a thing to become smaller, in metres.</summary>
    internal static float PriceOf(float size, bool isNew = false) => (isNew ? k_newShrinking : k_shrinking) * (1 - size) + (size < k_half ? k_tiny : 0);

    /// <summary>What is wrong with a place beside or above another one, in metres.</summary>
    internal float PriceOf(Vector3 place, Vector3 wanted) => PriceOf(place, ((place - wanted) with { Y = 0 }).Length());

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
