using Platform.Driver;

namespace Brelun.Startup;

/// <summary>What programs need to run the product in worlds of their own.</summary>
public static class Product
{
    internal static TemplateCatalogue FindTemplates() => new TemplateCatalogue().AddFrom(typeof(Product).Assembly);

    internal static DriverCommands FindCommands() => new DriverCommands().AddFrom(typeof(Product).Assembly);

    /// <summary>Sets up the managers, which do the rest.</summary>
    /// <param name="world">Made with <see cref="FindTemplates"/>.</param>
    /// <param name="device">One of <see cref="DeviceFamilies.Names"/>.</param>
    public static void Start(World world, string device = DesktopDevice.k_name)
    {
        DeviceFamilies.Choose(world, device);
        world.Instantiate(world.Options.Templates.Find("Scene/Managers")!);
    }
}
