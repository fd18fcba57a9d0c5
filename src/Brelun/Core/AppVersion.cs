namespace Brelun.Core;

public static class AppVersion
{
    /// <summary>As shown to people and written into files.</summary>
    public static string Text { get; } = typeof(AppVersion).Assembly.GetName().Version!.ToString(3);
}
