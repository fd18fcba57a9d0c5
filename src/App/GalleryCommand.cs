using Brelun.House;
using System.Numerics;
using Brelun.Core;
using Brelun.Manipulation;
using Brelun.Sharing;
using Brelun.Startup;
using Brelun.UI;
using Brelun.Xr;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Graphics;
using Platform.Maths;
using Platform.Scene;

namespace App;

/// <summary>
/// "brelun gallery DIR [NAME]": draws windows, widgets and toys as users see them, and a sheet with all of them. Fails when one
/// shows nothing.
/// </summary>
internal sealed partial class GalleryCommand : IDisposable
{
    /// <summary>Far above the room, so that nothing else is in the picture.</summary>
    private static readonly Vector3 s_place = new(0, 500, 0);

    private const float k_frameTime = 1 / 72f;
    private const float k_distance = 0.5f;

    /// <summary>Free room around things on the sheet, as a part of its pictures.</summary>
    private const float k_margin = 0.05f;

    /// <summary>How much farther away things are seen: the near side of large ones takes more of the picture than their middle.</summary>
    private const float k_roomForDepth = 1.2f;

    /// <summary>Size from which on something is a thing: smaller ones are parts of others.</summary>
    private const float k_leastSize = 0.03f;

    /// <summary>Things so many times as long as high show their upper side.</summary>
    private const float k_lyingFrom = 2;

    private static readonly Quaternion s_tipped = Rotation.FromEuler(-65, 0, 0);

    private readonly World m_world;
    private readonly GameView m_view;
    private readonly string m_folder;
    private readonly ContactSheet m_sheet = new();

    /// <summary>The view with nothing in it.</summary>
    private readonly byte[] m_empty;

    private bool m_isComplete = true;

    private GalleryCommand(string folder, bool isSmall)
    {
        m_folder = folder;
        (int width, int height) = isSmall ? (1280, 720) : (1920, 1080);
        m_view = new GameView(new WindowOptions { IsHeadless = true, Width = width, Height = height });
        m_world = PictureWorld.StartEmpty();
        using World.Visit visit = m_world.Enter();
        // Its table goes wherever a page puts the scene.
        m_world.Find<HomeRoom>()!.SceneObject.SetActive(false);
        // Menus show more than to those who only play.
        GameSettings.Instance.SetEnablePlayMode(false);
        m_world.Xr.Rig.Head = new Pose(s_place, Quaternion.Identity);
        Step(0.1f);
        m_empty = m_view.Read(m_world);
    }

    /// <param name="choice">A part of the names wanted, "--small", both or neither.</param>
    internal static int Run(string folder, string[] choice)
    {
        const string small = "--small";
        using var gallery = new GalleryCommand(folder, choice.Contains(small));
        return gallery.DrawAll(choice.FirstOrDefault(word => word != small, "")) ? 0 : 1;
    }

    public void Dispose()
    {
        m_view.Dispose();
        m_world.Dispose();
    }

    private bool DrawAll(string wanted)
    {
        using World.Visit visit = m_world.Enter();
        foreach ((string name, Template template) in GalleryTemplates.All)
            if (name.Contains(wanted, StringComparison.OrdinalIgnoreCase))
                Draw(name, template);
        DrawInUse(wanted);
        DrawToys(wanted);
        if (m_sheet.IsEmpty)
        {
            Console.Error.WriteLine($"Nothing is called {wanted}");
            return false;
        }
        m_sheet.Save(Path.Combine(m_folder, "all.png"));
        return m_isComplete;
    }

    private void Draw(string name, Template template)
    {
        SceneObject shown = m_world.Instantiate(template);
        // Pages of hand menus sleep until they have a hand.
        shown.Get<HandUIPage>()?.SetBodyPart(BPNode.RightHand);
        shown.SetActive(true);
        shown.Transform.Position = s_place + new Vector3(0, 0, k_distance);
        Step(2 * k_frameTime);
        Bounds box = BoxOf(shown);
        if (box.Size.Z > k_lyingFrom * box.Size.Y)
        {
            shown.Transform.Rotation = s_tipped;
            box = BoxOf(shown);
        }
        Centre(shown, box);
        if (box.Size.LargestComponent() > k_leastSize)
            Shoot(name, shown);
        else if (box.Size == Vector3.Zero && shown.GetBelow<UIElement3D>() is not null)
            Complain(name);
        shown.Destroy();
        // Pages that place the scene leave its marker out.
        GameManager.Instance.GetStage()!.LockMarker();
        Step(k_frameTime);
    }

    /// <summary>Puts a thing before the camera, at true scale or as far away as it takes to see all of it.</summary>
    private static void Centre(SceneObject shown, Bounds box)
    {
        float away = k_distance * (MathF.Max(1, PartOfView(box.Size) * k_roomForDepth) - 1);
        shown.Transform.Position += (s_place - box.Center) with { Z = away };
    }

    /// <summary>How much of the view's width or height a thing takes, whichever is more.</summary>
    private static float PartOfView(Vector3 size)
    {
        Vector2 view = 2 * k_distance * GameCamera.main.HalfHeight * new Vector2(GameCamera.main.Aspect, 1);
        return MathF.Max(size.X / view.X, size.Y / view.Y);
    }

    /// <summary>Takes the picture of a thing; of windows one for each page of theirs or of a window within them.</summary>
    private void Shoot(string name, SceneObject shown)
    {
        UIPage3D[] pages = [.. shown.GetAllBelow<UIPage3D>(inactiveToo: true).Where(page => page.GetParentWindow() is UIWindow3D)];
        if (pages.Length == 0)
            Shoot(name, BoxOf(shown).Size);
        foreach (UIPage3D page in pages)
        {
            Open(page, shown);
            Shoot($"{name} - {page.GetTitle()}", BoxOf(shown).Size);
        }
    }

    /// <summary>Opens a page by its own button, and by the tab that this belongs to, where there are such.</summary>
    private static void Open(UIPage3D page, SceneObject shown)
    {
        UIToggle3D[] toggles = [.. shown.GetAllBelow<UIToggle3D>(inactiveToo: true)];
        if (toggles.LastOrDefault(toggle => toggle.SceneObject.Name == page.GetTitle()) is { } button)
        {
            toggles.FirstOrDefault(tab => tab != button && tab.SceneObject.Name == button.SceneObject.Parent?.Name)?.SetToggleState(true, performCallbacks: true);
            button.SetToggleState(true, performCallbacks: true);
        }
        if (!page.IsActiveAndEnabled)
            page.GetParentWindow()!.ShowPage(page);
    }

    private void Shoot(string name, Vector3 size)
    {
        Step(0.3f);
        string file = Path.Combine(m_folder, name + ".png");
        if (m_view.Screenshot(m_world, file).AsSpan().SequenceEqual(m_empty))
            Complain(name);
        m_sheet.Add(file, name, PartOfView(size) + k_margin);
        Console.WriteLine(file);
    }

    private void Complain(string name)
    {
        Console.Error.WriteLine($"error: {name} shows nothing");
        m_isComplete = false;
    }

    /// <summary>The box around what can be seen; without size while all of it waits, as a picture does for its file.</summary>
    private static Bounds BoxOf(SceneObject shown)
    {
        Bounds? box = null;
        foreach (Renderer renderer in shown.GetAllBelow<Renderer>())
            if (renderer.IsActiveAndEnabled)
                box = box?.With(renderer.WorldBounds) ?? renderer.WorldBounds;
        return box ?? new Bounds();
    }

    private void Step(float seconds)
    {
        for (float time = 0; time < seconds; time += k_frameTime)
            m_world.Step(k_frameTime);
    }
}
