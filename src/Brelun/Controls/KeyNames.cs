using Platform.Input;

namespace Brelun.Controls;

/// <summary>How cards show a key.</summary>
internal static class KeyNames
{
    internal static string[] Of(KeyUse use, DeskInput input)
    {
        IEnumerable<string> names = use.Keys.Select(key => use.WithCtrl ? key.ToString() : Of(key, input));
        if (use.WithShift)
            names = names.Prepend("Shift");
        return [.. use.WithCtrl ? names.Prepend("Ctrl") : names];
    }

    internal static string Of(Key key, DeskInput input) => key switch
    {
        Key.Left => Icons.ArrowLeft,
        Key.Right => Icons.ArrowRight,
        Key.Up => Icons.ArrowUp,
        Key.Down => Icons.ArrowDown,
        Key.Escape => "Esc",
        Key.LeftControl or Key.RightControl => "Ctrl",
        Key.LeftShift or Key.RightShift => "Shift",
        Key.LeftAlt or Key.RightAlt => "Alt",
        Key.Mouse => Ui.MouseMove,
        Key.MouseLeft => Ui.MouseLeft,
        Key.MouseMiddle or Key.Wheel => Ui.MouseWheel,
        Key.MouseRight => Ui.MouseRight,
        _ => input.LabelOf(key),
    };
}
