using System.Runtime.CompilerServices;

namespace Desktop.Tests;

/// <summary>Windows opened by two threads at a time end the process: these tests run one after the other.</summary>
[CollectionDefinition(k_name, DisableParallelization = true)]
public sealed class WindowCollection
{
    public const string k_name = "Window";

    [ModuleInitializer]
    internal static void Prepare() => NativeSettings.Apply();
}
