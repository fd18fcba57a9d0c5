namespace Brelun.Placing;

/// <summary>A picture is as large as it can be seen from here: larger on a far wall than on the table, and smaller on a shelf.</summary>
internal sealed partial class Dragging
{
    /// <summary>The distance for which a picture has the size with which it was taken; 0 for all else.</summary>
    private float m_sizedFor;

    /// <summary>It hung on a wall when it was taken, and not near, or was made smaller to stand between two boards.</summary>
    private bool m_hung;

    /// <summary>Its size, as a part of what it was then, or would have been without a board above it.</summary>
    private float m_shrunk;

    /// <summary>How many times as large it becomes at most where it is put farther away.</summary>
    private const float k_mostGrown = 4;

    /// <summary>Part of its size that nobody sees on its way, and by which it still changes near its goal.</summary>
    private const float k_same = 0.01f, k_nearlySame = 0.1f;

    /// <summary>How fast its size changes: in a second it would be e to the power of this as large.</summary>
    private const float k_growing = 12;

    /// <summary>Notes how large a picture is where it is taken.</summary>
    private void NoteSize(in HeldThing held)
    {
        (m_sizedFor, m_shrunk, m_roof) = (held is { IsFlat: true, GoesFar: true, IsNew: false } ? MathF.Max(m_depth, k_nearby) : 0, 1, null);
        if (!IsFromAfar)
        {
            m_hung = false;
            return;
        }
        Interactible picture = held.Interactible;
        bool stands = Stands(held), isOnBoard = stands && IsBelowBoard(held);
        // Between two boards, and on the side of the shelf, it is smaller than it would like to be, also when it came straight there.
        if (isOnBoard && picture.OwnScale is null)
            picture.OwnScale = picture.m_currentScale * MathF.Max(m_sizedFor / k_nearby * FindUsualSize(held.Parts[0].Size), 1);
        bool isSqueezed = picture.m_currentScale < (1 - k_same) * picture.OwnScale && (!stands || isOnBoard);
        m_hung = !stands || isSqueezed;
        if (isSqueezed)
            m_shrunk = picture.m_currentScale / picture.OwnScale!.Value;
        else if (m_hung)
            picture.OwnScale = null;
    }

    private static bool IsBelowBoard(in HeldThing held) =>
        MeetsRoom(held.SceneObject.World.Physics, held.SceneObject.Transform.Position + held.FindBox().Center, Vector3.UnitY, k_highestRoof, out _);

    private bool IsFromAfar => m_sizedFor > k_nearby;

    /// <summary>Gives a picture the size that it has where it is now, and holds it as it belongs there.</summary>
    private HeldThing Hold(in HandInput input, in HeldThing held, bool hangs)
    {
        if (m_mayBeSmaller)
            return FitAmongOthers(input, held);
        if (hangs || m_rest is not null)
            return HoldAnew(input, held, hangs ? FindDepthInRoom(input, held) : null);
        // Also in the air it would fill the picture before the eyes.
        return IsFromAfar && FitToDistance(input, held, wall: null) ? HeldThing.Find(input.Tracker, m_parts)!.Value : held;
    }

    /// <summary>
    /// On the wall a picture is large enough to be seen from here. On the table it would hide all else: it seems no larger there, down to its
    /// usual size, and has its own one on the wall again. On a shelf it fits between the boards.
    /// </summary>
    /// <returns>Whether it has changed.</returns>
    private bool FitToDistance(in HandInput input, in HeldThing held, float? wall)
    {
        if (m_sizedFor == 0 || !m_isStirred)
            return false;
        Interactible picture = held.Interactible;
        float away = Vector3.Dot(picture.Transform.Position - held.Offset - input.Head.Position, input.Head.Forward), wanted;
        bool isThere = away > (1 - k_same) * wall;
        if (wall is { } goal)
        {
            float there = FindSizeOnWall(input, held, goal);
            // On its way it would for a moment be as large before the eyes as it shall be on the wall, or as small there as on the table.
            wanted = isThere ? there : there < m_shrunk ? MathF.Min(there * goal / away, m_shrunk) : MathF.Max(there * away / goal, m_shrunk);
        }
        else
        {
            wanted = FindSizeOnGround(held, away);
            if (IsFromAfar && wanted < 1)
                picture.OwnScale ??= picture.m_currentScale / m_shrunk;
        }
        if (m_roof / held.Parts[0].Size.Y * m_shrunk is { } highest && highest < wanted)
        {
            picture.OwnScale ??= picture.m_currentScale / m_shrunk * (IsFromAfar ? 1 : m_goal / m_sizedFor);
            wanted = highest;
        }
        // At its place on the ground it would go to and fro between two of them, in each as large as is right for the other.
        bool hasCome = wall is null && m_restingTime > k_pause && !m_isLetGo && MathF.Abs(m_goal - m_depth) < k_nearlySame * m_depth;
        if (wanted == m_shrunk || !isThere && MathF.Abs(wanted - m_shrunk) < (hasCome ? k_nearlySame : k_same) * m_shrunk)
            return false;
        // From between two boards it may become six times as large.
        float next = EaseSize(m_shrunk, wanted, input.Delta);
        IsSettling |= m_isLetGo && next != wanted && m_settlingTime < k_longestSettling;
        wanted = next;
        input.Tracker!.GrowInHand(wanted / m_shrunk);
        m_shrunk = wanted;
        return true;
    }

    /// <summary>How large a thing is one frame later that shall have another size.</summary>
    internal static float EaseSize(float from, float to, float delta)
    {
        float step = MathF.Exp(k_growing * delta);
        return Math.Clamp(to, from / step, from * step);
    }

    private float FindSizeOnWall(in HandInput input, in HeldThing held, float away) => m_hung ? 1
        : MathF.Max(held.Interactible.OwnScale / held.Interactible.m_currentScale * m_shrunk ?? (FindWall(input) is not null ? away / m_sizedFor : 1), 1);

    private float FindSizeOnGround(in HeldThing held, float away)
    {
        float usual = MathF.Min(FindUsualSize(held.Parts[0].Size / m_shrunk), 1);
        // From the wall it is as large there as from the table.
        return m_hung ? Math.Clamp(usual * away / k_nearby, usual, 1)
            : IsFromAfar ? Math.Clamp(away / m_sizedFor, usual, k_mostGrown) : MathF.Max(away / m_sizedFor, 1);
    }

    /// <summary>How many times as large as a picture one of the usual size is.</summary>
    private static float FindUsualSize(Vector3 size) => GameManager.Instance.GetDefaultImageSize() / MathF.Max(size.X, size.Y);

    /// <summary>Where the thing would come to rest, and as large as it will be there.</summary>
    private (HeldThing There, Landing? Landing) FindLandingInSize(in HandInput input, in HeldThing held, bool isPassing)
    {
        if (FindLandingOnBoard(input, held, isPassing) is { } onBoard)
            return onBoard;
        if (m_sizedFor == 0)
            return FindLandingAmongOthers(input, held, isPassing);
        float away = FindDepthInRoom(input, held);
        HeldThing there = FitTo(input, held, away, stands: false);
        Landing? landing = FindLandingInSight(input, there, isPassing);
        // It may have found room elsewhere, as on the table, where it is smaller.
        if (landing is { IsGround: true } found && MathF.Abs(found.Distance / away - 1) > k_same && FitTo(input, held, found.Distance, stands: true) is var fitting
            && MathF.Abs(fitting.Parts[0].Size.Y / there.Parts[0].Size.Y - 1) > k_same)
        {
            there = fitting;
            landing = FindLandingInSight(input, there, isPassing);
        }
        return (there, landing);
    }

    /// <summary>How far away the thing shall be. Where it has no room at the mouse it comes elsewhere, and is as large as there.</summary>
    private (float Depth, Vector3 Shift) ChoosePlaceInSize(in HandInput input, Landing? landing, in HeldThing held, ref HeldThing there, bool isPassing)
    {
        Vector3? chosen = m_rest;
        (float depth, Vector3 shift) = ChoosePlace(input, landing, there, isPassing);
        if (m_sizedFor == 0 || m_roof is not null || HangsThere(landing, held))
            return (depth, shift);
        HeldThing fitting = FitTo(input, held, depth, stands: m_rest is not null);
        if (MathF.Abs(fitting.Parts[0].Size.X / there.Parts[0].Size.X - 1) < k_same)
            return (depth, shift);
        // In another size its foot comes to the same ground.
        if (landing is { } place)
            landing = place with { Shift = place.Shift + there.Offset + there.ToFoot - fitting.Offset - fitting.ToFoot };
        if (m_rest != chosen)
            m_rest = null;
        there = fitting;
        return ChoosePlace(input, landing, there, isPassing);
    }

    /// <summary>A picture as large as it will be at a distance: else it would look for another place while it grows on its way.</summary>
    /// <param name="stands">It hangs on no wall there, though the mouse may point at one.</param>
    private HeldThing FitTo(in HandInput input, in HeldThing held, float away, bool stands)
    {
        if (m_sizedFor == 0 || !m_isStirred || away > HandControls.k_farthest)
            return held;
        bool hangs = !stands && FindWall(input) is not null;
        float growth = MathF.Min(hangs ? FindSizeOnWall(input, held, away) : FindSizeOnGround(held, away), k_mostGrown) / m_shrunk;
        return MathF.Abs(growth - 1) < (hangs ? k_same : k_nearlySame) ? held : held.Scaled(growth);
    }
}
