using Platform.Input;

namespace Brelun.Controls;

/// <summary>What holds a thing in the hand: the held button, a click until the next one, or a key.</summary>
internal enum KeptBy { Button, Click, Key }

/// <summary>Cards that show keys and what they do, as the table has it.</summary>
internal sealed class KeyCard : UIWindow3D
{
    private const float k_helpWidth = 0.46f, k_hintWidth = 0.13f, k_drivingWidth = 0.138f;

    /// <summary>Width of the words on the card of all keys, beside room for four keys.</summary>
    private const float k_helpWords = 0.066f;

    /// <summary>Width of the words on a hint, beside room for two keys and the wheel. Keys that the mouse can press are larger.</summary>
    private const float k_hintWords = 0.047f, k_pressedHintWords = 0.0575f;

    /// <summary>Width of the words on the card of an editor, beside room for Ctrl and a letter.</summary>
    private const float k_drawingWords = 0.0385f;

    /// <summary>The narrowest picture, in parts of its height, in which all keys for a carried thing have room in one row beside the main menu.</summary>
    private const float k_singleRow = 1.7f;

    private const string k_gamepad = "Game controller: the left stick walks, the right one looks around, A presses what you look at. Hold Y to move it,"
        + " X to turn it or B to change its size, with the left stick and the triggers; Back opens its menu.";

    /// <summary>The card of all keys.</summary>
    internal static Template Help(IReadOnlyList<KeyGroup> groups, DeskInput input, string device) => Ui.Window<KeyCard>("Keys", theme: 0, (_, ui) =>
    {
        ui.Frame(k_helpWidth, hasText: true);
        ui.Row(() =>
        {
            ui.Title("Keys");
            ui.KeyButton("Close", ["F1"], Key.F1);
        });
        if (device != "")
            ui.Detail(device);
        foreach (KeyGroup[] pair in groups.Chunk(2))
            ui.Row(() => Array.ForEach(pair, AddPlate));
        if (input.IsGamepadThere)
            ui.Detail(k_gamepad);

        void AddPlate(KeyGroup group) => ui.Plate(group.Title, () =>
        {
            ui.Title(group.Title);
            AddLines(ui, group.Uses, input, k_helpWords);
        });
    });

    /// <summary>A card that says what can be done with the thing in the hand.</summary>
    /// <param name="key">What puts it down.</param>
    /// <param name="isPressed">The mouse may press the keys there: it is low and wide, and stands at the rim.</param>
    internal static Template Hint(KeptBy how, string key, IEnumerable<KeyUse> uses, bool isPressed, DeskInput input) => Ui.Window<KeyCard>("Hint", theme: 0, (_, ui) =>
    {
        string words = how == KeptBy.Button ? "Let go: put down" : key == Ui.MouseLeft ? "Click: put down" : "Put down";
        if (!isPressed)
        {
            ui.Frame(k_hintWidth, hasText: true);
            ui.KeyLine(words, k_hintWords, key);
            AddLines(ui, uses, input, k_hintWords);
            return;
        }
        ui.Frame(hasText: true);
        (string Words, string[] Names, Key[] Keys)[] lines = [(words, [key], []), .. uses.Select(use => (use.Effect, KeyNames.Of(use, input), use.Keys))];
        // In a narrow picture a single row would lie over the main menu.
        int columns = GameCamera.main.Aspect < k_singleRow ? 2 : lines.Length;
        AddColumns(ui, columns, lines, line => ui.PressedKeyLine(line.Words, line.Names, line.Keys, columns == 2 && !IsPair(line.Names) ? k_pressedHintWords : 0));

        // The second column has only these, whose words stand below each other without more room.
        static bool IsPair(string[] names) => names.Length == 2;
    });

    /// <summary>A card that says how to drive a toy. The mouse can do it here, too.</summary>
    internal static Template Driving(KeyGroup group, KeyUse look, DeskInput input) => Ui.Window<KeyCard>("Toy", theme: 0, (_, ui) =>
        AddDriving(ui, group, [.. group.Uses.Append(look).Where(use => use.Effect != "" && KeyNames.Of(use, input).Length > 0)],
            use => ui.PressedKeyLine(use.Effect, KeyNames.Of(use, input), use.Keys)));

    /// <summary>A card that says how to drive a toy by a game controller.</summary>
    internal static Template Pad(KeyGroup group) => Ui.Window<KeyCard>("Toy", theme: 0, (_, ui) =>
        AddDriving(ui, group, [.. group.Uses.Where(use => use.Effect != "" && use.PadNames.Length > 0)], use => ui.PadLine(use.Effect, use.PadNames)));

    /// <summary>The picture is so low that the card of an editor has no room above or below its panel: it stands narrow at the rim.</summary>
    internal static bool IsAtRim => GameCamera.main.Aspect > 2.5f;

    /// <summary>A card that says how to work with an editor: low and wide, for above or below it is what one works on.</summary>
    internal static Template Drawing(KeyGroup group, DeskInput input) => Ui.Window<KeyCard>("Editor", theme: 0, (_, ui) =>
    {
        ui.Frame(hasText: true);
        ui.Title(group.Title);
        // In a narrow picture that isn't upright a wide one would lie over the hand.
        int columns = IsAtRim ? 1 : GameCamera.main.Aspect is > 1.1f and < 1.5f ? 2 : 3;
        AddColumns(ui, columns, [.. group.Uses.Where(use => use.Effect != "" && (input.HasGamepad ? use.PadNames : KeyNames.Of(use, input)).Length > 0)], use =>
        {
            if (input.HasGamepad)
                ui.PadLine(use.Effect, use.PadNames);
            else
                AddLines(ui, [use], input, k_drawingWords);
        });
    });

    /// <summary>Adds the keys of a toy. In an upright picture they are low and wide, too, and leave the way ahead free.</summary>
    private static void AddDriving(Ui ui, KeyGroup group, KeyUse[] uses, Func<KeyUse, UIText3D> add)
    {
        int columns = GameCamera.main.Upright > 1 ? 2 : 1;
        ui.Frame(columns * k_drivingWidth, hasText: true);
        ui.Title(group.Title, group.Icon);
        if (group.Note != "")
            ui.Detail(group.Note);
        AddColumns(ui, columns, uses, use =>
        {
            UIText3D words = add(use);
            if (use.IsSwitchedOn is { } isOn)
                Ui.KeepDown(words, isOn);
        });
    }

    private static void AddColumns<T>(Ui ui, int count, T[] uses, Action<T> add) => ui.Row(() =>
    {
        foreach (T[] column in uses.Chunk((uses.Length + count - 1) / count))
            ui.Column(() => Array.ForEach(column, add));
    });

    private static void AddLines(Ui ui, IEnumerable<KeyUse> uses, DeskInput input, float wordsAt)
    {
        foreach (KeyUse use in uses)
            if (use.HasButton)
                ui.KeyButton(use.Effect, KeyNames.Of(use, input), Key.LeftControl, use.Keys[0]);
            else if (use.Effect != "" && KeyNames.Of(use, input) is { Length: > 0 } names)
                ui.KeyLine(use.Effect, wordsAt, names);
    }
}
