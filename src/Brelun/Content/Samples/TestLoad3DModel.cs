namespace Brelun.Content;

/// <summary>Fits a model that is in the scene already.</summary>
[Agreed]
public sealed class TestLoad3DModel : SampleLoader
{
    [Authored] public SceneObject m_modelContainer = null!;

    /// <summary>Makes its largest side a metre long.</summary>
    [Authored(optional: true)] public bool m_autoResize;

    protected override void OnStart()
    {
        float largest = Take(m_modelContainer).LargestComponent();
        if (m_autoResize && largest > 0)
            Interactible.LocalScaleTo(1 / largest);
    }
}
