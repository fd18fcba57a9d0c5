using Platform.Driver;

namespace Brelun.UI;

/// <summary>Lets scripts find widgets as people do: by what is written on them.</summary>
internal static class WidgetCommands
{
    [DriverCommand("texts")]
    private static string Texts(DriverCall call)
    {
        IEnumerable<string> texts = call.World.FindAll<UIText3D>().Where(text => text.HasVisibleText()).Select(text => Plain(text.GetTextString()));
        return string.Join('\n', texts.Prepend("texts:"));
    }

    /// <summary>The widget with this caption, or else the text itself. Names that show only on highlight count too.</summary>
    [DriverTarget]
    private static SceneObject? FindByCaption(World world, string caption)
    {
        SceneObject? found = null;
        foreach (UIText3D text in world.FindAll<UIText3D>(inactiveToo: true))
        {
            if (!Plain(text.GetTextString()).Equals(caption, StringComparison.OrdinalIgnoreCase))
                continue;
            SceneObject? target = text.SceneObject.GetAbove<UIElement3D>()?.SceneObject.GetBelow<UI3DModel>() switch
            {
                // What is on their front: the middle of a ring is a hole, and a ray from the side would reach a neighbour first.
                UIButton3DModelArc => text.SceneObject.IsActiveInHierarchy
                    ? text.SceneObject
                    : text.SceneObject.GetAbove<UICaptionedElement3D>()?.m_iconContainer,
                { } model => model.SceneObject,
                null => null,
            };
            if (target is null && text.SceneObject.IsActiveInHierarchy)
                target = text.SceneObject;
            if (text.SceneObject.IsActiveInHierarchy && target is not null)
                return target;
            found ??= target;
        }
        return found;
    }

    private static string Plain(string text) => text.Replace("<br>", " ", StringComparison.OrdinalIgnoreCase);
}
