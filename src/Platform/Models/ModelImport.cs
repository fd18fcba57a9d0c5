using Platform.Animation;
using Platform.Models.Gltf;
using Platform.Storage;

namespace Platform.Models;

/// <summary>A model on its way from a file into the world: read in the background, put together a piece a frame.</summary>
public sealed class ModelImport
{
    private const int k_nodesPerFrame = 200;

    private readonly Component m_owner;
    private readonly Action<SceneObject?, AnimationClip[]> m_then;
    private ModelAssembly? m_assembly;
    private bool m_isOver;

    private ModelImport(Component owner, Action<SceneObject?, AnimationClip[]> then) => (m_owner, m_then) = (owner, then);

    /// <summary>Why there is no model. Null when nobody knows.</summary>
    public ModelException? Obstacle { get; private set; }

    /// <inheritdoc cref="ModelPlan.Flaws"/>
    public string[] Flaws { get; private set; } = [];

    /// <param name="owner">Gets the model as a child, unless it puts it elsewhere. The import ends with it.</param>
    /// <param name="path">Of the world's own files.</param>
    /// <param name="then">Called once in a later frame, without an object if there can be none.</param>
    /// <param name="pictureSize">See <see cref="GltfReader.Read"/>; asked on workers.</param>
    /// <param name="root">See <see cref="GltfReader.Read"/>.</param>
    public static ModelImport Begin(Component owner, string path, Action<SceneObject?, AnimationClip[]> then,
        Func<int, int, (int Width, int Height)>? pictureSize = null, string? root = null) =>
        Begin(owner, owner.World.Data.Files, path, then, pictureSize, root);

    /// <inheritdoc cref="Begin(Component, string, Action{SceneObject?, AnimationClip[]}, Func{int, int, ValueTuple{int, int}}?, string?)"/>
    public static ModelImport Begin(Component owner, I_FileLayer files, string path, Action<SceneObject?, AnimationClip[]> then,
        Func<int, int, (int Width, int Height)>? pictureSize = null, string? root = null)
    {
        var import = new ModelImport(owner, then);
        owner.World.Background.Run(owner, () => GltfReader.Read(files, path, pictureSize, root), import.Build, import.Fail);
        return import;
    }

    /// <summary>Ends the import: nobody is called any more.</summary>
    public void Cancel()
    {
        if (!m_isOver)
            m_assembly?.Model.OrNull()?.Destroy();
        m_isOver = true;
    }

    private void Build(ModelPlan plan)
    {
        if (m_isOver)
            return;
        Flaws = plan.Flaws;
        m_assembly = new ModelAssembly(plan, m_owner.World, m_owner.SceneObject);
        Continue();

        void Continue()
        {
            if (m_isOver || !m_assembly.Model.IsAlive())
                return;
            if (m_assembly.Continue(k_nodesPerFrame))
                End(m_assembly.Model, plan.Clips);
            else
                m_owner.World.Timers.Add(m_owner, 0, Continue);
        }
    }

    private void Fail(Exception e)
    {
        Obstacle = e as ModelException;
        if (m_isOver)
            return;
        Log.Warning($"A model can't be shown: {e.Message}{(e.InnerException is { } cause ? $" ({cause.Message})" : "")}");
        End(null, []);
    }

    private void End(SceneObject? model, AnimationClip[] clips)
    {
        m_isOver = true;
        m_then(model, clips);
    }
}
