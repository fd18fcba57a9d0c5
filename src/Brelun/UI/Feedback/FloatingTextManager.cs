namespace Brelun.UI;

/// <summary>Short feedback in the room that goes away by itself.</summary>
public sealed partial class FloatingTextManager : Singleton<FloatingTextManager>
{
    private const float k_timeBetweenTexts = 0.5f;

    /// <summary>Seconds that a short text is shown.</summary>
    private const float k_timeToLive = 2;

    /// <summary>Seconds that a long text is shown for each of its letters.</summary>
    private const float k_timeToRead = 0.06f;

    private const float k_timeToLiveOfCopy = 1;

    /// <summary>The text aims this much above its place, so that it leans towards the viewer.</summary>
    private const float k_aimHeight = 0.15f;

    /// <summary>Part of the way to a window at which texts pass before it.</summary>
    private const float k_beforeWindow = 0.7f;

    /// <summary>What a long text takes of the view at a metre, to each side and upwards, and how near it comes to pass before things.</summary>
    private const float k_halfWidth = 0.16f, k_height = 0.05f, k_nearest = 0.35f, k_beforeThing = 0.05f;

    /// <summary>How much higher than what one looks at a text hangs, for each metre of distance, so that it doesn't hide that.</summary>
    private const float k_raised = 0.07f;

    /// <summary>Farthest distance of a text with capitals this high, and less in a low picture: beyond, its letters would be too small.</summary>
    private const float k_farthest = 0.72f, k_capital = 0.0106f;

    /// <summary>How much lower a text hangs in upright pictures, where the faces of others are in the middle of the view.</summary>
    private const float k_belowFaces = 0.33f;

    /// <summary>Place of messages while the view follows a toy: below it, also after it rose, and below the menu that comes back.</summary>
    private static readonly Vector3 s_placeInFollowingView = new(0, -0.145f, 0.4f);

    /// <summary>How much smaller and nearer all is before a view that follows a toy: a table may be close to it.</summary>
    private const float k_nearer = 0.5f;

    private readonly Cooldown m_displayCooldown = new();
    private I_User? m_user;
    private SceneObject? m_beforeEye;
    private string m_latest = "";
    private readonly List<FloatingText> m_shown = [];

    /// <summary>A text that comes too soon after another one is dropped.</summary>
    public void Display(string text, Vector3 atPos) => Display(text, atPos, UIManager.Instance.GetUIParentTransform().SceneObject, hasOwnPlace: true);

    /// <summary>Where the player looks. A view that follows a toy takes it along.</summary>
    public void Display(string text)
    {
        if (m_user.OrNull() is not { IsDriving: true })
        {
            Display(text, GetPlaceInView(), UIManager.Instance.GetUIParentTransform().SceneObject, hasOwnPlace: false);
            return;
        }
        if (!m_beforeEye.IsAlive())
        {
            m_beforeEye = World.CreateObject("Messages", GameUtils.Eye.SceneObject);
            m_beforeEye.Transform.LocalScale = new Vector3(k_nearer);
        }
        // There is one place: the same words would lie on each other.
        if (m_beforeEye.GetAllBelow<FloatingText>().Exists(shown => shown.m_myText.m_text == text))
            return;
        Display(text, m_beforeEye.Transform.ToWorldPoint(s_placeInFollowingView), m_beforeEye, hasOwnPlace: true);
    }

    /// <summary>What a press came to: also right after another text, but not twice for two quick presses.</summary>
    public void DisplayAnswer(string text)
    {
        if (text != m_latest)
            m_displayCooldown.StopCooldown();
        Display(text);
    }

    /// <summary>Shows several messages below each other, however soon they come.</summary>
    public void DisplayAll(IEnumerable<string> texts)
    {
        foreach (string text in texts)
        {
            m_displayCooldown.StopCooldown();
            Display(text);
        }
    }

    /// <summary>Takes a message away that isn't true any more.</summary>
    internal void Withdraw(string text)
    {
        foreach (FloatingText shown in World.FindAll<FloatingText>().Where(shown => shown.m_myText.m_text == text))
            shown.SceneObject.Destroy();
    }

    /// <summary>Moves the texts along when the program itself has moved the eyes, so that what hung before them still does.</summary>
    internal void GoAlong(in Pose before, in Pose now)
    {
        World.FindAll(m_shown);
        foreach (FloatingText text in m_shown)
            if (!text.HasOwnPlace)
            {
                Pose place = now.ToWorld(before.ToLocal(new Pose(text.Transform.Position, text.Transform.Rotation)));
                text.Transform.SetPose(place.Position, place.Rotation);
            }
        m_shown.Clear();
    }

    /// <summary>Lets the texts step aside for what has come or grown, as a word that is written.</summary>
    internal void LookAgain()
    {
        foreach (FloatingText text in World.FindAll<FloatingText>())
            text.LookAgain();
    }

    private void Display(string text, Vector3 atPos, SceneObject parent, bool hasOwnPlace)
    {
        if (m_displayCooldown.IsOnCooldown())
            return;
        m_displayCooldown.StartCooldown(k_timeBetweenTexts);
        m_latest = text;
        Transform eye = GameUtils.Eye.Transform;
        float scale = parent.Transform.WorldScale.X, distance = Vector3.Distance(eye.Position, atPos) / scale;
        Vector3 aim = atPos + new Vector3(0, k_aimHeight * scale, 0);
        FloatingText floating = Make(parent);
        floating.Transform.SetPose(atPos, Rotation.LookRotation(aim - eye.Position));
        floating.InitializeWith(text, MathF.Max(k_timeToLive, text.Length * k_timeToRead), distance, hasOwnPlace);
    }

    /// <summary>A copy of the text floats away from where it stands.</summary>
    public void CloneAndDisplay(UIText3D uiTextToClone) =>
        Make(UIManager.Instance.GetUIParentTransform().SceneObject).InitializeWith(uiTextToClone, k_timeToLiveOfCopy);

    /// <summary>Lets specks fly from one point to another, to show where something went.</summary>
    public void ShowBreadcrumb(Vector3 start, Vector3 end, float speed, float scale) =>
        World.Instantiate(m_breadcrumbPrefab).Get<FloatingBreadcrumb>()!
            .InitializeWith(start, end, speed, scale);

    public void ShowKeystrokeVFX(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Transform effect = World.Instantiate(m_keystrokePrefab).Transform;
        effect.SetPose(position, rotation);
        effect.LocalScale = scale * UIManager.Instance.GetParentUITransformScale();
    }

    private FloatingText Make(SceneObject parent) => World.Instantiate(m_textPrefab, parent).Get<FloatingText>()!;

    [Notice]
    private void OnLocalPlayerSpawned(I_User user) => m_user = user;

    private Vector3 GetPlaceInView()
    {
        Transform eye = GameUtils.Eye.Transform;
        I_User? user = m_user.OrNull();
        Vector3 way = user is null ? eye.Forward : user.GetGazeFixationPoint(3, -0.03f) - eye.Position;
        way += eye.Up * ((k_raised - k_belowFaces * (GameUtils.Eye.Upright - 1)) * way.Length());
        // A window beside the middle of the view must not cover half of the text.
        if (user?.GetCurrentlyShowingUI().OrNull() is { } window)
            way *= MathF.Min(1, Vector3.Distance(eye.Position, window.Transform.Position) * k_beforeWindow / way.Length());
        way = way.NormalisedOrZero() * MathF.Min(way.Length(), GameUtils.FindReadingDistance(k_farthest, k_capital));
        return eye.Position + way.NormalisedOrZero() * FindFreeLength(eye, way);
    }

    /// <summary>How far along a way from the eye a text can hang, so that no thing beside the middle of the view hides half of it.</summary>
    internal static float FindFreeLength(Transform eye, Vector3 way)
    {
        float free = way.Length();
        for (int column = -2; column <= 2; column++)
            for (int row = 0; row <= 1; row++)
            {
                Vector3 aim = way + (eye.Right * (column * k_halfWidth / 2) + eye.Up * (row * k_height)) * way.Length();
                if (World.Current.Physics.Raycast(new Ray(eye.Position, Vector3.Normalize(aim)), free, out RayHit thing, Layers.k_solid, triggers: false))
                    free = MathF.Max(thing.Distance - k_beforeThing, k_nearest);
            }
        return free;
    }
}
