using System.Reflection;

namespace Brelun.Tests;

/// <summary>A component hears each notice once, so one of a derived type silences the base's.</summary>
public sealed class NoticeTests
{
    private const BindingFlags k_declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    [Fact]
    public void No_component_hides_a_notice_of_its_base()
    {
        IEnumerable<string> hidden =
            from type in typeof(NetworkObject).Assembly.GetTypes()
            where type.IsSubclassOf(typeof(Component))
            from notice in NoticesOf(type)
            from owner in BasesOf(type)
            where NoticesOf(owner).Any(other => other.Name == notice.Name && notice.GetBaseDefinition() != other.GetBaseDefinition())
            select $"{type.Name}.{notice.Name} hides the one of {owner.Name}";
        Assert.Empty(hidden);
    }

    private static IEnumerable<MethodInfo> NoticesOf(Type type) =>
        type.GetMethods(k_declared).Where(method => method.IsDefined(typeof(NoticeAttribute)));

    private static IEnumerable<Type> BasesOf(Type type)
    {
        for (Type owner = type.BaseType!; owner != typeof(Component); owner = owner.BaseType!)
            yield return owner;
    }
}
