namespace Brelun.Tests;

/// <summary>An object with properties that writes down what it hears.</summary>
public sealed class Probe : NetworkObject, I_PropertyClassComponent
{
    public const int ItemId = 4711;
    public const string Blob = "Blob";

    private PropertyClass m_properties = null!;

    public List<string> Heard { get; } = [];
    public Action<PropertyTable>? WhenChanged { get; set; }
    public int Version { get; set; } = 1;
    public PropertyTable Values => m_properties.GetProperties(this)!;

    public static void AddToCatalogue() => TestProps.Add(ItemId, "Probe");

    [Template("Tests/Probe")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Persistence>();
        scope.Add<MotionView>(motion => motion.m_useRigidBodyVelocity = false);
        scope.Add<Probe>();
    }

    protected override void OnCreated()
    {
        m_properties = Get<PropertyClass>()!;
        m_properties.RegisterComponent(this);
        base.OnCreated();
    }

    public void Write(string key, object? value)
    {
        using (World.Enter())
            m_properties.UpdateProperty(this, key, value);
    }

    public void OnPropertiesChanged(PropertyTable propertiesThatChanged)
    {
        Heard.Add(string.Join(", ", propertiesThatChanged.OrderBy(pair => pair.Key).Select(pair => $"{pair.Key}={Text(pair.Value)}")));
        WhenChanged?.Invoke(propertiesThatChanged);
    }

    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) =>
        propertyKey.StartsWith(Blob, StringComparison.Ordinal) ? PROPERTY_METADATA.BINARY_BLOB : PROPERTY_METADATA.NONE;

    public int GetDataModelVersion() => Version;
    public int GetComponentId() => 77;

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) =>
        oldVersion == 0 ? null : new PropertyTable(oldProperties) { ["From"] = oldVersion };

    private static string Text(object? value) => value switch
    {
        null => "null",
        byte[] bytes => $"{bytes.Length} bytes",
        _ => value.ToString()!,
    };
}
