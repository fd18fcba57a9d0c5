using System.Net;
using System.Text;

namespace Platform.Web;

/// <summary>
/// A request on its way and its answer, for the main thread. It changes between frames only, but for its progress.
/// </summary>
public sealed class WebTransfer
{
    /// <summary>The code of what was never asked, because the address leads to this machine or its network.</summary>
    public const int k_near = (int)HttpStatusCode.MisdirectedRequest;

    private WebAnswer m_answer = WebAnswer.None("");
    private float m_uploaded;
    private float m_downloaded;

    /// <summary>Ends the work behind it; false when there is none any more.</summary>
    internal Func<bool>? Abort { private get; set; }

    /// <summary>The answer is here, or none will come.</summary>
    public bool IsDone { get; private set; }

    /// <summary>The status code; 0 when there was no answer, or not all of it.</summary>
    public int Code => m_answer.Code;

    /// <summary>Whether there is an answer that speaks of no failure.</summary>
    public bool HasSucceeded => IsDone && Code is > 0 and < 400;

    /// <summary>What went wrong, without addresses or anything else that must stay unknown.</summary>
    public string Error => m_answer.Error;

    /// <summary>The body, also of an answer that speaks of a failure.</summary>
    public byte[] Bytes => m_answer.Body;

    public string Text => Encoding.UTF8.GetString(Bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? Bytes.AsSpan(3) : Bytes);

    /// <summary>How much of the body is sent, from 0 to 1.</summary>
    public float UploadProgress
    {
        get => Volatile.Read(ref m_uploaded);
        internal set => Volatile.Write(ref m_uploaded, value);
    }

    /// <inheritdoc cref="UploadProgress"/>
    public float DownloadProgress
    {
        get => Volatile.Read(ref m_downloaded);
        internal set => Volatile.Write(ref m_downloaded, value);
    }

    public IReadOnlyDictionary<string, string> Headers => m_answer.Headers;

    public string? Header(string name) => m_answer.Headers.GetValueOrDefault(name);

    /// <summary>Breaks it off: it counts as done and without an answer, and nobody is called.</summary>
    public void Cancel()
    {
        if (!IsDone && Abort?.Invoke() == true)
            Finish(WebAnswer.None("Cancelled"));
    }

    internal void Finish(WebAnswer answer) => (m_answer, IsDone) = (answer, true);
}
