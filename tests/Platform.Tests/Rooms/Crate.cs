/*
 * A networked object for the room tests that makes visible what reaches it. Its remote calls write
 * into Heard, and Read counts the states that come in. It observes itself from the moment it is
 * created, which puts its local position into the stream. Templates supplies the paths it can be
 * made from, with variants that refuse takeover or are lasting.
 */
using Platform.Rooms;

namespace Platform.Tests.Rooms;

/// <summary>An object that streams its position and writes down what it is told.</summary>
internal sealed class Crate : RoomView, I_StateStream
{
    public const string Path = "Tests/Crate";

    public List<string> Heard { get; } = [];
    public int Reads { get; private set; }
    public Action? WhenCreated { get; set; }

    public static TemplateCatalogue Templates
    {
        get
        {
            var catalogue = new TemplateCatalogue();
            catalogue.Add(Path, scope => scope.Add<Crate>());
            catalogue.Add("Tests/Fixed", scope => scope.Add<Crate>(crate => crate.AllowsTakeover = false));
            catalogue.Add("Tests/Lasting", scope => scope.Add<Crate>(crate => crate.IsLasting = true));
            return catalogue;
        }
    }

    protected override void OnCreated()
    {
        Observed.Add(this);
        // Only the owner makes the call. Without IsMine each player's copy would send it, and the
        // line would be heard once per player.
        if (InstantiationData is ["calls when made", ..] && IsMine)
            Call(nameof(Say), To.All, "made");
    }

    /// <summary>
    /// Read has to take the same values in the same order as they are written here.
    /// </summary>
    public void Write(StateWriter writer) => writer.Write(Transform.LocalPosition);

    public void Read(StateReader reader)
    {
        Transform.LocalPosition = reader.ReadVector3();
        Reads++;
    }

    /// <summary>
    /// The number of the sender goes into the line, so a test sees whom the room took for the
    /// caller as well as the text.
    /// </summary>
    [RemoteCall(ForNewcomers = true)]
    private void Say(string text, Sender sender) => Heard.Add($"{sender.PlayerNumber}:{text}");

    [RemoteCall]
    private void SayTwice(string text)
    {
        // A copy notes the text itself, but only the owner's copy answers with a second call, so
        // one SayTwice leads to one "again" for everybody.
        Heard.Add(text);
        if (IsMine)
            Call(nameof(Say), To.All, text + " again");
    }

    [RemoteCall(Bulk = true)]
    private void Store(byte[] bytes) => Heard.Add($"{bytes.Length} bytes");

    [RemoteCall]
    private void Names(string[] names) => Heard.Add(string.Join("+", names));

    [RemoteCall]
    private void Fail() => throw new InvalidOperationException("boom");

    /// <summary>
    /// Blocks the thread that runs the call, so what comes after it has to wait.
    /// </summary>
    [RemoteCall]
    private void Work(int milliseconds)
    {
        Thread.Sleep(milliseconds);
        Heard.Add("worked");
    }

    /// <summary>
    /// Has no RemoteCall attribute, unlike the methods above; the word turns up in Heard if it is
    /// run all the same.
    /// </summary>
    public void Secret() => Heard.Add("secret");
}
