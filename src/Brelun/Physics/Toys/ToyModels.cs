/*
 * Loads the toys' shapes from the resource embedded as Toys.shapes.
 */
namespace Brelun.Physics;

public sealed class ToyModels() : ShapeLibrary(ShapePalette.Colours, typeof(ToyModels).Assembly.GetManifestResourceStream("Toys.shapes")!);
