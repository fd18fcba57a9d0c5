/*
 * Sits in the request pipeline as a middleware that records each request and, where a test has
 * queued an answer for its method and path, sends that instead of calling the next handler. Tests
 * fill the queues and read Received, while the internal Answer takes one entry per request and
 * Give plays it with its delay, pause, slow bytes and cut. One lock guards both the queues and the
 * record, and it is released before anything is sent.
 */
using System.Text;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Platform.Scene;

namespace Cloud.Script;

/// <summary>Lets a test see what the services are asked, and answer in their place.</summary>
[AnyThread]
public sealed class CloudScript
{
    private readonly Lock m_gate = new();
    private readonly Dictionary<string, Queue<ScriptedAnswer>> m_answers = [];
    private readonly List<ReceivedRequest> m_received = [];
    /// <summary>
    /// It starts without permits and GoOn adds one, so a GoOn that comes before its pause is
    /// remembered and lets that pause pass at once.
    /// </summary>
    private readonly SemaphoreSlim m_goOn = new(0);

    /// <summary>All requests so far, in their order.</summary>
    public ReceivedRequest[] Received
    {
        get
        {
            // The copy is made under the lock, so a test can walk through it while requests still
            // arrive.
            lock (m_gate)
                return [.. m_received];
        }
    }

    /// <summary>Lets the next such requests get these answers, one each. Afterwards the service itself answers again.</summary>
    /// <param name="route">Method and path without query: "GET /v1/share".</param>
    public void Answer(string route, params ReadOnlySpan<ScriptedAnswer> answers)
    {
        lock (m_gate)
        {
            if (!m_answers.TryGetValue(route, out Queue<ScriptedAnswer>? queue))
                m_answers[route] = queue = [];
            foreach (ScriptedAnswer answer in answers)
                queue.Enqueue(answer);
        }
    }

    public void Answer(string route, int code, string body = "") => Answer(route, new ScriptedAnswer(code, Encoding.UTF8.GetBytes(body)));

    /// <summary>Ends one pause.</summary>
    public void GoOn() => m_goOn.Release();

    internal async Task Answer(HttpContext context, RequestDelegate next)
    {
        HttpRequest request = context.Request;
        // Buffering makes the body seekable. It is read whole for the record and then set back to
        // 0, or the next handler would find it empty.
        request.EnableBuffering();
        using var body = new MemoryStream();
        await request.Body.CopyToAsync(body);
        request.Body.Position = 0;
        string target = context.Features.GetRequiredFeature<IHttpRequestFeature>().RawTarget;
        var received = new ReceivedRequest(request.Method, target,
            request.Headers.ToDictionary(h => h.Key, h => h.Value.ToString(), StringComparer.OrdinalIgnoreCase), body.ToArray());
        ScriptedAnswer? answer = null;
        lock (m_gate)
        {
            m_received.Add(received);
            // The key has no query and its case counts: "GET /v1/share?x=1" is recorded whole but
            // looked up as "GET /v1/share". With no queue, or an empty one, answer stays null.
            m_answers.GetValueOrDefault($"{request.Method} {request.Path}")?.TryDequeue(out answer);
        }
        await (answer is null ? next(context) : Give(answer, context));
    }

    private async Task Give(ScriptedAnswer answer, HttpContext context)
    {
        await Task.Delay(answer.Delay);
        byte[] body = answer.Body ?? [];
        int whole = answer.CutAfter ?? body.Length;
        if (answer.CutAfter is not 0)
        {
            context.Response.StatusCode = answer.Code;
            // The full length is announced even when the body will be cut, so the client can tell
            // that bytes are missing. With 10 bytes, PauseAfter 4 and CutAfter 6, it is told 10,
            // gets 4, waits, gets 2 more and loses the connection.
            context.Response.ContentLength = body.Length;
            foreach ((string name, string value) in answer.Headers)
                context.Response.Headers.Append(name, value);
            int begin = Math.Min(answer.PauseAfter ?? 0, whole);
            await context.Response.Body.WriteAsync(body.AsMemory(0, begin));
            // Sends status and headers at once, even when begin is 0, so the client sees them
            // before a pause or a slow body.
            await context.Response.Body.FlushAsync();
            if (answer.PauseAfter is not null)
                await m_goOn.WaitAsync(context.RequestAborted);
            // With a Hesitation this loop sends all that is left and the write below it has
            // nothing to do; without one the loop ends at once and that write sends the rest.
            for (; answer.Hesitation is { } hesitation && begin < whole; begin++)
            {
                await Task.Delay(hesitation, context.RequestAborted);
                await context.Response.Body.WriteAsync(body.AsMemory(begin, 1));
                await context.Response.Body.FlushAsync();
            }
            await context.Response.Body.WriteAsync(body.AsMemory(begin, whole - begin));
            await context.Response.Body.FlushAsync();
        }
        if (answer.CutAfter is not null)
            context.Abort();
    }
}
