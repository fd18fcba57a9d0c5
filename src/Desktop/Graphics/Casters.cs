using System.Runtime.InteropServices;

namespace Desktop.Graphics;

/// <summary>
/// What casts shadows, parted into what moves and what rests. Shadows of what rests are drawn once and kept for as long as
/// all of it is there and as it was.
/// </summary>
internal sealed class Casters
{
    /// <summary>Whatever stops for a moment only would have all the others drawn anew when it goes on.</summary>
    private const int k_picturesToRest = 30;

    private const int k_picturesBetweenSweeps = 500;

    /// <summary>What may look different though its place and mesh are the same.</summary>
    private const int k_restless = Pipeline.k_skinned | Pipeline.k_morphed | Pipeline.k_cutOut;

    private readonly List<Caster> m_all = [];
    private readonly Dictionary<(Renderer, int Part), Rest> m_rests = [];
    private Matrix4x4 m_toShadow;
    private int m_picture;
    private int m_keptCount;

    internal ReadOnlySpan<Caster> All => CollectionsMarshal.AsSpan(m_all);

    /// <summary>To be drawn for this picture only.</summary>
    internal DrawList Moving { get; } = new();

    /// <summary>To be added to the kept shadows.</summary>
    internal DrawList Resting { get; } = new();

    /// <summary>To be drawn again, because <see cref="StartsAnew"/>.</summary>
    internal DrawList Kept { get; } = new();

    /// <summary>Whether the kept shadows are no longer true.</summary>
    internal bool StartsAnew { get; private set; }

    internal void Add(Renderer renderer, in DrawItem item, float depth) => m_all.Add(new Caster(renderer, item, depth));

    /// <summary>For a picture that will be drawn: parts what was added, and puts the lists in order.</summary>
    /// <param name="keeps">False for a picture that is only made in between, perhaps of other things.</param>
    internal void Part(in Matrix4x4 toShadow, bool keeps)
    {
        StartsAnew = keeps && toShadow != m_toShadow;
        if (keeps)
        {
            m_toShadow = toShadow;
            m_picture++;
        }
        foreach (ref readonly Caster caster in All)
            if (keeps)
                Part(caster.Renderer, caster.Item, caster.Depth);
            else
                Moving.Add(caster.Item, caster.Depth);
        if (keeps)
        {
            StartsAnew |= Kept.Count != m_keptCount;
            m_keptCount = Kept.Count + Resting.Count;
            if (StartsAnew || m_picture % k_picturesBetweenSweeps == 0)
                Sweep();
            if (!StartsAnew)
                Kept.Clear();
        }
        Moving.Sort();
        Resting.Sort();
        Kept.Sort();
    }

    internal void Clear()
    {
        m_all.Clear();
        Moving.Clear();
        Resting.Clear();
        Kept.Clear();
    }

    private void Part(Renderer renderer, in DrawItem item, float depth)
    {
        if ((item.PipelineKey & k_restless) != 0)
        {
            Moving.Add(item, depth);
            return;
        }
        ref Rest rest = ref CollectionsMarshal.GetValueRefOrAddDefault(m_rests, (renderer, item.Part), out _);
        if (!rest.IsOf(item))
            rest = new Rest(item, m_picture);
        rest.LastPicture = m_picture;
        if (rest.IsKept)
            Kept.Add(item, depth);
        else if (m_picture - rest.FirstPicture < k_picturesToRest)
            Moving.Add(item, depth);
        else
        {
            rest.IsKept = true;
            Resting.Add(item, depth);
        }
    }

    private void Sweep()
    {
        foreach (((Renderer, int) caster, Rest rest) in m_rests)
            if (rest.LastPicture != m_picture)
                m_rests.Remove(caster);
    }

    internal readonly struct Caster(Renderer renderer, in DrawItem item, float depth)
    {
        internal readonly Renderer Renderer = renderer;
        internal readonly DrawItem Item = item;
        internal readonly float Depth = depth;
    }

    /// <summary>How a thing has been since a picture.</summary>
    private struct Rest(in DrawItem item, int picture)
    {
        private readonly int m_mesh = item.Mesh!.Id;
        private readonly int m_version = item.Mesh.Version;
        private readonly int m_partCount = item.PartCount;
        private readonly int m_pipelineKey = item.PipelineKey;
        private readonly Matrix4x4 m_toWorld = item.ToWorld;

        internal int FirstPicture { get; } = picture;
        internal int LastPicture { get; set; }
        internal bool IsKept { get; set; }

        internal readonly bool IsOf(in DrawItem item) =>
            m_mesh == item.Mesh!.Id && m_version == item.Mesh.Version && m_partCount == item.PartCount && m_pipelineKey == item.PipelineKey && m_toWorld == item.ToWorld;
    }
}
