/*
 * Fills a case with the thumbnail of something saved: Show notes the name and starts the load, the
 * callback borrows a model from the pool, and OnDestroyed gives it back.
 */
namespace Brelun.Previews;

/// <summary>The thumbnail of something saved, in a case.</summary>
public sealed class SavedFigure : Component, I_PersistenceAsyncCallback
{
    private UICase m_case = null!;
    private VoxelPreviewController? m_figure;
    private string m_name = "";

    /// <param name="name">That it was saved under.</param>
    internal static void Show(UICase place, string name)
    {
        SavedFigure figure = place.Get<SavedFigure>() ?? place.SceneObject.Add<SavedFigure>(made => made.m_case = place);
        // The same name may stand for something else by now.
        if (figure.m_name != name)
            place.Clear();
        figure.m_name = name;
        PersistenceManager.Instance.LoadPreviewFromDiskAsync(name, figure, null);
    }

    void I_PersistenceAsyncCallback.PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters)
    {
        // Drops late answers: if A and then B were asked for, A's result no longer matches m_name.
        // Without a preview the case stays as it is.
        if (filename != m_name || result is not VoxelPreview preview)
            return;
        m_figure = m_figure.OrNull() ?? PoolManager.Instance.BorrowVoxelPreview(SceneObject);
        m_figure.LoadPreview(preview);
        m_case.Show(m_figure, preview.description);
    }

    protected override void OnDestroyed()
    {
        // Comes first, so that no later answer borrows another model.
        PersistenceManager.Instance.OrNull()?.ForgetCallback(this);
        if (m_figure.IsHeld())
            PoolManager.Instance.OrNull()?.ReturnVoxelPreviewToPool(m_figure);
    }
}
