/*
 * Places a context window where a body part's cursor finds room, enlarges it with distance and
 * ties it to its source with a laser line. The two-argument ShowUI poses the window, then hands it
 * to the inherited ShowUI, which releases the previous window, activates the new one and starts
 * the beam. From then on OnFrame compares the cursor's direction with the one stored at opening,
 * and either releases the window or redraws the line. ReleaseUI undoes scale and line before the
 * base lets go of the window.
 */
namespace Brelun.UI;

/// <summary>
/// Shows a window beside a pointer, with a line from the thing it belongs to. Pointing well away closes it.
/// </summary>
[FrameOrder(FrameOrder.Windows)]
public sealed class BodyPartUIContextMenuProjectionSource : UIProjectionSource
{
    /// <summary>Cosine of the angle by which the pointer may turn away.</summary>
    private const float k_leastAgreement = 0.75f;

    /// <summary>A window farther from the eyes than this is enlarged to look no smaller.</summary>
    private const float k_readable = 0.5f;

    /// <summary>It stands aslant before the menus that some windows belong to, and must not cut them.</summary>
    private const float k_nearer = 0.04f;

    private static readonly Vector2 s_windowSize = new(0.2f);

    private BodyPartCursor? m_myCursor;
    private Vector3 m_startDirection = Vector3.One;
    private LaserLine? m_contextLaserLine;
    private Transform? m_currentContextSourceTransform;

    internal static BodyPartUIContextMenuProjectionSource AddTo(BuildScope bodyPart)
    {
        SceneObject sceneObject = bodyPart.Child("Context window");
        return sceneObject.Add<BodyPartUIContextMenuProjectionSource>(source => source.m_myProjector = HologramProjector.AddTo(bodyPart, sceneObject));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (UIManager.Instance.OrNull()?.m_laserLinePrefab is { } line)
            m_contextLaserLine = World.Instantiate(line, SceneObject).Get<LaserLine>();
        m_contextLaserLine.OrNull()?.SetActive(false);
    }

    public void SetCursor(BodyPartCursor cursor) => m_myCursor = cursor;

    public void ShowUI(SceneObject? theWindow, Transform? contextSource)
    {
        // Without a living cursor the window is still shown, but keeps the pose and scale it has.
        if (theWindow.IsAlive() && m_myCursor.OrNull() is { } cursor)
        {
            Vector3 place = KeepInSight(cursor.FindSuitableUIPosition(cursor.GetIdealContextUIDistance(), 0, s_windowSize));
            place -= cursor.GetCursorDirection() * k_nearer;
            Vector3 eye = GameCamera.main.Transform.Position, viewer = (eye + cursor.GetCursorOrigin()) / 2;
            // The window faces along the line from a point midway between the eye and the cursor's
            // origin, a compromise between the two.
            theWindow.Transform.SetPose(place, Rotation.LookRotation(place - viewer));
            theWindow.Transform.LocalScale = new Vector3(ReadableScale(Vector3.Distance(place, eye)));
            m_startDirection = cursor.GetCursorDirection();
        }
        ShowUI(theWindow);
        // This must follow ShowUI, which runs ReleaseUI and so clears the source and hides the
        // line.
        m_currentContextSourceTransform = theWindow.IsAlive() ? contextSource : null;
        m_contextLaserLine.OrNull()?.SetActive(m_currentContextSourceTransform is not null);
        UpdateLaser();
    }

    public override void ReleaseUI()
    {
        // The scale is reset first, because after base.ReleaseUI GetCurrentUI returns null.
        if (GetCurrentUI() is { } window)
            window.Transform.LocalScale = Vector3.One;
        m_currentContextSourceTransform = null;
        m_contextLaserLine.OrNull()?.SetActive(false);
        base.ReleaseUI();
    }

    public override void SetProjectionColor(Colour colour)
    {
        base.SetProjectionColor(colour);
        m_contextLaserLine.OrNull()?.SetColors(colour, colour);
    }

    public override void ResetProjectionColor()
    {
        base.ResetProjectionColor();
        m_contextLaserLine.OrNull()?.SetDefaultColors();
    }

    protected override void OnFrame()
    {
        if (GetCurrentUI() is null)
            return;
        // The dot product of two unit directions is the cosine of their angle, so 0.75 lets the
        // pointer turn about 41 degrees.
        if (m_myCursor.OrNull() is { } cursor && Vector3.Dot(m_startDirection, cursor.GetCursorDirection()) < k_leastAgreement)
            ReleaseUI();
        else
            UpdateLaser();
    }

    /// <summary>The whole window, for a thing at the edge of the view.</summary>
    private static Vector3 KeepInSight(Vector3 place)
    {
        Camera eye = GameCamera.main;
        Vector3 seen = eye.Transform.ToLocalPoint(place);
        // At or behind the eye's plane the view has no extent to clamp to.
        if (seen.Z <= 0)
            return place;
        Vector2 half = s_windowSize / 2 * ReadableScale(seen.Length());
        // The view's half height grows with depth: with HalfHeight 0.5, depth 1 and a window half
        // 0.2 high, the centre may lie 0.3 up or down. The floor of 0 centres a window larger than
        // the view and keeps Math.Clamp from throwing on crossed limits.
        float high = MathF.Max(eye.HalfHeight * seen.Z - half.Y, 0), wide = MathF.Max(eye.HalfHeight * eye.Aspect * seen.Z - half.X, 0);
        return eye.Transform.ToWorldPoint(new Vector3(Math.Clamp(seen.X, -wide, wide), Math.Clamp(seen.Y, -high, high), seen.Z));
    }

    /// <summary>
    /// At 1 m this gives 2, and at 0.5 m or nearer 1, so a window is never shrunk.
    /// </summary>
    private static float ReadableScale(float distance) => MathF.Max(distance / k_readable, 1);

    private void UpdateLaser()
    {
        if (m_currentContextSourceTransform is { } source && source.SceneObject.IsAlive() && GetCurrentUI() is { } window)
            m_contextLaserLine.OrNull()?.SetPositions(source.Position, window.Transform.Position);
    }
}
