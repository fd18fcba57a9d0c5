namespace Brelun.Xr;

public sealed partial class BodyPartCursor
{
    private static readonly Template s_mark = new("Mark", scope => scope.Add<MeshRenderer>());

    private static readonly Template s_line = new("Laser", scope =>
    {
        scope.Add<LineRenderer>();
        scope.Add<LaserLine>();
    });

    /// <summary>Adds a pointer below the object that is being built.</summary>
    internal static BodyPartCursor AddTo(BuildScope scope)
    {
        SceneObject indicator = scope.Child("Context indicator");
        return scope.Child("Cursor").Add<BodyPartCursor>(cursor =>
        {
            cursor.m_raycastLayerMask = Layers.Mask(
                Layers.Floor, Layers.SpatialMapping, Layers.StaticObj, Layers.DynamicObj,
                Layers.UI, Layers.UI_NO_FINGER, Layers.UI_GRAB_ONLY, Layers.UI_BACKGROUND);
            cursor.m_cursorPrefab = s_mark;
            cursor.m_linePrefab = s_line;
            cursor.m_contextIndicator = indicator;
        });
    }
}
