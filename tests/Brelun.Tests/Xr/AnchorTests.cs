using Brelun.Xr;
using Platform.Maths;
using Platform.Xr;

namespace Brelun.Tests.Xr;

public sealed class AnchorTests : WorldTest
{
    private readonly Service m_service = new();

    [Fact]
    public void Anchors_outlive_their_objects_and_follow_the_device()
    {
        World.Xr.Anchors = m_service;
        using World.Visit visit = World.Enter();
        var store = World.CreateObject("Anchors").Add<SpatialAnchorsGenericXRImpl>();
        store.DisposeOfSpatialAnchor(store.CreateSpatialAnchor("Here", Vector3.UnitX, Quaternion.Identity));
        m_service.Move(new Vector3(1, 0, 0.5f), AnchorTracking.Limited);
        Step(100);
        m_service.Move(new Vector3(2, 0, 0), AnchorTracking.Tracking);
        Step(100);

        SceneObject anchor = store.GetSpatialAnchor("Here")!;
        Assert.Equal(new Vector3(2, 0, 0), anchor.Transform.Position);
        m_service.Move(new Vector3(3, 0, 0), AnchorTracking.Tracking);
        Step(100);
        Assert.Equal(new Vector3(3, 0, 0), anchor.Transform.Position);

        store.EraseSpatialAnchor(anchor);
        Assert.False(store.SpatialAnchorExists("Here"));
        Assert.Null(m_service.Known);
    }

    [Fact]
    public void Without_a_service_an_anchor_is_a_plain_object()
    {
        using World.Visit visit = World.Enter();
        var store = World.CreateObject("Anchors").Add<SpatialAnchorsGenericXRImpl>();
        Log.Expect("couldn't create spatial anchor");
        Assert.Equal(Vector3.UnitX, store.CreateSpatialAnchor("Here", Vector3.UnitX, Quaternion.Identity).Transform.Position);
        Assert.False(store.SpatialAnchorExists("Here"));
    }

    private sealed class Service : I_AnchorSubsystem
    {
        private readonly List<AnchorChange> m_changes = [];

        public UInt128? Known { get; private set; }

        public void Move(Vector3 place, AnchorTracking tracking) => m_changes.Add(new AnchorChange(Known!.Value, new Pose(place, Quaternion.Identity), tracking));

        public bool TryAdd(Pose pose, out UInt128 id)
        {
            Known = id = 7;
            return true;
        }

        public bool TryRemove(UInt128 id)
        {
            Known = null;
            return true;
        }

        public void TakeChanges(List<AnchorChange> into)
        {
            into.AddRange(m_changes);
            m_changes.Clear();
        }
    }
}
