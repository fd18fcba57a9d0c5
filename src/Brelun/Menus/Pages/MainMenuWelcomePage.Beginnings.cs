using Brelun.Keeping;
using Brelun.Physics;
using static Brelun.Services.ServiceManager;

namespace Brelun.Menus;

/// <summary>What can be begun with one press: the scene of last time, and something to play with or to make.</summary>
public sealed partial class MainMenuWelcomePage
{
    /// <summary>Seconds after which a new toy stands on its wheels.</summary>
    private const float k_timeToSettle = 0.2f;

    private const float k_flight = 3;

    /// <summary>Something to begin with: its button's words and picture, and what it starts.</summary>
    /// <param name="Picture">Null for the figure of the scene.</param>
    private readonly record struct Beginning(string Caption, string? Picture, Action Start);

    private void ShowBeginnings()
    {
        if (!SceneObject.IsActive)
            return;
        var beginnings = new List<Beginning>();
        if (KeptScenes.Instance.OrNull()?.FindSceneToGoOnWith() is { } scene)
        {
            beginnings.Add(new("Go on with your scene", null, KeptScenes.Instance.GoOn));
            SavedFigure.Show(m_tiles[0].m_case, scene);
        }
        beginnings.AddRange(GameSettings.Instance.GetPlayModeEnabled()
            ? [new("Drive the car", "photos/car.png", DriveCar), new("Throw the ball", "photos/ball.png", ThrowBall)]
            : [new("Make a figure", "photos/figure.png", () => MainMenuNewItemPage.CreateNewServiceItem(SERVICE_IDS.VOXEL_EDIT, 0)),
                new("Write a word", "photos/word.png", () => MainMenuNewItemPage.CreateNewServiceItem(SERVICE_IDS.TEXT_EDIT, null))]);
        beginnings.Insert(2, new("Find something", "shelf/finds.png", m_mainMenuWindow.OpenPictures));
        for (int i = 0; i < m_tiles.Length; i++)
            m_tiles[i].Show(beginnings[i].Caption, beginnings[i].Picture, beginnings[i].Start);
        ShowHint();
    }

    [Notice]
    private void OnInventoryChanged() => ShowBeginnings();

    [Notice]
    private void OnMasterClientChanged() => ShowBeginnings();

    private void DriveCar()
    {
        if (ToyAtHand.Find(ToysItems.FlyingCar, isNear: false) is { } car)
            After(k_timeToSettle, () =>
            {
                // It may have gone with its room.
                if (car.OrNull()?.Get<Interactible>()?.GetBeacon().OrNull() is { } beacon)
                    PlayerManager.Instance.GetLocalPlayer()?.ConnectToBeacon(beacon, BPNode.RightHand);
            });
    }

    private void ThrowBall()
    {
        if (ToyAtHand.Find(ToysItems.SoccerBall, isNear: true) is { } ball)
            StartRoutine(WatchThrow(ball));
    }

    /// <summary>Hides the menu until the ball has flown.</summary>
    private static IEnumerator<float> WatchThrow(SceneObject ball)
    {
        MainMenuManager.Instance.GiveWayTo(ball);
        HintBeside hint = HintBeside.Show(ball, Guide.Taking, Guide.Throw,
            () => IsHeld(ball) || GameManager.Instance.m_localConnectedToy.IsAlive() || PlayerManager.Instance.GetLocalPlayer()?.IsShowingUI() == true);
        while (hint.IsAlive() || IsHeld(ball))
            yield return 0;
        yield return k_flight;
        MainMenuManager.Instance.OrNull()?.ComeBackAfter(ball);
    }

    private static bool IsHeld(SceneObject thing) => thing.OrNull()?.Get<Interactible>() is { IsInHand: true };
}
