namespace Brelun.UI;

/// <summary>A page with a field that gets what is typed while the mouse points at its window, also before anybody has pressed there.</summary>
public interface I_HasMainField
{
    /// <summary>Null while the page shows none.</summary>
    UIInputTextField? MainField { get; }
}
