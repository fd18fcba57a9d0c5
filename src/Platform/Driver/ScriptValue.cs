/*
 * Turns words into arguments for the call command and values into printed answers, both in the
 * invariant culture. TryParseVector also tells DriverCall whether a target is a plain point.
 */
using System.Collections;
using System.Globalization;

namespace Platform.Driver;

/// <summary>Values as scripts write and read them.</summary>
internal static class ScriptValue
{
    internal static bool TryParseVector(string word, out Vector3 vector)
    {
        // On false it may already hold the first numbers, so go by the result.
        vector = default;
        string[] parts = word.Split(',');
        if (parts.Length != 3)
            return false;
        for (int i = 0; i < 3; i++)
        {
            if (!float.TryParse(parts[i], CultureInfo.InvariantCulture, out float number))
                return false;
            vector = vector.With(i, number);
        }
        return true;
    }

    /// <summary>The value a parameter of this type takes from a word.</summary>
    internal static object? Parse(World world, string word, Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        // Comes before the check for strings, so even a string parameter gets null here, not the
        // text.
        if (word == "null")
            return null;
        if (type == typeof(string) || type == typeof(object))
            return word;
        // A word that is no vector falls through to ChangeType, which throws.
        if (type == typeof(Vector3) && TryParseVector(word, out Vector3 vector))
            return vector;
        if (type.IsEnum)
            return Enum.Parse(type, word, ignoreCase: true);
        if (type == typeof(SceneObject))
            return world.FindObject(word);
        if (type == typeof(Transform))
            return world.FindObject(word)?.Transform;
        if (type.IsAssignableTo(typeof(Component)) || type.IsInterface)
            return world.FindObject(word)?.GetAll<Component>().Find(type.IsInstanceOfType);
        return Convert.ChangeType(word, type, CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Order matters: a string is also IEnumerable and would come out letter by letter, and vectors
    /// are also IFormattable and would miss the rounding and the "x,y,z" form that TryParseVector
    /// reads.
    /// </summary>
    internal static string Print(object? value) => value switch
    {
        null => "null",
        float number => Print(number),
        Vector2 v => $"{Print(v.X)},{Print(v.Y)}",
        Vector3 v => $"{Print(v.X)},{Print(v.Y)},{Print(v.Z)}",
        Quaternion q => Print(q.ToEuler()),
        string text => text.Replace("\n", "\\n"),
        IEnumerable items => string.Join(' ', items.Cast<object?>().Select(Print)),
        IFormattable other => other.ToString(null, CultureInfo.InvariantCulture),
        _ => value.ToString() ?? "",
    };

    /// <summary>
    /// Four places at most: 1.23456 prints as 1.2346.
    /// </summary>
    private static string Print(float number) => MathF.Round(number, 4).ToString(CultureInfo.InvariantCulture);
}
