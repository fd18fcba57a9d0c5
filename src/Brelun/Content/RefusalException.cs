namespace Brelun.Content;

/// <summary>A file that somebody brought can't be shown. The message is for them.</summary>
internal sealed class RefusalException(string message) : Exception(message);
