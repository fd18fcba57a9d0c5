/*
 * Takes a found asset from a small flying view to its full menu. InitializeWith passes the window
 * to its controller, DisplayInfo creates the hidden menu and fills the small view, ExpandView
 * swaps the two, and DismissWindow ends it. While small and with a rigid body, it is pushed in
 * physics steps towards the target last given to UpdateTargetTransform; without a body it is put
 * there at once. DisplayInfo has to come before GetCurrentState and ExpandView, because both use
 * the menu that it creates.
 */
using Platform.Text;

namespace Brelun.Menus;

/// <summary>
/// A published thing that was found: first a small window that flies to a place before the user, and once it was pressed
/// all about it. Its controller says where it stands and when it goes.
/// </summary>
public sealed partial class QRCodeImportWindow : UIWindow3D
{
    /// <summary>Metres from its place at which the window has arrived.</summary>
    internal const float k_positionReachedDelta = 0.025f;

    private const float k_strongestPush = 0.5f;

    [Authored] public SceneObject m_smallContent = null!;
    [Authored] public ButtonWithCase m_smallThing = null!;
    [Authored] public UIButton3D m_smallTitle = null!;
    [Authored] public ParticleSystem m_myParticles = null!;

    private I_ImportWindowController? m_windowController;
    private RemoteAssetDetails m_currentRemoteAsset = null!;
    private AssetBody m_menu = null!;
    private RigidBody? m_myBody;
    private Vector3 m_targetPosition;
    private bool m_alreadyDismissing;
    private bool m_isExpanded;

    /// <summary>
    /// While the window is small the answer is INITIAL, whatever the menu is doing behind it; only
    /// ERROR shows through. Once expanded, the menu's own state is passed on.
    /// </summary>
    public AssetBody.ImportState GetCurrentState() =>
        m_isExpanded || m_menu.m_currentState == AssetBody.ImportState.ERROR ? m_menu.m_currentState : AssetBody.ImportState.INITIAL;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_myBody = Get<RigidBody>();
    }

    protected override void OnFrame() => m_windowController?.OnUpdate();

    protected override void OnPhysicsStep()
    {
        if (m_isExpanded || m_myBody.OrNull() is not { IsKinematic: false } body)
            return;
        Vector3 way = m_targetPosition - body.Position;
        float distance = way.Length();
        if (distance <= k_positionReachedDelta)
            return;
        // The push is the square of the distance left beyond the arrival radius, up to
        // k_strongestPush. At 0.525 m it is 0.5 squared, so 0.25; from about 0.73 m on it stays at
        // 0.5. The return above also keeps the division by distance away from zero.
        float push = MathF.Min(k_strongestPush, MathF.Pow(distance - k_positionReachedDelta, 2));
        body.AddForce(way / distance * push);
    }

    [Notice] private void OnLocalPlayerDespawned() => DismissWindow();
    [Notice] private void OnStageIsLoading() => DismissWindow();

    protected override void OnDestroyed()
    {
        // Tied to destruction and not to DismissWindow, so that a menu that gave way in StandClear
        // comes back even when the window goes by another path.
        MainMenuManager.Instance.OrNull()?.ComeBackAfter(this);
        base.OnDestroyed();
    }

    public void InitializeWith(I_ImportWindowController myController, RemoteAssetDetails assetDetails)
    {
        (m_windowController, m_currentRemoteAsset) = (myController, assetDetails);
        myController.InitializeWith(this, assetDetails);
    }

    public void DisplayInfo()
    {
        // The body decides the template, so DisableRigidBody has an effect on this choice only
        // when it was called before.
        m_menu = World.Instantiate(m_myBody.IsAlive() ? AssetBody.WindowTemplate : AssetBody.PageTemplate, SceneObject).Get<AssetBody>()!;
        m_menu.SceneObject.SetActive(false);
        (m_menu.Closed, m_menu.PreviewLoaded, m_menu.IsDoneWhenTaken) = (DismissWindow, TakePreview, true);
        m_windowController?.OnBeforeDisplay();
        m_myParticles.Play();
        m_smallTitle.SetButtonText(m_currentRemoteAsset.title.AsLetters());
        // The window expands first, so that the menu is active when it starts the download for the
        // pull.
        m_smallThing.PulledTooEarly = () =>
        {
            ExpandView();
            m_menu.DownloadForPull();
        };
        m_menu.Show(m_currentRemoteAsset);
        // Show may have ended in an error by the time it returns. The small view has only a
        // picture and a title, so the menu is opened to tell of it.
        if (m_menu.m_currentState == AssetBody.ImportState.ERROR)
            ExpandView();
    }

    /// <summary>Says where in the world the window shall be. A flying one is on its way there.</summary>
    public void UpdateTargetTransform(Vector3 position, Quaternion rotation)
    {
        m_targetPosition = position;
        if (m_myBody.OrNull() is not { } body)
        {
            Transform.SetPose(position, rotation);
            return;
        }
        // More mass makes the same push act more slowly on a long way: 2 m give a mass of 0.4. The
        // lower bound on the distance keeps the mass at 0.005 or more, so it can't become zero on
        // arrival.
        body.Mass = k_massOfMetre * MathF.Max(Vector3.Distance(Transform.Position, position), k_positionReachedDelta);
        body.MoveRotation(rotation);
    }

    public void DisableRigidBody()
    {
        m_myBody.OrNull()?.Destroy();
        m_myBody = null;
        m_smallContent.SetActive(false);
    }

    public void ExpandView()
    {
        if (m_isExpanded)
            return;
        m_isExpanded = true;
        m_smallContent.SetActive(false);
        m_menu.SceneObject.SetActive(true);
        // Without a body the menu simply appears in place; stopping the flight, the way out and
        // the search for a free place are for flying windows.
        if (m_myBody.OrNull() is not { } body)
            return;
        body.Velocity = body.AngularVelocity = Vector3.Zero;
        body.IsKinematic = true;
        WayOut.AddTo(SceneObject, WayOutOf.Window, DismissWindow);
        // Its code is taken down first.
        if (UIManager.Instance.GetFixedUIPlacementReferenceTransform() is not null)
            After(0, StandClear);
    }

    /// <summary>
    /// Moves the window to where it hides nothing, and not under the mouse, once that has ended its pull. If there is no room for
    /// that the menu gives way.
    /// </summary>
    private void StandClear()
    {
        // Puts itself off again and again for as long as a selection lasts.
        if (BodyPartManager.Instance.IsSelecting)
        {
            After(0, StandClear);
            return;
        }
        Vector3 place = FindPlace(out bool isFree);
        if (!isFree)
        {
            // The first search counted the menu as an obstacle. The second one runs after it gave
            // way, and its place is taken whether it is free or not.
            MainMenuManager.Instance.GiveWayTo(this);
            place = FindPlace(out _);
        }
        Transform.SetPose(place, GameCamera.main.Transform.Rotation);
    }

    private Vector3 FindPlace(out bool isFree) =>
        WindowsInView.FindPlaceFor(SceneObject, Transform.Position, UIWindowBody.ShownRoomOf(SceneObject), GameUtils.FindMouse(),
            Beacon.FindColliders(World), out isFree);

    public void DismissWindow()
    {
        // The menu, the way out and both notices can lead here, even one after another. The flag
        // lets only the first through, so the controller hears OnBeforeDestroy once, while the
        // window still exists.
        if (m_alreadyDismissing)
            return;
        m_alreadyDismissing = true;
        CancelAll();
        m_windowController?.OnBeforeDestroy();
        SceneObject.Destroy();
    }

    private void TakePreview(VoxelPreview preview)
    {
        // An expanded window has no more use for the small view, but the controller is told in
        // either case.
        if (m_smallContent.IsActive)
        {
            m_smallTitle.SetButtonText(m_menu.Title);
            m_smallThing.LoadPreview(preview);
            m_smallThing.m_case.SetIsScene(m_currentRemoteAsset.assetType == RemoteAssetDetails.RemoteAssetType.ROOM_SCENE);
        }
        m_windowController?.OnPreviewLoaded();
    }
}
