using Brelun.Startup;
using Platform;
using Platform.Scene;

namespace App;

/// <summary>"brelun bake DIR": makes the scenes and items that come with the program.</summary>
internal static class BakeCommand
{
    internal static int Run(string folder)
    {
        TemplateCatalogue templates = Product.FindTemplates();
        foreach (string record in ShippedRecords.Build(templates, folder, new TextLog(Console.Error, LogLevel.Error)))
            Console.WriteLine(record);
        return 0;
    }
}
