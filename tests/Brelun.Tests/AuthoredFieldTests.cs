using System.Reflection;

namespace Brelun.Tests;

/// <summary>What an object needs from its template must be there: nothing else would notice before it is used.</summary>
public sealed class AuthoredFieldTests : RoomTest
{
    private readonly HashSet<Template> m_seen = [];
    private readonly List<string> m_missing = [];

    [Fact]
    public void Templates_fill_every_field_that_they_have_to()
    {
        World world = Start();
        foreach (Component component in world.FindAll<Component>(inactiveToo: true))
            Check(component, "the scene");
        foreach (Template template in world.Options.Templates.All)
            Check(template);
        Assert.True(m_missing.Count == 0, string.Join('\n', m_missing.Distinct()));
    }

    private void Check(Template template)
    {
        if (!m_seen.Add(template))
            return;
        try
        {
            World.Instantiate(template, prepare: root =>
            {
                foreach (Component component in root.GetAllBelow<Component>(inactiveToo: true))
                    Check(component, template.ToString());
                throw new SeenEnoughException();
            });
        }
        catch (SeenEnoughException)
        {
            // Only the tree was wanted, not what it does.
        }
    }

    private void Check(Component component, string where)
    {
        for (Type type = component.GetType(); type != typeof(Component); type = type.BaseType!)
            foreach (FieldInfo field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            {
                object? value = field.GetValue(component);
                if (value is null && field.GetCustomAttribute<AuthoredAttribute>() is { IsOptional: false })
                    m_missing.Add($"{type.Name}.{field.Name} in {where}");
                if (value is Template template)
                    Check(template);
            }
    }

    private sealed class SeenEnoughException : Exception;
}
