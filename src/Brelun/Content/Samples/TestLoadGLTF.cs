using Platform.Models;
using Platform.Storage;

namespace Brelun.Content;

/// <summary>Shows a glTF file that comes with the program.</summary>
[Agreed]
public sealed class TestLoadGLTF : SampleLoader
{
    private const float k_usualSize = 0.5f;

    /// <summary>Path of the model below the folder of shipped files.</summary>
    [Authored(optional: true)] public string filename = "";

    /// <summary>How much larger it comes; 0 or less: as large as half a metre.</summary>
    [Authored(optional: true)] public float rescaleFactor;

    protected override void OnStart() => ModelImport.Begin(this, new DiskFiles(), Path.Combine(World.Shipped.Root, filename), (model, _) =>
    {
        if (model is null)
            return;
        model.Name = "Model";
        float largest = Take(model).LargestComponent();
        if (rescaleFactor > 0 || largest > 0)
            Interactible.LocalScaleTo(rescaleFactor > 0 ? rescaleFactor : k_usualSize / largest);
        After(0.01f, () => Interactible.GetBeacon()!.RecalculateBounds());
    });
}
