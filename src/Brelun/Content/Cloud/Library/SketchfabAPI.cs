namespace Brelun.Sketchfab;

/// <summary>Sends the model library's requests, and each frame tells of those that are answered.</summary>
public sealed class SketchfabAPI(Component owner)
{
    private readonly List<SketchfabRequest?> m_requests = [];

    public void registerRequest(SketchfabRequest request)
    {
        m_requests.Add(request);
        request.send(owner);
    }

    public void Update()
    {
        // What a callback registers joins in.
        for (int i = 0; i < m_requests.Count; i++)
        {
            if (m_requests[i] is not { } request || !request.isValid())
                continue;
            if (request.isDone())
                Finish(request);
            else
                request.getProgress();
        }
        m_requests.RemoveAll(static request => request is null);
    }

    /// <summary>Drops a request, whose callbacks then never run.</summary>
    public void dropRequest(ref SketchfabRequest? request)
    {
        request?.dispose();
        int place = m_requests.IndexOf(request);
        if (request is not null && place >= 0)
            m_requests[place] = null;
        request = null;
    }

    /// <summary>Tells a request's callbacks. One that fails must not keep its request, which would then fail again in every frame.</summary>
    private void Finish(SketchfabRequest request)
    {
        try
        {
            if (request.success())
                request.digest();
            else
                Log.Info(request.getError());
        }
        catch (Exception e)
        {
            Log.Error("The model library's answer could not be used", e);
        }
        request.dispose();
        int place = m_requests.IndexOf(request);
        if (place >= 0)
            m_requests[place] = null;
    }
}
