namespace Platform.Models.Gltf;

/// <summary>A material and what the vertices below it must bring along.</summary>
/// <param name="FirstPoints">Which of the file's texture points become the mesh's first.</param>
/// <param name="Placement">From those in the file to the picture of the colour.</param>
/// <param name="SecondPoints">Or -1.</param>
internal sealed record GltfSurface(Material Material, int FirstPoints, Matrix3x2 Placement, int SecondPoints);
