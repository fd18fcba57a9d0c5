namespace Brelun.Manipulation;

// Pages with one button, which asks the window to do something about lent windows and pages.

public sealed class HandUIEquipPage : HandUIPage
{
    public void EquipButtonPressed() => GetEditModeWindow()?.EquipPressed();
}

public sealed class HandUIUnequipPage : HandUIPage
{
    public void UnequipButtonPressed() => GetEditModeWindow()?.UnequipPressed();
}

public sealed class HandUIPageDismissContext : HandUIPage
{
    public void DismissButtonPressed() => GetEditModeWindow()?.DimissContextPressed();
}

public sealed class HandUIPageForUIContext : HandUIPage
{
    public void ContextButtonPressed() => GetEditModeWindow()?.ShowUIContextPressed();
}
