using Platform.Input;

namespace Brelun.Controls;

/// <summary>How cards show a key.</summary>
internal static class KeyNames
{
    /// <summary>The names of a use's keys. Empty for what only the mouse does while nobody has it in the hand.</summary>
    internal static string[] Of(KeyUse use, DeskInput input)
    {
        IEnumerable<Key> keys = use.AlsoBy == Key.None ? use.Keys : use.Keys.Append(use.AlsoBy);
        IEnumerable<string> names = keys.Where(key => !input.HasNoMouse || key is < Key.Mouse or Key.MouseLeft)
            .Select(key => use.WithCtrl ? key.ToString() : Of(key, input));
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
        // It stands for that button.
        Key.MouseLeft => input.HasNoMouse ? Of(Key.Enter, input) : Ui.MouseLeft,
        Key.MouseMiddle or Key.Wheel => Ui.MouseWheel,
        Key.MouseRight => Ui.MouseRight,
        _ => input.LabelOf(key),
    };
}
