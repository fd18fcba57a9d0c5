/*
 * Declares which components a text object is built from, and brings saved property tables of
 * formats 1 and 2 to format 3. The conversion works on a copy and writes under the same keys that
 * the constructor registers, so a key renamed there has to be renamed here as well.
 */
using Brelun.Physics;

namespace Brelun.Content;

/// <summary>Its template, and saved tables of earlier formats.</summary>
public sealed partial class TextNetworkObject
{
    private const int k_dataModelVersion = 3;

    /// <summary>Format 1 could be thinner than any letter looks good.</summary>
    private const float k_thinnest = 0.0025f;

    /// <summary>Colours of all texts of format 1, which knew none.</summary>
    private static readonly Vector3 s_oldFrontColor = new(1, 230 / 255f, 198 / 255f), s_oldSideColor = new(49 / 255f, 14 / 255f, 101 / 255f);

    [Template("Items/TextLabel")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Interactible>();
        scope.Add<Persistence>();
        scope.Add<EditLock>();
        scope.Add<TextNetworkObject>();
        scope.Add<ComingDown>();
    }

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        var table = new PropertyTable(oldProperties);
        // Format 1 gets these values whatever the table held. A depth of 0.001 becomes 0.0025,
        // while a missing one matches no pattern and stays missing.
        if (oldVersion == 1)
        {
            table["TL_CO"] = (int)BrelunModel.CollisionMode.BasicBox;
            table["TL_FC"] = s_oldFrontColor;
            table["TL_SC"] = s_oldSideColor;
            table["TL_M"] = 2;
            if (table.GetValueOrDefault("TL_D") is < k_thinnest)
                table["TL_D"] = k_thinnest;
        }
        // Tables of format 1 skip this, as their colours were written above as vectors. An absent
        // colour stays absent.
        if (oldVersion == 2)
            foreach (string key in (string[])["TL_FC", "TL_SC"])
                if (table.TryGetValue(key, out object? colour))
                    table[key] = WithoutAlpha(colour);
        return table;

        // Files know four numbers only as a rotation.
        static object? WithoutAlpha(object? colour) => colour switch
        {
            Colour four => ToVector(four),
            Quaternion four => new Vector3(four.X, four.Y, four.Z),
            _ => colour,
        };
    }
}
