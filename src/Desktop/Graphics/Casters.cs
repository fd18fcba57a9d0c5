using System.Runtime.InteropServices;

namespace Desktop.Graphics;

/// <summary>
/// What casts shadows, parted into what moves and what rests. Shadows of what rests are drawn once and kept for as long as
/// all of it is there and as it was.
/// </summary>
internal sealed class Casters
{
    /// <summary>Pictures after which a thing that stopped counts as resting: if it went on, all the others would have to be drawn anew.</summary>
    private const int k_picturesToRest = 30;

    /// <summary>Where in the drawing order things stand that both parts of the map need, and those that only the near one needs.</summary>
    internal const int k_inBoth = 0, k_inNear = 1;

    /// <summary>What may look different though its place and mesh are the same.</summary>
    private const int k_restless = Pipeline.k_skinned | Pipeline.k_morphed | Pipeline.k_cutOut;

    private readonly List<Caster> m_all = [];
    private readonly Dictionary<(Renderer, int Part), Rest> m_rests = [];
    private SunView m_sun;
    private int m_picture;

    /// <summary>Whether the map shows what another camera's picture needed.</summary>
    private bool m_isMapForeign;

    internal ReadOnlySpan<Caster> All => CollectionsMarshal.AsSpan(m_all);

    /// <summary>What is drawn for this picture only.</summary>
    internal DrawList Moving { get; } = new();

    /// <summary>What is added to the kept shadows.</summary>
    internal DrawList Resting { get; } = new();

    /// <summary>What is drawn again, because <see cref="StartsAnew"/>.</summary>
    internal DrawList Kept { get; } = new();

    /// <summary>Whether kept shadows are no longer true, so that all of them are drawn again.</summary>
    internal bool StartsAnew { get; private set; }

    /// <summary>Whether the last picture's shadows are worth nothing.</summary>
    internal bool IsForgotten { get; private set; }

    /// <summary>Where shadows differ from the last picture's.</summary>
    internal ShadowTiles Changed { get; } = new();

    internal void Add(Renderer renderer, in DrawItem item, float depth, Bounds box) => m_all.Add(new Caster(renderer, item, depth, box));

    /// <summary>Gets ready for a picture that will be drawn: parts what was added, and puts the lists in order.</summary>
    /// <param name="keeps">False for a picture that is only made in between, perhaps of other things.</param>
    internal void Part(in SunView sun, bool keeps)
    {
        Changed.Clear();
        IsForgotten = !keeps || m_isMapForeign || sun.Far != m_sun.Far || sun.Near != m_sun.Near;
        StartsAnew = keeps && (sun.Far != m_sun.Far || sun.Near != m_sun.Near);
        m_isMapForeign = !keeps;
        if (keeps)
            PartKept(sun);
        else
            foreach (ref readonly Caster caster in All)
                Moving.Add(caster.Item, caster.Depth, OrderOf(sun, caster.Box));
        if (IsForgotten)
            foreach (ref readonly Caster caster in All)
                MarkChanged(sun, caster.Box);
        Changed.Gather();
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

    private void PartKept(in SunView sun)
    {
        m_sun = sun;
        m_picture++;
        foreach (ref readonly Caster caster in All)
            Part(caster);
        foreach (((Renderer, int) caster, Rest rest) in m_rests)
            if (rest.LastPicture != m_picture)
            {
                Forget(rest);
                m_rests.Remove(caster);
            }
        if (!StartsAnew)
            Kept.Clear();
    }

    private void Part(in Caster caster)
    {
        DrawItem item = caster.Item;
        ref Rest rest = ref CollectionsMarshal.GetValueRefOrAddDefault(m_rests, (caster.Renderer, item.Part), out bool isKnown);
        if (!isKnown || (item.PipelineKey & k_restless) != 0 || !rest.IsOf(item))
        {
            if (isKnown)
                Forget(rest);
            rest = new Rest(item, m_picture, caster.Box);
            MarkChanged(m_sun, caster.Box);
        }
        rest.LastPicture = m_picture;
        int order = OrderOf(m_sun, caster.Box);
        if (rest.IsKept)
            Kept.Add(item, caster.Depth, order);
        else if (m_picture - rest.FirstPicture < k_picturesToRest)
            Moving.Add(item, caster.Depth, order);
        else
        {
            rest.IsKept = true;
            Resting.Add(item, caster.Depth, order);
        }
    }

    private void Forget(in Rest rest)
    {
        StartsAnew |= rest.IsKept;
        MarkChanged(m_sun, rest.Box);
    }

    private void MarkChanged(in SunView sun, Bounds box)
    {
        Changed.Add(ShadowMap.s_near, box.Transformed(sun.Near));
        if (OrderOf(sun, box) == k_inBoth)
            Changed.Add(ShadowMap.s_far, box.Transformed(sun.Far));
    }

    private static int OrderOf(in SunView sun, Bounds box) => sun.IsWellWithinNear(box) ? k_inNear : k_inBoth;

    internal readonly struct Caster(Renderer renderer, in DrawItem item, float depth, Bounds box)
    {
        internal readonly Renderer Renderer = renderer;
        internal readonly DrawItem Item = item;
        internal readonly float Depth = depth;
        internal readonly Bounds Box = box;
    }

    /// <summary>How a thing has been since a picture.</summary>
    private struct Rest(in DrawItem item, int picture, Bounds box)
    {
        private readonly int m_mesh = item.Mesh!.Id;
        private readonly int m_version = item.Mesh.Version;
        private readonly int m_partCount = item.PartCount;
        private readonly int m_pipelineKey = item.PipelineKey;
        private readonly Matrix4x4 m_toWorld = item.ToWorld;

        internal Bounds Box { get; } = box;
        internal int FirstPicture { get; } = picture;
        internal int LastPicture { get; set; }
        internal bool IsKept { get; set; }

        internal readonly bool IsOf(in DrawItem item) =>
            m_mesh == item.Mesh!.Id && m_version == item.Mesh.Version && m_partCount == item.PartCount && m_pipelineKey == item.PipelineKey && m_toWorld == item.ToWorld;
    }
}
