using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Xr;

public sealed class RoomMeshingTests : RoomTest
{
    private const string k_openPage = """
        click Settings
        wait 0.2
        click "/UI container/Main menu/Settings/Settings"
        wait 0.2
        """;

    [Fact]
    public void The_room_is_found_piece_by_piece_however_often_the_scan_is_interrupted()
    {
        World world = Start();
        Drive(world, k_openPage);
        PressWidget(world);
        Drive(world, "click \"Map the room\"");
        var counts = new List<int>();
        for (int i = 0; i < 5; i++)
        {
            Run(0.55f);
            counts.Add(Found(world).Count);
            // Closed while a piece is on its way.
            PressWidget(world);
            Run(1);
            Assert.False(In(world, () => SpatialManager.Instance.IsCapturing()));
            Assert.Equal(counts[^1], Found(world).Count);
            PressWidget(world);
        }
        Run(6);
        Assert.True(counts[0] is 0 or 1 && counts[^1] > counts[0], string.Join(' ', counts));

        int near = Found(world).Count;
        Assert.InRange(near, counts[^1] + 1, 17);
        Drive(world, "head 1.5 1.6 1.8\nwait 6\nhead -0.5 1.6 2\nwait 4");
        Assert.Equal(21, Found(world).Count);
    }

    [Fact]
    public void A_better_quality_makes_finer_meshes_of_the_same_room()
    {
        World world = Start();
        In(world, () => SpatialManager.Instance.EnableMeshing());
        Run(8);
        (int pieces, int triangles) = (Found(world).Count, Triangles());
        In(world, () => SpatialManager.Instance.SetMeshQuality(SpatialMappingQuality.HIGH));
        Run(8);
        Assert.Equal(pieces, Found(world).Count);
        Assert.InRange(Triangles(), 8 * triangles, 20 * triangles);

        int Triangles() => Found(world).Sum(surface => surface.Mesh.TriangleCount);
    }

    [Fact]
    public void Glasses_find_floor_and_walls_and_show_them_only_while_they_scan()
    {
        World world = Start(device: "glasses");
        In(world, () => SpatialManager.Instance.EnableMeshing());
        Run(0.5f);
        SceneObject room = world.Find<SpatialMappingNRealImplementation>()!.SceneObject;
        MeshRenderer[] planes = [.. room.GetAllBelow<MeshRenderer>()];
        In(world, () => SpatialManager.Instance.SetMeshVisibility(true));
        Material? shown = planes[0].Material;
        In(world, () => SpatialManager.Instance.SetMeshVisibility(false));
        Assert.NotSame(shown, planes[0].Material);
        Assert.All(planes, plane => Assert.Equal(Layers.SpatialMapping, plane.SceneObject.Layer));
        Assert.Contains(planes, plane => plane.Transform.Up.Y > 0.99f && MathF.Abs(plane.Transform.Position.Y) < 0.05f);
        Assert.Contains(planes, plane => MathF.Abs(plane.Transform.Up.Y) < 0.01f);
    }

    [Fact]
    public void What_glasses_found_of_the_table_goes_along_with_it()
    {
        World world = Start(device: "glasses");
        In(world, () => SpatialManager.Instance.EnableMeshing());
        Run(0.5f);
        Vector3 corner = HomeRoom.TableTop - new Vector3(0.9f, 0, 0);
        Assert.Equal(corner.Y, HeightAt(corner), 0.01f);
        In(world, () => StageOf(world).RecenterAt(new Vector3(1, 0, 0), Quaternion.Identity));
        Run(0.5f);
        Assert.Equal(0, HeightAt(corner), 0.01f);

        float HeightAt(Vector3 place) =>
            In(world, () => world.Physics.Raycast(new Ray(place + Vector3.UnitY, -Vector3.UnitY), 3, out RayHit hit, Layers.k_room, triggers: false) ? hit.Point.Y : -1);
    }

    [Fact]
    public void In_an_online_room_there_is_no_scan()
    {
        World world = Start();
        In(world, () => SpatialManager.Instance.EnableMeshing());
        Run(2);
        Assert.NotEmpty(Found(world));
        EnterDen(world);
        Run(3);
        Assert.Empty(Found(world));
        Drive(world, k_openPage);
        PressWidget(world);
        Assert.Contains("Online meshing not supported", Drive(world, "texts"));
    }

    [Fact]
    public void A_scene_saved_without_the_scan_switches_it_off()
    {
        World world = Start();
        Drive(world, "save bare");
        In(world, () => SpatialManager.Instance.EnableMeshing());
        Drive(world, "save scanned\nload scanned\nwait 1");
        Assert.True(In(world, () => SpatialManager.Instance.IsMeshingEnabled()));
        Drive(world, "load bare\nwait 1");
        Assert.False(In(world, () => SpatialManager.Instance.IsMeshingEnabled()));
    }

    private static void PressWidget(World world) => In(world, () => world.Find<SpatialMappingWidget>()!.ShowPopup());
    private static List<RoomSurface> Found(World world) => [.. world.FindAll<RoomSurface>().Where(surface => surface.IsShown)];
}
