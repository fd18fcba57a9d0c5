/*
 * Builds the hollows of a window that show a thing, an icon, a place for files or a code to scan.
 * Each method makes its objects at once, but their final size is known only when the layout places
 * them, so what depends on it is set in the callback given to UiLeaf or UiColumn. Backgrounds,
 * floors and marks are flat slabs laid slightly in front of one another along negative Z, or they
 * would flicker through each other. ThingButton puts a Case inside a button.
 */
using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>Width by height. What is wider shows its thing in the middle.</summary>
    private const float k_widestCase = 1.4f;

    /// <summary>A hollow that shows a thing. It is as wide as its column.</summary>
    /// <param name="isScene">See <see cref="UICase.SetIsScene"/>.</param>
    public UICase Case(float height, bool isScene = false)
    {
        SceneObject sceneObject = Child("Case");
        UICase hollow = sceneObject.Add<UICase>();
        // The nesting sets the order: the thing turns on its pivot, is then tilted, and is last
        // scaled along the window's depth by the glass. With glass and tilt exchanged, the scaling
        // would follow the tilted axis instead.
        SceneObject floor = Child("Floor", sceneObject), glass = Child("Glass", sceneObject), tilt = Child("Tilt", glass);
        glass.Transform.LocalScale = new Vector3(1, 1, UICase.k_depth);
        tilt.Transform.LocalEuler = new Vector3(UICase.k_tilt, 0, 0);
        hollow.m_pivot = Child("Thing", tilt).Add<SpinningModel>();
        hollow.m_note = AddText(Child("Note", sceneObject), "", UiStyle.k_smallText);
        (hollow.m_note.m_alignment, hollow.m_note.m_frontColor) = (TextJustify.Left, UiStyle.s_soft);
        hollow.m_floor = floor.Add<MeshRenderer>(renderer => renderer.CastsShadows = false);
        SceneObject ground = Child("Ground", hollow.m_pivot.SceneObject);
        // The floor meshes are made upright in X and Y; this lays the one under the thing flat.
        ground.Transform.LocalEuler = new Vector3(90, 0, 0);
        hollow.m_ground = ground.Add<MeshRenderer>(renderer => renderer.CastsShadows = false);
        Add(new UiLeaf(UiKind.Picture, height / 2, height, (middle, size) =>
        {
            sceneObject.Transform.LocalPosition = new Vector3(middle, 0);
            CoverAt(sceneObject, "Hollow", 0, UiStyle.Hollow(size), m_assets.Flat(UiStyle.s_groove));
            // Puts the note in the upper left corner, one inset from the side and one and a half
            // from the top, in front of the hollow.
            hollow.m_note.Transform.LocalPosition =
                new Vector3(new Vector2(-size.X, size.Y) / 2 + UiStyle.k_captionInset * new Vector2(1, -1.5f), -2 * UiStyle.k_grooveHeight);
            // A deep floor would leave no height to what stands on it.
            float wide = MathF.Min(size.X, size.Y * k_widestCase);
            (hollow.m_size, hollow.m_turningWidth) = (size, wide);
            // The floor follows the limited width: a case of 0.3 by 0.1 counts as 0.14 wide, one
            // of 0.12 by 0.1 keeps its 0.12.
            var plate = new Vector2(wide * UICase.k_floorWidth, wide * UICase.k_floorDepth);
            // The lower edge of the floor stays k_betweenColumns above the lower edge of the
            // hollow; half the plate's height leads from there to its middle.
            var middleOfFloor = new Vector3(0, -size.Y / 2 + UiStyle.k_betweenColumns + plate.Y / 2, -2 * UiStyle.k_grooveHeight);
            floor.Transform.LocalPosition = middleOfFloor;
            glass.Transform.LocalPosition = middleOfFloor - s_hair;
            // A square whose radius is half its side is a circle.
            hollow.m_roundFloor = FloorOf(plate with { Y = plate.X }, plate.X / 2);
            hollow.m_ground.Mesh = hollow.m_squareFloor = SquareFloor(plate);
            hollow.m_ground.Material = hollow.m_floor.Material = m_assets.Flat(UiStyle.s_dim);
            // Comes last, when the size, both floor meshes and the materials have been set.
            hollow.SetIsScene(isScene);
        }) { Object = sceneObject });
        return hollow;

        Mesh FloorOf(Vector2 size, float radius) => m_assets.MeshOf(FloorSlab(size, radius));
    }

    private static Slab FloorSlab(Vector2 size, float radius) => new(size.X, size.Y, radius) { Thickness = 0, Bevel = 0, Shadow = 0 };

    /// <summary>
    /// Makes a mesh of its own rather than asking m_assets, since its vertices are changed here.
    /// The height must not be zero, because it is divided by.
    /// </summary>
    private static Mesh SquareFloor(Vector2 size)
    {
        Mesh mesh = SlabMesh.Make(FloorSlab(size, UiStyle.k_fieldEdge));
        // Narrows the plate towards its upper edge, so that it seems to lead into the depth. At
        // the lower edge the factor is 1, at the upper one k_farEdge, and in the middle halfway
        // between.
        mesh.Vertices = [.. mesh.Vertices.Select(p => p with { X = p.X * float.Lerp(1, UICase.k_farEdge, 0.5f + p.Y / size.Y) })];
        return mesh;
    }

    /// <summary>A hollow with a thing that can be pressed, and does what its kind of button does.</summary>
    internal T ThingButton<T>(float height, Action onClick, out UICase hollow) where T : UIButton3D, new()
    {
        SceneObject sceneObject = Child("Thing");
        T button = sceneObject.Add<T>();
        UI3DModel model = button.m_myModel = AddModel(sceneObject, "Model");
        // Level with the window, now the one and now the other would be found.
        model.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_slabHeight);
        button.m_iconContainer = Child("Icon", sceneObject);
        button.AddOnClickListener(onClick);
        UICase? made = null;
        // The collider waits for the placing because it has to cover the final size. The second
        // lambda has to run within Add, as its case is handed out right after.
        Add(new UiColumn { Object = sceneObject, OnPlaced = size => model.SceneObject.Add<BoxCollider>(box => Fit(box, size, UiStyle.k_slabHeight)) },
            () => made = Case(height));
        hollow = made!;
        return button;
    }

    /// <summary>Says that files can be dropped. Its corners light up while one is held over the window.</summary>
    public void DropPlace(float height, string icon, string words)
    {
        const float mark = 0.009f, thin = 0.0007f, fromEdge = 0.006f;
        SceneObject place = Child("Drop place");
        UIText3D sign = AddIcon(Child("Sign", place), icon, UiStyle.k_tileIcon), text = AddText(Child("Words", place), words, UiStyle.k_labelText);
        sign.m_frontColor = UiStyle.s_soft;
        sign.Transform.LocalPosition = new Vector3(0, UiStyle.k_smallIcon, 0);
        text.Transform.LocalPosition = new Vector3(0, -UiStyle.k_smallIcon, 0);
        Add(new UiLeaf(UiKind.Picture, height, height, (middle, size) =>
        {
            place.Transform.LocalPosition = new Vector3(middle, 0);
            CoverAt(place, "Ground", 0, UiStyle.Hollow(size), m_assets.Flat(UiStyle.s_groove));
            // The point where the two marks of a corner meet, measured from the middle: a place of
            // 0.1 by 0.06 has it at 0.044 and 0.024.
            Vector2 corner = size / 2 - new Vector2(fromEdge);
            for (int i = 0; i < 4; i++)
            {
                // Counts through the corners by sign: 0 is (-1, -1), 1 is (1, -1), 2 is (-1, 1)
                // and 3 is (1, 1).
                var side = new Vector2(i % 2 * 2 - 1, i / 2 * 2 - 1);
                // Each mark is moved inwards by half its length, so that it ends at the corner.
                // With the corner at 0.044, the flat one reaches from 0.035 to 0.044.
                AddMark(side * corner - new Vector2(side.X * mark / 2, 0), new Vector2(mark, thin));
                AddMark(side * corner - new Vector2(0, side.Y * mark / 2), new Vector2(thin, mark));
            }
            // Every run of this callback adds eight marks and this component, so it counts on
            // being placed once.
            place.Add<UIDropPlace>(drop => (drop.m_rest, drop.m_lit) = (m_assets.Flat(UiStyle.s_soft), m_assets.Flat(UiStyle.s_periwinkle)));
        }) { Object = place });

        void AddMark(Vector2 at, Vector2 size)
        {
            // The name is the one UIDropPlace holds for its marks, so both sides have to keep to
            // it.
            SceneObject line = Child(UIDropPlace.k_mark, place);
            line.Transform.LocalPosition = new Vector3(at, -2 * UiStyle.k_grooveHeight);
            Cover(line, new Slab(size.X, size.Y, 0) { Thickness = 0, Bevel = 0, Shadow = 0 }, m_assets.Flat(UiStyle.s_soft));
        }
    }

    /// <summary>A hollow with a big icon, in the place of things of its kind.</summary>
    public void EmptyCase(float height, string icon)
    {
        SceneObject place = Child("Empty case");
        AddIcon(Child("Sign", place), icon, UiStyle.k_tileIcon).m_frontColor = UiStyle.s_soft;
        // Asks for the same width and height as Case does, so that it can take the place of one
        // without moving its neighbours.
        Add(new UiLeaf(UiKind.Picture, height / 2, height, (middle, size) =>
        {
            place.Transform.LocalPosition = new Vector3(middle, 0);
            CoverAt(place, "Ground", 0, UiStyle.Hollow(size), m_assets.Flat(UiStyle.s_groove));
        }) { Object = place });
    }

    /// <summary>A code to scan, as wide as its column.</summary>
    public UICodePicture CodePicture(float side)
    {
        SceneObject sceneObject = Child("Code");
        UICodePicture code = sceneObject.Add<UICodePicture>();
        SceneObject face = Child("Face", sceneObject);
        code.m_face = face.Add<MeshRenderer>(renderer => renderer.CastsShadows = false);
        // The width stays at side whatever the column offers: GrowsWide is off and the placed size
        // is not used, so the code remains square.
        Add(new UiLeaf(UiKind.Picture, side, side, (middle, _) =>
        {
            sceneObject.Transform.LocalPosition = new Vector3(middle, 0);
            CoverAt(sceneObject, "Ground", 0, UiStyle.Field(new Vector2(side)), m_assets.Flat(UiStyle.s_cream));
            face.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_grooveHeight - 2 * UiStyle.k_hair);
            // Leaves a cream border of k_fieldEdge on all four sides of the code.
            code.m_face.Mesh = m_assets.PictureOf(new Vector2(side - 2 * UiStyle.k_fieldEdge), UiStyle.k_cellRadius, 1);
        }) { Object = sceneObject, GrowsWide = false });
        return code;
    }
}
