using Platform.Jobs;

namespace Brelun.Content;

/// <summary>What the letters of all texts of a scene may take: four or five of the longest.</summary>
internal sealed class TextMemory
{
    internal FileMemory Pot { get; init; } = new(640);
}
