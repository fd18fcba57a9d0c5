using Platform.Storage;
using Platform.Web;

namespace Brelun.Content.Cloud;

/// <summary>
/// Files that people brought themselves, known by their content ("/files/SHA-256.png"). What is in a scene must be where all
/// others in the room ask for it, and what is saved must be in the own folder.
/// </summary>
public sealed class SharedFiles : Singleton<SharedFiles>
{
    /// <summary>Bytes of all files together that come with a thing from elsewhere: a small one may name any number of them.</summary>
    private const long k_mostOfThing = 256 << 20;

    /// <summary>What is being sent, and who waits for that.</summary>
    private readonly Dictionary<string, Action<bool>?> m_uploads = [];

    /// <summary>A new file: it is kept here and handed to the services.</summary>
    /// <param name="import">As what its user finds it again among the web imports.</param>
    public void Share(string address, byte[] content, BrelunImport? import = null)
    {
        Keep(address, content);
        Upload(address, content, isThere =>
        {
            if (isThere && import is not null)
                CloudManager.Instance.AddImport(import);
        });
    }

    /// <summary>Brings a file to the services if they lack it: something with this address comes into the scene from here.</summary>
    /// <param name="then">Whether others can have it now.</param>
    public void Offer(string? address, Action<bool>? then = null)
    {
        if (ContentFiles.NameIn(address) is not { } name)
        {
            then?.Invoke(true);
            return;
        }
        if (m_uploads.TryGetValue(address!, out Action<bool>? others))
        {
            m_uploads[address!] = others + then;
            return;
        }
        World.Web.Send(this, new WebRequest(address!) { Method = HttpMethod.Head }, answer =>
        {
            if (answer.Code == 404)
                Bring(address!, name, then);
            else
                then?.Invoke(answer.HasSucceeded);
        });
    }

    /// <summary>Whether a file that somebody brought lies in the own folder.</summary>
    internal bool HasOwn(string? address) =>
        ContentFiles.NameIn(address) is { } name && World.Data.Files.FileExists(World.Data.PathOf(ContentFiles.PlaceOf(name)));

    /// <summary>Keeps a file for something that is saved: it must be found again without the room it was in.</summary>
    public void Keep(string? address)
    {
        if (ContentFiles.NameIn(address) is not { } name || HasOwn(address))
            return;
        ShownFiles shown = ShownFiles.OfThisWorld();
        World.Background.Run(this, () => shown.Find(name), content =>
        {
            if (content is not null)
                Keep(address!, content);
            else
                World.Web.Get(this, address!, answer =>
                {
                    if (answer.HasSucceeded)
                        Keep(address!, answer.Bytes);
                });
        }, failure => Log.Warning($"{name} can't be kept: {failure.Message}"));
    }

    /// <summary>All files that a saved thing needs, as before it is published.</summary>
    /// <param name="then">Whether others can have them all.</param>
    /// <param name="onProgress">How many of them, 0 to 1.</param>
    public void OfferAll(DataSave save, Action<bool> then, Action<float>? onProgress = null)
    {
        string[] addresses = [.. FindIn(save.persistentData).Distinct()];
        int missing = addresses.Length;
        bool areThere = true;
        if (missing == 0 || !CloudManager.Instance.IsBuiltIn)
        {
            then(missing == 0);
            return;
        }
        foreach (string address in addresses)
            Offer(address, isThere =>
            {
                areThere &= isThere;
                missing--;
                onProgress?.Invoke(1 - (float)missing / addresses.Length);
                if (missing == 0)
                    then(areThere);
            });
    }

    /// <summary>Keeps the files of a thing that comes from elsewhere, as many as there is room for: the present services may lack them.</summary>
    /// <param name="home">The services that have them; null for the present ones, where nothing needs to be done.</param>
    /// <param name="isWanted">Whether the thing is still awaited. Else this ends, and says nothing.</param>
    internal void KeepAll(DataSave save, Uri? home, Func<bool> isWanted, Action then) =>
        KeepNext(new Queue<string>(home is null ? [] : FindIn(save.persistentData).Distinct().Where(address => !HasOwn(address))), home, k_mostOfThing, isWanted, then);

    /// <param name="left">Bytes that may still come.</param>
    private void KeepNext(Queue<string> addresses, Uri? home, long left, Func<bool> isWanted, Action then)
    {
        if (!isWanted())
            return;
        if (!addresses.TryDequeue(out string? address))
        {
            then();
            return;
        }
        World.Web.Send(this, new WebRequest(address) { Home = home, LargestAnswer = left }, answer =>
        {
            if (answer.HasSucceeded && isWanted())
                Keep(address, answer.Bytes);
            KeepNext(addresses, home, left - answer.Bytes.Length, isWanted, then);
        });
    }

    private void Bring(string address, string name, Action<bool>? then)
    {
        DataFolder folder = World.Data;
        ShownFiles shown = ShownFiles.OfThisWorld();
        World.Background.Run(this, () => folder.Read(ContentFiles.PlaceOf(name)) ?? shown.Find(name) ?? throw new FileNotFoundException("It isn't here either"),
            content => Upload(address, content, then),
            failure =>
            {
                Log.Warning($"Others can't see {name}: {failure.Message}");
                then?.Invoke(false);
            });
    }

    private void Keep(string address, byte[] content)
    {
        if (ContentFiles.NameIn(address) is not { } name)
            return;
        DataFolder folder = World.Data;
        World.Background.Run(this, () =>
        {
            if (ContentFiles.Fits(name, content))
                folder.Write(ContentFiles.PlaceOf(name), content);
            return name;
        }, static _ => { }, failure => Log.Warning($"{name} can't be kept: {failure.Message}"));
    }

    private void Upload(string address, byte[] content, Action<bool>? then)
    {
        bool isUnderWay = m_uploads.TryGetValue(address, out Action<bool>? others);
        m_uploads[address] = others + then;
        if (isUnderWay)
            return;
        World.Web.Send(this, WebRequest.Put(address, content), answer =>
        {
            if (!answer.HasSucceeded)
                TellWhyNot(answer);
            m_uploads.Remove(address, out Action<bool>? waiting);
            waiting?.Invoke(answer.HasSucceeded);
        });
    }

    private static void TellWhyNot(WebTransfer answer)
    {
        Log.Warning($"A file didn't reach the services: {answer.Error}");
        string? why = answer.Code switch
        {
            408 => "the line is too slow",
            413 => "it is too large",
            429 => "you have sent very much today",
            503 => "too much is sent at once",
            507 => "the server's disk is full",
            _ => null,
        };
        if (why is not null)
            FloatingTextManager.Instance.OrNull()?.Display($"Others can't see it:<br>{why}");
    }

    private static IEnumerable<string> FindIn(PersistentData record) =>
        (record.data is { } table ? FindIn(table) : []).Concat(record.childPersistentData?.SelectMany(FindIn) ?? []);

    /// <summary>
    /// Addresses of all files that a table names. Models are named by their content alone, as much else is: there the
    /// name of the value decides.
    /// </summary>
    private static IEnumerable<string> FindIn(PropertyTable table)
    {
        foreach ((string key, object? value) in table)
            if (value is PropertyTable inner)
                foreach (string address in FindIn(inner))
                    yield return address;
            else if (value is string text && ContentFiles.NameIn(text) is not null)
                yield return text;
            else if (key == SketchfabNetworkObject.k_modelKey && value is string uid && DroppedModels.IsId(uid))
                yield return DroppedModels.AddressOf(uid);
    }
}
