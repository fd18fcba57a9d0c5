using Brelun.Controls;
using Brelun.Sharing;
using Brelun.Xr;
using Desktop;
using Desktop.Graphics;
using Desktop.Input;
using Desktop.Recording;
using Desktop.Sound;
using Desktop.Window;
using Platform;
using Platform.Video;

namespace App;

/// <summary>What surrounds a person at the game: window, sound, mouse and keyboard.</summary>
internal sealed class Seat : IDisposable
{
    /// <summary>Steps before the first picture, which already has the person in it: it would stand still while they come.</summary>
    private const int k_stepsUntilAtHome = 3;

    private readonly GameView m_view = new();
    private readonly Mixer m_mixer = new();
    private readonly Speakers m_speakers;
    private readonly WorldSound m_sound = new();
    private readonly WindowInput? m_input;
    private readonly WindowRecorder m_recorder;
    private readonly Game m_game;
    private readonly AskedToEnd m_asked;

    /// <param name="starting">The game, which gets ready while window and sound do.</param>
    internal Seat(Task<Game> starting)
    {
        m_speakers = new Speakers(m_mixer);
        m_recorder = new WindowRecorder(m_view, m_mixer);
        m_view.Rehearse();
        Game game = m_game = starting.GetAwaiter().GetResult();
        m_asked = new AskedToEnd(game.World.End);
        game.World.SetService<I_Browser>(new SystemBrowser());
        game.World.SetService<I_ViewRecorder>(m_recorder);
        game.World.CreateObject("Memory watch").Add<MemoryWatch>();
        if (game.Driver is { } driver)
            driver.AddPictures(() => m_view);
        else
        {
            m_input = new WindowInput(game.World, m_view.Window);
            game.World.CreateObject("Desk controls").Add<DeskControls>();
        }
    }

    /// <summary>Until the user quits or the script ends.</summary>
    internal int Run()
    {
        for (int i = 0; i < k_stepsUntilAtHome; i++)
            Step(Game.k_frameTime);
        var loop = new FrameLoop(m_view.Window, Step, Draw);
        loop.Run(() => !m_game.IsOver, m_game.Quit);
        // Whoever asks once more needn't see it.
        bool isAskedAgain = false;
        loop.Run(() => !isAskedAgain && IsFilmUnfinished(), () => isAskedAgain = true);
        return m_game.ExitCode;
    }

    /// <summary>Shows the window to whoever looks for it. For any thread.</summary>
    internal void ComeToFront() => m_view.Window.ComeToFront();

    public void Dispose()
    {
        m_input?.Dispose();
        // What is being filmed is kept at its end.
        m_game.Dispose();
        m_recorder.Dispose();
        m_speakers.Dispose();
        m_mixer.Dispose();
        m_view.Dispose();
        m_asked.Dispose();
    }

    private bool IsFilmUnfinished()
    {
        using var visit = m_game.World.Enter();
        if (!GameCamera.Instance.FinishesLastFilm())
            return false;
        PlayerManager.Instance.GetLocalPlayer()?.StopShowingUI();
        return true;
    }

    private bool Draw()
    {
        bool isNew = false;
        if (!m_view.Window.IsHidden)
        {
            isNew = m_view.Refresh(m_game.World);
            m_recorder.Take();
        }
        return m_game.IsBusy() || isNew || m_recorder.IsFilming || m_sound.IsChanging;
    }

    private void Step(float time)
    {
        m_game.Step(time);
        m_speakers.Update(m_sound, m_game.World);
    }
}
