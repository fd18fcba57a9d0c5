using System.Collections.Concurrent;
using System.Linq.Expressions;

namespace Brelun.Physics;

/// <summary>Functions that read a public field of a component by its name, as fast as written code.</summary>
internal static class FieldReader<T> where T : struct
{
    // Facts about types, the same for every world.
    private static readonly ConcurrentDictionary<(Type Owner, string Name, int Part2, int Part3), Func<Component, T>> s_readers = new();

    /// <param name="part2">Of a field with two parts, from 0.</param>
    /// <param name="part3">Of one with three.</param>
    /// <returns>Answers the default where there is no such field.</returns>
    internal static Func<Component, T> Find(Type owner, string name, int part2 = 0, int part3 = 0) =>
        s_readers.GetOrAdd((owner, name, part2, part3), static field => Make(field.Owner, field.Name, field.Part2, field.Part3));

    private static Func<Component, T> Make(Type owner, string name, int part2, int part3)
    {
        if (owner.GetField(name) is not { IsStatic: false } field)
            return static _ => default;
        ParameterExpression component = Expression.Parameter(typeof(Component));
        Expression value = Expression.Field(Expression.Convert(component, owner), field);
        if (field.FieldType == typeof(Vector2))
            value = Expression.Field(value, part2 == 0 ? nameof(Vector2.X) : nameof(Vector2.Y));
        else if (field.FieldType == typeof(Vector3))
            value = Expression.Field(value, part3 switch { 0 => nameof(Vector3.X), 1 => nameof(Vector3.Y), _ => nameof(Vector3.Z) });
        return value.Type == typeof(T) ? Expression.Lambda<Func<Component, T>>(value, component).Compile() : static _ => default;
    }
}
