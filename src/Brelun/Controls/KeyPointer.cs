using Platform.Input;

namespace Brelun.Controls;

/// <summary>
/// The mouse for who has none: arrows take its pointer to the next button or thing on their side, and Enter presses
/// there. While Enter is held they move it evenly, which slides what it has pressed; so they do over what is drawn in.
/// </summary>
internal sealed class KeyPointer(World world, WaysOut open)
{
    /// <summary>Heights of the picture in a second by which arrows move the pointer while Enter is held.</summary>
    private const float k_speed = 0.4f;

    /// <summary>By how much more than ahead a thing may be aside for an arrow to reach it: things stand in no rows.</summary>
    private const float k_asideInRoom = 1.25f;

    /// <summary>Seconds that a menu may take to open.</summary>
    private const float k_opening = 0.5f;

    private Vector2? m_place;
    private bool m_isPressing;

    /// <summary>The mouse was moved once: until then every key is that of somebody who has none.</summary>
    private bool m_hasSeenMouse;

    /// <summary>What the hand has, or had a frame ago.</summary>
    private SceneObject? m_carried;

    private WayOut? m_menu;
    private bool m_isMainMenu;
    private float m_openingLeft;

    /// <summary>The keys lead the pointer: nobody has moved the mouse since.</summary>
    private bool IsOn => m_place is { } place && Vector2.DistanceSquared(place, world.Desk.Position) < 1e-8f;

    /// <param name="carried">What the hand has.</param>
    internal void Update(KeyUse arrows, SceneObject? carried, float delta)
    {
        FollowMenu(arrows.WentDown ? m_openingLeft : delta);
        if (carried is null && m_carried.IsAlive())
            StayOn(m_carried);
        m_carried = carried;
        Vector2? answer = arrows.WentDown ? FindFirstAnswer() : null;
        if (arrows.WentDown)
        {
            open.NoteArrow();
            world.Desk.HasNoMouse = true;
        }
        if (arrows.IsHeld && (m_isPressing || DeskControls.Instance.Tool is { IsLeading: true }))
            Move(world.Desk.Position + arrows.Direction.NormalisedOrZero() / Picture * k_speed * delta);
        else if (arrows.WentDown)
            Move(answer ?? FindNext(arrows.Direction.NormalisedOrZero()) ?? world.Desk.Position);
    }

    /// <summary>To be called when the main menu was called by its key: the pointer goes there.</summary>
    internal void GoToMainMenu() => (m_isMainMenu, m_openingLeft) = (true, IsOn && MainMenuManager.Instance.IsMenuHidden ? k_opening : 0);

    /// <summary>Puts the pointer onto the middle button of a menu that opens beside it.</summary>
    private void FollowMenu(float delta)
    {
        m_openingLeft -= delta;
        if (open.NewestMenu is var menu && menu != m_menu)
        {
            (m_menu, m_isMainMenu) = (menu, false);
            m_openingLeft = menu.IsAlive() && IsOn && menu.IsBeside(Aim.Find(world, world.Desk.Position).Hit) ? k_opening : 0;
        }
        if (m_openingLeft > 0 && (m_isMainMenu ? MainMenuManager.Instance.PlaceOfMenu : m_menu.OrNull()?.Transform.Position) is { } place)
            MoveTowards(GameCamera.main.ToViewport(place));
    }

    /// <summary>Puts the pointer onto what was just put down, perhaps beside it: the next press takes that again.</summary>
    private void StayOn(SceneObject thing)
    {
        if (IsOn && Aim.Find(world, world.Desk.Position).Hit.OrNull()?.IsBelow(thing) != true
            && FindTargets(GameUtils.EyePose).FirstOrDefault(target => target.Object == thing) is { Object: not null } target && IsSeen(target))
            Move(target.Place);
    }

    private Vector2? FindFirstAnswer()
    {
        if (open.NewQuestion is not { } question || !question.IsBeside(Aim.Find(world, world.Desk.Position).Hit)
            || question.SceneObject.GetBelow<UIButton3D>()?.m_myModel.OrNull() is not { } answer)
            return null;
        Vector3 middle = answer.GetCenterWorldPosition(), seen = GameCamera.main.ToViewport(middle);
        return GameCamera.main.HasInPicture(middle) ? new Vector2(seen.X, seen.Y) : null;
    }

    private void MoveTowards(Vector3 middle)
    {
        Target[] buttons = [.. FindTargets(GameUtils.EyePose)];
        if (buttons.Length > 0)
            Move(buttons.MinBy(button => Vector2.DistanceSquared(button.Place, new Vector2(middle.X, middle.Y))).Place);
    }

    /// <summary>
    /// The next button or thing on a side, in the window that the pointer is on if there is one. From nowhere every
    /// arrow leads to something.
    /// </summary>
    private Vector2? FindNext(Vector2 way)
    {
        Aim aim = Aim.Find(world, world.Desk.Position);
        if (UIWindow3D.Around(aim.Hit) is { } window)
        {
            Target[] buttons = [.. FindTargets(StraightBefore(window.Transform)).Where(target => target.Object.IsBelow(window))];
            if (FindNext(way, FindStart(aim, buttons, StraightBefore(window.Transform)), buttons) is { } next)
                return next;
        }
        Target[] targets = [.. FindTargets(GameUtils.EyePose)];
        Target from = FindStart(aim, targets, GameUtils.EyePose);
        return FindNext(way, from, targets, k_asideInRoom) ?? (from.Object.IsAlive() ? null : FindNearest(from, targets));
    }

    private static Target FindStart(Aim aim, Target[] targets, in Pose eyes) =>
        targets.FirstOrDefault(target => aim.Hit.IsAlive() && aim.Hit.IsBelow(target.Object), Target.Of(null!, aim.Target, Bounds.FromSize(aim.Target, default), eyes));

    /// <summary>Eyes straight before a window: from there its rows are level, however it is turned.</summary>
    private static Pose StraightBefore(Transform window) =>
        new(window.Position - window.Forward * Vector3.Distance(window.Position, GameCamera.main.Transform.Position), window.Rotation);

    /// <summary>Turns Enter into the mouse button that it stands for.</summary>
    /// <param name="isDriving">Enter then is no mouse, but what it has pressed is let go.</param>
    internal DeskEvent Translate(in DeskEvent e, bool isDriving)
    {
        m_hasSeenMouse |= e.IsByMouse;
        if (e.IsByMouse || !m_hasSeenMouse && e.Kind == DeskEventKind.KeyDown)
            world.Desk.HasNoMouse = !e.IsByMouse;
        bool isDown = e.Kind == DeskEventKind.KeyDown;
        if (e.Key is not (Key.Enter or Key.PadEnter) || !isDown && e.Kind != DeskEventKind.KeyUp || !(isDown ? !isDriving && Presses : m_isPressing))
            return e;
        m_isPressing = isDown;
        return e with { Kind = isDown ? DeskEventKind.ButtonDown : DeskEventKind.ButtonUp, Key = Key.MouseLeft, Position = world.Desk.Position };
    }

    private bool Presses => IsOn && world.Text.Receiver is null && !open.TakesEnter(Aim.Find(world, world.Desk.Position).Hit);

    private static Vector2 Picture => new(GameCamera.main.Aspect, 1);

    private void Move(Vector2 place)
    {
        m_place = Vector2.Clamp(place, Vector2.Zero, Vector2.One);
        world.Desk.Take(new DeskEvent(DeskEventKind.Move) { Position = m_place.Value });
    }

    /// <summary>The nearest of some targets on a side; null when none is there.</summary>
    /// <param name="mostAside">By how much more than ahead, for what overlaps.</param>
    private Vector2? FindNext(Vector2 way, in Target from, IEnumerable<Target> targets, float mostAside = 1)
    {
        Vector2? next = null;
        float least = float.MaxValue;
        foreach (Target target in targets)
        {
            if (target.Object == from.Object || from.WayTo(target, way, mostAside) is not { } far || far >= least)
                continue;
            if (IsSeen(target))
                (next, least) = (target.Place, far);
        }
        return next;
    }

    private Vector2? FindNearest(Target from, IEnumerable<Target> targets) =>
        targets.OrderBy(target => from.GapTo(target).Length()).Where(target => IsSeen(target))
            .Select(target => (Vector2?)target.Place).FirstOrDefault();

    /// <summary>Whether a target is in the picture, and nothing else hides it.</summary>
    private bool IsSeen(in Target target)
    {
        if (target.Place != Vector2.Clamp(target.Place, Vector2.Zero, Vector2.One))
            return false;
        Aim aim = Aim.Find(world, target.Place);
        return aim.Hit.OrNull()?.IsBelow(target.Object) == true
            || !aim.IsOnWidget && DeskControls.Instance.Tool?.Work.OrNull()?.IsBelow(target.Object) == true;
    }

    /// <summary>What an arrow can lead to. An open menu is left before anything else is reached.</summary>
    private IEnumerable<Target> FindTargets(Pose eyes) =>
        open.NewestMenu is { } menu ? FindAllTargets(eyes).Where(target => !menu.IsBeside(target.Object)) : FindAllTargets(eyes);

    /// <summary>All buttons and things. For who draws there are no other things than the work.</summary>
    private IEnumerable<Target> FindAllTargets(Pose eyes)
    {
        SceneObject? work = DeskControls.Instance.Tool?.Work;
        foreach (UI3DModel widget in world.FindAll<UI3DModel>())
            if (widget.GetInteractionEnabled() && widget.GetOwner().IsAlive() && widget.Get<Collider>() is { } shape)
                yield return shape is BoxCollider slab
                    ? Target.Of(widget.SceneObject, widget.GetCenterWorldPosition(), Bounds.FromSize(slab.Center, slab.Size), eyes, slab.Transform)
                    : Target.Of(widget.SceneObject, widget.GetCenterWorldPosition(), shape.WorldBounds, eyes);
        // Windows are moved by their bars, which are widgets.
        foreach (var thing in world.FindAll<Interactible>())
            if (thing.Get<UIWindow3D>() is null && (!work.IsAlive() || work.IsBelow(thing.SceneObject)) && thing.GetBeacon()?.WorldBounds is { } box)
                yield return Target.Of(thing.SceneObject, box.Center, box, eyes);
    }

    /// <summary>A button or thing as it is seen.</summary>
    /// <param name="Place">Of its middle, 0 to 1 from the picture's lower left.</param>
    /// <param name="Middle">As some eyes see it, in heights of the picture. So are its edges.</param>
    private readonly record struct Target(SceneObject Object, Vector2 Place, Vector2 Middle, Vector2 Least, Vector2 Most)
    {
        /// <summary>How many times as far counts what lies aside.</summary>
        private const float k_aside = 1.5f;

        /// <summary>Parts of the way between the middles that count beside the gap: of two that are as near, the one that stands straighter.</summary>
        private const float k_middle = 0.1f;

        /// <summary>Number that is added to the way to what doesn't lie straight ahead, and more than any way: so that comes last.</summary>
        private const float k_notAhead = 10;

        /// <summary>Heights of the picture within which two places are the same.</summary>
        private const float k_nearest = 0.01f;

        /// <summary>A target for a thing, as some eyes see it.</summary>
        /// <param name="frame">In which the box stands; by default the world.</param>
        internal static Target Of(SceneObject thing, Vector3 middle, Bounds box, in Pose eyes, Transform? frame = null)
        {
            Vector3 seen = GameCamera.main.ToViewport(middle);
            float height = 2 * GameCamera.main.HalfHeight;
            (Vector2 point, _) = GameUtils.FindAreaSeenFrom(eyes, Bounds.FromSize(middle, default), 1 / height);
            (Vector2 least, Vector2 most) = GameUtils.FindAreaSeenFrom(eyes, box, 1 / height, frame);
            // What lies behind the eyes is outside the picture.
            return new Target(thing, seen.Z > 0 ? new Vector2(seen.X, seen.Y) : -Vector2.One, point, least, most);
        }

        internal Vector2 GapTo(in Target other) => Vector2.Max(Vector2.Max(other.Least - Most, Least - other.Most), Vector2.Zero);

        /// <summary>How far another target is on a side, to be compared. Null for what isn't there.</summary>
        internal float? WayTo(in Target other, Vector2 way, float mostAside)
        {
            Vector2 across = new(MathF.Abs(way.Y), MathF.Abs(way.X)), to = other.Middle - Middle;
            Vector2 gap = GapTo(other);
            float ahead = Vector2.Dot(to, way), between = Vector2.Dot(gap, Vector2.Abs(way));
            float aside = Vector2.Dot(gap, across), middleAside = MathF.Abs(Vector2.Dot(to, across));
            // What stands above is above, also if its middle is more to the right. In a ring the middles decide.
            if (ahead < k_nearest || aside > ahead || between == 0 && (aside > 0 || middleAside > ahead * mostAside))
                return null;
            // From the middle to the nearest part of the other one: a wide button above is above, wherever its middle is.
            Vector2 past = Vector2.Max(Vector2.Max(other.Least - Middle, Middle - other.Most), Vector2.Zero);
            return new Vector2(between, aside * k_aside).Length() + (ahead + Vector2.Dot(past, across)) * k_middle + (aside > 0 ? k_notAhead : 0);
        }
    }
}
