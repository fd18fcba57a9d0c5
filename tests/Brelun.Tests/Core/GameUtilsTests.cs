using Platform.Physics;
using Platform.Maths;

namespace Brelun.Tests.Core;

public sealed class GameUtilsTests : RoomTest
{
    [Fact]
    public void Stage_space_follows_place_turn_and_scale_of_the_stage()
    {
        World world = Start();
        Transform stage = StageOf(world).Transform;
        stage.SetPose(new Vector3(1, 0, 0), Rotation.FromEuler(0, 90, 0));
        stage.LocalScale = new Vector3(2);
        In(world, () =>
        {
            Near(Vector3.Zero, GameUtils.WorldToStagePoint(stage.Position));
            Near(new Vector3(0, 0, 1), GameUtils.WorldToStage(new Vector3(2, 0, 0)));
            Near(new Vector3(0, 0, 2), GameUtils.WorldToStageDirection(new Vector3(2, 0, 0)));
            var point = new Vector3(3, 4, 5);
            Near(point, GameUtils.StageToWorldPoint(GameUtils.WorldToStagePoint(point)));
            Near(point, GameUtils.StageToWorld(GameUtils.WorldToStage(point)));
        });

        static void Near(Vector3 expected, Vector3 actual) => Assert.True(Vector3.Distance(expected, actual) < 1e-5f, $"{expected} {actual}");
    }

    [Theory]
    [InlineData("anna@example.com", true)]
    [InlineData("a.b-c+d@mail.example.co", true)]
    [InlineData("\"odd name\"@example.com", true)]
    [InlineData("Anna@Example.com", true)]
    [InlineData("anna_@example.com", true)]
    [InlineData("anna@1example.com", true)]
    [InlineData("änna@bücher.example", true)]
    [InlineData("anna smith@example.com", false)]
    [InlineData("anna@ben@example.com", false)]
    [InlineData("anna@example.com and more", false)]
    [InlineData("anna@-example.com", false)]
    [InlineData("anna@.com", false)]
    [InlineData("anna@example", false)]
    [InlineData("anna@example.com.", false)]
    [InlineData("anna.@example.org", false)]
    [InlineData("an..na@example.org", false)]
    [InlineData("anna@example.c", false)]
    [InlineData("@example.com", false)]
    [InlineData("anna@", false)]
    [InlineData(null, false)]
    public void Mail_addresses(string? text, bool isValid) => Assert.Equal(isValid, GameUtils.ValidateEmail(text));

    [Fact]
    public void A_component_can_be_added_with_the_settings_of_another_one()
    {
        using var world = new World(new WorldOptions());
        using World.Visit visit = world.Enter();
        SphereCollider ball = world.CreateObject("Ball").Add<SphereCollider>(ball => (ball.Radius, ball.Center) = (0.3f, Vector3.UnitY));
        SphereCollider copy = world.CreateObject("Copy").AddComponent(ball);
        Assert.Equal((0.3f, Vector3.UnitY), (copy.Radius, copy.Center));
        Assert.Null(GameUtils.GetCopyOf<Collider>(copy, world.CreateObject("Box").Add<BoxCollider>()));
    }

    [Theory]
    [InlineData(GameSettings.TextureQuality.QUARTER, 4096, 4096, 512, 512)]
    [InlineData(GameSettings.TextureQuality.QUARTER, 8192, 8192, 512, 512)]
    [InlineData(GameSettings.TextureQuality.QUARTER, 2048, 2048, 512, 512)]
    [InlineData(GameSettings.TextureQuality.QUARTER, 2048, 4096, 256, 512)]
    [InlineData(GameSettings.TextureQuality.QUARTER, 63, 4096, 63, 4096)]
    [InlineData(GameSettings.TextureQuality.HALF, 4096, 4096, 1024, 1024)]
    [InlineData(GameSettings.TextureQuality.HALF, 2048, 2048, 1024, 1024)]
    [InlineData(GameSettings.TextureQuality.FULL, 8192, 8192, 8192, 8192)]
    public void Pictures_shrink_with_the_texture_quality(GameSettings.TextureQuality quality, int width, int height, int newWidth, int newHeight) =>
        Assert.Equal((newWidth, newHeight), GameUtils.FindSize(width, height, quality));
}
