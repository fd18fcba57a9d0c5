/*
 * Measures rewriting a label, measuring a paragraph, and building, stepping and destroying a whole
 * page. SetUp enters the world, which stays entered, and adds the managers before it makes the
 * label that Label rewrites. Each use of Generator asks the world for the service again, so that
 * lookup is part of the figures.
 */
using BenchmarkDotNet.Attributes;
using Brelun.UI;
using Platform.Text;

namespace Bench;

/// <summary>Texts and whole pages, once their letters are known.</summary>
[ShortRunJob, MemoryDiagnoser]
public class TextBench
{
    /// <summary>60 widgets and about 1,000 letters.</summary>
    internal static readonly Template s_page = Ui.Window<UIWindow3D>("Page", 0, (_, ui) =>
    {
        ui.Frame(0.34f);
        for (int i = 0; i < 5; i++)
            ui.Text(k_paragraph);
        ui.Grid(4, () =>
        {
            for (int i = 0; i < 60; i++)
                ui.Button($"Button {i:00}", Icons.Save, () => { });
        });
    });

    private const string k_paragraph = "Give the scene walls of the size of your room. Thrown things bounce off them.";

    private readonly World m_world = new();
    private SceneObject m_label = null!;
    private int m_count;

    [GlobalSetup]
    public void SetUp()
    {
        m_world.Enter();
        SceneObject managers = m_world.CreateObject("Managers");
        managers.Add<TextService>();
        managers.Add<WindowThemeManager>();
        m_label = Generator.MakeText("Volume 0", new TextStyle());
    }

    private TextMeshGenerator Generator => m_world.Service<TextMeshGenerator>();

    [Benchmark]
    public void Label()
    {
        // Even counts write 37 and odd ones 42, so the text differs from the last one at every
        // call.
        Generator.UpdateText(m_label, (m_count++ & 1) == 0 ? "Volume 37" : "Volume 42", new TextStyle());
    }

    [Benchmark]
    public TextSize Measure() => Generator.Measure(k_paragraph, new TextStyle());

    [Benchmark]
    public void Page()
    {
        SceneObject page = m_world.Instantiate(s_page);
        m_world.Step(1 / 72f);
        // Destroyed at once, or pages would pile up and weigh on later calls.
        page.DestroyNow();
    }
}
