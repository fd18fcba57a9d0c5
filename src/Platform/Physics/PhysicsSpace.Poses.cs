using System.Runtime.InteropServices;
using Parallel = Jitter2.Parallelization.Parallel;

namespace Platform.Physics;

/// <summary>Bodies write their poses into the scene. What they carry moves along, which the solver knows.</summary>
public sealed partial class PhysicsSpace
{
    /// <summary>More than there are threads, because some toys take longer than others.</summary>
    private const int k_slices = 32;

    private readonly Slice[] m_slices = [.. Enumerable.Range(0, k_slices).Select(_ => new Slice())];
    private readonly Action<Parallel.Batch> m_showSlices;
    private Action<RigidBody, List<Collider>> m_show = null!;
    private float m_fraction;

    /// <summary>Before the hooks of a step: true poses go back into the transforms of interpolated bodies.</summary>
    internal void BeginStep() => Show(static (body, moved) => body.ShowTruePose(moved));

    /// <summary>Shows interpolated bodies between their last two steps.</summary>
    internal void Interpolate(float fraction)
    {
        m_fraction = fraction;
        // The threads sleep by now: waking them takes as long as this does for a few hundred toys.
        Show(static (body, moved) => body.ShowBetween(body.Space.m_fraction, moved), k_collidersToWakeThreads);
    }

    private void ShowPoses()
    {
        foreach (RigidBody body in m_bodies)
            body.StayInWorld();
        Show(static (body, moved) => body.EndStep(moved));
        foreach (RigidBody body in m_bodies)
            body.ShowAgainIfMoved(m_slices[0].Moved);
        NoteStale();
    }

    private void Show(Action<RigidBody, List<Collider>> show, int least = k_collidersForThreads)
    {
        m_show = show;
        // What they hang on together must not be worked out by several threads, and they join it here.
        foreach (RigidBody body in m_bodies)
            _ = body.Transform.Stamp;
        Share(k_slices, m_showSlices, least);
        LetThreadsRest();
        foreach (Slice slice in m_slices)
        {
            foreach (RigidBody body in slice.Later)
                show(body, slice.Moved);
            slice.Later.Clear();
        }
        NoteStale();
    }

    /// <summary>In the order of the bodies, whatever the threads did.</summary>
    private void NoteStale()
    {
        foreach (Slice slice in m_slices)
        {
            foreach (Collider collider in slice.Moved)
                NoteStale(collider);
            slice.Moved.Clear();
        }
    }

    private void ShowSlices(Parallel.Batch batch)
    {
        for (int number = batch.Start; number < batch.End; number++)
        {
            Slice slice = m_slices[number];
            foreach (RigidBody body in BodiesIn(number))
                if (body.IsBelowAnother)
                    slice.Later.Add(body);
                else
                    m_show(body, slice.Moved);
            slice.Moved.RemoveAll(static collider => collider.Follow());
        }
    }

    private ReadOnlySpan<RigidBody> BodiesIn(int slice) =>
        CollectionsMarshal.AsSpan(m_bodies)[(m_bodies.Count * slice / k_slices)..(m_bodies.Count * (slice + 1) / k_slices)];

    /// <summary>A part of the bodies, which one thread looks after.</summary>
    private sealed class Slice
    {
        /// <summary>Colliders that the tree has to be told of.</summary>
        internal List<Collider> Moved { get; } = [];

        /// <summary>Bodies that have to do with others: they come afterwards, in their order.</summary>
        internal List<RigidBody> Later { get; } = [];

        /// <summary>Colliders on bodies that don't sleep.</summary>
        internal int Awake { get; set; }
    }
}
