using System.Reflection;
using Brelun.Menus;
using Brelun.UI;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.UI;

/// <summary>Every window and part that the product has, built and looked over.</summary>
public sealed class TemplateTests : RoomTest
{
    private const BindingFlags k_all = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Metres a pixel on a screen of 1080 rows, at the distance where windows open.</summary>
    private const float k_pixel = 1 / 2316f;

    private const float k_tolerance = 0.0003f;

    public static TheoryData<string> Names => [.. GalleryTemplates.All.Keys];

    [Theory]
    [MemberData(nameof(Names))]
    public void Every_template_is_complete_readable_and_in_order(string name)
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        SceneObject root = world.Instantiate(GalleryTemplates.All[name]);
        Assert.Empty(EmptyFieldsBelow(root));
        Look(world, root);
        if (root.Get<UIWindow3D>() is not { } window)
            return;
        foreach (UIPage3D page in root.GetAllBelow<UIPage3D>(inactiveToo: true).Where(page => page.GetParentWindow() == (object)window))
        {
            window.ShowPage(page);
            Look(world, root);
        }
    }

    [Fact]
    public void All_help_of_the_menu_can_be_read()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        MainMenuWindow menu = UIManager.Instance.GetMainMenu()!;
        menu.SceneObject.SetActive(true);
        foreach (UIPage3D page in menu.m_pagesCentralWindow.SceneObject.GetAllBelow<UIPage3D>(inactiveToo: true)
            .Where(page => page.GetParentWindow() == (object)menu.m_pagesCentralWindow))
        {
            menu.ShowMainMenuPage(page);
            Step(2);
            ReadHelp(world, menu.SceneObject);
        }
    }

    private static IEnumerable<string> EmptyFieldsBelow(SceneObject root) =>
        from component in root.GetAllBelow<Component>(inactiveToo: true)
        from type in BasesOf(component.GetType())
        from field in type.GetFields(k_all)
        where field.GetCustomAttribute<AuthoredAttribute>() is { IsOptional: false } && field.GetValue(component) is null
        select $"{component} {field.Name}";

    private static IEnumerable<Type> BasesOf(Type? type)
    {
        for (; type is not null && type != typeof(Component); type = type.BaseType)
            yield return type;
    }

    private void Look(World world, SceneObject root)
    {
        Step(2);
        Matrix4x4 toRoot = root.Transform.ToLocal();
        List<(string Name, Bounds Box)> boxes = [];
        foreach (UIElement3D element in root.GetAllBelow<UIElement3D>())
            if (element.m_myModel.OrNull() is { } model && model.SceneObject.IsActiveInHierarchy && model.Get<BoxCollider>() is { } collider)
                boxes.Add((element.SceneObject.Name, Bounds.FromSize(collider.Center, collider.Size).Transformed(model.Transform.ToWorld * toRoot)));
        foreach (UIText3D text in root.GetAllBelow<UIText3D>().Where(text => text.HasVisibleText()))
        {
            Assert.True(text.m_size * text.Transform.WorldScale.Y >= 10 * k_pixel, $"\"{text.m_text}\" is too small to read");
            Assert.False(TextService.Instance.Measure(text).IsCut, $"\"{text.m_text}\" is cut");
            var box = text.GetTextBoundsUnscaled().Transformed(text.SceneObject.Children[^1].Transform.ToWorld * toRoot);
            if (text.SceneObject.GetAbove<UICaptionedElement3D>() is { } owner && owner.m_myText == text)
                AssertFits(text, box, owner, toRoot);
            else if (text.SceneObject.GetAbove<UIElement3D>() is null)
                boxes.Add((text.m_text, box));
        }
        for (int i = 0; i < boxes.Count; i++)
            for (int k = 0; k < i; k++)
                Assert.False(boxes[i].Box.Grown(-k_tolerance).Intersects(boxes[k].Box.Grown(-k_tolerance)), $"{boxes[i].Name} overlaps {boxes[k].Name}");
        ReadWithEachDevice(world, root);
        ReadHelp(world, root);
    }

    private void ReadHelp(World world, SceneObject root)
    {
        foreach (TutorialTooltipWidget help in root.GetAllBelow<TutorialTooltipWidget>())
        {
            help.ShowPopup();
            ReadWithEachDevice(world, root);
            help.DismissPopup();
        }
    }

    /// <summary>It speaks of what the user has in the hands, and finds room for that.</summary>
    private void ReadWithEachDevice(World world, SceneObject root)
    {
        foreach ((bool hasGamepad, bool hasNoMouse) in ((bool, bool)[])[(true, false), (false, true), (false, false)])
        {
            (world.Desk.HasGamepad, world.Desk.HasNoMouse) = (hasGamepad, hasNoMouse);
            Step();
            Assert.Empty(DeviceWords.FindForeign(world, root));
            Assert.DoesNotContain(root.GetAllBelow<UIText3D>(), static text => text.HasVisibleText() && TextService.Instance.Measure(text).IsCut);
        }
    }

    private static void AssertFits(UIText3D text, Bounds box, UICaptionedElement3D owner, Matrix4x4 toRoot)
    {
        if (owner.m_showTextOnHighlight || owner.m_myModel?.Get<MeshRenderer>()?.Mesh is not { } mesh)
            return;
        Bounds slab = mesh.Bounds.Transformed(owner.m_myModel.Transform.ToWorld * toRoot);
        Assert.True(box.Min.X >= slab.Min.X && box.Max.X <= slab.Max.X && box.Min.Y >= slab.Min.Y && box.Max.Y <= slab.Max.Y, $"\"{text.m_text}\" leaves its widget");
    }
}
