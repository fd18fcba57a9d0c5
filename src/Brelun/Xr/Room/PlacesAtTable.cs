using Platform.Xr;

namespace Brelun.Xr;

/// <summary>Gives everybody in a room a place of their own around the table, the first the one where a program starts.</summary>
public sealed class PlacesAtTable : RoomListener
{
    private const float k_eyes = 1.6f;
    private const float k_lookingDown = 20;

    /// <summary>The places lie on an ellipse with these half axes.</summary>
    private static readonly Vector2 s_reach = new(1.6f, 1.08f);

    /// <summary>Tenths of the way round, so that those who come first stand far apart.</summary>
    private static readonly int[] s_order = [0, 5, 3, 8, 2, 7, 1, 6, 4, 9];

    protected override void OnJoined()
    {
        SimulatedRig rig = World.Xr.Rig;
        Pose place = PlaceOf(World.Room.LocalPlayer.Seat);
        if (place == rig.Place)
            return;
        rig.Place = place;
        rig.MoveTo(place);
    }

    private Pose PlaceOf(int seat)
    {
        (float sin, float cos) = MathF.SinCos(s_order[seat] * MathF.Tau / s_order.Length);
        Vector3 toTable = new(sin * s_reach.X, 0, cos * s_reach.Y);
        Vector3 place = HomeRoom.TableTop with { X = 0, Y = k_eyes } - toTable;
        Quaternion view = Rotation.FromEuler(k_lookingDown, float.RadiansToDegrees(MathF.Atan2(toTable.X, toTable.Z)), 0);
        // The table may have been moved.
        Transform scene = Get<HomeRoom>()!.TablePlace;
        return new Pose(scene.ToWorldPoint(place), scene.Rotation * view);
    }
}
