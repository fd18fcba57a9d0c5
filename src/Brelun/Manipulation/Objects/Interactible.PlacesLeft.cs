using Brelun.Physics;

namespace Brelun.Manipulation;

/// <summary>Where the thing was while the local user moved and scaled it by hand or drove it, as long as the others may not have seen more.</summary>
public partial class Interactible
{
    private readonly Queue<PlaceLeft> m_placesLeft = [];

    /// <summary>When somebody last let it out of a hand or got off it, in the world's unscaled time.</summary>
    private double m_letGo = double.NegativeInfinity;

    /// <param name="Time">When the user took it from there, in the world's unscaled time.</param>
    internal readonly record struct PlaceLeft(double Time, Vector3 Position, float Scale);

    /// <summary>All places of which the others may not have heard that they were left. None when they know where the thing is.</summary>
    internal PlaceLeft[] FindPlacesLeft() => [.. m_placesLeft.Where(place => place.Time >= World.Room.HeardUntil)];

    /// <summary>Whether somebody has it in hand or drives it, or did so after a time.</summary>
    /// <param name="time">In the world's unscaled time.</param>
    internal bool WasInUseAfter(double time) => IsInHand || Get<InputSocket>()?.IsConnected() == true || m_letGo >= time;

    /// <summary>Notes that somebody has just let it out of a hand, or got off it.</summary>
    internal void NoteLetGo() => m_letGo = World.Clock.UnscaledTime;

    /// <summary>Notes that the local user moves it away from where it is now.</summary>
    internal void NotePlaceLeft()
    {
        while (m_placesLeft.TryPeek(out PlaceLeft oldest) && oldest.Time < World.Room.HeardUntil)
            m_placesLeft.Dequeue();
        m_placesLeft.Enqueue(new PlaceLeft(World.Clock.UnscaledTime, Transform.LocalPosition, m_currentScale));
    }

    /// <summary>Gives it the size that was saved, for all.</summary>
    internal void ScaleAsSaved(PersistentData saved)
    {
        if (saved.data?.GetValueOrDefault(k_scaleKey) is float scale && scale != m_currentScale)
            LocalScaleTo(scale);
    }

    /// <summary>Puts it where it was saved, for all.</summary>
    internal void PutAsSaved(PersistentData saved)
    {
        ScaleAsSaved(saved);
        if (MovesFreely)
        {
            Get<PhysicsComponent>()!.PutDownLocal(
                new Pose(GameUtils.StageToWorldPoint(saved.localPosition), GameUtils.StageToWorldRotation(saved.localRotation)));
            return;
        }
        LocalTranslateTo(saved.localPosition);
        LocalRotateTo(saved.localRotation);
    }

    /// <summary>Tells a newcomer when it was last in a hand: he may have moved it, too, while his line was dead.</summary>
    private void TellLetGo(Player newcomer)
    {
        if (double.IsFinite(m_letGo))
            m_networkView!.RPC_Player(nameof(TakeLetGo), newcomer, (float)(World.Clock.UnscaledTime - m_letGo));
    }

    [RemoteCall(ForNewcomers = true)]
    private void TakeLetGo(float secondsAgo) => m_letGo = World.Clock.UnscaledTime - secondsAgo;
}
