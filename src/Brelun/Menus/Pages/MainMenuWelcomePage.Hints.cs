using Brelun.House;
using Brelun.Physics;

namespace Brelun.Menus;

/// <summary>Says below the beginnings how to take a toy, or what is out of sight, and where: one press brings it back.</summary>
public sealed partial class MainMenuWelcomePage
{
    /// <summary>Seconds until it is looked where toys are. A scene may come just after the menu, and what fell comes to rest.</summary>
    private const float k_timeToLook = 1;

    /// <summary>Seconds in a room after which everything is seen where it stands.</summary>
    private const double k_timeToArrive = 2;

    /// <summary>Degrees from the middle of the view to its side, and to what is behind the user.</summary>
    private const float k_aside = 35, k_behind = 120;

    private bool HasNews => m_remoteText.GetActive();

    private void FollowWork(Handiwork.DEED deed)
    {
        if (deed is Handiwork.DEED.MADE or Handiwork.DEED.REMOVED)
            LookForToys();
    }

    private void LookForToys()
    {
        Cancel(ShowHint);
        After(k_timeToLook, ShowHint);
    }

    [Notice]
    private void OnStageIsLoading() => ShowHint();

    private void ShowHint()
    {
        Stage? stage = GameManager.Instance.GetStage();
        bool isComing = stage is { IsLoading: true } or { AwaitsChildren: true } || PlayerManager.Instance.GetLocalPlayer() is { Age: < k_timeToArrive };
        bool isEmpty = !isComing && stage?.GetItemCount() == 0;
        SceneObject[] lost = stage is null || isComing || HasNews ? [] : ToyAtHand.FindOffTable(stage);
        m_lostThings.SetActive(lost.Length > 0);
        m_hintText.SetActive(lost.Length == 0 && !HasNews);
        m_hintText.SetColour(isEmpty ? UiStyle.s_cream : UiStyle.s_soft);
        m_hintText.Tell(isEmpty ? "The table is empty:<br>press a picture to begin." : GameSettings.Instance.GetPlayModeEnabled() ? Guide.Play : Guide.Create);
        if (lost.Length > 0)
            m_lostText.SetText(SayWhere(lost));
        // The user turns, and things roll on.
        if (SceneObject.IsActiveInHierarchy)
            LookForToys();
    }

    private void BringBackPressed()
    {
        if (GameManager.Instance.GetStage() is { } stage && !FallenThings.BringBack(stage))
            FloatingTextManager.Instance.Display("There is no room<br>on the table", m_lostText.Transform.Position);
        ShowHint();
    }

    private static string SayWhere(SceneObject[] lost)
    {
        string name = GameUtils.NameOf(lost[0]), place = PlaceOf(lost[0]);
        return lost.Length switch
        {
            1 => $"{name} is {place}.<br>Shall it be on the table again?",
            2 => $"{name} is {place},<br>{GameUtils.NameOf(lost[1])} {PlaceOf(lost[1])}.",
            _ => $"{name} is {place},<br>{lost.Length - 1} others are off the table, too.",
        };
    }

    /// <summary>Where a thing is, as the user sees it.</summary>
    private static string PlaceOf(SceneObject thing)
    {
        HomeRoom home = thing.World.Find<HomeRoom>()!;
        if (home.IsUnderTable(thing.Transform.Position))
            return "under the table";
        if (HomeRoom.HasWalls(thing.World) && !HomeRoom.Inside.Contains(thing.Transform.Position))
            return "outside";
        Vector3 place = FromHead(thing.Transform.Position), table = FromHead(home.GetTableCenterPosition());
        float angle = AngleTo(place);
        return MathF.Abs(angle) switch
        {
            > k_behind => "behind you",
            > k_aside => angle < 0 ? "at your left" : "at your right",
            _ when MathF.Abs(AngleTo(table)) > k_aside => "in front of you",
            _ => place.Z < table.Z ? "at your feet" : "behind the table",
        };

        static float AngleTo(Vector3 place) => MathF.Atan2(place.X, place.Z) * Scalar.k_radToDeg;

        // Level, however far one looks down.
        static Vector3 FromHead(Vector3 point) => Rotation.FromEuler(0, -GameCamera.Head.Rotation.ToEuler().Y, 0).Rotate(point - GameCamera.Head.Position);
    }
}
