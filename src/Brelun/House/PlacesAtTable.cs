using Platform.Xr;

namespace Brelun.House;

/// <summary>Gives everybody in a room a place of their own around the table, the first the one where a program starts.</summary>
public sealed class PlacesAtTable : RoomListener
{
    private const float k_eyes = 1.6f;

    /// <summary>
    /// Degrees that people look down, how much less in an upright picture, and the least: there the toys are below the
    /// menu and whoever stands opposite.
    /// </summary>
    private const float k_lookingDown = 20, k_lessUpright = 12, k_leastDown = 5;

    /// <summary>The places lie on an ellipse with these half axes.</summary>
    private static readonly Vector2 s_reach = new(1.6f, 1.08f);

    /// <summary>The order in which places are given, in tenths of the way round: those who come first stand far apart.</summary>
    private static readonly int[] s_order = [0, 5, 3, 8, 2, 7, 1, 6, 4, 9];

    /// <summary>Metres to the left of where people would stand exactly opposite: beside each other's menus, which hang at the left.</summary>
    private const float k_aside = 0.3f;

    /// <summary>
    /// Width by height of a picture that shows all toys. Narrower ones would cut them at the right: then the first
    /// place is before their middle.
    /// </summary>
    private const float k_seesAllToys = 4f / 3, k_toMiddle = 0.15f;

    /// <summary>Metres and degrees within which a user still stands at the own place.</summary>
    private const float k_near = 0.1f;

    private float m_aspect = 16f / 9;

    private Transform Table => Get<HomeRoom>()!.TablePlace;

    protected override void OnJoined()
    {
        SimulatedRig rig = World.Xr.Rig;
        Pose place = PlaceOf(World.Room.LocalPlayer.Seat);
        if (place == rig.Place)
            return;
        rig.Place = place;
        rig.MoveTo(place);
    }

    /// <summary>Works the place out anew when the program's window changes its shape. Who has gone elsewhere stays there.</summary>
    protected override void OnFrame()
    {
        if (GameCamera.main.Aspect == m_aspect || World.Room.LocalPlayer is not { } player)
            return;
        m_aspect = GameCamera.main.Aspect;
        SimulatedRig rig = World.Xr.Rig;
        bool isThere = Vector3.Distance(rig.Head.Position, rig.Place.Position) < k_near && rig.Head.Rotation.AngleTo(rig.Place.Rotation) < k_near;
        rig.Place = PlaceOf(player.Seat);
        if (isThere)
            rig.MoveTo(rig.Place);
    }

    /// <summary>Works out where the user begins anew, now that the table stands elsewhere.</summary>
    internal void TableHasMoved() => World.Xr.Rig.Place = PlaceOf(World.Room.LocalPlayer.Seat);

    /// <summary>Where a person stands at the table. It may have been moved so far that a wall or a shelf is there: then another place.</summary>
    private Pose PlaceOf(int seat)
    {
        foreach (int further in s_order)
            if (PlaceAt((s_order[seat] + further) % s_order.Length) is var place && SeesTable(place.Position))
                return place;
        return PlaceAt(s_order[seat]);
    }

    private Pose PlaceAt(int tenth)
    {
        (float sin, float cos) = MathF.SinCos(tenth * MathF.Tau / s_order.Length);
        Vector3 toTable = new(sin * s_reach.X, 0, cos * s_reach.Y);
        float right = Math.Clamp((k_seesAllToys - m_aspect) / 2, 0, k_toMiddle);
        Vector3 place = HomeRoom.TableTop with { X = tenth > 0 ? 0 : right, Y = k_eyes } - toTable;
        float down = MathF.Max(k_lookingDown - k_lessUpright * (GameCamera.main.Upright - 1), k_leastDown);
        Quaternion view = Rotation.FromEuler(down, float.RadiansToDegrees(MathF.Atan2(toTable.X, toTable.Z)), 0);
        if (tenth > 0)
            place -= Vector3.Normalize(new Vector3(toTable.Z, 0, -toTable.X)) * k_aside;
        return new Pose(Table.ToWorldPoint(place), Table.Rotation * view);
    }

    private bool SeesTable(Vector3 eyes)
    {
        Vector3 above = Table.ToWorldPoint(HomeRoom.TableTop with { Y = k_eyes }), way = eyes - above;
        return HomeRoom.ForHeads.Contains(eyes)
            && !World.Physics.Raycast(new Ray(above, Vector3.Normalize(way)), way.Length() + HomeRoom.k_aroundHead, out _, 1 << Layers.SpatialMapping);
    }
}
