using Platform.Web;

namespace Brelun.Content;

/// <summary>What a person drops on the window from elsewhere comes to stand where it was dropped.</summary>
public sealed class DroppedFiles : Singleton<DroppedFiles>
{
    private const long k_largest = 512L * 1024 * 1024;
    private const float k_farthest = 10;
    private const float k_inFrontOfEyes = 1.2f;

    /// <summary>Times the size of a picture.</summary>
    private const float k_besideEachOther = 1.1f;

    /// <summary>How many times as many of those that were dropped together are in a row as there are rows.</summary>
    private const float k_rowLength = 3;

    private const int k_mostRows = 9;

    /// <summary>Part of the way to the eyes, so that what carries it doesn't hide it.</summary>
    private const float k_before = 0.03f;

    /// <summary>Metres that a picture may move aside from where it was dropped: where it would go farther, something else is.</summary>
    private const float k_leastAside = 0.03f;

    /// <summary>How far beside a window a thing goes that was dropped on it, as a part of the picture: about half as wide as the thing.</summary>
    private const float k_besideWindows = 0.06f;

    /// <summary>Seconds to wait for those that come with the first one.</summary>
    private const float k_gathering = 0.05f;

    /// <summary>Seconds after which a room has the scene that it gets, which clears away what came before.</summary>
    private const float k_timeToArrive = 1;

    private const float k_pause = 0.25f;

    /// <summary>Seconds to wait for refusals that come with the first one.</summary>
    private const float k_gatheringRefusals = 0.3f;

    private const int k_mostRefusals = 4;

    private readonly List<string> m_waiting = [];
    private readonly List<Action> m_toPlace = [];
    private readonly List<string> m_refusals = [];
    private Vector2 m_mouse;

    protected override void OnCreated() => World.FileDropped += Take;
    protected override void OnDestroyed() => World.FileDropped -= Take;

    /// <summary>
    /// Puts a thing into the room. Between two rooms there is nowhere to put it: it waits for the next one, and until
    /// the first toys have come.
    /// </summary>
    internal void PlaceWhenThereIsRoom(Action place)
    {
        m_toPlace.Add(place);
        if (GameManager.Instance.IsStartingUp && m_toPlace.Count == 1)
            FloatingTextManager.Instance.Display("It comes onto the table<br>after this window");
        PlaceAll();
    }

    private void PlaceAll()
    {
        Cancel(PlaceAll);
        bool hasArrived = NetManager.Instance.State == NetManager.NET_MANAGER_STATE.IN_ROOM && PlayerManager.Instance.GetLocalPlayer() is { Age: > k_timeToArrive };
        if (!hasArrived || GameManager.Instance.IsStartingUp || GameManager.Instance.GetStage() is not { IsLoading: false })
        {
            After(k_pause, PlaceAll);
            return;
        }
        Action[] things = [.. m_toPlace];
        m_toPlace.Clear();
        Array.ForEach(things, place => place());
    }

    /// <param name="path">Of a file, or the web address of what was dragged out of a browser.</param>
    private void Take(string path, Vector2 mouse)
    {
        if (Uri.TryCreate(path, UriKind.Absolute, out Uri? link) && link.Scheme is "http" or "https")
        {
            Fetch(link, mouse);
            return;
        }
        if (mouse != m_mouse)
            BringAll();
        m_mouse = mouse;
        m_waiting.Add(path);
        // One batch knows nothing of places that another has given to files that are still read.
        Cancel(BringAll);
        After(k_gathering, BringAll);
    }

    private void Fetch(Uri link, Vector2 mouse) => World.Web.Send(this, new WebRequest(link.AbsoluteUri) { LargestAnswer = k_largest }, answer =>
    {
        if (answer.HasSucceeded)
            Bring(Uri.UnescapeDataString(link.AbsolutePath), () => answer.Bytes, mouse, FindPlaces(FindUncovered(mouse), 1)[0]);
        else
            Refuse("It can't be fetched:<br>save it, then drop the file");
    });

    private void BringAll()
    {
        Cancel(BringAll);
        string[] files = [.. m_waiting];
        m_waiting.Clear();
        Vector2 mouse = m_mouse;
        World.Background.Run(this, () => LooseModel.ReadAll(files), models =>
        {
            string[] things = [.. files.Except(models.Values.SelectMany(model => model.FindParts(files)))];
            foreach ((string file, Place place) in things.Zip(FindPlaces(FindUncovered(mouse), things.Length)))
                Bring(file, () => LooseModel.IsOne(file) ? (models.GetValueOrDefault(file) ?? new LooseModel(file)).Pack(files) : Read(file), mouse, place);
        }, TellWhyNot);
    }

    private void Bring(string path, Func<byte[]> read, Vector2 mouse, Place place)
    {
        I_TakesPictures? window = Aim.Find(World, mouse).Hit.OrNull()?.GetAbove<UIWindow3D>()?.SceneObject.GetBelow<I_TakesPictures>();
        World.Background.Run(this, read, file =>
        {
            if (window.IsAlive() && window.TakesPictures && DroppedPicture.ExtensionOf(file) is not null)
                window.TakePicture(file);
            else
                Bring(file, Path.GetFileNameWithoutExtension(path), place.Point, place.Normal);
        }, TellWhyNot);
    }

    /// <exception cref="RefusalException">It can't be read.</exception>
    [AnyThread]
    internal static byte[] Read(string path)
    {
        if (Directory.Exists(path))
            throw new RefusalException("Folders can't be shown,<br>but a zip of a model's folder can");
        try
        {
            return new FileInfo(path).Length switch
            {
                0 => throw new RefusalException("It is empty"),
                > k_largest => throw new RefusalException($"This file is too large:<br>it may have up to {k_largest >> 20} MB"),
                _ => File.ReadAllBytes(path),
            };
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new RefusalException("This file can't be read");
        }
    }

    internal static void TellWhyNot(Exception failure)
    {
        Log.Warning($"A dropped file can't be shown: {failure.Message}");
        bool isFull = failure is IOException and not EndOfStreamException;
        Instance.Refuse(failure is RefusalException ? failure.Message
            : isFull ? "There is no room for it:<br>is the disk full?" : "This file can't be read");
    }

    /// <summary>Tells the user why a file can't be shown. Of files that came together every reason is told once.</summary>
    internal void Refuse(string why)
    {
        if (m_refusals.Count == 0)
            After(k_gatheringRefusals, TellRefusals);
        if (!m_refusals.Contains(why))
            m_refusals.Add(why);
    }

    private void TellRefusals()
    {
        if (m_refusals.Count > k_mostRefusals)
        {
            int others = m_refusals.Count - (k_mostRefusals - 1);
            m_refusals.RemoveRange(k_mostRefusals - 1, others);
            m_refusals.Add($"{others} more can't be shown");
        }
        FloatingTextManager.Instance.DisplayAll(m_refusals);
        m_refusals.Clear();
    }

    private void Bring(byte[] file, string title, Vector3 point, Vector3 normal)
    {
        if (QRCodeTrackingManager.Instance is { Desktop: { } codes } reader && reader.IsInOperation() && DroppedPicture.ExtensionOf(file) is not null)
            codes.Enter(file);
        else if (ModelArchive.MayBe(file))
            DroppedModels.Bring(this, file, title, point, normal);
        else if (DroppedPicture.ExtensionOf(file) is { } extension)
            DroppedPicture.Bring(this, file, title, extension, point, normal);
        else
            Refuse("This kind of file can't be shown.<br>Pictures: PNG, JPEG, GIF.<br>Models: GLB and glTF, also in a zip.");
    }

    /// <summary>Finds a place beside a window: behind it nobody would find what was dropped.</summary>
    private Vector2 FindUncovered(Vector2 mouse)
    {
        if (!IsOnWindow(mouse))
            return mouse;
        var aside = new Vector2(k_besideWindows, 0);
        for (float way = k_besideWindows; way < 1; way += k_besideWindows)
            foreach (Vector2 place in (ReadOnlySpan<Vector2>)[mouse with { X = mouse.X + way }, mouse with { X = mouse.X - way }])
                if (place.X is > k_besideWindows and < 1 - k_besideWindows && !IsOnWindow(place) && !IsOnWindow(place - aside) && !IsOnWindow(place + aside))
                    return place;
        return mouse;
    }

    private bool IsOnWindow(Vector2 place) => Aim.Find(World, place).Hit.OrNull()?.GetAbove<UIWindow3D>() is not null;

    /// <summary>
    /// What is seen there, behind all windows. Several that were dropped together go to the right and left of it, and in rows below
    /// and above, as far as the picture goes and they hide nobody.
    /// </summary>
    private Place[] FindPlaces(Vector2 mouse, int count)
    {
        Ray ray = Aim.Find(World, mouse).Ray;
        Place first = FindSeen(ray);
        if (count == 1)
            return [first];
        bool hangs = PicturePlace.IsWall(first.Normal);
        float side = GameManager.Instance.GetDefaultImageSize(), step = side * k_besideEachOther;
        Vector3 right = hangs ? PicturePlace.FlatOn(first.Normal).Rotate(Vector3.UnitX) : Vector3.Normalize(Vector3.Cross(Vector3.UnitY, ray.Direction));
        Vector3 up = hangs ? Vector3.UnitY : Vector3.Cross(ray.Direction, right);
        // Of the picture, by those that have a place already.
        List<Rect> taken = [];
        int columns = (int)MathF.Ceiling(MathF.Sqrt(k_rowLength * count));
        Place[] places = [.. Enumerable.Range(0, k_mostRows).SelectMany(row => Enumerable.Range(0, 2 * columns)
            .Select(column => FindBeside((right * SideOf(column) - up * SideOf(row)) * step)).OfType<Place>().Take(columns)).Take(count)];
        return places.Length == 0 ? [.. Enumerable.Repeat(first, count)] : [.. Enumerable.Range(0, count).Select(i => places[i % places.Length])];

        static int SideOf(int i) => (i + 1) / 2 * (i % 2 == 0 ? -1 : 1);

        Place? FindBeside(Vector3 way)
        {
            Place place = FindSeen(new Ray(ray.Origin, Vector3.Normalize(first.Point + way - ray.Origin)));
            bool isOnWall = PicturePlace.IsWall(place.Normal);
            // Before others that stand it would be half hidden.
            if (isOnWall && !hangs)
                place = place with { Point = place.Point + Vector3.UnitY * (step / 2
                    * Vector3.Distance(ray.Origin, place.Point) / Vector3.Distance(ray.Origin, first.Point)) };
            Vector3 along = isOnWall ? PicturePlace.FlatOn(place.Normal).Rotate(Vector3.UnitX) : right;
            Rect? area = null;
            for (int i = 0; i < 4; i++)
            {
                Vector3 corner = place.Point + (along * (i % 2 - 0.5f) + Vector3.UnitY * (isOnWall ? i / 2 - 0.5f : i / 2)) * side,
                    seen = GameCamera.main.ToViewport(corner);
                var inPicture = new Vector2(seen.X, seen.Y);
                if (!GameCamera.main.HasInPicture(corner) || IsOnWindow(inPicture) || !SightLine.IsClear(World, ray.Origin, Vector3.Lerp(corner, ray.Origin, k_before)))
                    return null;
                Rect point = Rect.Around(inPicture, Vector2.Zero);
                area = area?.With(point) ?? point;
            }
            if (taken.Exists(area!.Value.Touches))
                return null;
            Vector3 aside = PicturePlace.Find(World, place.Point, place.Normal, new Vector2(side)).Position - place.Point;
            if (aside.ProjectOnPlane(place.Normal).ProjectOnPlane(Vector3.UnitY).Length() >= k_leastAside)
                return null;
            taken.Add(area.Value);
            return place;
        }
    }

    private Place FindSeen(in Ray ray) => World.Physics.Raycast(ray, k_farthest, out RayHit seen, Layers.k_solid, triggers: false, Aim.s_canPointAt)
        ? new Place(seen.Point, seen.Normal)
        : new Place(ray.At(k_inFrontOfEyes), -ray.Direction);

    /// <param name="Normal">Which way the surface looks there.</param>
    private readonly record struct Place(Vector3 Point, Vector3 Normal);
}
