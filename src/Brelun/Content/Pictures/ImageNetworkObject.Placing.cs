using Brelun.Content.Cloud;
using Brelun.UI;

namespace Brelun.Content;

/// <summary>What is seen: a frame until the picture is there, then the picture.</summary>
public sealed partial class ImageNetworkObject
{
    /// <summary>Grows and shrinks with the object.</summary>
    [Authored] private SceneObject m_modelContainer = null!;

    [Authored] private LoadingFrame m_loadingWidget = null!;
    [Authored] private Template m_3dModelPrefab = BrelunImageModel.Template;

    private BrelunImageModel? m_myBrelunModel;
    private ObjectState m_currentState;

    public enum ObjectState { NONE, DOWNLOADING, LOADING, SUCCESS, ERROR_NO_INTERNET, ERROR }

    [Template("Items/ImageObject")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Interactible>();
        scope.Add<Persistence>();
        SceneObject container = scope.Child("Model"), frame = scope.Child(LoadingFrame.Template);
        scope.Add<ImageNetworkObject>(image => (image.m_modelContainer, image.m_loadingWidget) = (container, frame.Get<LoadingFrame>()!));
    }

    public ObjectState GetState() => m_currentState;

    /// <summary>A copy shares material and texture with its original.</summary>
    public void CloneFromModel(SceneObject model) => Place(World.Clone(model, m_modelContainer).Get<BrelunImageModel>()!);

    public void SetAsNewMasterModel(SceneObject? oldMasterModel)
    {
        if (oldMasterModel is null)
            return;
        if (FindImageModel(oldMasterModel) is { } old && m_myBrelunModel.OrNull() is { } model)
            model.SetAsNewMasterImage(old);
        else
            Log.Error($"got a SetAsNewMasterModel but a BrelunImageModel was missing {oldMasterModel} - {m_myBrelunModel}");
    }

    /// <summary>Also in one that is being destroyed.</summary>
    private static BrelunImageModel? FindImageModel(SceneObject sceneObject)
    {
        foreach (Component component in sceneObject.Components)
            if (component is BrelunImageModel model)
                return model;
        return null;
    }

    public void ReleaseAssets()
    {
        if (ModelIsReady)
            m_myBrelunModel!.ReleaseResources();
    }

    private void ShowFrame()
    {
        if (!m_loadingWidget.IsAlive())
            return;
        float side = GameManager.Instance.GetDefaultImageSize();
        // The picture that will stand there may be lower.
        float sunk = World.Physics.Raycast(new Ray(Transform.Position, -Vector3.UnitY), side / 2, out RayHit hit, Layers.k_surfaces, triggers: false) ? side / 2 - hit.Distance : 0;
        m_loadingWidget.Transform.LocalScale = new Vector3(side / LoadingFrame.k_side);
        m_loadingWidget.Transform.Position += Vector3.UnitY * sunk;
        Get<Interactible>()!.SetBeaconCustomBounds(Bounds.FromSize(new Vector3(0, sunk, 0), new Vector3(side, side, UiStyle.k_widgetHeight)));
    }

    private void SetState(ObjectState state)
    {
        m_currentState = state;
        m_loadingWidget.OrNull()?.SetState(state switch
        {
            ObjectState.DOWNLOADING => "Downloading",
            ObjectState.LOADING => "Loading",
            _ => "",
        });
    }

    /// <summary>For good: nobody tries again until the object is deleted.</summary>
    private void Fail(string title, string text, ObjectState state = ObjectState.ERROR)
    {
        m_currentState = state;
        m_loadingWidget.OrNull()?.Fail(title, text);
    }

    private void Place(BrelunImageModel model)
    {
        m_loadingWidget.OrNull()?.SceneObject.Destroy();
        m_myBrelunModel = model;
        model.ResetToInitialAnimationState();
        TakeModel(model);
        m_modelContainer.Layer = GetCollisionLayer();
        model.Transform.LocalPosition = Vector3.Zero;

        var interactible = Get<Interactible>()!;
        float scale = interactible.m_currentScale;
        Vector3 size = GameUtils.GetUnturnedBounds(m_modelContainer.Transform).Size / scale;
        if (m_isNew)
        {
            scale = GameManager.Instance.GetDefaultImageSize() / size.LargestComponent();
            interactible.LocalScaleTo(scale);
            if (CloudManager.Instance.IsAuthenticated() && ObjectAuthor.MakeCurrentAuthor() is { } author)
                AddAuthor(author);
        }
        m_isNew = false;
        interactible.MeshSizeChanged();
        interactible.GetBeacon()!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT);
        interactible.SetBeaconCustomBounds(Bounds.FromSize(Vector3.Zero, size * scale));

        SetState(ObjectState.SUCCESS);
        if (ModelLoadDirector.Instance.IsModelLoaderRegistered(this))
            ModelLoadDirector.Instance.ModelLoadComplete(this);
        MakeColliders();
        ReadyStateChanged();
    }

    private void MakeColliders()
    {
        if (ModelIsReady)
            m_myBrelunModel!.SetCollisionMode(m_collisionMode.Value);
    }
}
