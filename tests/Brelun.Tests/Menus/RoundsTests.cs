using Brelun.Previews;
using Brelun.UI;

namespace Brelun.Tests.Menus;

/// <summary>Who does the same all evening has a program that holds no more than after the first time.</summary>
public sealed class RoundsTests : RoomTest
{
    /// <summary>Kept scenes, lines of the log, and looks of the seventy previews that take turns.</summary>
    private static readonly string[] s_grow = ["MemoryFiles.m_nodes", "LogHistory.m_lines", "Renderer.<Materials>k__BackingField"];

    private World m_world = null!;

    [Fact]
    public void Nothing_listens_waits_or_is_held_any_longer_each_time()
    {
        m_world = Start();
        In(m_world, () =>
        {
            GameSettings.Instance.SetEnablePlayMode(false);
            MakeAllPreviews();
        });
        Drive(m_world, "mouse 640 200\nwait 0.2");
        var rounds = new List<Holdings>();
        for (int i = 0; i < 4; i++)
        {
            Play();
            rounds.Add(Holdings.Of(m_world));
        }
        AssertNothingGrows(rounds);
    }

    [Fact]
    public void Nothing_of_a_window_stays_when_it_is_gone()
    {
        // Two windows of the first start ask at once where the scene shall stand.
        Log.Allow("already have a grab handle");
        m_world = Start();
        var rounds = new List<Holdings>();
        for (int i = 0; i < 4; i++)
        {
            var windows = new List<SceneObject>();
            In(m_world, () =>
            {
                foreach (Template template in GalleryTemplates.All.Values)
                    if (m_world.Instantiate(template) is var made && made.GetBelow<UIPage3D>(inactiveToo: true) is not null)
                        windows.Add(made);
                    else
                        made.DestroyNow();
            });
            Step(3);
            In(m_world, () => windows.ForEach(window => window.Destroy()));
            Step(3);
            rounds.Add(Holdings.Of(m_world));
        }
        AssertNothingGrows(rounds);
    }

    private static void AssertNothingGrows(List<Holdings> rounds)
    {
        Assert.Empty(rounds[^1].Forgotten);
        string[] growing = [.. rounds[^1].Counts.Keys.Except(s_grow).Where(IsGrowing)];
        Assert.True(growing.Length == 0, string.Join('\n', growing.Select(name => $"{name}: {string.Join(", ", rounds.Select(round => CountIn(round, name)))}")));

        bool IsGrowing(string name) => rounds.Zip(rounds.Skip(1)).Skip(1).All(pair => CountIn(pair.Second, name) > CountIn(pair.First, name));
    }

    private static int CountIn(Holdings round, string name) => round.Counts.GetValueOrDefault(name);

    /// <summary>Each is made at its first use, and they take turns.</summary>
    private static void MakeAllPreviews()
    {
        foreach (VoxelPreviewController preview in PoolManager.Instance.SceneObject.GetAllBelow<VoxelPreviewController>(inactiveToo: true))
            preview.Initialize();
    }

    /// <summary>Drives a toy, begins a model, looks at all pages, meets others and clears the table.</summary>
    private void Play()
    {
        ShowMenu(false);
        Drive(m_world, """
            spawn Horse 0 0.95 1
            spawn BlueDragon 0.3 0.95 1
            spawn SoccerCar -0.3 0.95 1
            wait 0.5
            mouse /Stage/Horse
            wait 0.7
            keyboard F
            until 1 Connect
            wait 0.3
            mouseclick Connect
            wait 0.5
            keyboard W 0.5
            keyboard Escape
            wait 1
            """);
        ShowMenu(true);
        Drive(m_world, """
            mouseclick New
            wait 0.5
            mouseclick "Voxel model"
            wait 0.6
            mouseclick Create
            until 5 "Grab Model"
            wait 0.6
            keyboard Escape
            wait 1
            clear
            """);
        EnterDen(m_world);
        Run(3);
        GoHome(m_world);
        Run(3);
    }

    private void ShowMenu(bool isWanted)
    {
        if (In(m_world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingUI()) != isWanted)
            Drive(m_world, "keyboard Tab\nwait 0.5");
    }
}
