namespace Brelun.Physics;

/// <summary>Brings saved tables of formats 0 to 6 to format 7, one step after the other.</summary>
internal static class PhysicsDataModel
{
    private static readonly Action<PropertyTable, RigidBody?>[] s_steps =
    [
        (table, _) => table.Add("CD", 1),
        (table, body) =>
        {
            table.Add("D", body?.Drag ?? 0.05f);
            table.Add("AD", body?.AngularDrag ?? 0f);
        },
        (table, _) =>
        {
            table.Add("GF", false);
            table.Add("GR", 1f);
            table.Add("GS", 1f);
            table.Add("GA", false);
        },
        (table, _) =>
        {
            table.Add("CPP", false);
            table.Add("CPR", Vector3.Zero);
        },
        (table, _) =>
        {
            if (!table.TryGetValue("GF", out object? hasField))
                return;
            table["GF"] = (bool)hasField! ? 1 : 0;
            table.Add("GFT", 0);
        },
        (table, _) =>
        {
            table.Add("GD", (byte)0);
            foreach (string key in (ReadOnlySpan<string>)["GF", "GFT", "CD"])
                if (table.TryGetValue(key, out object? number))
                    table[key] = (byte)(int)number!;
        },
        (table, _) =>
        {
            table.Add("GVD", 0f);
            table.Add("GAD", 0f);
        },
    ];

    /// <summary>
    /// Brings a saved table to the present format. Null when it isn't what its version says: it has a newer key
    /// already, or a value of another type.
    /// </summary>
    internal static PropertyTable? Convert(int oldVersion, PropertyTable oldProperties, RigidBody? body)
    {
        var table = new PropertyTable(oldProperties);
        try
        {
            foreach (Action<PropertyTable, RigidBody?> step in s_steps.Skip(Math.Max(oldVersion, 0)))
                step(table, body);
            return table;
        }
        catch (Exception e) when (e is ArgumentException or InvalidCastException or NullReferenceException)
        {
            Log.Error($"Physics settings of version {oldVersion} are damaged: {e.Message}");
            return null;
        }
    }
}
