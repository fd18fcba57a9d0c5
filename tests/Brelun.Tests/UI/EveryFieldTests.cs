using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.PhysicsEditor;
using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Text;
using static Brelun.Services.ServiceManager;

namespace Brelun.Tests.UI;

/// <summary>Whatever is typed into a field of the program, and however it is left: it shows something sensible, and that is what counts.</summary>
public sealed class EveryFieldTests : CloudTest
{
    public enum Leaving { Enter, Escape, PressElsewhere, ClosedWindow }

    private const int k_farTooLong = 10_000;

    private static readonly string[] s_typed =
        ["", "   ", "-", "letters", "NaN", "99999999999999999999", new('9', 60), new('w', k_farTooLong), "one\ntwo\r\nthree", "<size=9>", "😀"];

    /// <summary>All windows that have fields.</summary>
    private static readonly string[] s_windows =
    [
        nameof(AssetExportWindow), nameof(HandPhysicsTuningWindow), nameof(MainMenuWindow), nameof(PhysicsEditorServiceEditPanel),
        nameof(SceneToolsConsole), nameof(TextEditorControlPanel), nameof(TransformWindow),
    ];

    private readonly World m_world;
    private readonly World.Visit m_visit;
    private readonly Desk m_desk;
    private readonly Interactible m_thing;

    /// <summary>Of the window that is tried.</summary>
    private string m_name = "";

    public EveryFieldTests()
    {
        m_world = StartWithCloud();
        m_visit = m_world.Enter();
        Brick.AddToCatalogue();
        GameSettings.Instance.SetEnablePlayMode(false);
        m_desk = new Desk(m_world);
        PhysicsComponent brick = Brick.Spawn(new Vector3(0, 1.4f, 1.5f));
        brick.SetIsFrozen(true);
        m_thing = brick.Get<Interactible>()!;
        Run(0.2f);
    }

    public static TheoryData<string> Windows => [.. s_windows];

    [Fact]
    public void All_windows_with_fields_are_known_here()
    {
        string[] found = [.. GalleryTemplates.All.Where(template => template.Key != nameof(WidgetSheet) && HasFields(template.Value)).Select(template => template.Key)];
        Assert.Equal(s_windows, found);

        bool HasFields(Template template)
        {
            SceneObject root = m_world.Instantiate(template);
            bool hasFields = root.GetBelow<UIInputTextField>(inactiveToo: true) is not null;
            root.DestroyNow();
            return hasFields;
        }
    }

    /// <param name="Close">As its button does, or something else that takes its place.</param>
    /// <param name="Behind">What each field stands for: a number, a text, or null as long as no button is pressed.</param>
    private sealed record Form(UIWindow3D Window, Action Close, Func<object?>[] Behind)
    {
        internal List<UIInputTextField> Fields => Window.SceneObject.GetAllBelow<UIInputTextField>(inactiveToo: true);
    }

    [Theory]
    [MemberData(nameof(Windows))]
    public void Each_field_is_sensible_whatever_is_typed_and_however_it_is_left(string name)
    {
        m_name = name;
        var faults = new List<string>();
        Form form = Open();
        Assert.Equal(form.Fields.Count, form.Behind.Length);
        for (int i = 0; i < form.Behind.Length; i++)
            foreach (string typed in s_typed)
                foreach (Leaving way in Enum.GetValues<Leaving>())
                {
                    int errors = Log.Errors.Length;
                    Fill(form.Fields[i], typed);
                    Leave(way, form);
                    if (FindFaultOutside() is { } fault)
                        Add(fault);
                    if (!form.Window.IsAlive() || !form.Window.SceneObject.IsActiveInHierarchy)
                        form = Open();
                    if (FindFault(form.Fields[i], form.Behind[i]()) is { } other)
                        Add(other);
                    foreach (string error in Log.Errors.Skip(errors))
                        Add($"logged {error}");

                    void Add(string what) =>
                        faults.Add($"{i} {form.Fields[i].SceneObject.Name}, \"{GameUtils.Shorten(typed.ReplaceLineEndings("|"), 30)}\", {way}: {what}");
                }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    private void Fill(UIInputTextField field, string typed)
    {
        for (SceneObject part = field.SceneObject; part.Parent is { } parent; part = parent)
            if (part.Get<UIPage3D>() is { } page && page.GetParentWindow() is UIWindow3D window)
                window.ShowPage(page);
            else
                part.SetActive(true);
        field.OnPointerClick(new BodyPartPointerEventData(BPNode.RightHand));
        field.ClearText();
        m_desk.Type(typed);
        Step();
    }

    private void Leave(Leaving way, Form form)
    {
        if (way == Leaving.ClosedWindow)
            form.Close();
        else if (way == Leaving.PressElsewhere)
        {
            m_desk.Move(new Vector2(1270, 10));
            Tap(Key.MouseLeft);
        }
        else
            Tap(way == Leaving.Enter ? Key.Enter : Key.Escape);
        Step();
    }

    private void Tap(Key key)
    {
        m_desk.Press(key);
        Step();
        m_desk.Release(key);
        Step();
    }

    /// <summary>Enter leads to the next field or to a question; after Escape the keys are for walking again.</summary>
    private string? FindFaultOutside()
    {
        if (m_world.Text.Receiver is not null && m_world.Service<WaysOut>().IsAsking)
            return "types under a question";
        if (m_world.Text.Receiver is not null || m_world.Service<WaysOut>().IsAsking)
            Tap(Key.Escape);
        // At a page to look for things, letters go into its field.
        m_desk.Move(new Vector2(1270, 10));
        Pose head = m_world.Xr.Rig.Head;
        m_desk.Press(Key.W, Key.W);
        Step(2);
        m_desk.Release(Key.W);
        Step();
        bool walks = m_world.Xr.Rig.Head.Position != head.Position;
        m_world.Xr.Rig.Head = head;
        return walks ? null : "W doesn't walk";
    }

    private static string? FindFault(UIInputTextField field, object? behind)
    {
        string text = field.GetTextString(), shown = field.m_text.GetTextString();
        string expected = text.Length == 0 ? field.m_emptyFieldText : field.m_isMasked ? new string('•', text.Length) : field.m_holdsMarkup ? text : text.AsLetters();
        float width = field.m_inputBox.Get<MeshRenderer>()!.Mesh!.Bounds.Size.X;
        bool isNumber = field.m_contentType == UIInputTextField.CONTENT_TYPE.DECIMAL, reads = field.GetNumericValue(out float number);
        return shown != expected ? $"shows {shown} for {text}"
            : text.Length > 0 && string.IsNullOrWhiteSpace(text) && !field.m_isMasked && !field.m_allowMultiline ? "holds only spaces"
            : text.Length >= k_farTooLong ? "takes everything"
            : width > field.m_boxSize.X + 0.002f ? $"is {width} wide in place of {field.m_boxSize.X}"
            : isNumber && text.Length > 0 && !(reads && number >= field.m_minValue && number <= field.m_maxValue) ? $"shows {text}"
            : behind is float stored && !(reads && MathF.Abs(number - stored) < 1e-3f * MathF.Max(1, MathF.Abs(stored))) ? $"shows {text} for {stored}"
            : behind is string words && words != text ? $"shows {text} for {words}"
            : null;
    }

    private Form Open()
    {
        Form form = m_name switch
        {
            nameof(AssetExportWindow) => OpenExport(),
            nameof(HandPhysicsTuningWindow) => OpenHandTuning(),
            nameof(MainMenuWindow) => OpenMenu(),
            nameof(PhysicsEditorServiceEditPanel) => OpenPhysics(),
            nameof(SceneToolsConsole) => OpenSceneTools(),
            nameof(TextEditorControlPanel) => OpenText(),
            _ => OpenPlacement(),
        };
        Step(3);
        return form;
    }

    private Form OpenExport()
    {
        UIManager.Instance.DisplayExportWindow(m_thing.SceneObject);
        var window = m_world.Find<AssetExportWindow>()!;
        return new Form(window, window.DismissButtonPressed, [Nothing, Nothing, Nothing]);
    }

    private Form OpenHandTuning()
    {
        // Half of it is about them.
        BodyPartManager.Instance.SetHandTrackingEnabled(true);
        GameManager.Instance.ShowHandTuningConsole(new Vector3(0.3f, 1.4f, 0.8f));
        var window = m_world.Find<HandPhysicsTuningWindow>()!;
        return new Form(window, GameManager.Instance.HideHandTuningConsole, [.. window.m_numbers.Select(number => (Func<object?>)(() => number.Read()))]);
    }

    private static Form OpenMenu()
    {
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
        MainMenuWindow window = UIManager.Instance.GetMainMenu()!;
        // Its code went there.
        window.m_accountPage.m_brelunPage.m_loginInputField.SetTextString("ada@example.org");
        return new Form(window, MainMenuManager.Instance.DismissMainMenu,
        [
            Nothing, Nothing, Nothing, Nothing,
            static () => NetManager.Instance.ServerAddress is var server && server == NetManager.k_thisComputer ? "" : server,
            Nothing, Nothing, Nothing, Nothing, Nothing, Nothing,
        ]);
    }

    private Form OpenPhysics()
    {
        ServiceManager.Instance.StartEditingItem(m_thing.SceneObject, isNewItem: false, (int)SERVICE_IDS.PHYSICS_EDIT);
        var service = (PhysicsEditorService)ServiceManager.Instance.GetServiceById(SERVICE_IDS.PHYSICS_EDIT)!;
        Step();
        return new Form(m_world.Find<PhysicsEditorServiceEditPanel>()!, service.QuitServiceRequest, [() => service.GetMassAtCurrentScale()]);
    }

    private Form OpenSceneTools()
    {
        GameManager.Instance.ShowSceneToolsConsole(new Vector3(0.3f, 1.4f, 0.8f));
        var window = m_world.Find<SceneToolsConsole>()!;
        return new Form(window, window.OnClosedPressed, [Nothing, Nothing, Nothing, Nothing, Nothing]);
    }

    private Form OpenText()
    {
        ServiceManager.Instance.DisplayCreateNewServiceItemInterface((int)SERVICE_IDS.TEXT_EDIT, null, Vector3.Zero, Vector3.One, Quaternion.Identity);
        Step();
        m_world.Text.Press(TextKey.Escape);
        var service = (TextEditorService)ServiceManager.Instance.GetServiceById(SERVICE_IDS.TEXT_EDIT)!;
        return new Form(m_world.Find<TextEditorControlPanel>()!, service.QuitServiceRequest, [service.GetText]);
    }

    private Form OpenPlacement()
    {
        m_thing.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: true);
        m_thing.GetBeacon()!.SetHandledBy(BPNode.None);
        var window = m_world.Instantiate(TransformWindow.Template).Get<TransformWindow>()!;
        window.ConfigureWith(m_thing.GetBeacon()!, m_thing, BPNode.RightHand);
        return new Form(window, window.StopTransforming,
        [
            () => m_thing.Transform.LocalPosition.X, () => m_thing.Transform.LocalPosition.Y, () => m_thing.Transform.LocalPosition.Z,
            () => m_thing.m_currentScale, () => m_thing.GetBoundingBoxSize().X, () => m_thing.GetBoundingBoxSize().Y, () => m_thing.GetBoundingBoxSize().Z,
        ]);
    }

    private static object? Nothing() => null;

    public override void Dispose()
    {
        m_visit.Dispose();
        base.Dispose();
    }
}
