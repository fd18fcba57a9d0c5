namespace Brelun.Placing;

/// <summary>Among others a thing is as large as it has room near where it is meant.</summary>
internal sealed partial class PuttingDown
{
    /// <summary>Puts a model whose size has just become known near to where its card was let go.</summary>
    internal static void PutNear(Interactible model, Vector3 size, Vector3 wanted)
    {
        var surroundings = new Surroundings();
        var whole = new HeldThing(model, model.Transform.Rotation, Vector3.Zero, [Bounds.FromSize(default, size)]);
        surroundings.LookFor(whole);
        if (FindRoomNear(surroundings, whole, surroundings.FindBelow(wanted) ?? wanted + whole.ToFoot) is not { } best)
            return;
        model.LocalScaleTo(best.Part * model.m_currentScale);
        model.LocalTranslateTo(GameUtils.WorldToStagePoint(best.Place));
    }

    /// <summary>Where something new has room near to where its foot is wanted, and in which part of its size; null if nowhere.</summary>
    internal static (float Part, Vector3 Place)? FindRoomNear(Surroundings surroundings, HeldThing whole, Vector3 foot)
    {
        const float near = 0.15f, mostOutside = 0.1f;
        return Crowding.Fit(whole, foot, FindPlace, isNew: true);

        (Vector3 Place, float Price)? FindPlace(HeldThing thing, Vector3 wanted)
        {
            var crowding = new Crowding(thing);
            return (surroundings.FindRest(thing, wanted, IsGood) ?? surroundings.FindRest(thing, wanted, Surroundings.IsInPicture)) is { } place
                ? (place, crowding.PriceOf(place, MathF.Max(FindWay(place) - near, 0))) : null;

            float FindWay(Vector3 place) => ((place - wanted) with { Y = 0 }).Length();
            bool IsGood(Vector3 place) => FindWay(place) < near
                && thing.FindPartOutside(place) < mostOutside && crowding.FindHidden(place) == 0;
        }
    }

    /// <summary>Gives a thing the size that it shall have, little by little.</summary>
    /// <returns>Whether it has that.</returns>
    private static bool Grow(Interactible thing, float scale, float? own)
    {
        if (thing.m_currentScale == scale)
            return true;
        thing.OwnScale = own;
        thing.LocalScaleTo(Dragging.EaseSize(thing.m_currentScale, scale, thing.World.Clock.Delta));
        return false;
    }
}
