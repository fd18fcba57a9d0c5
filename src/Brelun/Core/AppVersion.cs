namespace Brelun.Core;

public static class AppVersion
{
    /// <summary>The version as it is shown to people and written into files.</summary>
    public static string Text { get; } = typeof(AppVersion).Assembly.GetName().Version!.ToString(3);

    /// <summary>The version to compare: a part that one lacks counts as smaller than any, so 1.2 is older than 1.2.0.</summary>
    public static Version Number { get; } = Version.Parse(Text);
}
