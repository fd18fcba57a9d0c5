using System.Globalization;
using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.UI;

/// <summary>A world with what widgets need, and a pointer half a metre before them that points past them at first.</summary>
public abstract class WidgetTest : WorldTest
{
    protected const float k_frameTime = 0.02f;

    private readonly List<string> m_events = [];
    private readonly World.Visit m_visit;

    protected WidgetTest()
    {
        m_visit = World.Enter();
        Core.TestDevice.Add(World);
        World.Service<WindowMovers>().AddMover = InteractibleWindowDragHandle.AddTo;
        World.CreateObject("Camera").Add<Camera>().SceneObject.Add<GameCamera>();
        SceneObject managers = World.CreateObject("Managers");
        managers.Add<TextService>();
        managers.Add<UIManager>();
        managers.Add<FloatingTextManager>();
        managers.Add<UIInputManager>();
        Pointer = TestPointer.Add(World, BPNode.RightHand, new Vector3(0, 0, -0.5f));
        Pointer.Aim(Vector3.UnitY);
    }

    private protected TestPointer Pointer { get; }

    /// <summary>What the watched widgets were told since the last call.</summary>
    protected string Events()
    {
        string events = string.Join(' ', m_events);
        m_events.Clear();
        return events;
    }

    protected void Note(string text) => m_events.Add(text);

    /// <summary>Notes enter +, exit -, down d, up u, click c and hover h.</summary>
    protected T Watch<T>(T element, string name) where T : UIElement3D
    {
        element.AddOnPointerEnterListener(() => Note(name + "+"));
        element.AddOnPointerExitListener(() => Note(name + "-"));
        element.AddOnPointerDownListener(() => Note(name + "d"));
        element.AddOnPointerUpListener(() => Note(name + "u"));
        element.AddOnClickListener(() => Note(name + "c"));
        element.AddOnPointerHoverListener(() => Note(name + "h"));
        return element;
    }

    protected void Click(Vector3 target)
    {
        Pointer.Aim(target);
        Frames();
        Pointer.Press();
        Frames();
        Pointer.Release();
        Frames();
    }

    protected void Frames(int count = 1) => Step(count, k_frameTime);

    protected void Seconds(float seconds) => Frames((int)MathF.Round(seconds / k_frameTime));

    /// <summary>An element with a box to point at, 4 by 2 cm unless said otherwise.</summary>
    protected T Make<T>(Vector3 position, Action<T>? configure = null, Vector2? size = null, SceneObject? parent = null) where T : UIElement3D, new()
    {
        SceneObject made = World.Instantiate(new Template(typeof(T).Name, scope =>
        {
            UI3DModel model = AddModel(scope, size ?? new Vector2(0.04f, 0.02f));
            scope.Add<T>(element =>
            {
                element.m_myModel = model;
                configure?.Invoke(element);
            });
        }), parent, o => o.Transform.LocalPosition = position);
        return made.Get<T>()!;
    }

    protected static UI3DModel AddModel(BuildScope scope, Vector2 size, Vector2 corner = default, string name = "Model")
    {
        SceneObject shape = scope.Child(name);
        shape.Layer = Layers.UI;
        Vector3 center = new(corner, 0);
        var half = new Vector3(size / 2, 0.002f);
        shape.Add<MeshRenderer>(renderer => renderer.Mesh = new Mesh { Vertices = [center - half, center + half] });
        shape.Add<BoxCollider>(box => (box.Center, box.Size) = (center, half * 2));
        return shape.Add<UI3DModel>(model =>
        {
            model.m_defaultMaterial = new Material(Shading.Interface, Colour.Black);
            model.m_highlightedMaterial = new Material(Shading.Interface, Colour.White);
            model.m_clickedMaterial = new Material(Shading.Interface, new Colour(1, 0, 0));
        });
    }

    public override void Dispose()
    {
        m_visit.Dispose();
        base.Dispose();
    }

    protected static void AssertNear(Vector3 expected, Vector3 actual) => Assert.True((expected - actual).Length() < 1e-5f, $"{actual} is not at {expected}");

    protected static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
