using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEngine;
using Platform.Maths;
using Platform.Physics;
using Platform.Rooms.Wire;
using Platform.Storage;

namespace Brelun.Tests.Keeping;

/// <summary>Ann writes a text. Whatever somebody with a changed client does to it, it is on her disk as she left it.</summary>
public sealed class SpoiltWorkTests : VoxelTest
{
    private const string k_verse = "a verse of Ann by the sea";

    private World m_ann = null!, m_guest = null!;
    private OpenNetwork m_network = null!;
    private TextNetworkObject m_text = null!;

    public enum Harm
    {
        HangsBelowNothing, HangsBelowNothingAndEmpties, PromisesPart, PutsBelowFloor, PutsFarAway, LeadsBelowFloor, LeadsFarAway, Shrinks, ShrinksLetters,
        ShrinksBelowAnother, TakesAlong, TakesAlongAndLeaves, DrivesHerToyAway,
    }

    public static TheoryData<Harm, bool> Harms => [.. from harm in Enum.GetValues<Harm>() from isNew in (bool[])[false, true] select (harm, isNew)];

    /// <param name="isNew">No copy has it yet.</param>
    [Theory]
    [MemberData(nameof(Harms))]
    public void A_text_is_kept_as_it_was_though_somebody(Harm harm, bool isNew)
    {
        Begin();
        Run(isNew ? 1 : 30);
        Do(harm);
        Run(45);
        Assert.True(IsKept(), "while she is there");
        GoHome(m_ann);
        Run(3);
        Assert.True(IsKept(), "at home");
    }

    /// <summary>Something new may be promised again and again.</summary>
    [Fact]
    public void A_scene_can_be_saved_though_somebody_promises_what_never_comes()
    {
        Begin();
        Run(1);
        Do(Harm.PromisesPart);
        Run(1);
        Log.Expect("still loading");
        Log.Expect("Attempted save but it failed");
        Assert.False(Save());
        for (int i = 0; i < 3; i++)
        {
            Run(3);
            Do(Harm.PromisesPart);
        }
        Run(1);
        Assert.True(Save());
        Run(0.5f);
        Assert.Contains(m_ann.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("left out"));
        PersistentData kept = Assert.Single(In(m_ann, () => PersistenceManager.Instance.LoadDataFromDisk("scene"))!.persistentData.childPersistentData!);
        Assert.Empty(kept.childPersistentData!);

        bool Save() => In(m_ann, () => PersistenceManager.Instance.SaveToDisk("scene", StageOf(m_ann).SceneObject, null));
    }

    /// <param name="frame">Of which somebody promises another state: a frame that the figure doesn't have, or the one that Ann draws in.</param>
    [Theory]
    [InlineData(99)]
    [InlineData(0)]
    public void A_figure_is_kept_as_it_is_though_somebody_promises_what_never_comes(int frame)
    {
        Begin();
        VoxelVolumeController figure = SpawnModel(m_ann);
        Draw(1);
        Run(30);
        Promise(figure.GetNetworkViewId(), frame);
        Run(1);
        Draw(2);
        Promise(figure.GetNetworkViewId(), frame);
        Run(30);
        Assert.True(figure.Get<PropertyClass>()!.IsStillLoading);
        DataSave kept = In(m_ann, () => PersistenceManager.Instance.LoadDataFromDisk("kept/now/scene"))!;
        string drawn = figure.GetVoxelVolume().GetCompressedFrameMD5(0)!;
        Assert.Contains(kept.persistentData.childPersistentData!, thing =>
            thing.data!.Values.OfType<PropertyTable>().Any(table => table.GetValueOrDefault("VOX_FI-0") as string == drawn));

        void Draw(int place)
        {
            In(m_ann, figure.StartedEditing);
            In(m_ann, () => Edit(figure, queue => queue.SetVoxel(new Colour(1, 0, 0), new VoxelPoint(place, 4, 5))));
            Run(0.2f);
            In(m_ann, figure.FinishedEditing);
            Run(1);
        }
    }

    [Fact]
    public void Only_who_loads_a_thing_says_who_has_made_it()
    {
        Begin();
        In(m_ann, () => m_text.AddAuthor(new ObjectAuthor(ObjectAuthor.Source_Type.BRELUN, "ann")));
        Run(1);
        m_network.Call(m_guest, m_text.GetNetworkViewId(), "InitAuthorsFromSave", (object)new[] { "B:mallory" });
        Run(1);
        Assert.Equal(["B:ann"], m_text.GetAuthorsListSerialized());
    }

    private void Begin()
    {
        (m_ann, m_guest) = (StartOnline(), Start());
        m_guest.Room.Network = m_network = new OpenNetwork(Relay);
        EnterDen(m_guest);
        Run(3);
        m_text = SpawnItem<TextNetworkObject>(m_ann, InternalItems.TextLabel, Vector3.One);
        In(m_ann, () => m_text.SetText(k_verse));
    }

    /// <summary>With a thing below it, over the edge of the ground.</summary>
    private void DriveHerToyAway(int view)
    {
        NetworkObject toy = SpawnToy<NetworkObject>(m_ann, ToysItems.BlueDragon, Vector3.UnitY);
        Run(0.5f);
        Hang(view, toy.GetNetworkViewId(), Vector3.One);
        Run(30);
        NetworkObject driven = SeenBy(m_guest, toy)!;
        Board(m_guest, driven);
        Run(0.5f);
        In(m_guest, () => driven.Get<PhysicsComponent>()!.SetWorldPosition(new Vector3(60, 1, 70)));
    }

    private void Do(Harm harm)
    {
        int text = m_text.GetNetworkViewId();
        switch (harm)
        {
            case Harm.HangsBelowNothing:
                Hang(text, MakeText(""), Vector3.One);
                break;
            case Harm.HangsBelowNothingAndEmpties:
                Hang(text, MakeText(""), Vector3.One);
                Write(text, "TL_T", "");
                break;
            case Harm.PromisesPart:
                int figure = m_network.Make(m_guest, "Items/VoxelVolume", ViewKind.Free, InternalItems.VoxelVolume);
                Hang(figure, text, Vector3.Zero);
                Promise(figure, frame: 0);
                break;
            case Harm.PutsBelowFloor:
                Hang(text, 0, -3 * Vector3.UnitY);
                break;
            case Harm.PutsFarAway:
                Hang(text, 0, 95 * Vector3.UnitX);
                break;
            case Harm.DrivesHerToyAway:
                DriveHerToyAway(text);
                break;
            case Harm.Shrinks:
                m_network.Call(m_guest, text, "ScaleTo", 1 / 99f);
                break;
            case Harm.ShrinksLetters:
                Write(text, "TL_S", 1e-9f);
                Write(text, "TL_D", 1e-9f);
                break;
            case Harm.ShrinksBelowAnother:
                Hang(text, MakeText("Bait"), Vector3.One);
                m_network.Call(m_guest, text, "ScaleTo", 1 / 99f);
                break;
            case Harm.TakesAlong:
            case Harm.TakesAlongAndLeaves:
                var toy = SpawnToy<DroneToy>(m_guest, ToysItems.Drone, Vector3.UnitX);
                Run(1);
                Board(m_guest, toy);
                Hang(text, toy.GetNetworkViewId(), Vector3.UnitY);
                toy.Get<RigidBody>()!.IsKinematic = true;
                In(m_guest, () => toy.Get<Interactible>()!.LocalTranslateTo(95 * Vector3.UnitX));
                Run(45);
                if (harm == Harm.TakesAlongAndLeaves)
                    GoHome(m_guest);
                break;
            case Harm.LeadsBelowFloor or Harm.LeadsFarAway:
                m_network.Send(new WireWriter().Begin(Message.Owner).Number(text).Number(m_ann.Room.LocalPlayer.Number).Number(m_guest.Room.LocalPlayer.Number));
                m_network.Call(m_guest, text, "AttachmentsChangedRPC", new[] { (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT });
                Run(0.3f);
                Lead(text, harm == Harm.LeadsBelowFloor ? -3 * Vector3.UnitY : 95 * Vector3.UnitX);
                break;
        }
    }

    /// <summary>Says where a thing with physics is, and nothing else of it.</summary>
    private void Lead(int view, Vector3 place)
    {
        const int slot = NetView.ReservedDataStreams.SOCKET_3_PHYSICSCOMPONENT;
        const byte hasParts = 0x80;
        WireWriter state = new WireWriter().Begin(Message.State).Number(view).Number(1000).Number(1);
        int all = state.BeginLength(), contents = state.Byte(hasParts).BeginLength(), part = state.Byte(1 << slot).Byte(slot).BeginLength();
        state.Vector(place).Quaternion(Quaternion.Identity).Vector(Vector3.Zero);
        Array.ForEach([part, contents, all], length => state.EndLength(length));
        m_network.Send(state);
    }

    private void Promise(int figure, int frame) => m_network.Call(
        m_guest, figure, "RPCPropChanged", (int)NETWORK_COMPONENT_ID.VOXEL_VOLUME_COMPONENT, new PropertyTable { [$"VOX_F-{frame}"] = 123456789L });

    private int MakeText(string words)
    {
        int view = m_network.Make(m_guest, "Items/TextLabel", ViewKind.Free, InternalItems.TextLabel);
        if (words.Length > 0)
            Write(view, "TL_T", words);
        return view;
    }

    private void Write(int view, string key, object value) =>
        m_network.Call(m_guest, view, "RPCPropChanged", (int)NETWORK_COMPONENT_ID.TEXTLABEL_COMPONENT, new PropertyTable { [key] = value });

    private void Hang(int view, int parent, Vector3 place) =>
        m_network.Call(m_guest, view, "OnNewParent", parent, place, Quaternion.Identity, Vector3.One);

    private bool IsKept()
    {
        DataFolder data = m_ann.Data;
        return (from folder in (string[])["kept", "layouts"]
                where data.Files.FolderExists(data.PathOf(folder))
                from file in data.Files.FilesBelow(data.PathOf(folder))
                where file.Name.EndsWith(".dat", StringComparison.Ordinal)
                select SaveFormat.Read<DataSave>(data.Files.Read(file.Path)).persistentData).Any(Holds);
    }

    /// <summary>Whether it is the text, or has it below it, not far from Ann.</summary>
    private static bool Holds(PersistentData thing) =>
        thing.localPosition.Length() < 5 && (IsAsItWas(thing) || thing.childPersistentData?.Exists(Holds) == true);

    private static bool IsAsItWas(PersistentData thing) =>
        thing.data?.Values.OfType<PropertyTable>().Any(table => table.GetValueOrDefault("TL_T") is k_verse && table["TL_S"] is > 0.01f) == true
        && thing.data[Interactible.k_scaleKey] is 1f && Vector3.Distance(thing.localPosition, Vector3.One) < 0.1f;
}
