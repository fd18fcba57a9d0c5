using Brelun.Startup;
using Platform;

namespace App;

/// <summary>"brelun bake DIR": makes the scenes and items that come with the program.</summary>
internal static class BakeCommand
{
    internal static int Run(string folder) => Renewal.Renew(folder, static draft =>
    {
        foreach (string record in ShippedRecords.Build(Product.FindTemplates(), draft, new TextLog(Console.Error, LogLevel.Error)))
            Console.WriteLine(record);
    });
}
