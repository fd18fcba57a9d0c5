using Brelun.Physics;

namespace Brelun.Sharing;

/// <summary>
/// The one root of the shared scene. Each peer puts it where it likes in its own room; everything saved or sent is in
/// its space.
/// </summary>
public sealed partial class Stage : NetworkObject, I_PropertyClassComponent
{
    /// <summary>Where the stage is until a place is known: below the floor.</summary>
    private static readonly Vector3 s_creationPosition = new(0, -1.5f, 0);

    private readonly SharedValues m_shared;

    /// <summary>Width, height and depth in metres.</summary>
    private readonly SharedValue<Vector3> m_boundarySize;

    private readonly SharedValue<int[]?> m_spread;

    /// <summary>All players hang below it.</summary>
    [Authored] private SceneObject m_playersContainer = null!;

    public Stage()
    {
        m_shared = new SharedValues(this);
        m_boundarySize = m_shared.Add("BS", Vector3.Zero, size => m_stageBoundary.SetBoundarySize(size));
        m_spread = m_shared.Add<int[]?>("SS", null, allows: SceneSpread.IsSound);
    }

    protected override void OnCreated()
    {
        GameManager.Instance.m_stage = this;
        World.Service<Handiwork>().Forget();
        World.Service<RemovedThings>().Enter(NetManager.Instance.RoomKey);
        PlayerManager.Instance.m_playersParent = m_playersContainer;
        m_boundarySize.Set(GetBoundarySize());
        if (!m_shared.Join())
            Log.Error("ERROR: Stage missing propertyclass");
        Transform.Position = s_creationPosition;
        m_centerMarker.SetOwner(this);
        SetBoundaryVisibility(false);
        SetFloorGridVisibility(false);
        SeeThroughDisplayChanged();
        base.OnCreated();
    }

    protected override void OnStart()
    {
        base.OnStart();
        // Only now: that the stage itself was made is nobody's loss.
        World.Service<Handiwork>().Done.Add(OnHandiwork);
        m_shared.ShareFirst();
        if (IsNetworkViewMine)
            OnSceneIds([NewId()], []);
        After(0, LockMarker);
        TryAndLoadSpatialAnchor();
        PlayerManager.Instance.SpawnLocalPlayer();
    }

    protected override void OnFrame() => FollowAnchor();

    /// <summary>Called when the local player stands and can be shown something.</summary>
    public void LocalPlayerReady()
    {
        TryAndLoadSpatialAnchor();
        GameManager.Instance.StageIsReady();
    }

    /// <summary>The steps in which the scene was scaled and turned. To be set after it was changed: whoever scales the scene next goes on from there.</summary>
    internal SceneSpread Spread
    {
        get => new(m_spread.Value);
        set => NetManager.Instance.TellOfSpread(value.Steps);
    }

    internal void OnSceneIsScaled(int[] steps)
    {
        if (m_networkView!.IsMasterOfView() && SceneSpread.IsSound(steps))
            m_spread.Set(steps);
    }

    /// <summary>Number of placed things that can be seen, or soon will be, without the players.</summary>
    public int GetItemCount() => GetChildren().Count(child => !child.IsPartOfPerson && !child.IsEmpty);

    public override string GetDescription() => GetItemCount() is > 1 and int count ? $"{count} things" : "";

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.STAGE_COMPONENT;
    public int GetDataModelVersion() => 1;

    public void OnPropertiesChanged(PropertyTable propertiesThatChanged) => m_shared.Take(propertiesThatChanged);

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        // Scenes of that time were made for thicker contacts.
        if (oldVersion == 0)
            PhysicsManager.Instance.OrNull()?.SetContactOffset(0.01f);
        return new PropertyTable(oldProperties);
    }
}
