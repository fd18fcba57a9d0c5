namespace Brelun.Sharing;

/// <summary>Shadows are finest where the user is busy: on the table, or around the toy that they drive elsewhere.</summary>
public sealed class FineShadows : Component
{
    /// <summary>Metres from the middle of the table to that of its fine shadows: towards the sun, so that what the table itself darkens lies in them.</summary>
    private static readonly Vector3 s_towardsSun = new(-0.43f, 0, -0.24f);

    /// <summary>Metres that a toy may go before all shadows around it are drawn anew.</summary>
    private const float k_step = 0.8f;

    protected override void OnLateFrame()
    {
        var light = World.Service<Lighting>();
        Vector3 table = Transform.ToWorldPoint(HomeRoom.TableTop) + s_towardsSun;
        light.ShadowCenter = GameManager.Instance.m_localConnectedToy.OrNull() is { } toy ? FindFor(toy.Transform.Position, table, light) : table;
    }

    private static Vector3 FindFor(Vector3 toy, Vector3 table, Lighting light)
    {
        // Where the ray that it stands in passes the table's height.
        Vector3 way = toy - light.ToSun * ((toy.Y - table.Y) / light.ToSun.Y) - table;
        if (MathF.Max(MathF.Abs(way.X), MathF.Abs(way.Z)) < light.ShadowRadius - k_step / 2)
            return table;
        return table + new Vector3(MathF.Round(way.X / k_step), 0, MathF.Round(way.Z / k_step)) * k_step;
    }
}
