namespace Brelun.UI;

/// <summary>What is typed while the mouse points at its window goes into the field, also before anybody has pressed there.</summary>
public interface I_HasSearchField
{
    UIInputTextField SearchField { get; }
}
