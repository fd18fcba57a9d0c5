/*
 * Builds the object that carries a picture and settles its size and place. Fit and FindFirstSize
 * supply the measured size and the wanted longest side, and OnFirstPlaced then applies what holds
 * only for a first placing. Growth and Part therefore have to be set before that. ComeIn later
 * shrinks and moves a picture that is already shown.
 */
using Brelun.Content.Cloud;
using Brelun.Physics;

namespace Brelun.Content;

public sealed partial class ImageNetworkObject
{
    [Authored] private Template m_3dModelPrefab = BrelunImageModel.Template;

    [Template("Items/ImageObject")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Interactible>();
        scope.Add<Persistence>();
        // Both children are made before the component, whose setup stores them as model container
        // and loading widget.
        SceneObject container = scope.Child("Model"), frame = scope.Child(LoadingFrame.Template);
        scope.Add<ImageNetworkObject>(image => (image.m_modelContainer, image.m_loadingWidget) = (container, frame.Get<LoadingFrame>()!));
        scope.Add<WallShade>();
        scope.Add<PicturePosts>();
        scope.Add<ComingDown>();
    }

    /// <summary>How many times as large as usual a new picture comes.</summary>
    internal float Growth { set => m_growth.Set(value > 1 ? value : null); }

    /// <summary>Part of its usual size that a new one has among others.</summary>
    internal float Part { private get; set; } = 1;

    /// <summary>What shows the picture. Null before it is there.</summary>
    internal MeshRenderer? Quad => m_myBrelunModel.OrNull()?.m_myRenderer;

    protected override float FirstSize => GameManager.Instance.GetDefaultImageSize();

    /// <summary>
    /// A picture of 1600 by 100 is 16 times as long as wide, so FirstSideOf gives twice the default
    /// size; a growth of 1.5 makes that three times.
    /// </summary>
    protected override float FindFirstSize(Vector3 size) => (m_growth.Value ?? 1) * PicturePlace.FirstSideOf(new Vector2(size.X, size.Y));

    /// <summary>Stands on the table as if it were dropped there, and no larger: outdoors it was to be seen from afar.</summary>
    internal override bool ComeIn()
    {
        if (Quad?.Transform.WorldScale is not { } scale || World.Find<HomeRoom>() is not { } home)
            return false;
        var size = new Vector2(scale.X, scale.Y);
        // Capped at 1, so it only shrinks. If the usual side were 0.5 m, a picture of 2 by 1 m
        // would get 0.25, and one of 0.4 m would stay as it is.
        float part = MathF.Min(PicturePlace.FirstSideOf(size) / MathF.Max(size.X, size.Y), 1);
        // Searched with the size it is about to have, as the old one might find no room on the
        // table.
        Pose place = PicturePlace.Find(World, home.GetTableCenterPosition(), Vector3.UnitY, size * part);
        var interactible = Get<Interactible>()!;
        // Multiplies the current scale, because part is relative to the size shown now.
        interactible.LocalScaleTo(interactible.m_currentScale * part);
        interactible.LocalTranslateTo(GameUtils.WorldToStagePoint(place.Position));
        interactible.LocalRotateTo(GameUtils.WorldToStageRotation(place.Rotation));
        return true;
    }

    public override void SetAsNewMasterModel(SceneObject? oldMasterModel)
    {
        if (oldMasterModel is null)
            return;
        if (FindImageModel(oldMasterModel) is { } old && m_myBrelunModel.OrNull() is { } model)
            model.SetAsNewMasterImage(old);
        else
            Log.Error($"got a SetAsNewMasterModel but a BrelunImageModel was missing {oldMasterModel} - {m_myBrelunModel}");
    }

    /// <summary>The picture of an object, also of one that is being destroyed.</summary>
    private static BrelunImageModel? FindImageModel(SceneObject sceneObject)
    {
        foreach (Component component in sceneObject.Components)
            if (component is BrelunImageModel model)
                return model;
        return null;
    }

    protected override Vector3 Fit(BrelunImageModel model)
    {
        model.Transform.LocalPosition = Vector3.Zero;
        // Dividing by the current scale gives the size at scale 1: 0.6 m measured at scale 2 is
        // 0.3 m.
        return GameUtils.GetUnturnedBounds(m_modelContainer.Transform).Size / Get<Interactible>()!.m_currentScale;
    }

    protected override void OnFirstPlaced(Vector3 size)
    {
        // The growth has done its work in FindFirstSize; null makes any later call there count it
        // as 1.
        m_growth.Set(null);
        if (Part < 1)
            Get<Interactible>()!.LocalScaleTo(Get<Interactible>()!.m_currentScale * Part);
        if (IsNew && CloudManager.Instance.IsAuthenticated() && ObjectAuthor.MakeCurrentAuthor() is { } author)
            AddAuthor(author);
    }
}
