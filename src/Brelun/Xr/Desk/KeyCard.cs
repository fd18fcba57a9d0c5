using Platform.Input;

namespace Brelun.Xr;

/// <summary>Cards that show keys and what they do, as the table has it.</summary>
internal sealed class KeyCard : UIWindow3D
{
    private const float k_helpWidth = 0.46f, k_hintWidth = 0.118f, k_toyWidth = 0.13f;

    private const float k_closing = 0.064f;

    /// <summary>Room for one key.</summary>
    private const float k_shortWords = 0.0235f;

    /// <summary>Room for four keys.</summary>
    private const float k_helpWords = 0.066f;

    private const string k_gamepad = "Game controller: drives toys. With the hands down (0) look at a thing and hold Y to move it,"
        + " X to turn it or B to change its size, all with the left stick and the triggers; Back opens its menu.";

    /// <summary>Everything at once.</summary>
    internal static Template Help(IReadOnlyList<KeyGroup> groups, DeskInput input, string device) => Ui.Window<KeyCard>("Keys", theme: 0, (_, ui) =>
    {
        ui.Frame(k_helpWidth, hasText: true);
        ui.Row(() =>
        {
            ui.Title("Keys");
            ui.Column(k_closing, () => ui.KeyLine("closes this", 0, "F1"));
        });
        if (device != "")
            ui.Detail(device);
        for (int i = 0; i < groups.Count; i += 2)
        {
            KeyGroup left = groups[i], right = groups[i + 1];
            ui.Row(() =>
            {
                AddPlate(left);
                AddPlate(right);
            });
        }
        ui.Detail(k_gamepad);

        void AddPlate(KeyGroup group) => ui.Plate(group.Title, () =>
        {
            ui.Title(group.Title);
            AddLines(ui, group.Uses, input, k_helpWords);
        });
    });

    /// <summary>What can be done with the thing in the hand.</summary>
    /// <param name="isKept">Without a held button.</param>
    internal static Template Hint(bool isKept, IEnumerable<KeyUse> uses, DeskInput input) => Ui.Window<KeyCard>("Hint", theme: 0, (_, ui) =>
    {
        ui.Frame(k_hintWidth, hasText: true);
        ui.KeyLine(isKept ? "Click: put down" : "Let go: put down", Ui.MouseLeft);
        AddLines(ui, uses, input, UiStyle.k_keyWords);
    });

    /// <summary>How to drive a toy.</summary>
    internal static Template Toy(KeyGroup group, IEnumerable<KeyUse> others, DeskInput input) => Ui.Window<KeyCard>("Toy", theme: 0, (_, ui) =>
    {
        ui.Frame(k_toyWidth, hasText: true);
        ui.Title(group.Title, group.Icon);
        if (group.Note != "")
            ui.Detail(group.Note);
        AddLines(ui, group.Uses, input, UiStyle.k_keyWords);
        ui.Gap();
        AddLines(ui, others, input, UiStyle.k_keyWords);
    });

    /// <summary>A few words at the edge of the view, and the key that they are about.</summary>
    internal static Template Short(string words, KeyUse use, DeskInput input, params KeyUse[] others) => Ui.Window<KeyCard>("Short", theme: 0, (_, ui) =>
    {
        ui.Frame();
        ui.KeyLine(words, others.Length > 0 ? k_shortWords : 0, KeyNames.Of(use, input));
        AddLines(ui, others, input, k_shortWords);
    });

    private static void AddLines(Ui ui, IEnumerable<KeyUse> uses, DeskInput input, float wordsAt)
    {
        foreach (KeyUse use in uses)
            if (use.Effect != "")
                ui.KeyLine(use.Effect, wordsAt, KeyNames.Of(use, input));
    }
}
