using Brelun.House;
using System.Numerics;
using Brelun.Core;
using Brelun.Physics;
using Brelun.Sharing;
using Brelun.Startup;
using Brelun.UI;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using Platform.Scene;
using Platform.Text;

namespace App;

/// <summary>A picture of things on the table of the program's own room.</summary>
/// <param name="Arrange">Puts them there; below the given object what belongs to no scene.</param>
/// <param name="At">What the camera looks at, from the middle of the table top on.</param>
/// <param name="Turn">Of the camera, downwards and to the right, in degrees.</param>
/// <param name="Lens">Degrees from the lower edge of the picture to the upper one.</param>
internal sealed record Photo(string Name, Action<SceneObject> Arrange, Vector3 At, Vector2 Turn, float Away, float Lens)
{
    /// <summary>Where a hand is that points at something; null without one.</summary>
    internal Pose? Hand { get; init; }

    /// <summary>The picture is shown whole, so it is higher than those on buttons.</summary>
    internal bool IsWhole { get; init; }

    internal static readonly Photo[] All =
    [
        new("car", _ => Put(ToysItems.FlyingCar, new(0, 0, -0.2f), 128), new(0, 0.033f, -0.2f), new(27, 0), 0.75f, 23.5f),
        new("ball", _ => Put(ToysItems.SoccerBall, new(0, 0.32f, 0), 0), new(0.005f, 0.36f, 0), new(-2, 0), 0.7f, 15.4f),
        new("figure", PutFigures, new(0.03f, 0.122f, 0), new(10, 4), 0.95f, 36.5f),
        new("word", Write, new(0, 0.034f, 0), new(18, -8), 0.8f, 17.5f),
        new("take", PutFirstScene, new(0.065f, 0.085f, 0), new(27, 0), 0.95f, 45)
        {
            Hand = PointFrom(new(0.305f, 0.089f, -0.337f), new(-0.02f, 0.1f, 0)),
            IsWhole = true,
        },
        // Behind the web pages.
        new("room", PutFirstScene, new(-0.22f, 0.26f, 0), new(9, 0), 1.2f, 48) { IsWhole = true },
    ];

    internal Pose Camera
    {
        get
        {
            Quaternion rotation = Rotation.FromEuler(Turn.X, Turn.Y, 0);
            return new Pose(HomeRoom.TableTop + At - rotation.Rotate(Vector3.UnitZ) * Away, rotation);
        }
    }

    private static void Put(ToysItems toy, Vector3 place, float yaw)
    {
        SceneObject thing = ItemManager.Instance.Spawn((int)toy, ItemType.Toys, default, Quaternion.Identity, 0)!;
        thing.Get<PhysicsComponent>()!.SetIsFrozen(true);
        float foot = thing.Transform.Position.Y - thing.UnturnedColliderBounds()!.Value.Min.Y;
        thing.Transform.SetPose(HomeRoom.TableTop + place with { Y = place.Y + foot }, Rotation.FromEuler(0, yaw, 0));
    }

    private static void PutFigures(SceneObject props)
    {
        Figures.Robot.Spawn(HomeRoom.TableTop + new Vector3(-0.09f, 0, 0), 188);
        Figures.Owl.Spawn(HomeRoom.TableTop + new Vector3(0.16f, 0, 0.06f), 196);
    }

    private static void PutFirstScene(SceneObject props)
    {
        foreach (Shipment _ in TableScene.Build(GameManager.Instance.GetStage()!))
            return;
    }

    private static Pose PointFrom(Vector3 place, Vector3 target) => new(HomeRoom.TableTop + place, Rotation.LookRotation(target - place));

    private static void Write(SceneObject props)
    {
        props.Transform.Position = HomeRoom.TableTop;
        props.Add<UIText3D>(text =>
        {
            (text.m_text, text.m_font, text.m_isSolid) = ("Hello", Fonts.Round, true);
            (text.m_size, text.m_depth, text.m_textAnchor) = (0.07f, 0.03f, TextAnchor.LowerCenter);
            text.m_frontColor = UiStyle.s_cream;
            text.m_sideColor = text.m_plateColor = Colour.Hex("#D65A4A");
            text.m_frontMaterial = text.m_sideMaterial = new Material(Shading.Lit, Colour.White);
        });
    }
}
