using Brelun.Content;
using Brelun.VoxelEngine;

namespace Brelun.Keeping;

/// <summary>What somebody wrote, drew or chose, as it is saved: not where it stands, nor its colours and sizes.</summary>
internal static class ThingContent
{
    /// <summary>Metres that loose things may roll when they are loaded.</summary>
    internal const float k_nearby = 0.3f;

    internal static bool IsSame(SceneCopy.Thing before, SceneCopy.Thing now) => !Differences(before.Record, now.Record).Any();

    internal static bool IsMostlyGone(SceneCopy.Thing before, SceneCopy.Thing now) => Differences(before.Record, now.Record).Any(change =>
        change.Before.Values.OfType<string>().Any(before.Bytes.binaryDataHashmap.ContainsKey)
            ? VoxelVolumeController.IsMostlyGone(change.Before, before.Bytes, change.Now, now.Bytes)
            : IsMostlyGone(change.Text, change.Now.GetValueOrDefault(change.Key) as string ?? "", isAddress: change.Key is not TextNetworkObject.k_words));

    /// <summary>Whether a thing has another one as a part, with as much content.</summary>
    internal static bool Holds(SceneCopy.Thing whole, SceneCopy.Thing part) =>
        whole != part && FindPart(whole.Record, part.Record.ViewId) is { } found && !IsMostlyGone(part, whole with { Record = found });

    /// <summary>Those of earlier things that aren't among later ones. Each of these can be one of them: it may have been loaded from what was saved.</summary>
    /// <param name="most">Metres that it may have been moved since.</param>
    internal static List<T> Without<T>(IEnumerable<T> earlier, IEnumerable<T> later, Func<T, PersistentData> record, float most)
    {
        List<T> left = [.. earlier];
        foreach (T thing in later)
            if (left.FindIndex(before => IsFoundAgain(record(before), record(thing), most)) is >= 0 and int found)
                left.RemoveAt(found);
        return left;
    }

    /// <summary>Those of earlier things that aren't among later ones, wherever these stand, nor only corrected there.</summary>
    internal static List<SceneCopy.Thing> WithoutCorrected(IReadOnlyCollection<SceneCopy.Thing> earlier, IReadOnlyCollection<SceneCopy.Thing> later)
    {
        List<SceneCopy.Thing> left = Without(earlier, later, thing => thing.Record, float.PositiveInfinity),
            others = Without(later, earlier, thing => thing.Record, float.PositiveInfinity);
        // Parts can't be compared: they have other views there.
        left.RemoveAll(before => before.Record.childPersistentData is not { Count: > 0 }
            && others.Find(now => IsOfKind(before.Record, now.Record) && !IsMostlyGone(before, now)) is { } corrected && others.Remove(corrected));
        return left;
    }

    /// <summary>Earlier things as they are among later ones, to the last colour: in the same place, or moved on the same stage. And those that aren't there.</summary>
    internal static (List<PersistentData> Found, List<PersistentData> Missing) FindAgain(IEnumerable<PersistentData> earlier, IEnumerable<PersistentData> later)
    {
        List<PersistentData> left = [.. later], found = [], missing = [];
        foreach (PersistentData before in earlier)
        {
            if (left.Find(now => IsFoundAgain(before, now, before.ViewId == now.ViewId ? float.PositiveInfinity : k_nearby)
                && ValuesOf(before).ToHashSet().SetEquals(ValuesOf(now))) is not { } same)
            {
                missing.Add(before);
                continue;
            }
            left.Remove(same);
            found.Add(same);
        }
        return (found, missing);
    }

    /// <summary>Whether a thing is as somebody left it, or as the others may have had it then. Its size doesn't count.</summary>
    internal static bool IsUntouched(PersistentData left, PersistentData now, UnheardWork.FormerState former)
    {
        // Large bytes have a name beside them, which comes and goes with them.
        HashSet<(string, string, object?)> had = [.. OwnValuesOf(left).Where(IsNoFrame)], has = [.. OwnValuesOf(now).Where(IsNoFrame)];
        HashSet<(string, string)> keys = [.. has.Select(KeyOf)];
        return has.All(value => value.Item1 == Interactible.k_scaleKey || had.Contains(value) || former.Values.Contains(value))
            && had.All(value => keys.Contains(KeyOf(value)) || former.Values.Contains((value.Item1, value.Item2, null)))
            && (former.Places.Length == 0 || former.Places.Append(left.localPosition).Any(place => Vector3.Distance(place, now.localPosition) <= k_nearby));

        static (string, string) KeyOf((string Component, string Key, object?) value) => (value.Component, value.Key);
        static bool IsNoFrame((string, string Key, object?) value) => !VoxelVolumeController.IsFrame(value.Key);
    }

    /// <summary>
    /// Whether others have since changed only other properties of a thing than somebody did before he left. A figure's size and what is drawn in
    /// it belong together.
    /// </summary>
    /// <param name="former">What the others may have of the properties that he changed.</param>
    internal static bool IsChangedBeside(PersistentData left, PersistentData now, HashSet<(string Component, string Key, object? Value)> former) =>
        former.GroupBy(value => value.Component, value => value.Key).All(changed =>
        {
            if (left.data!.GetValueOrDefault(changed.Key) is not PropertyTable own || now.data!.GetValueOrDefault(changed.Key) is not PropertyTable others)
                return false;
            IEnumerable<string> keys = own.Keys.Any(VoxelVolumeController.IsFrame) ? own.Keys.Union(others.Keys) : changed;
            return keys.All(key => VoxelVolumeController.IsFrame(key) || others.GetValueOrDefault(key) is var value
                && (Equals(value, own.GetValueOrDefault(key)) || former.Contains((changed.Key, key, value))));
        });

    /// <summary>Whether two things have the same properties and sizes, without their parts.</summary>
    internal static bool HasSameValues(PersistentData one, PersistentData other) => OwnValuesOf(one).ToHashSet().SetEquals(OwnValuesOf(other));

    /// <summary>Whether a later thing can be an earlier one that was made anew.</summary>
    /// <param name="most">Metres that it may have been moved since.</param>
    internal static bool IsFoundAgain(PersistentData before, PersistentData now, float most) =>
        Vector3.Distance(before.localPosition, now.localPosition) <= most && IsAlike(before, now);

    /// <summary>Whether two things are of the same kind and have the same content, part by part, in whatever order these came.</summary>
    internal static bool IsAlike(PersistentData one, PersistentData other)
    {
        List<PersistentData> parts = one.childPersistentData ?? [], otherParts = other.childPersistentData ?? [];
        return IsOfKind(one, other) && TextsOf(one).SetEquals(TextsOf(other)) && parts.Count == otherParts.Count
            && Without(parts, otherParts, part => part, float.PositiveInfinity).Count == 0;
    }

    internal static bool IsOfKind(PersistentData one, PersistentData other) =>
        (one.spawnData?.itemType, one.spawnData?.itemId) == (other.spawnData?.itemType, other.spawnData?.itemId);

    private static HashSet<(string, string, string)> TextsOf(PersistentData thing) =>
    [
        .. from component in thing.data ?? []
           where component.Value is PropertyTable
           from property in (PropertyTable)component.Value!
           where property.Value is string
           select (component.Key, property.Key, (string)property.Value!),
    ];

    /// <summary>All that somebody can have set on a thing and its parts: their properties and sizes.</summary>
    private static IEnumerable<(string, string, object?)> ValuesOf(PersistentData thing) =>
        OwnValuesOf(thing).Concat((thing.childPersistentData ?? []).SelectMany(ValuesOf));

    private static IEnumerable<(string, string, object?)> OwnValuesOf(PersistentData thing) => (thing.data ?? []).SelectMany(
        component => component.Value as PropertyTable ?? (component.Key == Interactible.k_scaleKey ? new PropertyTable { [""] = component.Value } : []),
        (component, property) => (component.Key, property.Key, property.Value));

    /// <summary>The record of a thing or of one of its parts.</summary>
    internal static PersistentData? FindPart(PersistentData whole, int view) =>
        whole.ViewId == view ? whole : whole.childPersistentData?.Select(part => FindPart(part, view)).FirstOrDefault(part => part is not null);

    /// <summary>What has changed of the content: texts, addresses, and names of bytes.</summary>
    private static IEnumerable<(string Key, string Text, PropertyTable Before, PropertyTable Now)> Differences(PersistentData before, PersistentData now)
    {
        foreach ((string component, object? value) in before.data ?? [])
            if (value is PropertyTable had)
            {
                PropertyTable has = now.data?.GetValueOrDefault(component) as PropertyTable ?? [];
                foreach ((string key, object? content) in had)
                    if (content is string text && has.GetValueOrDefault(key) as string != text)
                        yield return (key, text, had, has);
            }
        foreach (PersistentData part in before.childPersistentData ?? [])
            if (now.childPersistentData?.Find(other => other.ViewId == part.ViewId) is { } present)
                foreach (var change in Differences(part, present))
                    yield return change;
    }

    /// <summary>
    /// Whether most words of a text are gone. A word is left where it still stands beside one of its neighbours, and all of them where
    /// somebody has only corrected some. An address is all the same or another.
    /// </summary>
    private static bool IsMostlyGone(string before, string now, bool isAddress)
    {
        if (!isAddress && IsCorrected(before, now))
            return false;
        string[] words = Split(before), present = Split(now);
        HashSet<(string, string)> pairs = [.. present.Zip(present.Skip(1))];
        int left = Enumerable.Range(1, words.Length - 2).Count(i => pairs.Contains((words[i - 1], words[i])) || pairs.Contains((words[i], words[i + 1])));
        return Math.Min(left, present.Length - 2) * 2 < words.Length - 2;
    }

    /// <summary>Whether half of the letters, and at most one less, still stand at the begin and the end.</summary>
    private static bool IsCorrected(string before, string now)
    {
        int most = Math.Min(before.Length, now.Length), begin = 0, end = 0;
        while (begin < most && before[begin] == now[begin])
            begin++;
        while (end < most - begin && before[^(end + 1)] == now[^(end + 1)])
            end++;
        return !string.IsNullOrWhiteSpace(now) && (begin + end + 1) * 2 >= before.Length;
    }

    /// <summary>The words of a text, between two empty ones: the first word has a neighbour before it, too.</summary>
    private static string[] Split(string text) => ["", .. text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries), ""];
}
