using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>
/// What others remove, empty or change by more than half, while one is in a room with them, lies in one scene of the inventory
/// as it was before, beside all that still stands.
/// </summary>
internal sealed class LostThings
{
    /// <summary>Bytes kept of what people made who are gone: somebody could come and go for ever. Each thing counts as so many, too.</summary>
    private const long k_mostOfOthers = 32 << 20, k_sizeOfThing = 32 << 10;

    /// <summary>Seconds between two scenes of lost things: whoever clears more often fills no more places of the inventory.</summary>
    private const double k_timeBetweenScenes = 180;

    /// <summary>Seconds after which large bytes have come, which follow the word that there are others.</summary>
    private const double k_longestWay = 60;

    /// <summary>Seconds in which a scene comes that somebody else puts back, with its large bytes.</summary>
    private const double k_timeToCome = 15;

    /// <summary>Seconds after a clearing in which the scene can come back as if nobody had cleared it.</summary>
    private const double k_timeToRegret = 30;

    /// <summary>Each thing as its people left it, by its view. Null for what others have spoilt, and for what lies in the inventory.</summary>
    private readonly Dictionary<int, SceneCopy.Thing?> m_known = [];

    /// <summary>When others last found something in a thing that was in no copy yet, by its view. For ever where all of it is kept, and about to go.</summary>
    private readonly Dictionary<int, double> m_rescued = [];

    /// <summary>Of the scene that stands here.</summary>
    private readonly List<SceneCopy.Thing> m_lost = [];

    /// <summary>Of those that stood here before, and were cleared.</summary>
    private List<SceneCopy.Thing> m_lostBefore = [];

    /// <summary>
    /// What the local user made in a room that ended, and somebody else has put back in a new one: he may have changed it meanwhile. There
    /// it has other views.
    /// </summary>
    private List<SceneCopy.Thing> m_awaited = [];

    /// <summary>Whether something that was lost isn't on the disk yet.</summary>
    private bool m_hasMore;

    private long m_ofOthers;
    private double m_compared;

    /// <summary>When all that stood here was compared after the user came back: until then the others told of it anew.</summary>
    private double m_settled = double.NegativeInfinity;
    private bool m_isSettling;

    private double m_cameBack;
    private double m_cleared = double.PositiveInfinity;

    /// <summary>Where the lost things lie, and since when: somebody may have put another scene there.</summary>
    private (string Name, string Where, DateTime? Written)? m_place;

    /// <summary>The scene that stands here was loaded from there.</summary>
    private bool IsOnTable => m_place is { } place && GameManager.Instance.GetStage()?.State.SavedName == place.Name;

    private static Handiwork Works => World.Current.Service<Handiwork>();

    /// <summary>Notes a thing that others are about to change or remove. What the local user has done there since the last copy would be in none.</summary>
    internal void Rescue(NetworkObject thing, double worked)
    {
        int view = thing.GetNetworkViewId();
        if (worked < m_compared || worked < m_rescued.GetValueOrDefault(view) || thing.IsEmpty
            || SceneCopy.Take(thing, m_known.GetValueOrDefault(view), isPrepared: true) is not { } present)
            return;
        m_rescued[view] = World.Current.Clock.UnscaledTime;
        if (m_known.GetValueOrDefault(view) is { } known && IsTouched(present) && HasLost(known, present))
            Take(known);
        m_known[view] = present;
    }

    /// <summary>Notes that the local user is back, and the others tell of everything anew: that changes nothing.</summary>
    internal void Settle() => m_isSettling = true;

    /// <summary>Notes things as the local user left them when the line broke.</summary>
    internal void Remember(IEnumerable<SceneCopy.Thing> things)
    {
        m_compared = World.Current.Clock.UnscaledTime;
        Settle();
        foreach (SceneCopy.Thing thing in things)
            if (!thing.IsEmpty && (IsOfAbsent(thing) || thing.Views.Any(Works.HasWorkedOn)))
                m_known[thing.Record.ViewId] = thing;
    }

    /// <summary>Notes what has to be among the things of a scene that others have put back, once all of it has come.</summary>
    internal void Await(IEnumerable<SceneCopy.Thing> things) =>
        (m_awaited, m_cameBack) = ([.. things.Where(thing => !thing.IsEmpty)], World.Current.Clock.UnscaledTime);

    /// <summary>Notes things that are about to go, though nobody wants it. True when that is a loss.</summary>
    internal bool GiveUp(NetworkObject[] things)
    {
        foreach (NetworkObject thing in things)
        {
            if (!thing.IsEmpty && SceneCopy.Take(thing, before: null, isPrepared: false) is { } present)
                Take(present);
            m_known[thing.GetNetworkViewId()] = null;
        }
        return m_hasMore;
    }

    /// <summary>Looks for what is missing since the copy before. True when something is lost.</summary>
    /// <param name="isLast">The scene ends here.</param>
    internal bool Compare(SceneCopy now, SceneCopy? before, bool isLast)
    {
        HashSet<int> worked = [.. Works.MadeSince(m_compared), .. Works.ChangedSince(m_compared)];
        foreach (SceneCopy.Thing whole in now.Things.Values)
            CompareParts(whole, worked);
        foreach ((int view, SceneCopy.Thing thing) in now.Things)
            Compare(view, thing, before?.Things.GetValueOrDefault(view), thing.Views.Any(worked.Contains));
        var gone = m_known.Where(known => IsGone(known.Key) || IsEmptyPart(known.Key)).ToList();
        SceneCopy.Thing[] groups = [.. from known in gone where known.Value is { Record.childPersistentData.Count: > 0 } select known.Value!];
        var missing = new List<SceneCopy.Thing>();
        foreach ((int view, SceneCopy.Thing? known) in gone)
        {
            m_known.Remove(view);
            if (known is not null && !Works.HasRemoved(view) && !Array.Exists(groups, group => ThingContent.Holds(group, known)) && !IsBrokenUp(known, now))
                missing.Add(known);
        }
        foreach ((int view, SceneCopy.Thing thing) in now.Things.Where(thing => before?.Things.ContainsKey(thing.Key) != true))
            if (!IsBack(view, thing, missing))
                IsBack(view, thing, m_lost);
        missing.ForEach(Take);
        if (isLast || now.Begin > m_cameBack + k_timeToCome)
        {
            ThingContent.WithoutCorrected(m_awaited, now.Things.Values).ForEach(Take);
            m_awaited = [];
        }
        ForgetClearing(now);
        m_compared = now.Begin;
        if (m_isSettling)
            (m_settled, m_isSettling) = (m_compared, false);
        foreach (int view in m_rescued.Keys.Where(view => m_rescued[view] < m_compared || IsGone(view)).ToArray())
            m_rescued.Remove(view);
        return m_hasMore;

        // Whoever writes something else has nothing there for a moment.
        bool IsEmptyPart(int view) => !now.Things.ContainsKey(view) && (isLast || !worked.Contains(view)) && IsEmpty(view);
    }

    /// <summary>Notes a scene that somebody else clears. True when that is a loss.</summary>
    internal bool TakeAll(SceneCopy scene)
    {
        BeginNextScene();
        bool isFirst = double.IsPositiveInfinity(m_cleared);
        if (isFirst)
            m_cleared = World.Current.Clock.UnscaledTime;
        int lost = m_lost.Count;
        m_lost.AddRange(from thing in scene.Things where isFirst ? !IsSpoilt(thing.Key) : m_known.GetValueOrDefault(thing.Key) is not null select thing.Value);
        return m_lost.Count > lost;
    }

    /// <summary>Forgets the things of a scene that is about to go, and kept.</summary>
    internal void LetGo(SceneCopy? scene)
    {
        foreach (int view in m_known.Keys.Union(scene?.Things.Keys.AsEnumerable() ?? []).ToArray())
            (m_known[view], m_rescued[view]) = (null, double.PositiveInfinity);
        m_lostBefore = [.. FindLostBefore(m_lost), .. m_lost];
        m_lost.Clear();
    }

    /// <summary>
    /// Deletes the copy of what somebody cleared if he has brought all of it back at once, to the last colour and size: nobody has lost anything.
    /// It is under the same care as before.
    /// </summary>
    private void ForgetClearing(SceneCopy now)
    {
        if (m_place is not var (name, where, written) || m_lostBefore.Count == 0 || m_lost.Count > 0 || now.Begin - m_cleared is < 0 or > k_timeToRegret || IsOnTable
            || PersistenceManager.Instance.WhenWritten(name) != written
            || ThingContent.FindAgain(RecordsOf(m_lostBefore), RecordsOf(now.Things.Values)).Missing.Count > 0)
            return;
        foreach ((int view, SceneCopy.Thing thing) in now.Things)
            IsBack(view, thing, m_lostBefore);
        (m_place, m_cleared) = (null, double.PositiveInfinity);
        Empty(Path.GetDirectoryName(name)!);
        FloatingTextManager.Instance.OrNull()?.Withdraw(Explain(where));
        World.Current.NotifyAll("OnInventoryChanged");

        static IEnumerable<PersistentData> RecordsOf(IEnumerable<SceneCopy.Thing> things) => things.Select(thing => thing.Record);
    }

    /// <summary>Saves what was lost, beside all that still stands. Answers why that can't be; null when it is on the disk.</summary>
    internal string? Save(SceneCopy now, Func<VoxelPreview?> makeThumbnail)
    {
        PersistenceManager files = PersistenceManager.Instance;
        if (m_place is var (former, _, written) && files.WhenWritten(former) != written)
            m_place = null;
        (string name, string where) = m_place is { } place ? (place.Name, place.Where) : FindPlace();
        SceneCopy.Thing[] present = [.. m_lost, .. now.Things.Where(thing => !IsSpoilt(thing.Key)).Select(thing => thing.Value).Except(m_lost)];
        if (files.SaveNow(name, now.With([.. FindLostBefore(present), .. present])) is { } whyNot)
            return whyNot;
        m_hasMore = false;
        if (m_place is null)
        {
            if (makeThumbnail() is { } thumbnail)
                files.SaveThumbnailNow(name, SaveFormat.Write(thumbnail));
            World.Current.NotifyAll("OnInventoryChanged");
        }
        Tell(Explain(where));
        m_place = (name, where, files.WhenWritten(name));
        return null;
    }

    private static string Explain(string where) => $"What others took away {where}";

    private void Compare(int view, SceneCopy.Thing thing, SceneCopy.Thing? before, bool isWorkedOn)
    {
        bool isChanged = before is null || m_rescued.ContainsKey(view) || !ThingContent.IsSame(before, thing);
        if (!m_known.TryGetValue(view, out SceneCopy.Thing? known))
        {
            if (IsOfAbsent(thing) && !IsEmpty(view) || isWorkedOn && isChanged && before is not null)
                Know(thing, isWorkedOn);
            return;
        }
        bool isSpoilt = known is not null && (IsHidden(view, known, thing, isWorkedOn)
            || (!isWorkedOn || IsTouched(thing)) && (isChanged ? HasLost(known, thing) : LacksParts(known, thing)));
        if (isSpoilt)
            Take(known!);
        if (isWorkedOn)
            Know(thing, isWorkedOn: true);
        else if (isSpoilt)
            m_known[view] = null;
    }

    /// <summary>Notes a thing as its people left it. What the local user has put into it is no thing by itself any more.</summary>
    private void Know(SceneCopy.Thing thing, bool isWorkedOn)
    {
        if (isWorkedOn)
            foreach (int part in thing.Views.Where(part => !m_rescued.ContainsKey(part)))
                m_known.Remove(part);
        m_known[thing.Record.ViewId] = thing;
    }

    /// <summary>Looks at what others have hung below other things since the copy before: it is no thing by itself any more.</summary>
    private void CompareParts(SceneCopy.Thing whole, HashSet<int> worked)
    {
        foreach (int view in whole.Views.Skip(1))
        {
            if (m_known.GetValueOrDefault(view) is not { } known || ThingContent.FindPart(whole.Record, view) is not { } record)
                continue;
            SceneCopy.Thing part = whole with { Record = record };
            bool isWorkedOn = part.Views.Any(worked.Contains);
            if (!IsHidden(view, known, part, isWorkedOn) && (isWorkedOn || !HasLost(known, part)))
                continue;
            if (!m_lost.Exists(lost => ThingContent.Holds(lost, known)))
                Take(known);
            m_known[view] = null;
        }
    }

    /// <summary>Whether all things of a group still stand: the group itself is nobody's loss. Each of them is under the same care from now on.</summary>
    private bool IsBrokenUp(SceneCopy.Thing group, SceneCopy now)
    {
        if (group.Record is not { spawnData.itemId: (int)InternalItems.EmptyGroup, childPersistentData: { Count: > 0 } members })
            return false;
        var standing = new List<SceneCopy.Thing>();
        foreach (PersistentData record in members)
        {
            if (now.Things.Values.FirstOrDefault(thing => thing.Views.Contains(record.ViewId)) is not { } whole)
                return false;
            SceneCopy.Thing member = group with { Record = record }, present = whole with { Record = ThingContent.FindPart(whole.Record, record.ViewId)! };
            if (HasLost(member, present) || IsHidden(record.ViewId, member, present, isWorkedOn: false))
                return false;
            standing.Add(present);
        }
        foreach (SceneCopy.Thing member in standing)
            m_known.TryAdd(member.Record.ViewId, member);
        return true;
    }

    /// <summary>Whether others have put or scaled a thing so that nobody finds it any more. What has only just come may have no shape yet.</summary>
    private bool IsHidden(int view, SceneCopy.Thing known, SceneCopy.Thing now, bool isWorkedOn) =>
        !m_isSettling
        && known.Visibility.Any(before => now.Visibility.TryGetValue(before.Key, out Visibility present) && present.IsLost(before.Value) && !IsAtPlay(before.Key))
        && (!isWorkedOn || m_rescued.TryGetValue(view, out double touched) && !Works.ChangedSince(touched).Overlaps(now.Views));

    /// <summary>Whether a new thing is one of those missing, brought back by whoever removed it. It is no loss then, and as much the user's as before.</summary>
    private bool IsBack(int view, SceneCopy.Thing thing, List<SceneCopy.Thing> missing)
    {
        if (missing.Find(lost => lost.Record.ViewId != view && ThingContent.IsFoundAgain(lost.Record, thing.Record, ThingContent.k_nearby)) is not { } former)
            return false;
        missing.Remove(former);
        m_known[view] = thing;
        if (former.Views.Any(Works.HasWorkedOn))
            Works.TakeUp(thing.Views);
        return true;
    }

    private void Take(SceneCopy.Thing thing)
    {
        BeginNextScene();
        bool isOfOthers = !thing.Views.Any(view => RoomView.MakerOf(view) == World.Current.Room.LocalPlayer.Number || Works.HasWorkedOn(view));
        if (isOfOthers && (m_ofOthers += k_sizeOfThing + thing.Bytes.binaryDataHashmap.Values.Sum(bytes => (long)bytes.Length)) > k_mostOfOthers)
            return;
        m_lost.Add(thing);
        m_hasMore = true;
    }

    private bool IsTouched(SceneCopy.Thing thing) => thing.TouchedByOthers > Math.Max(m_settled, m_compared - k_longestWay);

    private static bool HasLost(SceneCopy.Thing known, SceneCopy.Thing now) => LacksParts(known, now) || ThingContent.IsMostlyGone(known, now);

    /// <summary>Begins another scene of lost things, if the last one was cleared some time ago.</summary>
    private void BeginNextScene()
    {
        if (World.Current.Clock.UnscaledTime < m_cleared + k_timeBetweenScenes)
            return;
        (m_ofOthers, m_cleared) = (0, double.PositiveInfinity);
        if (IsOnTable)
            return;
        m_lost.Clear();
        m_lostBefore = [];
        m_place = null;
    }

    /// <summary>What was lost with earlier scenes and isn't among these things: somebody may have loaded it, and lose it again.</summary>
    private List<SceneCopy.Thing> FindLostBefore(IEnumerable<SceneCopy.Thing> things) =>
        ThingContent.Without(m_lostBefore, things, thing => thing.Record, IsOnTable ? float.PositiveInfinity : ThingContent.k_nearby);

    private bool IsSpoilt(int view) => m_known.TryGetValue(view, out SceneCopy.Thing? known) && known is null;

    private static bool LacksParts(SceneCopy.Thing before, SceneCopy.Thing now) =>
        before.Views.Except(now.Views).Any(view => (IsGone(view) || IsEmpty(view)) && !Works.HasRemoved(view) && !IsPresent(RoomView.MakerOf(view)))
        && !ThingContent.IsAlike(before.Record, now.Record);

    private static bool IsOfAbsent(SceneCopy.Thing thing) => thing.Views.Any(view => !IsPresent(RoomView.MakerOf(view)));

    /// <summary>Whether somebody else made it who is still here: others may remove what they have made themselves.</summary>
    internal static bool IsPresent(int maker) => World.Current.Room.FindPerson(maker) is { IsLocal: false };

    private static bool IsGone(int view) => NetManager.Instance.FindNetviewById(view) is null;

    /// <summary>Whether it is a toy that is played with: one goes far when one throws it oneself, or while somebody drives it.</summary>
    private static bool IsAtPlay(int view) =>
        NetManager.Instance.FindNetviewById(view) is { } toy && toy.Get<InputSocket>() is { } controls && (toy.IsMine || controls.IsConnected());

    private static bool IsEmpty(int view) => NetManager.Instance.FindNetviewById(view)?.Get<NetworkObject>() is { IsEmpty: true };
}
