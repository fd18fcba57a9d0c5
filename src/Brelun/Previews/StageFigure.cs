namespace Brelun.Previews;

/// <summary>While a case is seen, it holds what stands for the present scene.</summary>
public sealed class StageFigure : Component
{
    [Authored] private UICase m_case = null!;

    private VoxelPreviewController? m_figure;

    internal static void AddTo(UICase place) => place.SceneObject.Add<StageFigure>(figure => figure.m_case = place);

    protected override void OnEnabled()
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        if (stage.GetItemCount() == 0)
        {
            m_case.m_note.SetText("Nothing was placed yet.");
            return;
        }
        m_figure = PoolManager.Instance.BorrowVoxelPreview(SceneObject);
        m_figure.Scan(stage.SceneObject, serializeVolumeToo: true, () => m_case.Show(m_figure, stage.GetDescription()));
    }

    protected override void OnDisabled()
    {
        m_case.Clear();
        if (m_figure is null)
            return;
        PoolManager.Instance.OrNull()?.ReturnVoxelPreviewToPool(m_figure);
        m_figure = null;
    }
}
