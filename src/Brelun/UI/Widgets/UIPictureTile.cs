namespace Brelun.UI;

/// <summary>A large button that shows what it starts, with its name below.</summary>
public sealed class UIPictureTile : UIButton3D
{
    [Authored] public UIShippedPicture m_picture = null!;

    /// <summary>The case for things, in the same place as the picture.</summary>
    [Authored] public UICase m_case = null!;

    private Action? m_start;
    private double m_startedWhen = double.MinValue;

    /// <param name="picture">Its place among the shipped files; null for what is then put into the case.</param>
    public void Show(string caption, string? picture, Action start)
    {
        SetButtonText(caption);
        m_start = start;
        m_picture.SceneObject.SetActive(picture is not null);
        m_case.SceneObject.SetActive(picture is null);
        if (picture is not null)
            m_picture.Show(picture);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        AddOnClickListener(Start);
    }

    /// <summary>Starts what the tile shows, once for a double click: after its first half something else may stand here.</summary>
    private void Start()
    {
        if (World.Clock.Time < m_startedWhen + WaysOut.k_doubleClick)
            return;
        m_startedWhen = World.Clock.Time;
        m_start?.Invoke();
    }
}
