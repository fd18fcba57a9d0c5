/*
 * Measures dragging a slider, typing and deleting a letter, and shifting the keys of the keyboard.
 * SetUp instantiates a page, whose builder stores the slider and the text field in fields, then
 * connects the keyboard to that text field and steps the world once.
 */
using BenchmarkDotNet.Attributes;
using Brelun.UI;

namespace Bench;

/// <summary>What a user does to widgets many times a second.</summary>
[ShortRunJob, MemoryDiagnoser]
public class WidgetBench
{
    private readonly World m_world = new();
    private UISlider3D m_slider = null!;
    private UIInputTextField m_field = null!;
    private UIKeyboard m_keyboard = null!;
    private bool m_flip;

    [GlobalSetup]
    public void SetUp()
    {
        m_world.Enter();
        SceneObject managers = m_world.CreateObject("Managers");
        managers.Add<TextService>();
        managers.Add<UIManager>();
        SceneObject page = m_world.Instantiate(Ui.Part<UIPage3D>("Page", (_, ui) =>
        {
            m_slider = ui.Slider("Size", 0, 100, 0.1f, () => { });
            m_field = ui.TextField("Name", () => { });
        }));
        m_keyboard = UIManager.Instance.m_keyboardInstance!;
        UIManager.Instance.ConnectKeyboardTo(m_field);
        m_field.SetTextString("Some twenty letters ");
        m_world.Step(0.01f);
    }

    /// <summary>
    /// The point alternates between 0.02 and 0.03, so no call repeats the position of the last
    /// drag.
    /// </summary>
    [Benchmark]
    public void DragSlider() => m_slider.OnPointerPositionUpdate(m_slider.Transform.ToWorldPoint(new Vector3((m_flip = !m_flip) ? 0.02f : 0.03f, 0, 0)));

    [Benchmark]
    public void TypeAndDelete()
    {
        m_keyboard.KeyPressed(UI_KEYBOARD_KEY.A_L);
        // Takes the letter away again, so the text doesn't grow from call to call.
        m_keyboard.KeyPressed(UI_KEYBOARD_KEY.BACKSPACE);
    }

    [Benchmark]
    public void ShiftAllKeys() => m_keyboard.SetKeysShiftState(m_flip = !m_flip);
}
