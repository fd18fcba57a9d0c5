namespace Brelun.Xr;

/// <summary>Its table, for whoever lays things out on one.</summary>
public sealed partial class HomeRoom : I_TableModeImplementation
{
    private static readonly Vector2 s_tableTopSize = new(1.9f, 0.85f);

    public float GetTableHeight() => GetTableCenterPosition().Y;
    public float GetTableRotation() => TablePlace.Euler.Y;
    public float GetTableScale() => 1;
    public Vector3 GetTableCenterPosition() => TablePlace.ToWorldPoint(TableTop);

    /// <param name="corner">From the farther right one on, clockwise as seen from above.</param>
    public Vector3 GetTableCornerPosition(int corner)
    {
        var side = new Vector3(corner is 0 or 1 ? 1 : -1, 0, corner is 0 or 3 ? 1 : -1);
        return TablePlace.ToWorldPoint(TableTop + side * new Vector3(s_tableTopSize.X, 0, s_tableTopSize.Y) / 2);
    }

    protected override void OnCreated() => DeviceManager.Instance.OrNull()?.SetTableModeManager(this);
}
