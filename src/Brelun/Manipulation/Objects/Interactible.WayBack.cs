namespace Brelun.Manipulation;

/// <summary>The way back after the whole scene was scaled or turned. Who moves the thing by hand gives it another place.</summary>
public partial class Interactible
{
    private const string k_placesKey = "INT_PB";

    private PlaceBefore[] m_placesBefore = [];

    /// <summary>Changes it as a part of the whole scene, and keeps where it stood.</summary>
    internal void ChangeInStep(int step, Action change)
    {
        PlaceBefore[] places = [.. m_placesBefore.TakeLast(SceneSpread.k_mostSteps - 1), new(step, Transform.LocalPosition, Transform.LocalRotation, m_currentScale)];
        change();
        SharePlaces(places);
    }

    internal bool WasChangedIn(int step) => Array.Exists(m_placesBefore, place => place.Step == step);

    /// <summary>Puts it back to where it stood before a step. False if nobody knows.</summary>
    /// <param name="allows">Which places count: others may have told any.</param>
    internal bool GoBack(int step, Predicate<PlaceBefore> allows)
    {
        PlaceBefore[] places = m_placesBefore;
        int at = Array.FindIndex(places, place => place.Step == step);
        if (at < 0 || !allows(places[at]))
            return false;
        LocalScaleTo(places[at].Scale);
        LocalTranslateTo(places[at].Position);
        LocalRotateTo(places[at].Rotation);
        SharePlaces(places[..at]);
        return true;
    }

    private void SharePlaces(PlaceBefore[] places)
    {
        if (places.Length + m_placesBefore.Length == 0)
            return;
        m_placesBefore = places;
        m_networkView.OrNull()?.Call(nameof(TakePlaces), To.Others, PlaceBefore.Write(places));
    }

    [RemoteCall(ForNewcomers = true)]
    private void TakePlaces(int[] places, Sender sender)
    {
        if (m_networkView!.Believes(sender))
            m_placesBefore = PlaceBefore.Read(places);
    }
}
