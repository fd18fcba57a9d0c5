namespace Platform.Animation;

/// <summary>Plays clips by their name on the objects of a model. Stopped, these stand as they did at first.</summary>
public sealed class AnimationPlayer : Component
{
    private readonly List<AnimationClip> m_clips = [];
    private SceneObject[] m_nodes = [];
    private RestPose[] m_rest = [];
    private float[] m_values = new float[4];
    private double m_start;

    /// <summary>The objects that clips move, in the order by which their tracks count.</summary>
    public SceneObject[] Nodes
    {
        get => m_nodes;
        set => (m_nodes, m_rest) = (value, Array.ConvertAll(value, node => new RestPose(node)));
    }

    /// <summary>The clip that plays, or played last until it ended.</summary>
    public AnimationClip? Current { get; private set; }

    public bool IsPlaying { get; private set; }

    /// <summary>Begins anew at its end; otherwise it stays there.</summary>
    public bool Loops { get; set; }

    /// <summary>A clip of the same name makes way.</summary>
    public void AddClip(AnimationClip clip)
    {
        m_clips.RemoveAll(known => known.Name == clip.Name);
        m_clips.Add(clip);
    }

    /// <summary>Plays a clip from its beginning. False when there is no such clip.</summary>
    public bool Play(string name)
    {
        if (m_clips.Find(clip => clip.Name == name) is not { } found)
            return false;
        Rest();
        (Current, IsPlaying, m_start) = (found, true, World.Clock.Time);
        Show(0);
        return true;
    }

    public void Stop()
    {
        if (Current is null)
            return;
        (Current, IsPlaying) = (null, false);
        Rest();
    }

    /// <summary>Shows the objects as they are so many seconds after the beginning of the current clip, until the next frame.</summary>
    public void ShowAt(float time)
    {
        if (Current is not null)
            Show(time);
    }

    protected override void OnFrame()
    {
        if (!IsPlaying || Current is not { } clip)
            return;
        double time = World.Clock.Time - m_start;
        if (Loops && clip.Length > 0)
            time %= clip.Length;
        else
            IsPlaying = time < clip.Length;
        Show((float)Math.Min(time, clip.Length));
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (AnimationPlayer)source;
        m_clips.AddRange(original.m_clips);
        m_nodes = Array.ConvertAll(original.m_nodes, node => copies.Of(node));
        m_rest = original.m_rest;
        (Loops, Current, IsPlaying, m_start) = (original.Loops, original.Current, original.IsPlaying, original.m_start);
    }

    private void Rest()
    {
        for (int i = 0; i < m_nodes.Length; i++)
            if (m_nodes[i].IsAlive())
                m_rest[i].ApplyTo(m_nodes[i]);
    }

    private void Show(float time)
    {
        foreach (AnimationTrack track in Current!.Tracks)
        {
            if (track.Node >= m_nodes.Length || !m_nodes[track.Node].IsAlive())
                continue;
            if (m_values.Length < track.Width)
                m_values = new float[track.Width];
            Span<float> values = m_values.AsSpan(0, track.Width);
            track.Sample(time, values);
            Apply(m_nodes[track.Node], track.Target, values);
        }
    }

    private static void Apply(SceneObject node, TrackTarget target, ReadOnlySpan<float> values)
    {
        switch (target)
        {
            case TrackTarget.Position: node.Transform.LocalPosition = new Vector3(values); break;
            case TrackTarget.Rotation: node.Transform.LocalRotation = AnimationTrack.Turn(values); break;
            case TrackTarget.Scale: node.Transform.LocalScale = new Vector3(values); break;
            case TrackTarget.Morphs when node.Get<SurfaceRenderer>() is { } renderer:
                if (renderer.MorphWeights.Length != values.Length)
                    renderer.MorphWeights = new float[values.Length];
                values.CopyTo(renderer.MorphWeights);
                break;
        }
    }

    private readonly struct RestPose(SceneObject node)
    {
        private readonly Vector3 m_position = node.Transform.LocalPosition, m_scale = node.Transform.LocalScale;
        private readonly Quaternion m_rotation = node.Transform.LocalRotation;
        private readonly float[] m_morphs = [.. node.Get<SurfaceRenderer>()?.MorphWeights ?? []];

        internal void ApplyTo(SceneObject node)
        {
            node.Transform.SetLocalPose(m_position, m_rotation);
            node.Transform.LocalScale = m_scale;
            if (node.Get<SurfaceRenderer>() is { } renderer)
                renderer.MorphWeights = [.. m_morphs];
        }
    }
}
