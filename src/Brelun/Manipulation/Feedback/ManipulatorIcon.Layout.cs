/*
 * Builds the icons for moving, turning and scaling, which differ only in their mesh. Make takes a
 * sign drawn along y and sets it up three times, turned onto x, y and z, each with its own colour
 * and label. The ManipulatorIcon is added after the axes because it is given all three.
 */
namespace Brelun.Manipulation;

public sealed partial class ManipulatorIcon
{
    private const float k_length = 0.07f;
    private const float k_thickness = 0.0015f;

    /// <summary>Size of the values, to be read from wherever they can be pointed at.</summary>
    private const float k_tagSize = 2.2f;

    /// <summary>
    /// Outline of an arrow, as distance from the axis and height: a thin shaft up to 0.056, a head
    /// that widens to 0.006 there, and the tip at 0.07.
    /// </summary>
    internal static readonly Template Move = Make("Move", builder =>
        Solids.AddLathe(builder,
            [new(0, 0), new(k_thickness, 0), new(k_thickness, k_length * 0.8f), new(k_thickness * 4, k_length * 0.8f), new(0, k_length)],
            Vector3.Zero, Quaternion.Identity));

    internal static readonly Template Turn = Make("Turn", builder =>
        Solids.AddRing(builder, k_length * 0.8f, k_thickness * 2, Vector3.Zero, Quaternion.Identity, sides: 48));

    /// <summary>
    /// A rod with a cube of 0.009 at its end.
    /// </summary>
    internal static readonly Template Scale = Make("Scale", builder =>
    {
        Solids.AddRod(builder, k_thickness, Vector3.Zero, Vector3.UnitY * k_length);
        Solids.AddBox(builder, new Vector3(k_thickness * 6), Vector3.UnitY * k_length, Quaternion.Identity);
    });

    /// <param name="draw">Adds the sign of an axis along y.</param>
    private static Template Make(string name, Action<MeshBuilder> draw)
    {
        // Drawn on first use, then shared by the three axes and by further icons of this template.
        Lazy<Mesh> mesh = MeshBuilder.DrawLater(name, draw);
        return new Template($"{name} icon", scope =>
        {
            ManipulatorAxis x = AddAxis("X", Vector3.UnitX, "#E4573D"), y = AddAxis("Y", Vector3.UnitY, "#3F9E8C"), z = AddAxis("Z", Vector3.UnitZ, "#4CC3FF");
            scope.Add<SteadySize>();
            scope.Add<ManipulatorIcon>(icon => (icon.m_xAxis, icon.m_yAxis, icon.m_zAxis) = (x, y, z));

            ManipulatorAxis AddAxis(string axis, Vector3 direction, string colour)
            {
                SceneObject sceneObject = scope.Child(axis, rotation: Rotation.FromTo(Vector3.UnitY, direction));
                sceneObject.Add<MeshRenderer>(renderer =>
                {
                    renderer.Mesh = mesh.Value;
                    // Ignores depth, so that the object the icon stands on does not hide it.
                    renderer.Material = new Material(Shading.Unlit, Colour.Hex(colour)) { IgnoresDepth = true, IsTransparent = true };
                    renderer.CastsShadows = false;
                });
                // A child of the turned axis, so 0.091 along y lies beyond the tip on whichever
                // axis this is.
                SceneObject label = scope.Child(Ui.WholeCaptionTemplate, new Vector3(0, k_length * 1.3f, 0), parent: sceneObject);
                label.Transform.LocalScale = new Vector3(k_tagSize);
                // The label is set while adding, because the axis reads its place in OnCreated.
                return sceneObject.Add<ManipulatorAxis>(part => part.m_myLabel = label.Get<UITag>()!);
            }
        });
    }
}
