namespace Platform;

/// <summary>Where log lines go: the world that is being stepped decides, else standard error.</summary>
public static class Log
{
    public static void Info(string text) => Write(LogLevel.Info, text);
    public static void Warning(string text) => Write(LogLevel.Warning, text);
    public static void Error(string text) => Write(LogLevel.Error, text);
    public static void Error(string text, Exception exception) => Write(LogLevel.Error, $"{text}: {exception}");

    private static void Write(LogLevel level, string text)
    {
        if (World.CurrentOrNull?.Options.Log is { } sink)
            sink.Write(level, text);
        else
            Console.Error.WriteLine($"{level}: {text}");
    }
}

public enum LogLevel { Info, Warning, Error }

public interface I_LogSink
{
    /// <summary>May be called from any thread.</summary>
    void Write(LogLevel level, string text);
}
