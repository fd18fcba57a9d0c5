using Platform.Web;

namespace Brelun.Content;

/// <summary>What a person drops on the window from elsewhere comes to stand where it was dropped.</summary>
public sealed class DroppedFiles : Singleton<DroppedFiles>
{
    private const long k_largest = 512L * 1024 * 1024;
    private const float k_farthest = 10;
    private const float k_inFrontOfEyes = 1.2f;

    /// <summary>Metres between models that were dropped together, until they are there and find room.</summary>
    private const float k_besideEachOther = 0.22f;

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
    /// Puts a thing into the room. Between two rooms, or when the line to one is broken, there is nowhere to put it: it waits for the
    /// next one, and until the first toys have come.
    /// </summary>
    internal void PlaceWhenThereIsRoom(Action place)
    {
        m_toPlace.Add(place);
        if ((GameManager.Instance.IsStartingUp || NetManager.Instance.HasLostLine) && m_toPlace.Count == 1)
            FloatingTextManager.Instance.Display("It comes onto the table<br>after this window");
        PlaceAll();
    }

    private void PlaceAll()
    {
        Cancel(PlaceAll);
        bool hasArrived = NetManager.Instance is { State: NetManager.NET_MANAGER_STATE.IN_ROOM, HasLostLine: false }
            && PlayerManager.Instance.GetLocalPlayer() is { Age: > k_timeToArrive };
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
            Bring(Uri.UnescapeDataString(link.AbsolutePath), () => answer.Bytes, mouse, FindSeen(Aim.Find(World, FindUncovered(mouse)).Ray));
        else
            Refuse("It can't be fetched:<br>save it, then drop the file");
    });

    private void BringAll()
    {
        Cancel(BringAll);
        string[] files = [.. m_waiting];
        m_waiting.Clear();
        Vector2 mouse = m_mouse;
        World.Background.Run(this, () => (LooseModel.ReadAll(files), files.Where(DroppedPicture.IsOne).ToHashSet()), found =>
        {
            (Dictionary<string, LooseModel> models, HashSet<string> pictures) = found;
            string[] things = [.. files.Except(models.Values.SelectMany(model => model.FindParts(files)))];
            foreach ((string file, Place place) in things.Zip(FindPlaces(FindUncovered(mouse), [.. things.Select(pictures.Contains)])))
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
                Bring(file, Path.GetFileNameWithoutExtension(path), place);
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

    private void Bring(byte[] file, string title, Place place)
    {
        if (QRCodeTrackingManager.Instance is { Desktop: { } codes } reader && reader.IsInOperation() && DroppedPicture.ExtensionOf(file) is not null)
            codes.Enter(file);
        else if (ModelArchive.MayBe(file))
            DroppedModels.Bring(this, file, title, place.Point, place.Normal);
        else if (DroppedPicture.ExtensionOf(file) is { } extension)
            DroppedPicture.Bring(this, file, title, extension, place);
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

    /// <summary>Finds a place for each file behind all windows: pictures hang or stand in rows, all else goes to the right and left of the mouse.</summary>
    private IEnumerable<Place> FindPlaces(Vector2 mouse, bool[] arePictures)
    {
        Ray ray = Aim.Find(World, mouse).Ray;
        Place first = FindSeen(ray);
        int pictures = arePictures.Count(static isPicture => isPicture), others = 0;
        var rows = new Queue<Place>(pictures > 1 ? PictureRows.Find(World, first, pictures) : [first]);
        Vector3 right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, ray.Direction)) * k_besideEachOther;
        foreach (bool isPicture in arePictures)
            yield return isPicture ? rows.Dequeue() : FindSeen(new Ray(ray.Origin, Vector3.Normalize(first.Point + right * SideOf(others++) - ray.Origin)));

        static int SideOf(int i) => (i + 1) / 2 * (i % 2 == 0 ? -1 : 1);
    }

    private Place FindSeen(in Ray ray) =>
        World.Physics.Raycast(ray, k_farthest, out RayHit seen, Layers.k_solid, triggers: false, part => Aim.s_canPointAt(part) && !IsTextInAir(part))
        ? new Place(seen.Point, seen.Normal, IsInRoom(seen) ? PicturePlace.GrowthAt(seen.Point) : 1)
        : new Place(ray.At(k_inFrontOfEyes), -ray.Direction);

    /// <summary>Whether it is a text with no ground below it: who points there means what is behind.</summary>
    private bool IsTextInAir(Collider part)
    {
        const float highest = 0.5f;
        return part.SceneObject.GetAbove<I_HasGaps>()?.Rim is not null
            && !World.Physics.Raycast(new Ray(part.WorldBounds.Center, -Vector3.UnitY), highest, out _, Layers.k_room, triggers: false);
    }

    /// <summary>Whether a picture may stay there. From the meadow it may come onto the table later, where a large one would hide all else.</summary>
    private bool IsInRoom(in RayHit seen) => HomeRoom.HasWalls(World) || PicturePlace.IsWall(seen.Normal);

    /// <param name="Normal">Which way the surface looks there.</param>
    /// <param name="Growth">How many times as large as usual pictures come there.</param>
    internal readonly record struct Place(Vector3 Point, Vector3 Normal, float Growth = 1);
}
