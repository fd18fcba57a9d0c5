/*
 * Checks how ServiceManager finds, starts and ends edit services, with a fake service and a fake
 * application at its two ends. TestService registers itself on creation and notes its connections,
 * so the tests read in m_calls what the manager did. The constructor starts an offline world and
 * stays inside it until Dispose, because the tests use the Instance singletons directly. A new
 * item takes a longer path: the manager first builds a TestApplication from the service's
 * template, and the finished item then goes to the service.
 */
using Brelun.Manipulation;
using static Brelun.Services.ServiceManager;

namespace Brelun.Tests.Services;

public sealed class ServiceManagerTests : RoomTest
{
    /// <summary>Notes what it is asked for.</summary>
    private sealed class TestService : Component, I_ServiceProvider
    {
        public SERVICE_IDS m_id;
        public int m_acceptedOperations;
        public Template? m_application;
        public readonly List<string> m_calls = [];
        private bool m_isConnected;

        /// <summary>
        /// Creation is enough to make the service known, so Add needs no further call to the
        /// manager.
        /// </summary>
        protected override void OnCreated() => ServiceManager.Instance.RegisterEditService(this);

        public ServiceMetaData GetServiceMetadata() => new($"{m_id}");
        public int GetServiceID() => (int)m_id;
        public Template? GetCreateNewApplicationPrefab() => m_application;
        public bool IsConnected() => m_isConnected;
        /// <summary>
        /// One common bit is enough: 0x3840 holds bits 6, 11, 12 and 13, so it accepts 1 &lt;&lt;
        /// 11 but not 1 &lt;&lt; 8.
        /// </summary>
        public bool CanServiceEditBeacon(int beaconOperationMask) => (beaconOperationMask & m_acceptedOperations) != 0;
        public bool IsAlwaysOn() => false;
        public SceneObject GetSceneObject() => SceneObject;

        public void ConnectToService(SceneObject? parameter, bool isNewItem)
        {
            m_isConnected = true;
            // A new thing named Vase is noted as "Vase new", an existing one by its name alone,
            // and null as "nothing".
            m_calls.Add($"{parameter?.Name ?? "nothing"}{(isNewItem ? " new" : "")}");
        }

        public void DisconnectFromService()
        {
            m_isConnected = false;
            m_calls.Add("disconnect");
        }
    }

    private sealed class TestApplication : Component, I_ServiceCreateNewItemApplication
    {
        public object? m_parameter;
        private SceneObject? m_panel;

        public Interactible Clay { get; private set; } = null!;

        /// <summary>
        /// Clay is null until this has run; it is the one thing the application offers for
        /// tracking.
        /// </summary>
        protected override void OnCreated() => Clay = Cube.Spawn(new Vector3(0, 1, 1));

        public void OnServiceBegin(object? serviceParameter) => m_parameter = serviceParameter;
        public IReadOnlyList<Interactible> GetInteractiblesToTrack() => [Clay];
        /// <summary>
        /// The panel is made on the first request and kept, so a test that asks gets the same panel
        /// as the manager did.
        /// </summary>
        public SceneObject GetControlPanel() => m_panel ??= World.CreateObject("Panel", SceneObject);
    }

    private readonly World m_world;
    private readonly World.Visit m_visit;

    public ServiceManagerTests()
    {
        m_world = Start();
        // One visit spans the whole test, as xUnit makes a new instance for each; Dispose ends it
        // before the base class cleans up.
        m_visit = m_world.Enter();
        Cube.AddToCatalogue();
    }

    public override void Dispose()
    {
        m_visit.Dispose();
        base.Dispose();
    }

    private TestService Add(SERVICE_IDS id, int operations, Template? application = null) =>
        m_world.CreateObject($"{id}").Add<TestService>(service => (service.m_id, service.m_acceptedOperations, service.m_application) = (id, operations, application));

    [Fact]
    public void Services_that_can_edit_an_object_come_in_their_order()
    {
        Add(SERVICE_IDS.TEXT_EDIT, 1 << 11);
        Add(SERVICE_IDS.GROUP_EDIT, 1 << 8);
        Add(SERVICE_IDS.PHYSICS_EDIT, 0x3840);
        // Text is 5 and physics is 3, so the order is not that of the numbers. Group editing has
        // bit 8 alone and drops out.
        Assert.Equal([5, 3], ServiceManager.Instance.GetServicesThatEditBeacon(1 << 11));
        // A mask of -1 has all bits set, so a refusal can come from the unknown service alone.
        Assert.False(ServiceManager.Instance.CanServiceEditBeacon(-1, (int)SERVICE_IDS.NONE));
        Log.Expect("I don't know about service NONE");
        Assert.Null(ServiceManager.Instance.GetServiceById(SERVICE_IDS.NONE));
    }

    [Fact]
    public void A_service_is_active_as_long_as_it_edits()
    {
        TestService service = Add(SERVICE_IDS.GROUP_EDIT, 1);
        var told = new List<bool>();
        ServiceManager.Instance.RegisterForServiceChangeNotifications(told.Add);
        // TestService never switches its own object on or off, so what is seen here and below is
        // the manager's doing.
        Assert.False(service.SceneObject.IsActive);

        ServiceManager.Instance.StartEditingItem(Spawn(m_world).SceneObject, isNewItem: false, service.GetServiceID());
        Assert.True(service.SceneObject.IsActive);
        ServiceManager.Instance.StopEditService(service);

        Assert.False(service.SceneObject.IsActive);
        Assert.Equal([true, false], told);
        // Another probe supplies the expected name, since probes share it. The missing " new"
        // shows that isNewItem arrived as false.
        Assert.Equal([Spawn(m_world).SceneObject.Name, "disconnect"], service.m_calls);
    }

    /// <summary>A thing's menu leads from one to the next.</summary>
    [Fact]
    public void The_next_service_ends_the_one_before()
    {
        TestService first = Add(SERVICE_IDS.GROUP_EDIT, 1), second = Add(SERVICE_IDS.TEXT_EDIT, 1);
        SceneObject thing = Spawn(m_world).SceneObject;
        ServiceManager.Instance.StartEditingItem(thing, isNewItem: false, first.GetServiceID());
        // Nobody stops the first service; starting the second must do that.
        ServiceManager.Instance.StartEditingItem(thing, isNewItem: false, second.GetServiceID());
        Assert.Equal("disconnect", first.m_calls[^1]);
        Assert.False(first.SceneObject.IsActive);
        Assert.True(second.SceneObject.IsActive);
    }

    [Fact]
    public void A_new_item_goes_from_its_application_to_the_same_service()
    {
        var template = new Template("Application", scope => scope.Add<TestApplication>());
        TestService service = Add(SERVICE_IDS.VOXEL_EDIT, 1, template);
        ServiceManager services = ServiceManager.Instance;

        Begin();
        TestApplication first = m_world.Find<TestApplication>()!;
        Assert.Equal((StageOf(m_world).SceneObject, Vector3.UnitZ, 1), (first.SceneObject.Parent, first.Transform.LocalPosition, first.m_parameter));
        SceneObject panel = first.GetControlPanel();
        // The panel does not hang below its application, so destroying the application alone would
        // leave it behind. That is why both are checked after the second start.
        Assert.False(panel.IsBelow(first.SceneObject));

        Begin();
        Assert.True(Log.Has("Woah we already had a create new app!!"));
        Assert.False(first.IsAlive() || panel.IsAlive());

        // The hands are not locked to the clay at once, but must be after 20 steps. Several body
        // parts lock the same beacon, hence Distinct.
        Assert.Empty(LockedThings());
        Step(20);
        Assert.Equal([m_world.Find<TestApplication>()!.Clay.m_myBeacon], LockedThings().Distinct());
        services.CreateNewItemCompleted(m_world.CreateObject("Vase"));
        // This is the service's first call: neither start of the application has connected it.
        Assert.Equal(["Vase new"], service.m_calls);
        Assert.Null(m_world.Find<TestApplication>());

        Begin();
        // When the local player goes, the open application must go too, and the last thing the
        // service heard must be a disconnect.
        m_world.NotifyAll("OnLocalPlayerDespawned");
        Assert.Null(m_world.Find<TestApplication>());
        Assert.Equal("disconnect", service.m_calls[^1]);

        IEnumerable<Beacon> LockedThings() => BeaconTrackerManager.Instance.GetDefaultBodyParts()
            .SelectMany(node => Assert.IsType<BeaconTrackerEditWithBeaconLock>(BeaconTrackerManager.Instance.GetBeaconTracker(node)).m_beaconLocks);

        void Begin() => services.DisplayCreateNewServiceItemInterface(service.GetServiceID(), 1, Vector3.UnitZ, Vector3.One, Quaternion.Identity);
    }

    [Fact]
    public void What_can_not_begin_changes_nothing()
    {
        Add(SERVICE_IDS.PHYSICS_EDIT, 1);
        Add(SERVICE_IDS.TEXT_EDIT, 1, new Template("Odd", _ => { }));
        // Three ways to fail: no such service, physics (3) without an application, and text (5)
        // whose template builds an object without the application component.
        foreach (int id in (ReadOnlySpan<int>)[(int)SERVICE_IDS.NONE, 3, 5])
            ServiceManager.Instance.DisplayCreateNewServiceItemInterface(id, null, default, Vector3.One, Quaternion.Identity);
        Log.Expect("DisplayCreateNewServiceItemInterface error, no service available");
        Log.Expect("Service could not provide a create new application 3");
        Log.Expect("The create new application does not conform to standards");
        Step();
        Assert.Null(m_world.FindObject("/Odd"));
    }
}
