/*
 * Turns the active toggle's index into a collision mode and a mode back into an index, by way of
 * the rows of s_kinds. The getters read the toggles each time, so the choice is stored nowhere
 * else; the setters go through Show, which marks the toggle and then renews the caption. The
 * collider toggles must be set before OnCreated runs, which initializes them.
 */
namespace Brelun.Content;

/// <summary>Chooses a collider. Voxel models and other content number the same kinds differently; only here one becomes the other.</summary>
public sealed partial class ColliderModeSelect : UIButton3DPopupMenu
{
    /// <summary>All kinds of colliders in the order of the toggles.</summary>
    private static readonly (VoxelEngine.CollisionMode Voxel, BrelunModel.CollisionMode Brelun, string Caption)[] s_kinds =
    [
        (VoxelEngine.CollisionMode.MeshColliderConvex, BrelunModel.CollisionMode.MeshColliderConvex, "Approximate<br>Collider"),
        (VoxelEngine.CollisionMode.BasicBox, BrelunModel.CollisionMode.BasicBox, "Box<br>Collider"),
        (VoxelEngine.CollisionMode.BasicSphere, BrelunModel.CollisionMode.BasicSphere, "Ball<br>Collider"),
        (VoxelEngine.CollisionMode.MeshColliderConcave, BrelunModel.CollisionMode.MeshColliderConcave, "Exact<br>Collider"),
    ];

    [Authored] public UIToggleGroup m_colliderToggles = null!;
    [Authored] public SceneObject m_ballToggle = null!;
    [Authored] public SceneObject m_exactToggle = null!;

    /// <summary>How closely an approximate collider follows the model.</summary>
    [Authored(optional: true)] public UIToggleGroup? m_detailToggles;

    protected override void OnCreated()
    {
        base.OnCreated();
        // The popup is not open yet: its toggles exist all the same.
        m_colliderToggles.ForceInitialize();
        m_detailToggles.OrNull()?.ForceInitialize();
    }

    /// <summary>
    /// With no active toggle the answer is None, and ActiveKind logs an error.
    /// </summary>
    public VoxelEngine.CollisionMode GetCollisionMode() => ActiveKind() is { } kind ? s_kinds[kind].Voxel : VoxelEngine.CollisionMode.None;
    public BrelunModel.CollisionMode GetCollisionModeBrelun() => ActiveKind() is { } kind ? s_kinds[kind].Brelun : BrelunModel.CollisionMode.None;

    /// <summary>
    /// FindIndex gives -1 for a mode without a row, None among them, and Show logs that.
    /// BasicSphere is in row 2, so the third toggle is marked and the caption names the ball.
    /// </summary>
    public void SetCollisionModeVisual(VoxelEngine.CollisionMode mode) => Show(Array.FindIndex(s_kinds, kind => kind.Voxel == mode), mode);
    public void SetCollisionModeVisual(BrelunModel.CollisionMode mode) => Show(Array.FindIndex(s_kinds, kind => kind.Brelun == mode), mode);

    public void SetCollisionText()
    {
        // Without an active toggle there is no row to read, and the button keeps its caption.
        if (m_colliderToggles.HasActiveToggle())
            SetButtonText(s_kinds[m_colliderToggles.GetActiveToggleIndex()].Caption);
    }

    /// <summary>Warns whoever has just chosen an exact collider.</summary>
    public void WarnOfExactCollider()
    {
        // Serves both kinds of content, as they share the toggles. The choice stays as it is;
        // without a local player no dialog appears.
        if (GetCollisionMode() != VoxelEngine.CollisionMode.MeshColliderConcave)
            return;
        Template? ok = UIManager.Instance.m_confirmIconPrefab;
        PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog(
            "Warning", "Exact Colliders are for<br>static objects only.<br><br>Not recommended", "Ok", "Ok", ok, ok, null, null);
    }

    /// <summary>
    /// Chooses no other kind if the hidden one is active; that is left to the caller.
    /// </summary>
    public void EnableExactCollider(bool isEnabled) => m_exactToggle.SetActive(isEnabled);
    public void EnableBallCollider(bool isEnabled) => m_ballToggle.SetActive(isEnabled);

    /// <param name="current">Below 0 none is shown as chosen.</param>
    public void SetAproxColliderLOD(int current, int max)
    {
        if (m_detailToggles.OrNull() is not { } details)
            return;
        details.SetToggleVisualByIndex(current);
        // Starts at 1, so the lowest level isn't touched: with three toggles and a max of 1, the
        // second is shown and the third hidden.
        for (int level = 1; level < details.m_togglesToPreregister.Count; level++)
            details.m_togglesToPreregister[level].SceneObject.SetActive(max >= level);
    }

    public int GetAproxColliderLOD() => m_detailToggles.OrNull()?.GetActiveToggleIndex() ?? 0;

    private int? ActiveKind()
    {
        if (m_colliderToggles.HasActiveToggle())
            return m_colliderToggles.GetActiveToggleIndex();
        Log.Error("unknown collision mode");
        return null;
    }

    /// <summary>
    /// Takes the mode as Enum so that values of both enumerations can be named in the log.
    /// </summary>
    private void Show(int kind, Enum mode)
    {
        m_colliderToggles.SetToggleVisualByIndex(kind);
        if (kind < 0)
            Log.Error($"unknown collision mode: {mode}");
        SetCollisionText();
    }
}
