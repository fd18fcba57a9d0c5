using Platform.Text;

namespace Brelun.Content;

/// <summary>
/// Stands in the room for content that is still on its way: a frame with a ring that fills, and a tag that says what it is
/// and how far. If it fails, the tag says why.
/// </summary>
public sealed class LoadingFrame : Component
{
    /// <summary>Side of the template, rim and all. Scale it to the size that is wanted.</summary>
    public const float k_side = 0.2f;

    private const float k_rim = 0.004f;
    private const float k_ringRadius = 0.17f * k_side;
    private const float k_tagSize = 1.8f;

    [Authored] private UIProgressRing m_ring = null!;
    [Authored] private UIText3D m_mark = null!;
    [Authored] private UITag m_tag = null!;
    [Authored] private UIButton3D m_remove = null!;

    private Action? m_removal;
    private string m_name = "";
    private string m_state = "";

    private static readonly Template s_remove = Ui.LoneButton("Remove", "Remove", 0.05f);

    public static readonly Template Template = new("Loading", scope =>
    {
        var assets = scope.World.Service<UiAssets>();
        const float plate = k_side - 2 * k_rim;
        AddSlab("Rim", 0, new Slab(k_side, k_side, UiStyle.k_cellRadius) { HasBack = true }, UiStyle.s_ivory);
        AddSlab("Plate", -UiStyle.k_slabHeight, new Slab(plate, plate, UiStyle.k_trayInset) { Thickness = UiStyle.k_hair, Bevel = 0, Shadow = 0 }, UiStyle.s_plate);
        var ground = new Vector3(0, 0, -UiStyle.k_slabHeight - UiStyle.k_hair);
        SceneObject ring = scope.Child(UIProgressRing.Template, ground), tag = scope.Child(Ui.WholeCaptionTemplate);
        ring.Transform.LocalScale = new Vector3(k_ringRadius / UIProgressRing.k_radius);
        // Nobody is put into it meanwhile, but nothing stops at it either. Its button is before that.
        SceneObject room = scope.Child("Room");
        room.Layer = Layers.SpatialMapping;
        room.Add<BoxCollider>(box => (box.Size, box.Center, box.IsTrigger) = (new Vector3(k_side, k_side, 2 * k_rim), new Vector3(0, 0, k_rim), true));
        // Before its lower edge: below it there may be a table.
        tag.Transform.LocalPosition = new Vector3(0, -k_side / 2 + UiStyle.k_tagHeight * k_tagSize * 1.9f, -3 * UiStyle.k_slabHeight);
        tag.Transform.LocalScale = new Vector3(k_tagSize);
        UIText3D mark = Ui.AddIcon(scope.Child("Failure", ground), Icons.Error, 2 * k_ringRadius);
        mark.SceneObject.SetActive(false);
        tag.SetActive(false);
        SceneObject remove = scope.Child(s_remove, new Vector3(0, k_side * 0.33f, ground.Z));
        remove.Transform.LocalScale = new Vector3(k_tagSize);
        remove.SetActive(false);
        scope.Add<LoadingFrame>(frame =>
        {
            (frame.m_ring, frame.m_mark, frame.m_tag, frame.m_remove) = (ring.Get<UIProgressRing>()!, mark, tag.Get<UITag>()!, remove.Get<UIButton3D>()!);
            frame.m_remove.AddOnClickListener(() => frame.m_removal?.Invoke());
        });

        void AddSlab(string name, float z, Slab slab, Colour colour) => scope.Child(name, new Vector3(0, 0, z - slab.Thickness)).Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = assets.MeshOf(slab);
            renderer.Materials = slab.Shadow > 0 ? [assets.Flat(colour), assets.Shadow] : [assets.Flat(colour)];
            renderer.CastsShadows = false;
        });
    });

    public void SetName(string name)
    {
        m_name = name.AsLetters();
        WriteTag();
    }

    /// <summary>What is being done with it now.</summary>
    public void SetState(string state)
    {
        m_state = state;
        WriteTag();
    }

    /// <param name="share">0 to 1.</param>
    public void SetProgress(float share) => m_ring.SetProgress(share);

    /// <summary>Shows that it is being worked on, and that nobody knows for how long.</summary>
    internal void ShowWork() => m_ring.Turn();

    /// <summary>Shows again that the content is on its way, after a failure: it may come after all.</summary>
    public void Begin()
    {
        m_ring.SceneObject.SetActive(true);
        m_mark.SceneObject.SetActive(false);
        m_remove.SceneObject.SetActive(false);
        SetState("");
    }

    /// <summary>Shows that the content will never come, and why.</summary>
    public void Fail(string title, string reason)
    {
        m_ring.SceneObject.SetActive(false);
        m_mark.SceneObject.SetActive(true);
        SetState(reason.Length > 0 ? $"{title}<br>{reason}" : title);
    }

    /// <summary>Shows a button that removes what nobody will ever see.</summary>
    internal void OfferRemoval(Action remove)
    {
        m_removal = remove;
        m_remove.SceneObject.SetActive(true);
    }

    private void WriteTag()
    {
        string text = m_name.Length > 0 && m_state.Length > 0 ? $"{m_name} - {m_state}" : m_name + m_state;
        m_tag.SceneObject.SetActive(text.Length > 0);
        m_tag.SetText(text);
    }
}
