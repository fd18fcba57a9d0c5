using Brelun.Content;
using Brelun.Manipulation;
using Brelun.UI;
using Cloud;
using Cloud.Script;
using static Brelun.Services.ServiceManager;

namespace Brelun.Tests.Sharing;

/// <summary>As <see cref="ComingAndGoingTests"/>, for who has a film in hand. The others go on with it.</summary>
public sealed class LeftFilmsTests : LeavingTest
{
    private static readonly Deed[] s_deeds =
    [
        new("pause", MakeFilm, film => ((YoutubeNetworkObject)film).ShareStatus(false), Rests, null),
        new("hold", MakeFilm, Take, film => RightHand.GetInteractibleBeingEdited()?.SceneObject == film.SceneObject, "holds"),
        new("look for a place in it", MakeFilm, film => film.SceneObject.GetBelow<UISlider3D>()!.OnPointerDownEvents.Run(), Rests, null),
        new("voxelize", MakeFilm, film => ServiceManager.Instance.StartEditingItem(film.SceneObject, isNewItem: false, (int)SERVICE_IDS.MODEL_SCANNER),
            _ => ServiceManager.Instance.GetServiceById(SERVICE_IDS.MODEL_SCANNER)!.IsConnected(), null),
    ];

    public static TheoryData<Way> Ways => [.. Enum.GetValues<Way>()];

    [Theory]
    [MemberData(nameof(Ways))]
    public void A_film_that_somebody_leaves_can_be_played_paused_and_moved_at_once(Way way)
    {
        var script = new CloudScript();
        using CloudServer server = CloudServer.Start(new CloudOptions { Script = script });
        byte[] page = """{"title":"x","streams":[{"height":360,"url":"/film.mp4"}]}"""u8.ToArray();
        script.Answer("GET /films/watch", [.. Enumerable.Repeat(new ScriptedAnswer(200, page), 100)]);
        script.Answer("GET /film.mp4", [.. Enumerable.Repeat(new ScriptedAnswer(200, File.ReadAllBytes(TestFilm.Long)), 1000)]);
        World[] people = [.. s_deeds.Select(_ => JoinWithFilms()), JoinWithFilms()];
        (World stays, World[] leavers) = (people[0], people[1..]);
        Wait(3);
        NetworkObject[] films = [.. s_deeds.Select((deed, i) => In(stays, () => deed.Make(PlaceOf(i))))];
        Wait(2);
        for (int i = 0; i < films.Length; i++)
            In(leavers[i], () => s_deeds[i].Begin(SeenBy(leavers[i], films[i])!));
        World comes = JoinWithFilms();
        Wait(3);
        for (int i = 0; i < films.Length; i++)
            Assert.True(In(leavers[i], () => s_deeds[i].IsBusy(SeenBy(leavers[i], films[i])!)), s_deeds[i].Name);

        foreach (World leaver in leavers)
            Leave(leaver, way);
        Wait(way == Way.LosesLine ? 13 : 3);
        Asleep.UnionWith(leavers);

        YoutubeNetworkObject[][] seen = [.. films.Select(film => (YoutubeNetworkObject[])[(YoutubeNetworkObject)film, (YoutubeNetworkObject)SeenBy(comes, film)!])];
        var faults = new List<string>();
        Check("as it was left", rests: null);
        for (int person = 0; person < 2; person++)
        {
            foreach (YoutubeNetworkObject film in seen.Select(film => film[person]))
                In(film.World, () => film.ShareStatus(false));
            Wait(0.3f);
            Check("paused", rests: true);
            foreach (YoutubeNetworkObject film in seen.Select(film => film[person]))
                In(film.World, () =>
                {
                    film.ShareStatus(true);
                    film.Get<NetView>()!.TryTakeOver();
                    film.Get<Interactible>()!.LocalTranslateTo(film.Transform.LocalPosition + 0.1f * Vector3.UnitY);
                });
            Wait(0.5f);
            Check("played and moved", rests: false);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        World JoinWithFilms()
        {
            World world = StartWithThings();
            world.Web.Home = Task.FromResult<Uri?>(server.Home);
            EnterDen(world);
            return world;
        }

        void Check(string when, bool? rests)
        {
            float[][] before = [.. seen.Select(film => Array.ConvertAll(film, one => one.Model!.GetCurrentTime()))];
            Wait(0.3f);
            for (int i = 0; i < seen.Length; i++)
            {
                string[] looks = [.. seen[i].Zip(before[i], Look)];
                if (looks[0] != looks[1] || !looks[0].StartsWith(rests ?? Rests(seen[i][0]) ? "free, open, rests" : "free, open, goes on", StringComparison.Ordinal))
                    faults.Add($"{s_deeds[i].Name}, {when}:\n  {string.Join("\n  ", looks)}");
            }
        }
    }

    private static NetworkObject MakeFilm(Vector3 place)
    {
        var film = (YoutubeNetworkObject)Make(InternalItems.Youtubeobject, place);
        film.InitializeWith("green", "Brelun");
        return film;
    }

    private static bool Rests(NetworkObject film) => !((YoutubeNetworkObject)film).Model!.IsPlaying();

    private static string Look(YoutubeNetworkObject film, float before) => In(film.World, () =>
    {
        var thing = film.Get<Interactible>()!;
        string beacon = thing.GetBeacon()!.IsLocked() ? "locked" : "open", bar = film.SceneObject.GetBelow<FilmControls>() is null ? "without its bar" : "with its bar";
        string progress = Rests(film) ? "rests" : film.Model!.GetCurrentTime() != before ? "goes on" : "stands still";
        return $"{BeaconTrackerEdit.DeedOfAnother(thing) ?? "free"}, {beacon}, {progress}, {bar}, {film.Transform.LocalPosition.Y:0.00} high";
    });
}
