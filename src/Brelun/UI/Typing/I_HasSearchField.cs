namespace Brelun.UI;

/// <summary>A page whose search field gets what is typed while the mouse points at its window, also before anybody has pressed there.</summary>
public interface I_HasSearchField
{
    UIInputTextField SearchField { get; }
}
