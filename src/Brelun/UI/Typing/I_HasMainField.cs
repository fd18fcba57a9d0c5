namespace Brelun.UI;

/// <summary>A window or page with a field that gets what is typed while the mouse points at its window, also before anybody has pressed there.</summary>
public interface I_HasMainField
{
    /// <summary>Null while it shows none.</summary>
    UIInputTextField? MainField { get; }
}
