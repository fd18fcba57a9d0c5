using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Platform.Input;

namespace Brelun.Tests.Menus;

/// <summary>Somebody who presses whatever there is, with mouse and keys, and remembers what it was.</summary>
internal sealed class Wanderer
{
    private const int k_remembered = 40;

    private static readonly Key[] s_keys =
    [
        Key.Escape, Key.Escape, Key.Escape, Key.Tab, Key.Tab, Key.F, Key.F, Key.F, Key.Enter, Key.X, Key.G, Key.L, Key.Space, Key.C, Key.Z,
        Key.W, Key.A, Key.S, Key.D, Key.Q, Key.E, Key.R, Key.M, Key.D1, Key.D2, Key.D3, Key.D0, Key.V, Key.F1, Key.F2, Key.F3, Key.F5,
        Key.Up, Key.Left, Key.Down, Key.Right, Key.LeftBracket, Key.RightBracket, Key.LeftAlt, Key.MouseRight, Key.MouseMiddle,
    ];

    private readonly World m_world;
    private readonly Random m_random;
    private readonly Action<int> m_step;
    private readonly Desk m_desk;
    private readonly Queue<string> m_deeds = new();

    /// <param name="step">Lets so many frames pass.</param>
    internal Wanderer(World world, int seed, Action<int> step)
    {
        (m_world, m_random, m_step) = (world, new Random(seed), step);
        m_desk = new Desk(world);
    }

    /// <summary>The last ones, for who wants to see it again.</summary>
    internal string Deeds => string.Join('\n', m_deeds);

    internal void DoSomething()
    {
        int choice = m_random.Next(100);
        if (choice < 55 && FindWidget() is { } widget)
            Click(widget.Place, widget.Name);
        else if (choice < 70 && FindThing() is { } thing)
        {
            Move(thing.Place);
            m_step(8);
            if (m_random.Next(3) == 0)
                Drag();
            else
                Press(Key.F, "on " + thing.Name);
        }
        else if (choice < 78)
            Click(new Vector2(m_random.Next(1280), m_random.Next(720)), "");
        else if (choice < 80)
        {
            Note("type");
            m_desk.Type("x1");
            m_step(1);
        }
        else
            Press(IsMenuGone && m_random.Next(2) == 0 ? Key.Tab : s_keys[m_random.Next(s_keys.Length)], "");
    }

    internal void Press(Key key, string where)
    {
        Note($"{key} {where}");
        m_desk.Press(key, key <= Key.Z ? key : Key.None);
        m_step(3);
        m_desk.Release(key);
        m_step(3);
    }

    internal void Note(string deed)
    {
        m_deeds.Enqueue(deed);
        if (m_deeds.Count > k_remembered)
            m_deeds.Dequeue();
    }

    internal void Click(Vector2 place, string name)
    {
        Note($"click {place.X:0} {place.Y:0} {name}");
        m_desk.Move(place);
        m_desk.Press(Key.MouseLeft);
        m_step(11);
        m_desk.Release(Key.MouseLeft);
        m_step(3);
    }

    internal void Move(Vector2 place) => m_desk.Move(place);

    internal void Hold(bool isHeld)
    {
        if (isHeld)
            m_desk.Press(Key.MouseLeft);
        else
            m_desk.Release(Key.MouseLeft);
    }

    /// <summary>Where it is seen; null beside the picture.</summary>
    internal Vector2? PlaceOf(Vector3 point)
    {
        using (m_world.Enter())
            return GameCamera.main.ToViewport(point) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 } seen ? new Vector2(seen.X * 1280, (1 - seen.Y) * 720) : null;
    }

    private bool IsMenuGone
    {
        get
        {
            using (m_world.Enter())
                return PlayerManager.Instance.GetLocalPlayer()?.IsShowingUI() == false;
        }
    }

    private void Drag()
    {
        Note("drag");
        m_desk.Press(Key.MouseLeft);
        m_step(20);
        m_desk.Move(new Vector2(m_random.Next(1280), m_random.Next(720)));
        m_step(10);
        m_desk.Release(Key.MouseLeft);
        m_step(3);
    }

    private (Vector2 Place, string Name)? FindWidget() => Choose(m_world.FindAll<UI3DModel>(), model =>
    {
        using (m_world.Enter())
            return (model.SceneObject.Get<Platform.Graphics.MeshRenderer>()?.WorldBounds.Center ?? model.Transform.Position, model.SceneObject.Path);
    });

    private (Vector2 Place, string Name)? FindThing() => Choose(m_world.FindAll<Interactible>(), thing => (thing.Transform.Position, thing.SceneObject.Name));

    private (Vector2 Place, string Name)? Choose<T>(List<T> all, Func<T, (Vector3 Point, string Name)> describe)
    {
        for (int i = 0; i < 5 && all.Count > 0; i++)
        {
            (Vector3 point, string name) = describe(all[m_random.Next(all.Count)]);
            if (PlaceOf(point) is { } place)
                return (place, name);
        }
        return null;
    }
}
