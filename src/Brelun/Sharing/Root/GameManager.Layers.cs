/*
 * Passes on layer numbers and layer masks from Layers. A number names one layer, while a mask has
 * one bit set per layer, so the two can't be swapped.
 */
namespace Brelun.Sharing;

/// <summary>Layers by number, for those who know the root but not <see cref="Layers"/>.</summary>
public sealed partial class GameManager
{
    [Agreed] public int GetFloorLayer() => Layers.Floor;
    [Agreed] public int GetSpatialMapLayer() => Layers.SpatialMapping;
    [Agreed] public int GetStaticObjectLayer() => Layers.StaticObj;
    [Agreed] public int GetDynamicObjectLayer() => Layers.DynamicObj;
    [Agreed] public int GetHandsLayer() => Layers.PlayerHands;
    [Agreed] public int GetPhysicsIgnoreLayer() => Layers.PhysicsIgnoreLayer;
    [Agreed] public int GetUIInteractibleLayer() => Layers.UI;
    [Agreed] public int GetNoFingerUILayer() => Layers.UI_NO_FINGER;
    [Agreed] public int GetUIBackgroundLayer() => Layers.UI_BACKGROUND;
    [Agreed] public int GetGrabOnlyUILayer() => Layers.UI_GRAB_ONLY;

    public int GetAllUILayerMask() => Layers.k_interface;
    /// <summary>
    /// Shifting 1 by the layer number gives its bit; the inverted mask clears just that one.
    /// </summary>
    public int GetAllInteractibleUILayerMask() => Layers.k_interface & ~(1 << Layers.UI_BACKGROUND);
    /// <summary>
    /// A mask, unlike GetDynamicObjectLayer, which returns the same layer's number.
    /// </summary>
    [Agreed] public int GetLayerMaskForHandPhysics() => Layers.Mask(Layers.DynamicObj);
}
