using Platform.Audio;
using static Desktop.Sound.OpenAl;

namespace Desktop.Sound;

/// <summary>Lets the mixer play what plays in a world, as heard from its camera.</summary>
public sealed unsafe class WorldSound
{
    /// <summary>More at once can't be told apart, and each costs time.</summary>
    private const int k_mostVoices = 32;

    private const float k_silent = 0.001f;

    private readonly ClipBuffers m_buffers = new();
    private readonly List<Voice> m_busy = [];
    private readonly Stack<Voice> m_free = new();

    public WorldSound()
    {
        for (int i = 0; i < k_mostVoices; i++)
            m_free.Push(new Voice());
    }

    public bool HasVoices => m_busy.Count > 0;

    /// <summary>Something that sounds will soon sound otherwise, or end.</summary>
    public bool IsChanging => !m_busy.TrueForAll(static voice => voice.IsSteady);

    /// <summary>Brings the voices up to date after each step of the world.</summary>
    public void Update(World world)
    {
        if (world.Find<Camera>() is not { } camera)
            return;
        var ear = new Pose(camera.Transform.Position, camera.Transform.Rotation);
        PlaceListener(ear);
        EndFinished();
        foreach (AudioSource source in world.Sounds.Sources)
            if (source.IsPlaying && IsHeard(source) && !HasVoice(source) && m_free.TryPop(out Voice? voice))
            {
                voice.Begin(source);
                m_busy.Add(voice);
            }
        foreach (Voice voice in m_busy)
            voice.Update(m_buffers, ear, world.Clock.FrameDelta);
    }

    private void EndFinished()
    {
        for (int i = m_busy.Count - 1; i >= 0; i--)
        {
            if (m_busy[i].Owner is { } owner && owner.IsAlive() && IsHeard(owner) && (owner.IsPlaying || m_busy[i].IsRingingOut))
                continue;
            m_busy[i].End();
            m_free.Push(m_busy[i]);
            m_busy.RemoveAt(i);
        }
    }

    /// <summary>What is silent leaves its voice to others. Films keep theirs, whose pictures follow the sound.</summary>
    private static bool IsHeard(AudioSource source) => source.Volume > k_silent || source.Stream is not null;

    private bool HasVoice(AudioSource source)
    {
        foreach (Voice voice in m_busy)
            if (voice.Owner == source)
                return true;
        return false;
    }

    private static void PlaceListener(Pose ear)
    {
        SetListener(k_position, ear.Position.X, ear.Position.Y, -ear.Position.Z);
        (Vector3 forward, Vector3 up) = (ear.Forward, ear.Up);
        float* turn = stackalloc[] { forward.X, forward.Y, -forward.Z, up.X, up.Y, -up.Z };
        SetListener(k_orientation, turn);
    }
}
