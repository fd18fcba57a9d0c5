/*
 * Reads the tools' shapes from an embedded resource; ToolParts.Show fetches them by name.
 */
namespace Brelun.Physics;

public sealed class ToolModels() : ShapeLibrary(ShapePalette.Colours, typeof(ToolModels).Assembly.GetManifestResourceStream("Tools.shapes")!);
