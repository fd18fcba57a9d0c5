namespace Brelun.Tests.Sharing;

public sealed class SharedValuesTests : RoomTest
{
    private enum Shape { Round, Square }

    /// <summary>Writes down what happens to it.</summary>
    private sealed class Sign : NetworkObject, I_PropertyClassComponent
    {
        private readonly SharedValues m_shared;

        public Sign()
        {
            m_shared = new SharedValues(this);
            Words = m_shared.Add("W", "", Rebuild);
            Width = m_shared.Add("S", 1f, Rebuild, allows: width => width > 0);
            Shape = m_shared.Add("F", SharedValuesTests.Shape.Round, shape => Heard.Add($"{shape}"));
            Lean = m_shared.Add<float?>("L", null, lean => Heard.Add($"leans {lean}"));
        }

        public SharedValue<string> Words { get; }
        public SharedValue<float> Width { get; }
        public SharedValue<Shape> Shape { get; }
        public SharedValue<float?> Lean { get; }
        public List<string> Heard { get; } = [];

        [Template("Tests/Sign")]
        private static void Build(BuildScope scope)
        {
            scope.Add<NetView>();
            scope.Add<PropertyClass>();
            scope.Add<Persistence>();
            scope.Add<Sign>();
        }

        protected override void OnCreated()
        {
            base.OnCreated();
            Assert.True(m_shared.Join());
        }

        protected override void OnStart()
        {
            base.OnStart();
            m_shared.ShareFirst();
        }

        public void OnPropertiesChanged(PropertyTable propertiesThatChanged) => m_shared.Take(propertiesThatChanged);
        public int GetDataModelVersion() => 0;
        public int GetComponentId() => 78;
        public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) => oldProperties;

        private void Rebuild() => Heard.Add($"{Words.Value} {Width.Value}");
    }

    private Sign SpawnSign(World world) => In(world, () =>
    {
        const int id = 4712;
        TestProps.Add(id, "Sign");
        return ItemManager.Instance.Spawn(id, ItemType.Props, Vector3.Zero, Quaternion.Identity, 0)!.Get<Sign>()!;
    });

    [Fact]
    public void What_is_made_changed_and_saved_in_one_frame_is_saved_as_it_was_changed()
    {
        World a = Start();
        Sign again = In(a, () =>
        {
            Sign mine = SpawnSign(a);
            mine.Words.Set("Hello");
            Assert.True(PersistenceManager.Instance.BuildDataSave(mine.SceneObject, out DataSave save));
            return ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.Zero, Quaternion.Identity, 0)!.Get<Sign>()!;
        });
        Run(0.2f);
        Assert.Equal("Hello", again.Words.Value);
    }

    [Fact]
    public void What_is_set_before_the_start_travels_as_one_and_later_changes_reach_all_once_a_frame()
    {
        World a = StartOnline(), b = StartOnline();
        In(b, () => TestProps.Add(4712, "Sign"));
        Sign mine = SpawnSign(a);
        In(a, () => mine.Words.Set("Hello"));
        Assert.Empty(mine.Heard);
        Run(0.2f);
        Sign theirs = SeenBy(b, mine)!;
        Assert.All([mine, theirs], sign => Assert.Equal(["Hello 1", "Round"], sign.Heard));

        In(b, () =>
        {
            theirs.Lean.Set(3);
            theirs.Width.Set(2);
            theirs.Words.Set("Bye");
        });
        Assert.Equal("Bye", theirs.Words.Value);
        Assert.Equal(2, theirs.Heard.Count);
        Run(0.2f);
        In(b, () => theirs.Lean.Set(null));
        Run(0.2f);
        Assert.All([mine, theirs], sign => Assert.Equal(["Bye 2", "leans 3", "leans "], sign.Heard[2..]));
    }

    [Fact]
    public void Nonsense_from_a_peer_or_a_file_changes_nothing_else()
    {
        World world = Start();
        Sign sign = SpawnSign(world);
        Run(0.1f);
        In(world, () => sign.OnPropertiesChanged(new PropertyTable { ["S"] = -1f, ["F"] = 7, ["L"] = float.NaN, ["W"] = 12 }));
        In(world, () => sign.OnPropertiesChanged(new PropertyTable { ["S"] = "wide", ["F"] = null, ["W"] = "Still here" }));
        Assert.Equal([" 1", "Round", "Still here 1"], sign.Heard);
    }
}
