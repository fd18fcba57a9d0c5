namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>Adds the button that closes the window, for the title line. Esc does so, too.</summary>
    public UIButton3D CloseButton(Action close, string name = "Close")
    {
        WayOut.AddTo(m_root, WayOutOf.Window, close);
        return IconButton(Icons.Close, name, close);
    }

    /// <summary>The part that is being made is a question: Enter gives the first answer, Esc the other.</summary>
    public void Answers(Action accept, Action decline) => WayOut.AddTo(m_parent, WayOutOf.Question, decline, accept);

    /// <summary>Lets Enter and Esc lead on from the part that is being made.</summary>
    /// <param name="leave">What Esc does instead, where there is more to leave than this part.</param>
    public void LeadsOn(Action next, Action? leave = null) => WayOut.AddTo(m_parent, WayOutOf.Window, leave ?? next, accept: next);
}
