using Brelun.Content;

namespace Brelun.Previews;

/// <summary>Holds the present scene, made small, while its case is seen.</summary>
public sealed class StageFigure : Component
{
    private const float k_caseHeight = 0.078f;

    /// <summary>Most things of a scene that are shown: all of them are drawn once more.</summary>
    private const int k_mostThings = 60;

    /// <summary>How much farther from the middle than the one before a thing may stand. One toy that flew away would leave the others as dots.</summary>
    private const float k_farther = 1.8f;

    /// <summary>Metres from the middle within which nothing is lost.</summary>
    private const float k_near = 0.4f;

    /// <summary>Seconds; others add and remove things while one looks.</summary>
    private const float k_betweenLooks = 0.5f;

    [Authored] private UICase m_case = null!;

    private SceneObject? m_look;
    private int m_count;

    /// <summary>Adds the figure of the scene, as wide as its page.</summary>
    internal static void Add(Ui ui) => AddTo(ui.Case(k_caseHeight, isScene: true));

    internal static void AddTo(UICase place) => place.SceneObject.Add<StageFigure>(figure => figure.m_case = place);

    protected override void OnEnabled()
    {
        m_count = -1;
        Look();
    }

    private void Look()
    {
        if (GameManager.Instance.GetStage() is { } stage && stage.GetItemCount() is var count && count != m_count)
        {
            Clear();
            m_count = count;
            if (count == 0)
                m_case.m_note.SetText("Nothing was placed yet.");
            else
                Show(stage);
        }
        After(k_betweenLooks, Look);
    }

    private void Show(Stage stage)
    {
        NetworkObject[] things = FindShown(stage);
        Vector3 there = things[0].Transform.Position - GameCamera.main.Transform.Position;
        m_look = World.CreateObject("Scene");
        SceneObject seen = World.CreateObject("Seen", m_look);
        seen.Transform.LocalRotation = Rotation.FromEuler(0, -MathF.Atan2(there.X, there.Z) * Scalar.k_radToDeg, 0);
        Bounds? size = null;
        foreach (SurfaceRenderer part in things.SelectMany(static thing => thing.SceneObject.GetAllBelow<SurfaceRenderer>()))
            if (part is { IsEnabled: true, Mesh: not null })
            {
                SurfaceRenderer copy = ItemLook.Copy(part, seen);
                copy.ReceivesShadows = false;
                if (!part.IsBacking && GameUtils.FindExactBounds(copy) is var bounds)
                    size = size?.With(bounds) ?? bounds;
            }
        m_case.ShowScene(m_look, size ?? default);
    }

    protected override void OnDisabled()
    {
        Cancel(Look);
        Clear();
    }

    private void Clear()
    {
        m_case.Clear();
        m_look.OrNull()?.Destroy();
        m_look = null;
    }

    /// <summary>
    /// The things of a scene that are shown, from its middle on: those that stand together. Pictures may hang on every wall, and say
    /// where that middle is only if there is nothing else.
    /// </summary>
    internal static NetworkObject[] FindShown(Stage stage)
    {
        NetworkObject[] things = [.. stage.GetChildren().Where(static thing => !thing.IsPartOfPerson)];
        if (things.Length == 0)
            return things;
        NetworkObject[] standing = [.. things.Where(static thing => thing is not ImageNetworkObject)];
        if (standing.Length == 0)
            standing = things;
        Vector3 middle = new(MiddleOf(static place => place.X), MiddleOf(static place => place.Y), MiddleOf(static place => place.Z));
        NetworkObject[] fromMiddle = [.. things.OrderBy(FromMiddle)];
        return [.. fromMiddle.Take(k_mostThings).TakeWhile((thing, i) =>
            i <= standing.Length / 2 || FromMiddle(thing) <= k_farther * MathF.Max(FromMiddle(fromMiddle[i - 1]), k_near))];

        float FromMiddle(NetworkObject thing) => Vector3.Distance(thing.Transform.Position, middle);
        float MiddleOf(Func<Vector3, float> axis) => standing.Select(thing => axis(thing.Transform.Position)).Order().ElementAt(standing.Length / 2);
    }
}
