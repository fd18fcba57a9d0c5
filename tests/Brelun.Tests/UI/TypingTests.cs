using System.Text;
using Brelun.UI;
using Platform.Input;
using Platform.Text;
using ContentType = Brelun.UI.UIInputTextField.CONTENT_TYPE;

namespace Brelun.Tests.UI;

public sealed class TypingTests : WidgetTest
{
    private static readonly BodyPartPointerEventData s_pointer = new(BPNode.RightHand);

    private static readonly TextKey[] s_caretKeys =
        [TextKey.Left, TextKey.Right, TextKey.Up, TextKey.Down, TextKey.Home, TextKey.End, TextKey.Backspace, TextKey.Delete, TextKey.Enter];

    private UIKeyboard Keyboard => UIManager.Instance.m_keyboardInstance!;

    [Theory]
    [InlineData(ContentType.DEFAULT, "a B-1!\"'`", "a B-1!\"'`")]
    [InlineData(ContentType.NAME, "jo  d'o'n O'N x1", "Jo D'on On X")]
    [InlineData(ContentType.NAME, " 'a", "A")]
    [InlineData(ContentType.INTEGER, "-1-2.3a", "-123")]
    [InlineData(ContentType.DECIMAL, "-1.2.3-", "-1.23")]
    [InlineData(ContentType.ALPHANUMERIC, "a_b-c 1.", "a_bc1")]
    [InlineData(ContentType.EMAIL, "a.b..c@d@e.f g", "a.b.c@de.fg")]
    public void Only_fitting_characters_are_taken(ContentType type, string typed, string expected)
    {
        UIInputTextField field = MakeField(f => f.m_contentType = type);
        foreach (char character in typed)
            field.OnKeyboardInput(UIKeyboard.KeyOf(character)!.Value);
        Assert.Equal(expected, field.GetTextString());
    }

    [Fact]
    public void The_real_keyboard_types_letters_of_all_languages()
    {
        UIInputTextField field = MakeField(_ => { });
        field.m_onKeyPressedEvents.Add(() => Note(field.GetTextString()));
        field.OnPointerClick(s_pointer);
        World.Text.Type("Äя<");
        World.Text.Type("e\u0301😀");
        World.Text.Press(TextKey.Backspace);
        World.Text.Press(TextKey.Backspace);
        Assert.Equal("Äя< Äя<e\u0301😀 Äя<e\u0301 Äя<", Events());
    }

    [Fact]
    public void Lines_that_are_pasted_into_one_stay_apart()
    {
        UIInputTextField field = MakeField(_ => { });
        field.OnPointerClick(s_pointer);
        World.Text.Type("Our room:\r\nBRL:R:a\nSee you\n");
        Assert.Equal("Our room: BRL:R:a See you", field.GetTextString());
    }

    [Fact]
    public void The_first_key_replaces_a_number_and_the_next_ones_go_on()
    {
        UIInputTextField field = MakeField(f => (f.m_contentType, f.m_isReplacedByTyping) = (ContentType.DECIMAL, true));
        field.SetTextString("12");
        field.OnPointerClick(s_pointer);
        Assert.Equal("12", field.m_text.GetTextString());
        World.Text.Type("05");
        Assert.Equal("05[]", field.m_text.GetTextString());
        field.DisconnectKeyboard();
        field.OnPointerClick(s_pointer);
        World.Text.Press(TextKey.Backspace);
        Assert.Equal("", field.GetTextString());
    }

    [Fact]
    public void Another_click_goes_on_with_what_the_next_key_would_replace()
    {
        UIInputTextField field = MakeField(f => f.m_isReplacedByTyping = true);
        field.SetTextString("red");
        field.OnPointerClick(s_pointer);
        field.OnPointerClick(s_pointer);
        World.Text.Type(" car");
        Assert.Equal("red car", field.GetTextString());
    }

    [Theory]
    [InlineData(false, "<b>3<", "<b>3", "<<b>>3[]")]
    [InlineData(true, "<b>3<", "<<b>>3", "<<b>>3[]")]
    public void Typed_brackets_are_letters(bool holdsMarkup, string typed, string held, string shown)
    {
        UIInputTextField field = MakeField(f => f.m_holdsMarkup = holdsMarkup);
        field.OnPointerClick(s_pointer);
        World.Text.Type(typed);
        World.Text.Press(TextKey.Backspace);
        Assert.Equal(held, field.GetTextString());
        Assert.Equal(shown, field.m_text.GetTextString());
    }

    /// <summary>Of what is typed, ← → ↑ ↓ are arrows, ⇤ and ⇥ are Home and End, ⌫ and ⌦ delete.</summary>
    [Theory]
    [InlineData("Ad←a→m", "Aadm")]
    [InlineData("dam⇤A⇥!", "Adam!")]
    [InlineData("Adam←←⌫⌦⌦⌦", "A")]
    [InlineData("ae\u0301😀←←x→→⌫", "axe\u0301")]
    [InlineData("a<b>←←x←←⌫", "<xb>")]
    [InlineData("15←.←←-→→→+", "-1.5", ContentType.DECIMAL)]
    [InlineData("1.5⇤.", "1.5", ContentType.DECIMAL)]
    [InlineData("jo ann←←←x←← ", "Jo Xann", ContentType.NAME)]
    [InlineData("one\ntwo\n\nsix↑↑x↑y⇤z⇥.↓↓↓↓⇤!", "zoyne.\nxtwo\n\n!six")]
    [InlineData("a long line that is broken↑⇤X↓⇥.", "a long line Xthat is broken.")]
    public void The_next_letter_comes_in_where_keys_have_led_the_caret(string typed, string expected, ContentType type = ContentType.DEFAULT)
    {
        foreach (bool holdsMarkup in (ReadOnlySpan<bool>)[false, true])
        {
            UIInputTextField field = MakeField(f => (f.m_contentType, f.m_holdsMarkup, f.m_allowMultiline, f.m_linesAtRest) = (type, holdsMarkup, true, 3));
            field.SetWidth(0.08f);
            field.OnPointerClick(s_pointer);
            foreach (Rune letter in typed.EnumerateRunes())
                if ("←→↑↓⇤⇥⌫⌦\n".IndexOf(letter.ToString(), StringComparison.Ordinal) is >= 0 and var key)
                    World.Text.Press(s_caretKeys[key]);
                else
                    World.Text.Type(letter.ToString());
            Assert.Equal(holdsMarkup ? expected.AsLetters() : expected, field.GetTextString());
        }
    }

    [Fact]
    public void A_click_puts_the_caret_there_and_moves_no_letter()
    {
        UIInputTextField field = MakeField();
        field.SetWidth(0.12f);
        field.SetTextString("WWWWWiiiii WWWWW of more than there is room for");
        float start = Left() + 0.0005f;
        Click(PlaceAt(start));
        Assert.Equal(0, field.GetCaretPosition());
        float caret = CaretOf(field);
        for (int letter = 1; letter < 6; letter++)
            World.Text.Press(TextKey.Right);
        Vector3 behindWide = PlaceAt(CaretOf(field));
        World.Text.Press(TextKey.End);
        Assert.Equal(field.GetTextString().Length, field.GetCaretPosition());
        World.Text.Press(TextKey.Home);
        Assert.Equal(caret, CaretOf(field), 1e-5f);
        Click(behindWide);
        Assert.Equal(5, field.GetCaretPosition());
        Assert.Equal(behindWide, PlaceAt(CaretOf(field)));

        float Left() => -field.m_boxSize.X / 2 + field.m_textInset + field.m_edgePadding;
        Vector3 PlaceAt(float x) => field.Transform.ToWorldPoint(new Vector3(x, 0, 0));
    }

    [Fact]
    public void The_keyboard_serves_the_field_that_was_clicked_last()
    {
        UIInputTextField first = MakeField(f => f.m_emptyFieldText = "Your name");
        UIInputTextField second = MakeField(f => f.m_contentType = ContentType.DECIMAL);
        first.AddOnInputCompleteListener(() => Note("first done"));
        Assert.Equal("Your name", first.m_text.GetTextString());

        first.OnPointerClick(s_pointer);
        Frames();
        Assert.Equal("[]", first.m_text.GetTextString());
        Assert.True(Keyboard.SceneObject.IsActive);
        Assert.True(Keyboard.m_lettersLayout.IsActive);
        World.Text.Type("Ada");
        World.Text.Press(TextKey.Backspace);
        Assert.Equal("Ad[]", first.m_text.GetTextString());
        Transform text = first.GetDetachableInputContainer();
        Frames();
        Assert.Equal(Vector3.Zero, text.LocalPosition);
        Keyboard.m_unfoldButton.OnPointerClick(s_pointer);
        Frames();
        Assert.NotEqual(Vector3.Zero, text.LocalPosition);

        second.OnPointerClick(s_pointer);
        Assert.Equal("first done", Events());
        Assert.Equal("Ad", first.m_text.GetTextString());
        Assert.Equal(Vector3.Zero, text.LocalPosition);
        Assert.Same(second, Keyboard.GetReceiverConnectedTo());
        Assert.True(Keyboard.m_symbolsLayout.IsActive);

        World.Text.Press(TextKey.Enter);
        Assert.False(Keyboard.SceneObject.IsActive);
        Assert.Null(World.Text.Receiver);
    }

    [Fact]
    public void Keys_stay_folded_until_somebody_wants_them()
    {
        UIInputTextField field = MakeField();
        field.OnPointerClick(s_pointer);
        Assert.False(Keyboard.m_myPivot.IsActive);
        Keyboard.m_unfoldButton.OnPointerClick(s_pointer);
        Assert.True(Keyboard.m_myPivot.IsActive);
        field.DisconnectKeyboard();
        field.OnPointerClick(s_pointer);
        Assert.True(Keyboard.m_myPivot.IsActive);
        Keyboard.SceneObject.GetAllBelow<UIButton3D>().Single(key => key.SceneObject.Name == "Close").OnPointerClick(s_pointer);
        field.OnPointerClick(s_pointer);
        Assert.False(Keyboard.m_myPivot.IsActive);
    }

    [Fact]
    public void What_is_typed_stays_in_the_field_and_its_end_in_view()
    {
        UIInputTextField field = MakeField();
        field.OnPointerClick(s_pointer);
        World.Text.Type("one ");
        float behindSpace = CaretOf(field);
        World.Text.Type("two");
        Assert.True(CaretOf(field) > behindSpace);
        World.Text.Type(" three four five six seven eight nine ten");
        float end = field.m_boxSize.X / 2 - UiStyle.k_stepWidth;
        Assert.InRange(CaretOf(field), end - 0.015f, end);
        Assert.True(field.m_text.GetTextBoundsUnscaled().Size.X < field.m_boxSize.X);
    }

    [Fact]
    public void Tab_leads_to_the_next_field()
    {
        UIInputTextField first = null!, second = null!;
        Make(Ui.Window<UIWindow3D>("Form", theme: -1, (_, ui) =>
        {
            ui.Frame("Form", 0.2f);
            first = ui.TextField("First", () => { });
            second = ui.TextField("Second", () => { });
        }));
        first.OnPointerClick(s_pointer);
        World.Text.Press(TextKey.Tab);
        World.Text.Type("a");
        World.Text.Press(TextKey.Tab);
        World.Text.Type("b");
        Assert.Equal(("", "ab"), (first.GetTextString(), second.GetTextString()));
    }

    [Fact]
    public void Somebody_who_leaves_a_half_typed_code_finds_the_field_empty()
    {
        CodeField code = null!;
        SceneObject window = Make(Ui.Window<UIWindow3D>("Codes", theme: -1, (_, ui) =>
        {
            ui.Frame("Codes", 0.2f);
            code = CodeField.AddTo(ui, "BRL:A:...");
        }));
        code.m_field.OnPointerClick(s_pointer);
        Keyboard.m_unfoldButton.OnPointerClick(s_pointer);
        World.Text.Type("BRL");
        window.SetActive(false);
        Assert.Equal("", code.m_field.GetTextString());
    }

    [Fact]
    public void A_press_elsewhere_ends_it()
    {
        UIInputTextField field = MakeField();
        field.OnPointerClick(s_pointer);
        Keyboard.NotePress(field.SceneObject);
        Keyboard.NotePress(Keyboard.m_enterButton);
        Assert.NotNull(World.Text.Receiver);
        Keyboard.NotePress(World.CreateObject("Toy"));
        Assert.Null(World.Text.Receiver);
    }

    [Fact]
    public void Shift_holds_for_one_letter_and_twice_for_all()
    {
        UIInputTextField field = MakeField();
        field.OnPointerClick(s_pointer);
        Keyboard.m_unfoldButton.OnPointerClick(s_pointer);
        PressShift();
        Press("a");
        Press("a");
        PressShift();
        PressShift();
        Frames();
        Assert.Contains(World.FindAll<FloatingText>(), floating => floating.m_myText.GetTextString() == "Caps lock");
        Press("a");
        Press("a");
        PressShift();
        Press("a");
        Assert.Equal("AaAAa", field.GetTextString());
    }

    [Fact]
    public void A_password_shows_only_dots()
    {
        UIInputTextField field = MakeField(f => f.m_isMasked = true);
        field.SetTextString("secret");
        Assert.Equal("••••••", field.m_text.GetTextString());
        Assert.Equal("secret", field.GetTextString());
    }

    [Theory]
    [InlineData(2.5, "2.5")]
    [InlineData(3, "3")]
    [InlineData(0.1, "0.1")]
    [InlineData(-1200, "-1200")]
    [InlineData(100, "100", 0)]
    public void Numbers_are_written_as_people_do(float value, string expected, int decimals = 15)
    {
        UIInputTextField field = MakeField(made => made.m_mostDecimals = decimals);
        field.SetNumericValue(value);
        Assert.Equal(expected, field.GetTextString());
        Assert.True(field.GetNumericValue(out float read));
        Assert.Equal(value, read);
    }

    [Theory]
    [InlineData("1,5")]
    [InlineData("")]
    [InlineData("99999999999999999999999999999999999999999")]
    public void No_number_is_not_read(string text)
    {
        UIInputTextField field = MakeField();
        field.SetTextString(text);
        Assert.False(field.GetNumericValue(out _));
    }

    [Fact]
    public void A_number_stays_within_its_limits()
    {
        UIInputNumericWithButtons field = Make(Ui.Part<UIPage3D>("Page", (page, ui) => ui.NumberField(0, 10, 1, () => Note("done"))))
            .GetBelow<UIInputNumericWithButtons>()!;
        field.SetNumericValue(9);
        field.m_plusButton.OnPointerClick(s_pointer);
        Assert.Equal("10", field.GetTextString());
        field.m_plusButton.OnPointerClick(s_pointer);
        Assert.Equal("10", field.GetTextString());
        Assert.Equal("done done", Events());
        Assert.True(field.m_plusButton.Transform.Position.X > field.m_minusButton.Transform.Position.X);
    }

    [Fact]
    public void A_hidden_field_lets_go_of_the_keyboard()
    {
        UIInputTextField field = MakeField();
        field.OnPointerClick(s_pointer);
        field.SetActive(false);
        Assert.False(Keyboard.SceneObject.IsActive);
    }

    private static float CaretOf(UIInputTextField field) => field.Transform.ToLocalPoint(field.SceneObject.GetBelow<UICaret>()!.Transform.Position).X;

    private void PressShift() => Keyboard.m_shiftButton.SetToggleState(!Keyboard.m_shiftButton.IsToggled(), performCallbacks: true);

    private void Press(string label)
    {
        UIKeyboardButton3D key = Keyboard.SceneObject.GetAllBelow<UIKeyboardButton3D>()
            .First(k => k.m_myText!.GetTextString().Equals(label, StringComparison.OrdinalIgnoreCase));
        key.OnPointerDown(s_pointer);
        key.OnPointerUp(s_pointer);
    }

    private UIInputTextField MakeField(Action<UIInputTextField>? configure = null) =>
        Make(Ui.Part<UIPage3D>("Page", (page, ui) =>
        {
            UIInputTextField field = ui.TextField("", () => { });
            configure?.Invoke(field);
        })).GetBelow<UIInputTextField>()!;

    private SceneObject Make(Template template) => World.Instantiate(template);
}
