using Brelun.Physics;

namespace Brelun.Menus;

/// <summary>Below the beginnings stands how to take a toy. One that is out of sight is to be found again.</summary>
public sealed partial class MainMenuWelcomePage
{
    private const string k_usualHint = "Everything on the table is yours, too:<br>point at a toy, press, and take it.";

    /// <summary>Seconds. A scene may come just after the menu, and what fell comes to rest.</summary>
    private const float k_timeToLook = 1;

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

    private void ShowHint()
    {
        string hint = GameManager.Instance.GetStage() is { } stage ? FindHint(stage) : k_usualHint;
        m_hintText.SetColour(hint == k_usualHint ? UiStyle.s_soft : UiStyle.s_cream);
        m_hintText.SetText(hint);
    }

    private static string FindHint(Stage stage)
    {
        if (stage.GetItemCount() == 0)
            return "The table is empty:<br>press a picture to begin.";
        ToysItems[] lost = ToyAtHand.FindOffTable(stage);
        bool isPlaying = GameSettings.Instance.GetPlayModeEnabled();
        if (isPlaying && lost.Contains(ToysItems.FlyingCar))
            return "The car is off the table. Press Drive the car,<br>then R, and it is back.";
        // Its picture makes room for that of a scene.
        if (isPlaying && lost.Contains(ToysItems.SoccerBall) && KeptScenes.Instance.OrNull()?.FindSceneToGoOnWith() is null)
            return "The ball is off the table.<br>Throw the ball brings it back.";
        return lost.Length > 0 ? "A toy is off the table. Walk there with<br>W A S D, point at it, press, and take it." : k_usualHint;
    }
}
