namespace Platform.Models;

/// <summary>Why a model can't be shown here, in words for its user.</summary>
public sealed class ModelException(string message, Exception? cause = null) : Exception(message, cause)
{
    /// <summary>The file is damaged. Else it is in order, but holds what can't be shown.</summary>
    public bool IsDamaged { get; init; }
}
