namespace Brelun.UI;

public sealed partial class Ui
{
    private bool m_hasGrabBar;

    /// <summary>A bar below the body, by which the user moves the whole window.</summary>
    public void GrabBar() => m_hasGrabBar = true;

    /// <param name="body">Has its middle at its own place.</param>
    /// <param name="isTilted">By what it belongs to. All else tilts towards the user by itself.</param>
    private SceneObject AddGrabBar(SceneObject body, Vector2 bodySize, bool isTilted = false)
    {
        var size = new Vector2(UiStyle.k_grabBarWidth, UiStyle.k_grabBarHeight);
        SceneObject sceneObject = Child("Grab bar", body);
        sceneObject.Transform.LocalPosition = new Vector3(0, -(bodySize.Y + size.Y) / 2 - UiStyle.k_aboveGrabBar, 0);

        SceneObject icon = Child("Icon", sceneObject);
        AddIcon(Child("Glyph", icon), Icons.Move, UiStyle.k_smallIcon).Transform.LocalPosition = new Vector3(0, -size.Y * 1.5f, 0);
        UI3DModel model = AddModel(sceneObject, "Model");
        model.SceneObject.Layer = Layers.UI_GRAB_ONLY;
        (model.m_defaultMaterial, model.m_highlightedMaterial, model.m_clickedMaterial) = (m_assets.Flat(UiStyle.s_ivory), m_assets.IvoryPointed, m_assets.IvoryHeld);
        Shape(model, new Slab(size.X, size.Y, size.Y / 2));

        UIElementGrabHandle handle = sceneObject.Add<UIElementGrabHandle>(bar => (bar.m_myModel, bar.m_grabIcon) = (model, icon));
        m_world.Service<WindowMovers>().AddMover(m_root, handle, isTilted);
        return sceneObject;
    }
}
