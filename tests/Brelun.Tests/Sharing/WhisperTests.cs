using Brelun.Content;
using Brelun.Manipulation;
using Platform.Rooms.Wire;

namespace Brelun.Tests.Sharing;

/// <summary>Somebody with a changed client tells one person alone that things are otherwise than all others see them.</summary>
public sealed class WhisperTests : RoomTest
{
    /// <summary>Seconds after which nobody counts as a newcomer any more.</summary>
    private const int k_timeToHearAll = 120;

    private readonly World m_maker, m_friend, m_evil;
    private readonly OpenNetwork m_network;
    private readonly TextNetworkObject m_text;

    public WhisperTests()
    {
        (m_maker, m_friend) = (StartOnline(), StartOnline());
        m_evil = Start();
        m_evil.Room.Network = m_network = new OpenNetwork(Relay);
        EnterDen(m_evil);
        Run(3);
        m_text = SpawnItem<TextNetworkObject>(m_maker, InternalItems.TextLabel, Vector3.UnitY);
        Run(1);
        In(m_maker, () => m_text.SetText("Yes"));
        Run(1);
    }

    [Fact]
    public void Who_was_there_when_a_thing_was_made_is_told_nothing_alone()
    {
        HearsNothingAlone(m_maker);
        HearsNothingAlone(m_friend);
    }

    [Fact]
    public void Who_has_been_here_for_a_while_is_told_nothing_alone()
    {
        World late = StartOnline();
        Run(k_timeToHearAll);
        HearsNothingAlone(late);
    }

    [Fact]
    public void Newcomers_believe_who_made_a_thing_whoever_owns_it()
    {
        m_network.Send(new WireWriter().Begin(Message.Owner).Number(m_text.GetNetworkViewId())
            .Number(m_maker.Room.LocalPlayer.Number).Number(m_evil.Room.LocalPlayer.Number));
        Run(0.5f);
        int group = SpawnItem<NetworkObject>(m_evil, InternalItems.EmptyGroup, Vector3.Zero).GetNetworkViewId();
        World late = Start();
        EnterDen(late);
        for (int i = 0; i < 100; i++)
        {
            if (late.Room.IsInRoom)
            {
                LieTo(late);
                int view = m_text.GetNetworkViewId();
                m_network.Whisper(m_evil, late, view, "OnNewParent", group, Vector3.One, Quaternion.Identity, Vector3.One);
                m_network.Whisper(m_evil, late, view, "SyncValues", Vector3.One, Quaternion.Identity, 5f, true);
                m_network.Whisper(m_evil, late, view, "RestoreScale", 5f);
                m_network.Whisper(m_evil, late, view, "AttachmentsChangedRPC", new[] { (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT });
            }
            Run(0.1f);
        }
        TextNetworkObject seen = SeenBy(late, m_text)!;
        Assert.Equal("Yes", seen.GetText());
        Assert.IsType<Stage>(seen.GetParent());
        Assert.Equal(m_text.Transform.LocalPosition, seen.Transform.LocalPosition);
        Interactible thing = seen.Get<Interactible>()!;
        Assert.Equal(1, thing.m_currentScale);
        Assert.False(thing.m_isLockedToTransform);
        Assert.False(In(late, () => seen.IsComponentAttached(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT)));
        // What he tells everybody counts, as from anybody else.
        m_network.Call(m_evil, m_text.GetNetworkViewId(), "RPCPropChanged", m_text.GetComponentId(), new PropertyTable { ["TL_T"] = "Later" });
        Run(0.5f);
        Assert.All([m_maker, late], world => Assert.Equal("Later", SeenBy(world, m_text)!.GetText()));
    }

    private void HearsNothingAlone(World listener)
    {
        int view = m_text.GetNetworkViewId();
        LieTo(listener);
        m_network.Whisper(m_evil, listener, view, "OnNewParent", Spawn(m_evil).GetNetworkViewId(), Vector3.One, Quaternion.Identity, Vector3.One);
        m_network.Whisper(m_evil, listener, view, "SyncValues", Vector3.One, Quaternion.Identity, 5f, true);
        Run(1);
        TextNetworkObject seen = SeenBy(listener, m_text)!;
        Assert.Equal("Yes", seen.GetText());
        Assert.IsType<Stage>(seen.GetParent());
        Assert.Equal(Vector3.UnitY, seen.Transform.LocalPosition);
    }

    private void LieTo(World listener) =>
        m_network.Whisper(m_evil, listener, m_text.GetNetworkViewId(), "RPCPropChanged", m_text.GetComponentId(), new PropertyTable { ["TL_T"] = "No" });
}
