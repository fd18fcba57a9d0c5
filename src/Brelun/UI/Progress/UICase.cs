namespace Brelun.UI;

/// <summary>A hollow in a window with a thing in it, as behind glass. The thing turns on a floor.</summary>
public sealed class UICase : Component
{
    /// <summary>What stands on a floor is seen a little from above.</summary>
    internal const float k_tilt = -20;

    /// <summary>Deeper, things would seem to stand beside their floor when seen from the side.</summary>
    internal const float k_depth = 0.12f;

    internal const float k_floorWidth = 0.74f, k_floorDepth = 0.36f * k_floorWidth;

    /// <summary>Degrees by which the thing looks past the user at first.</summary>
    internal const float k_fromTheSide = 35;

    private const float k_margin = 0.008f;

    /// <summary>Size of a scene's ground, by that of what stands there.</summary>
    private const float k_aroundScene = 1.15f;

    /// <summary>The far edge of a square floor by its near one, or it would seem to stand like a wall.</summary>
    internal const float k_farEdge = 0.8f;

    private static readonly float s_backwards = MathF.Sin(-k_tilt * MathF.PI / 180);

    [Authored] public Vector2 m_size;

    /// <summary>Width of what turns in it.</summary>
    [Authored] public float m_turningWidth;

    [Authored] public MeshRenderer m_floor = null!;
    [Authored] public UIText3D m_note = null!;
    [Authored] public Mesh m_roundFloor = null!, m_squareFloor = null!;

    /// <summary>Lies below the things of a scene, which may stand far apart.</summary>
    [Authored] public MeshRenderer m_ground = null!;

    /// <summary>Carries the thing, its foot in the middle of the floor.</summary>
    [Authored] public SpinningModel m_pivot = null!;

    private SceneObject? m_thing;
    private MeshRenderer? m_picture;

    public SceneObject? Thing => m_thing.OrNull();

    /// <summary>Shows the floor if a thing stands on it: that may have been put there before the window was first seen.</summary>
    protected override void OnCreated() => m_floor.SceneObject.SetActive(m_thing.IsAlive());

    /// <summary>The thing in it is its owner's again. Nobody sees it any more, or it would float where the case was.</summary>
    public void Clear()
    {
        Thing?.SetActive(false);
        Thing?.SetParent(null);
        m_thing = null;
        m_picture.OrNull()?.SceneObject.SetActive(false);
        m_note.SetText("");
        m_floor.SceneObject.SetActive(false);
        m_ground.SceneObject.SetActive(false);
    }

    /// <summary>Shows the thing as large as it fits.</summary>
    /// <param name="size">Of the thing in its own space; by default that of its meshes.</param>
    /// <param name="frontAngle">Degrees by which it is turned to look at the user.</param>
    public void Show(SceneObject thing, Bounds? size = null, float frontAngle = 180)
    {
        Take(thing, frontAngle - k_fromTheSide);
        m_pivot.SetIsSpinning(true);
        Bounds box = size ?? GameUtils.GetMeshBoundsIn(m_pivot.Transform, thing);
        // All round, as it turns.
        float width = box.Size.FromAbove().Length();
        Fit(thing, box, width, width, m_turningWidth);
    }

    /// <summary>Shows many things on their floor as the user sees them.</summary>
    /// <param name="size">Seen from there.</param>
    public void ShowScene(SceneObject scene, Bounds size)
    {
        Take(scene, 0);
        m_floor.SceneObject.SetActive(false);
        m_ground.SceneObject.SetActive(true);
        m_pivot.SetIsSpinning(false);
        var ground = new Vector2(size.Size.X / k_farEdge, size.Size.Z) * k_aroundScene;
        Fit(scene, size, ground.X, ground.Y, m_size.X);
        m_ground.Transform.LocalScale = new Vector3(ground / new Vector2(m_squareFloor.Bounds.Size.X, m_squareFloor.Bounds.Size.Y), 1);
    }

    /// <summary>Fills the hollow with the things of a photograph. What is around them is cut off.</summary>
    public void ShowPicture(FramedPhoto photo)
    {
        Clear();
        m_picture = m_picture.OrNull() ?? World.CreateObject("Picture", SceneObject).Add<MeshRenderer>(static face =>
            (face.Material, face.CastsShadows) = (new Material(Shading.Unlit, Colour.White), false));
        m_picture.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_letterDepth);
        Vector2 size = m_size with { Y = MathF.Min(m_size.Y, m_size.X / photo.Aspect) };
        m_picture.Mesh = World.Service<UiAssets>().PictureOf(size, UiStyle.Hollow(size).Radius, photo.Aspect, photo.PartFor(size.X / size.Y));
        m_picture.Material!.Texture = photo.Picture;
        m_picture.SceneObject.SetActive(true);
    }

    private void Take(SceneObject thing, float angle)
    {
        Clear();
        m_thing = thing;
        m_floor.SceneObject.SetActive(true);
        m_pivot.Transform.LocalScale = Vector3.One;
        m_pivot.Transform.LocalEuler = new Vector3(0, angle, 0);
        thing.SetParent(m_pivot.SceneObject, keepWorldPose: false);
        thing.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        thing.SetActive(true);
    }

    /// <summary>Chooses the floor: a square one for scenes, a round one for single things.</summary>
    public void SetIsScene(bool isScene)
    {
        m_floor.Mesh = isScene ? m_squareFloor : m_roundFloor;
        m_floor.Transform.LocalScale = new Vector3(1, isScene ? 1 : k_floorDepth / k_floorWidth, 1);
    }

    /// <summary>Shows by ivory that the thing can be taken out.</summary>
    public void SetCanBeTaken(bool canBeTaken) =>
        m_floor.Material = World.Service<UiAssets>().Flat(canBeTaken ? UiStyle.s_ivory : UiStyle.s_dim);

    private void Fit(SceneObject thing, Bounds box, float width, float depth, float mostWidth)
    {
        if (width <= 0)
            return;
        thing.Transform.LocalPosition = -(box.Center with { Y = box.Center.Y - box.Extents.Y });
        float room = m_size.Y - 2 * k_margin - m_turningWidth * k_floorDepth / 2;
        float scale = MathF.Min((mostWidth - 2 * k_margin) / width, room / (box.Size.Y + depth * s_backwards / 2));
        m_pivot.Transform.LocalScale = new Vector3(scale);
        // All of it before the ground of the hollow.
        m_pivot.Transform.LocalPosition = m_pivot.Transform.Parent!.ToLocalVector(m_pivot.Transform.Parent.Parent!.ToWorldVector(new Vector3(0, 0, -depth * scale / 2)));
    }
}
