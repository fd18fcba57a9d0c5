/*
 * Turns a widget's state, or a pair of colours, into a new material at each call; UiAssets keeps
 * the results for sharing.
 */
namespace Brelun.UI;

public enum SlabState { Rest, Pointed, Pressed, On, Off }

public static partial class UiStyle
{
    /// <summary>A widget's slab: face colour, edge colour and how far it is pushed in.</summary>
    public static Material MakeSlab(SlabState state) => state switch
    {
        SlabState.Pointed => MakeSlab(s_pointed, s_periwinkle, 0),
        SlabState.Pressed => MakeSlab(s_ember, s_honey, 0.0012f),
        SlabState.On => MakeSlab(s_ember, s_honey, 0.0004f),
        SlabState.Off => MakeSlab(s_off, s_off, 0.0025f),
        _ => MakeSlab(s_slab, s_slab, 0),
    };

    /// <summary>
    /// With the edge in the face's colour no outline shows, and the sink stays 0.
    /// </summary>
    public static Material MakeFlat(Colour colour) => MakeSlab(colour, colour);

    public static Material MakeSlab(Colour face, Colour edge, float sink = 0) => new(Shading.Interface, face) { Accent = edge, Sink = sink };
}
