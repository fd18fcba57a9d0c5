using Platform.Input;
using static SDL.SDL3;

namespace Desktop.Input;

/// <summary>The clipboard of the person's desktop.</summary>
internal sealed class WindowClipboard : I_Clipboard
{
    public string Text
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }
}
