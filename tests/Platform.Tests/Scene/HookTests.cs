/*
 * Runs a table of cases that each build or change a small tree of Recorders and compare the exact
 * order of hooks with an expected text. Recorders write into the Journal of their world, and a
 * case may register one reaction there that runs inside a chosen hook. Hooks_run_in_order takes
 * the journal after the act and after each of two frames, and joins the three pieces with bars.
 * The place of a hook between the bars thus tells whether it ran inside the call, in the first
 * frame or in the second.
 */
namespace Platform.Tests.Scene;

public class HookTests
{
    /// <summary>
    /// A chain, not a fan: b hangs below a, and c below b. The expected texts rely on this, for
    /// example when b's reaction reaches a through Parent.
    /// </summary>
    private static readonly Template s_tree = new("a", scope =>
    {
        scope.Add<Recorder>();
        SceneObject b = scope.Child("b");
        b.Add<Recorder>();
        scope.Child("c", parent: b).Add<Recorder>();
    });

    /// <summary>
    /// Finds inactive ones too; First throws if no Recorder has that name.
    /// </summary>
    private static SceneObject Named(World world, string name) =>
        world.FindAll<Recorder>(inactiveToo: true).First(r => r.SceneObject.Name == name).SceneObject;

    private static Recorder Add(SceneObject parent, string name) => parent.World.CreateObject(name, parent).Add<Recorder>();

    /// <summary>Case, what happens inside which hook, what is done, and the hooks that must follow.</summary>
    public static TheoryData<string, string, Action<Recorder>?, Action<World>, string> Cases => new()
    {
        {
            "a nested tree is created whole, then enabled, then started",
            "", null, w => w.Instantiate(s_tree),
            "a.Created b.Created c.Created a.Enabled b.Enabled c.Enabled | a.Start b.Start c.Start a.Frame b.Frame c.Frame | a.Frame b.Frame c.Frame"
        },
        {
            "below an inactive parent nothing runs before the first activation",
            "", null, w =>
            {
                // The parent has no Recorder and so leaves no lines of its own.
                SceneObject parent = w.CreateObject("p");
                parent.SetActive(false);
                w.Instantiate(s_tree, parent);
                // Marks the moment before activation: a hook that ran too early would stand in
                // front of "on".
                w.Service<Journal>().Lines.Add("on");
                parent.SetActive(true);
            },
            "on a.Created b.Created c.Created a.Enabled b.Enabled c.Enabled | a.Start b.Start c.Start a.Frame b.Frame c.Frame | a.Frame b.Frame c.Frame"
        },
        {
            "a component added in a creation hook is whole before the hook goes on",
            "a.Created", r => Add(r.SceneObject, "x"), w => w.Instantiate(s_tree),
            "a.Created x.Created x.Enabled b.Created c.Created a.Enabled b.Enabled c.Enabled | a.Start b.Start c.Start x.Start "
            + "a.Frame b.Frame c.Frame x.Frame | a.Frame b.Frame c.Frame x.Frame"
        },
        {
            "what is made in a frame hook starts before the picture is drawn and has its first frame next",
            "a.Frame", r => Add(r.SceneObject, "x"), w => w.Instantiate(s_tree),
            "a.Created b.Created c.Created a.Enabled b.Enabled c.Enabled | a.Start b.Start c.Start a.Frame x.Created x.Enabled "
            + "b.Frame c.Frame x.Start | a.Frame b.Frame c.Frame x.Frame"
        },
        {
            "what a recipe hangs elsewhere comes to life there",
            "", null, w => w.Instantiate(new Template("a", scope =>
            {
                scope.Add<Recorder>();
                // x leaves the tree while the recipe is still running, so it is created and
                // enabled right there, before a, which has to wait until its recipe is done. In
                // the frame a still starts before x.
                Add(scope.Root, "x").SceneObject.SetParent(null);
            })),
            "x.Created x.Enabled a.Created a.Enabled | a.Start x.Start a.Frame x.Frame | a.Frame x.Frame"
        },
        {
            "destroyed in its own event: silent at once, last hooks at the end of the frame",
            "a.Frame", r => r.SceneObject.Destroy(), w => w.Instantiate(s_tree),
            "a.Created b.Created c.Created a.Enabled b.Enabled c.Enabled | a.Start b.Start c.Start a.Frame a.Disabled b.Disabled "
            + "c.Disabled a.Destroyed b.Destroyed c.Destroyed |"
        },
        {
            "destroyed at once in a child's event: all last hooks run inside the call",
            "b.Frame", r => r.SceneObject.Parent!.DestroyNow(), w => w.Instantiate(s_tree),
            "a.Created b.Created c.Created a.Enabled b.Enabled c.Enabled | a.Start b.Start c.Start a.Frame b.Frame a.Disabled "
            + "b.Disabled c.Disabled a.Destroyed b.Destroyed c.Destroyed |"
        },
        {
            "switched off again while it is being switched off: no hook twice",
            "b.Disabled", r => r.SceneObject.SetActive(false), w =>
            {
                SceneObject a = w.Instantiate(s_tree);
                // Drops the lines of the creation, so the expected text begins with the switching.
                w.Service<Journal>().Lines.Clear();
                a.SetActive(false);
            },
            "a.Disabled b.Disabled c.Disabled | |"
        },
        {
            "switched on again while it is being switched off: who still acts goes on, who stopped begins anew",
            "b.Disabled", r => r.SceneObject.Parent!.SetActive(true), w =>
            {
                // Switching off has reached b when its hook switches a on again. So a and b are
                // enabled anew, while c, not yet reached, gets neither Disabled nor Enabled. No
                // frame has passed since the creation, so all three starts are still to come.
                SceneObject a = w.Instantiate(s_tree);
                w.Service<Journal>().Lines.Clear();
                a.SetActive(false);
            },
            "a.Disabled b.Disabled a.Enabled b.Enabled | a.Start b.Start c.Start a.Frame b.Frame c.Frame | a.Frame b.Frame c.Frame"
        },
        {
            "switched off in an enable hook: those behind are created and never enabled",
            "a.Enabled", r => r.SceneObject.SetActive(false), w => w.Instantiate(s_tree),
            "a.Created b.Created c.Created a.Enabled a.Disabled | |"
        },
        {
            "a hook that throws stops nobody else",
            "a.Frame", _ => throw new InvalidOperationException("on purpose"), w => w.Instantiate(s_tree),
            "a.Created b.Created c.Created a.Enabled b.Enabled c.Enabled | a.Start b.Start c.Start a.Frame b.Frame c.Frame | a.Frame b.Frame c.Frame"
        },
        {
            "a notice reaches a subtree, parents first, and passes by whoever is inactive or throws",
            "a.Ring(loud)", _ => throw new InvalidOperationException("on purpose"), w =>
            {
                SceneObject a = w.Instantiate(s_tree);
                // c has had its creation hook and is disabled here, so it misses the notice and
                // later gets Destroyed without a second Disabled.
                Named(w, "c").SetActive(false);
                w.Service<Journal>().Lines.Clear();
                a.NotifyBelow("Ring", "loud");
                // A notice that no component handles leaves no line and does no harm.
                a.NotifyBelow("Nobody hears this");
                // Destroy leaves the last hooks to the end of the frame, so they stand behind the
                // first bar.
                a.Destroy();
            },
            "a.Ring(loud) b.Ring(loud) | a.Disabled b.Disabled a.Destroyed b.Destroyed c.Destroyed |"
        },
    };

    [Theory]
    [MemberData(nameof(Cases))]
    public void Hooks_run_in_order(string name, string hook, Action<Recorder>? reaction, Action<World> act, string expected)
    {
        // Some reactions throw on purpose; the sink drops what is logged, and the journal alone
        // decides the case.
        using var world = new World(new WorldOptions { Log = new SilentLog() });
        using World.Visit visit = world.Enter();
        Journal journal = world.Service<Journal>();
        // The key is the full line, such as "b.Frame". Recorder removes the entry before running
        // it, so a reaction acts in the first matching hook and not again in the second frame.
        if (reaction is not null)
            journal.Reactions[hook] = reaction;
        act(world);
        // What the act itself caused, before a frame has run.
        var seen = new List<string> { journal.Take() };
        for (int frame = 0; frame < 2; frame++)
        {
            world.Step(0.01f);
            seen.Add(journal.Take());
        }
        // An empty piece leaves two spaces between bars or one at the end. "a.Disabled", "" and ""
        // join to "a.Disabled |  | ", which becomes "a.Disabled | |", the form used in the table.
        string actual = string.Join(" | ", seen).Replace("  ", " ").Trim();
        Assert.True(expected == actual, $"{name}\n{expected}\n{actual}");
    }

    private sealed class SilentLog : I_LogSink
    {
        public void Write(LogLevel level, string text) { }
    }
}
