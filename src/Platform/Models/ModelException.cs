namespace Platform.Models;

/// <summary>A model is in order but holds what can't be shown here.</summary>
public sealed class ModelException(string message) : Exception(message);
