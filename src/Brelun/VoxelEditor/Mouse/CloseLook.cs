namespace Brelun.VoxelEditor;

/// <summary>Takes the eyes of a person at the desk to a small model that is edited, and back afterwards.</summary>
[FrameOrder(FrameOrder.Players)]
internal sealed class CloseLook : Component
{
    private const float k_timeToMove = 0.6f;

    /// <summary>Kept until the eyes are there again: the next model may be opened on the way.</summary>
    private Pose? m_home;
    private bool m_isGoingBack;

    /// <summary>What is edited, until the eyes go back.</summary>
    private BoxCollider? m_model;

    /// <summary>Shape of the picture now, and of that for which the eyes have found their place.</summary>
    private float m_aspect, m_foundFor;

    private Pose m_from, m_to;
    private float m_way = 1;

    /// <summary>Null where the eyes are real ones.</summary>
    internal static CloseLook? AtDesk => DeskControls.Instance.OrNull()?.SceneObject is { } desk ? desk.Get<CloseLook>() ?? desk.Add<CloseLook>() : null;

    /// <summary>In the next frame: then the keys are shown, too, and hide nothing of it.</summary>
    internal void GoTo(BoxCollider model) => (m_model, m_foundFor) = (model, 0);

    private void GoTo(Pose place)
    {
        m_home ??= World.Xr.Rig.Head;
        m_isGoingBack = false;
        Begin(place);
    }

    internal void GoBack()
    {
        m_model = null;
        if (m_home is not { } home)
            return;
        m_isGoingBack = true;
        Begin(home);
    }

    protected override void OnFrame()
    {
        float before = m_aspect;
        m_aspect = GameUtils.Eye.Aspect;
        // In a picture of a new shape, panel and cards find their places first.
        if (m_aspect == before && m_aspect != m_foundFor)
            LookAtModel();
        if (m_way >= 1)
            return;
        m_way = MathF.Min(m_way + World.Clock.FrameDelta / k_timeToMove, 1);
        float share = Scalar.Ease(m_way);
        (Vector3 first, Vector3 last) = (m_from.Rotation.ToEuler(), m_to.Rotation.ToEuler());
        // Straight from one to the other, the head would lean to the side.
        var turn = new Vector3(Scalar.TurnBetween(first.X, last.X), Scalar.TurnBetween(first.Y, last.Y), 0);
        MoveTo(World, new Pose(m_from.Position.LerpTo(m_to.Position, share), Rotation.FromEuler(first with { Z = 0 } + turn * share)));
        if (m_isGoingBack && m_way == 1)
            m_home = null;
    }

    private void LookAtModel()
    {
        m_foundFor = m_aspect;
        if (m_model.OrNull() is { } model && PlayerManager.Instance.GetLocalPlayer()?.GetCurrentlyShowingUI() is { } panel
            && new CloseSpot(model, panel, (m_home ?? World.Xr.Rig.Head).Position).Find() is { } place)
            GoTo(place);
    }

    private void Begin(Pose goal) => (m_from, m_to, m_way) = (World.Xr.Rig.Head, goal, 0);

    /// <summary>The panel that is shown goes along, and so do messages.</summary>
    internal static void MoveTo(World world, Pose head)
    {
        Pose before = world.Xr.Rig.Head;
        world.Xr.Rig.MoveTo(head);
        if (PlayerManager.Instance.GetLocalPlayer() is { } player && player.GetCurrentlyShowingUI()?.Transform is { } panel)
            player.MoveUI(head.ToWorld(before.ToLocal(new Pose(panel.Position, panel.Rotation))));
        MainMenuManager.Instance.GoAlong(before, head);
        FloatingTextManager.Instance.OrNull()?.GoAlong(before, head);
    }
}
