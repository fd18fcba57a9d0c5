/*
 * Opens the physics editor on a picture and checks what becomes of the picture, of the panel and
 * of the service. Each test spawns its picture with SpawnPoster and hands it to Edit, which starts
 * the service on it. After that a test either calls the service that ServiceOf finds, or clicks
 * through the panel with Drive and reads the texts there. Calls into a world go through In, and
 * Run gives the world time to act on them before something is checked. Two tests start a second
 * world, to see that a friend's copy follows and that a friend can end the edit.
 */
using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.PhysicsEditor;
using Brelun.UI;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using static Brelun.Services.ServiceManager;

namespace Brelun.Tests.PhysicsEditor;

public sealed class PhysicsEditorTests : CloudTest
{
    private const string k_poster = "/pictures/poster.png";

    /// <summary>
    /// A white square: 20 × 20 pixels of four bytes make 1600.
    /// </summary>
    private static readonly byte[] s_png = PictureFile.ToPng(20, 20, [.. Enumerable.Repeat((byte)255, 1600)]);

    private static PhysicsEditorService ServiceOf(World world) =>
        In(world, () => (PhysicsEditorService)ServiceManager.Instance.GetServiceById(SERVICE_IDS.PHYSICS_EDIT)!);

    /// <summary>
    /// The world has run on for a second when this returns. The mode decides whether the editor
    /// will allow physics: the default box can have them, a concave mesh is refused.
    /// </summary>
    private ImageNetworkObject SpawnPoster(World world, Vector3 place, BrelunModel.CollisionMode mode = BrelunModel.CollisionMode.BasicBox)
    {
        Serve(k_poster, s_png);
        Serve(k_poster, s_png);
        ImageNetworkObject poster = In(world, () =>
        {
            var image = ItemManager.Instance.Spawn(GameManager.m_imageObjectItemId, ItemType.Internal, place, Quaternion.Identity, 0)!.Get<ImageNetworkObject>()!;
            image.InitializeWith(k_poster);
            image.LocalSetCollisionMode(mode);
            return image;
        });
        Run(1);
        return poster;
    }

    private void Edit(World world, NetworkObject thing)
    {
        // The service is asked for by its number, and the wait after it lets the panel open before
        // a script looks for its buttons.
        In(world, () => ServiceManager.Instance.StartEditingItem(thing.SceneObject, isNewItem: false, (int)SERVICE_IDS.PHYSICS_EDIT));
        Run(0.3f);
    }

    [Fact]
    public void A_picture_that_gets_physics_falls_alike_for_everybody()
    {
        World[] worlds = StartTwo();
        (World a, World b) = (worlds[0], worlds[1]);
        // Both floors are emptied, since the poster has to come down to less than 0.1 m in the end
        // and nothing may catch it on its way.
        Array.ForEach(worlds, ClearFloor);
        ImageNetworkObject poster = SpawnPoster(a, new Vector3(-1.8f, 2, 0)), seen = SeenBy(b, poster)!;
        In(a, () => poster.Get<Interactible>()!.LocalScaleTo(2));
        Run(0.3f);
        Edit(a, poster);
        Assert.Contains("Physics are Off", Drive(a, "texts"));
        Drive(a, """
            click "Physics are Off"
            wait 0.15
            """);
        Assert.Contains("Physics Active", Drive(a, "texts"));
        // It was spawned at a height of 2, so this is how far it has come down since the click.
        // More than zero means that it falls while it is still being edited.
        float start = 2 - In(a, () => GameUtils.WorldToStagePoint(poster.Transform.Position)).Y;
        Assert.True(start > 0);
        foreach (NetworkObject thing in (NetworkObject[])[poster, seen])
        {
            // Read from the component of each world, so the friend's copy must have got the same
            // values and not merely the same movement.
            PropertyTable physics = thing.Get<PropertyClass>()!.GetProperties(thing.Get<PhysicsComponent>()!)!;
            Assert.Equal([0.5f, false, 1f], new[] { physics["UM"], physics["SG"], physics["GI"] });
        }
        Run(3);
        // After three seconds both have come to rest, and the two copies may differ by less than a
        // centimetre.
        Assert.True(Vector3.Distance(poster.Transform.LocalPosition, seen.Transform.LocalPosition) < 0.01f);
        Assert.True(poster.Transform.Position.Y < 0.1f);
    }

    [Theory]
    [InlineData("2.5", 2.5f, "")]
    [InlineData("0", 0.1f, "Mass can't be 0")]
    [InlineData("-3", 3, "Mass can't be negative")]
    [InlineData("", 1, "Invalid mass")]
    public void The_mass_field_mends_what_can_not_be(string typed, float mass, string complaint)
    {
        // What can't be a mass is replaced and not refused: 0 becomes 0.1, -3 loses its sign, and
        // an empty field gives 1. Just the row with 2.5 expects no complaint.
        World world = StartWithCloud();
        NetworkObject brick = SpawnPoster(world, new Vector3(-1.8f, 1, 0));
        Edit(world, brick);
        In(world, () => ServiceOf(world).SetPhysicsEnabledState(true));
        Run(0.2f);
        var field = world.Find<PhysicsEditorServiceEditPanel>()!.SceneObject.GetBelow<UIInputTextField>()!;
        In(world, () => field.SetTextString(typed));
        // Setting the text doesn't end the input, so the events that take the mass over are run by
        // hand.
        In(world, () => field.m_onInputCompleteEvents.Run());
        Assert.Equal(mass, ServiceOf(world).GetMassAtCurrentScale(), 1e-4f);
        // The field has to show the mended number too, or the user would go on reading what was
        // typed.
        Assert.True(In(world, () => field.GetNumericValue(out float shown) && shown == mass));
        if (complaint.Length > 0)
            Assert.Contains(complaint, Drive(world, "texts"));
    }

    [Fact]
    public void Weight_can_lie_anywhere_between_the_faces()
    {
        World world = StartWithCloud();
        NetworkObject poster = SpawnPoster(world, new Vector3(-1.8f, 1, 0));
        Edit(world, poster);
        PhysicsEditorService service = ServiceOf(world);
        In(world, () => service.SetPhysicsEnabledState(true));
        // Frozen, it stays where it is while the box and the centre of gravity are read one after
        // the other.
        In(world, () => service.SetIsFrozen(true));
        Run(0.2f);
        // Normalized means in parts of the half size: 0 is the middle of the box, and 1 along X
        // lies on its right face, at the centre plus Extents.X.
        In(world, () => service.SetCenterOfGravityNormalized(new Vector3(1, 0, 0)));
        Run(0.1f);
        Bounds box = In(world, () => poster.SceneObject.GetBelow<BrelunModel>()!.Get<BoxCollider>()!.WorldBounds);
        Vector3 side = box.Center + new Vector3(box.Extents.X, 0, 0);
        Assert.True(Vector3.Distance(side, service.GetCenterOfGravityWorldPos()) < 0.002f, $"{service.GetCenterOfGravityWorldPos()} instead of {side}");
        Assert.True(Vector3.Distance(Vector3.UnitX, In(world, service.GetCenterOfGravityNormalized)) < 0.01f);
    }

    [Fact]
    public void Its_surface_is_felt_at_once()
    {
        World world = StartWithCloud();
        NetworkObject poster = SpawnPoster(world, new Vector3(-1.8f, 1, 0));
        Edit(world, poster);
        In(world, () => ServiceOf(world).SetMaterialBouncyness(0.9f));
        // With the maximum of the two surfaces, the 0.9 of the poster counts whatever the floor
        // has. Both values are set before there are physics, so they must be carried over when
        // those are turned on.
        In(world, () => ServiceOf(world).SetMaterialBounceCombine((int)CombineMode.Maximum));
        In(world, () => ServiceOf(world).SetPhysicsEnabledState(true));
        Run(0.2f);
        float highest = 0;
        bool hasFallen = false;
        for (int i = 0; i < 100; i++)
        {
            Step();
            float speed = poster.Get<PhysicsComponent>()!.GetVelocity().Y;
            hasFallen |= speed < -2;
            // Nothing counts before it has fallen faster than 2 m/s, so that a push at the start
            // isn't taken for a rebound. With speeds of 1, -2.5 and 3 the highest is 0, 0 and then
            // 3.
            highest = hasFallen ? MathF.Max(highest, speed) : 0;
        }
        Assert.True(highest > 2, $"it rebounds with {highest} m/s");
    }

    [Fact]
    public void What_can_not_have_physics_says_so()
    {
        World world = StartWithCloud();
        NetworkObject poster = SpawnPoster(world, new Vector3(0, 1, 0), BrelunModel.CollisionMode.MeshColliderConcave);
        Edit(world, poster);
        In(world, () => ServiceOf(world).SetPhysicsEnabledState(true));
        Assert.Contains("Physics are not allowed on this model", Drive(world, "texts"));
        // The refusal has to leave the poster as it was, without a component.
        Assert.Null(poster.Get<PhysicsComponent>());
    }

    /// <summary>The reach shows only on its tab, and nothing of the edit is left in the end.</summary>
    [Fact]
    public void A_field_is_seen_while_it_is_set()
    {
        World world = StartWithCloud();
        NetworkObject poster = SpawnPoster(world, new Vector3(-1.8f, 1, 0));
        Edit(world, poster);
        In(world, () => ServiceOf(world).SetPhysicsEnabledState(true));
        In(world, () => ServiceOf(world).SetIsFrozen(true));
        Run(0.2f);
        // The visual is expected only after a shape was picked in place of None, with the Field
        // tab still open.
        Drive(world, """
            click Advanced
            wait 0.2
            click Field
            wait 0.2
            click None
            wait 0.2
            click Sphere
            wait 0.2
            """);
        Assert.NotNull(world.Find<ForceFieldVisual>());
        Drive(world, """
            click Surface
            wait 0.2
            """);
        Assert.Null(world.Find<ForceFieldVisual>());
        // Back to the tab that shows the reach, so that quitting has a visual to take away.
        Drive(world, """
            click Field
            wait 0.2
            """);
        Assert.True(In(world, () => GameSettings.Instance.GetPlayModeEnabled()));
        In(world, ServiceOf(world).QuitServiceRequest);
        Run(0.2f);
        Assert.Null(world.Find<ForceFieldVisual>());
        Assert.False(ServiceOf(world).IsConnected());
    }

    [Fact]
    public void It_ends_with_its_thing()
    {
        World[] worlds = StartTwo();
        (World a, World b) = (worlds[0], worlds[1]);
        NetworkObject poster = SpawnPoster(a, new Vector3(-1.8f, 1, 0));
        Edit(a, poster);
        // The friend removes the poster while the first user is still editing it, and the service
        // there has to close by itself.
        In(b, () => SeenBy(b, poster)!.Get<Interactible>()!.DespawnRequest());
        Run(0.5f);
        Assert.False(ServiceOf(a).IsConnected());
        Assert.False(ServiceOf(a).SceneObject.IsActive);
    }
}
