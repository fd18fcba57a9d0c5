/*
 * Builds the stage's object tree from a template: networking, property and persistence components
 * on the root, then children for the players, the floor, the centre marker and the boundary. The
 * Stage component is added after them, because its set-up takes references to the finished
 * children. The floor is a box to collide with and a separate round mesh to look at, which is made
 * once and shared.
 */
namespace Brelun.Xr;

public sealed partial class Stage
{
    private const float k_floorSize = 32;

    private static readonly Mesh s_floor = MakeFloor();

    [Template("Items/Stage")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Persistence>();
        SceneObject players = scope.Child("Players");
        SceneObject floor = AddFloor(scope);
        StageCenterMarker marker = StageCenterMarker.AddTo(scope);
        StageBoundary boundary = StageBoundary.AddTo(scope);
        scope.Add<Stage>(stage =>
        {
            stage.m_playersContainer = players;
            stage.m_floorCollider = floor;
            stage.m_centerMarker = marker;
            stage.m_stageBoundary = boundary;
            // Nothing is put on the floor's renderer here; the stage only holds both materials,
            // one for virtual and one for real surroundings.
            stage.m_vrFloorMaterial = new Material(Shading.Lit, Colour.Hex("#B98D62")) { IsTransparent = true, DrawOrder = 2490 };
            // The real floor is seen through it.
            stage.m_arFloorMaterial = new Material(Shading.Lit, Colour.Clear) { IsTransparent = true };
        });
    }

    private static SceneObject AddFloor(BuildScope scope)
    {
        SceneObject floor = scope.Child("Floor");
        floor.Layer = Layers.Floor;
        floor.Add<BoxCollider>(box =>
        {
            box.Size = new Vector3(k_floorSize, 1, k_floorSize);
            // The box is 1 thick and sunk by half of that, so it spans y from -1 to 0 and its top
            // lies level with the stage's origin.
            box.Center = new Vector3(0, -0.5f, 0);
        });
        floor.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = s_floor;
            renderer.CastsShadows = false;
        });
        return floor;
    }

    /// <summary>Round, and lost in the distance.</summary>
    private static Mesh MakeFloor()
    {
        const int sides = 32;
        var builder = new MeshBuilder();
        int middle = builder.AddVertex(default, Vector3.UnitY);
        // Two rings: an opaque one at radius 4 and a fully transparent one at 16, so the floor
        // fades out between them. Vertex 0 is the middle, 1 to 32 the inner ring, 33 to 64 the
        // outer.
        foreach ((float radius, byte alpha) in (ReadOnlySpan<(float, byte)>)[(4, 255), (k_floorSize / 2, 0)])
        {
            builder.Colour = Colour32.White with { A = alpha };
            for (int i = 0; i < sides; i++)
            {
                (float sin, float cos) = MathF.SinCos(MathF.Tau * i / sides);
                builder.AddVertex(new Vector3(sin, 0, cos) * radius, Vector3.UnitY);
            }
        }
        for (int i = 0; i < sides; i++)
        {
            // The modulo closes the circle: for i = 31, next is 0, which joins vertices 32 and 64
            // to 1 and 33.
            int next = (i + 1) % sides, near = middle + 1, far = near + sides;
            builder.AddTriangle(middle, near + i, near + next);
            builder.AddQuad(near + i, far + i, far + next, near + next);
        }
        return builder.ToMesh("Floor");
    }
}
