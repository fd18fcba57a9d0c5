/*
 * Puts two worlds into one room over a relay in memory and measures what the first spends on
 * sending changes, and on a frame without any. SetUp brings both worlds in, spawns the objects in
 * the first, steps both in turn while messages still pass, and then cuts the line. After that the
 * benchmarks run only the first world. m_round rises with each call that writes, so the values
 * differ from those of the call before.
 */
using BenchmarkDotNet.Attributes;
using Brelun.Core;
using Brelun.Sharing;
using Brelun.Startup;
using Platform;
using Platform.Rooms;
using Platform.Rooms.Wire;

namespace Bench;

/// <summary>What a scene costs that two people share.</summary>
[SimpleJob(launchCount: 1, warmupCount: 5, iterationCount: 15, invocationCount: 64), MemoryDiagnoser]
public class SharedSceneBench
{
    private const int k_objects = 1000;
    /// <summary>
    /// These are the first entries of m_things, 0 to 299; WriteStates relies on that order.
    /// </summary>
    private const int k_bodies = 300;

    private readonly Line m_line = new(new MemoryRelay());
    private readonly List<Thing> m_things = [];
    private World m_mine = null!;
    private World m_theirs = null!;
    private int m_round;

    [GlobalSetup]
    public void SetUp()
    {
        m_mine = Enter();
        m_theirs = Enter();
        // The visit inside the helper Enter has ended by now. This one isn't disposed, so the
        // benchmarks run inside the first world.
        m_mine.Enter();
        for (int i = 0; i < k_objects; i++)
            m_things.Add(m_mine.Room.Instantiate(i < k_bodies ? "Bench/Body" : "Bench/Thing", default, Quaternion.Identity, new SpawnData { itemId = 1 })!.Get<Thing>()!);
        // The spawns must cross before the cut, because afterwards nothing that is sent arrives.
        Step();
        m_line.IsCut = true;
    }

    /// <summary>One property on each of 1,000 objects, from the write to the connection.</summary>
    [Benchmark]
    public void FlushProperties()
    {
        m_round++;
        foreach (Thing thing in m_things)
            thing.Write(m_round);
        // Only these two run, not a whole Step, which keeps the rest of a frame out of the figure.
        m_mine.Flushing.Run();
        m_mine.Sending.Run();
    }

    /// <summary>Pose and velocity of 300 bodies, as they leave 30 times a second.</summary>
    [Benchmark]
    public void WriteStates()
    {
        m_round++;
        for (int i = 0; i < k_bodies; i++)
            m_things[i].Transform.LocalPosition = new Vector3(m_round, i, 0);
        m_mine.Room.WriteStates();
    }

    /// <summary>A frame in which nothing of all this changes.</summary>
    [Benchmark]
    public void IdleFrame() => m_mine.Step(1 / 72f);

    private void Step()
    {
        for (int i = 0; i < 4; i++)
        {
            m_mine.Step(1 / 72f);
            m_theirs.Step(1 / 72f);
        }
    }

    /// <summary>
    /// Both worlds get the same template names, the same line and the same start room, which is how
    /// they meet. The network is set before the product starts, and the room's name before the
    /// first step. The 72 steps give each world one second of its own time to join.
    /// </summary>
    private World Enter()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        templates.Add("Bench/Thing", Thing.Build);
        templates.Add("Bench/Body", scope =>
        {
            scope.Add<MotionView>(motion => motion.m_useRigidBodyVelocity = false);
            Thing.Build(scope);
        });
        var world = new World(new WorldOptions { Templates = templates, Log = new Silence() });
        world.Room.Network = m_line;
        using (world.Enter())
        {
            Product.Start(world);
            NetManager.Instance.StartRoom = "Bench";
        }
        for (int i = 0; i < 72; i++)
            world.Step(1 / 72f);
        return world;
    }

    /// <summary>Once cut it swallows everything, so that the relay's work isn't measured too.</summary>
    private sealed class Line(I_RoomNetwork inner) : I_RoomNetwork
    {
        /// <summary>
        /// Each End reads this at every Send, so setting it also cuts connections that are already
        /// open.
        /// </summary>
        internal bool IsCut { get; set; }

        public I_RoomLink Connect(string address, string version, I_LinkListener listener) => new End(this, inner.Connect(address, version, listener));

        private sealed class End(Line line, I_RoomLink inner) : I_RoomLink
        {
            /// <summary>
            /// Fixed answers of a perfect link: the sender sees no backlog and nothing outstanding,
            /// even while its messages are dropped.
            /// </summary>
            public int QueuedPackets => 0;
            public int Resends => 0;
            public float Latency => 0;
            public bool HasAllArrived => true;
            public void Poll(double now) => inner.Poll(now);
            public void Flush() => inner.Flush();
            public void Dispose() => inner.Dispose();

            public void Send(Lane lane, ReadOnlyMemory<byte> message)
            {
                if (!line.IsCut)
                    inner.Send(lane, message);
            }
        }
    }

    private sealed class Silence : I_LogSink
    {
        public void Write(LogLevel level, string text) { }
    }

    private sealed class Thing : NetworkObject, I_PropertyClassComponent
    {
        private PropertyClass m_properties = null!;

        internal static void Build(BuildScope scope)
        {
            scope.Add<NetView>();
            scope.Add<PropertyClass>();
            scope.Add<Thing>();
        }

        /// <summary>
        /// Build adds PropertyClass before Thing, so it can be found here. Write needs m_properties
        /// and works only after this has run.
        /// </summary>
        protected override void OnCreated()
        {
            m_properties = Get<PropertyClass>()!;
            m_properties.RegisterComponent(this);
            base.OnCreated();
        }

        internal void Write(int value) => m_properties.UpdateProperty(this, "UM", value);

        public void OnPropertiesChanged(Dictionary<string, object?> propertiesThatChanged) { }
        public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;
        public int GetDataModelVersion() => 0;
        public int GetComponentId() => 7;
        public Dictionary<string, object?>? PerformDataModelConversion(int oldVersion, Dictionary<string, object?> oldProperties) => oldProperties;
    }
}
