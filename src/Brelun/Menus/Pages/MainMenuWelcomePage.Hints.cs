using Brelun.Keeping;
using Brelun.Physics;

namespace Brelun.Menus;

/// <summary>Says below the beginnings how to take a toy, and where to find one that is out of sight.</summary>
public sealed partial class MainMenuWelcomePage
{
    /// <summary>Seconds until it is looked where toys are. A scene may come just after the menu, and what fell comes to rest.</summary>
    private const float k_timeToLook = 1;

    private HowTo? m_warning;

    /// <summary>Shows the beginnings of the present mode, as each has its own, and the warning, which may name one.</summary>
    private void FollowMode()
    {
        UpdateWarning();
        ShowBeginnings();
    }

    private void FollowWork(Handiwork.DEED deed)
    {
        if (deed is Handiwork.DEED.MADE or Handiwork.DEED.REMOVED)
            LookForToys();
    }

    private void LookForToys()
    {
        Cancel(UpdateWarning);
        After(k_timeToLook, UpdateWarning);
    }

    private void UpdateWarning()
    {
        m_warning = GameManager.Instance.GetStage() is { } stage ? FindWarning(stage) : null;
        ShowHint();
    }

    private void ShowHint()
    {
        m_hintText.SetColour(m_warning is null ? UiStyle.s_soft : UiStyle.s_cream);
        m_hintText.Tell(m_warning ?? (GameSettings.Instance.GetPlayModeEnabled() ? Guide.Play : Guide.Create));
    }

    private static HowTo? FindWarning(Stage stage)
    {
        if (stage.GetItemCount() == 0)
            return "The table is empty:<br>press a picture to begin.";
        ToysItems[] lost = ToyAtHand.FindOffTable(stage);
        bool isPlaying = GameSettings.Instance.GetPlayModeEnabled();
        if (isPlaying && lost.Contains(ToysItems.FlyingCar))
            return "The car is off the table.<br>Drive the car brings it back.";
        // Its picture makes room for that of a scene.
        if (isPlaying && lost.Contains(ToysItems.SoccerBall) && KeptScenes.Instance.OrNull()?.FindSceneToGoOnWith() is null)
            return "The ball is off the table.<br>Throw the ball brings it back.";
        return lost.Length > 0 ? Guide.FetchLostToy : null;
    }
}
