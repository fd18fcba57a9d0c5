using System.Runtime.InteropServices;
using Parallel = Jitter2.Parallelization.Parallel;

namespace Platform.Physics;

/// <summary>Bodies write their poses into the scene. What they carry moves along, which the solver knows.</summary>
public sealed partial class PhysicsSpace
{
    /// <summary>
    /// Parts into which all bodies are cut for the threads: more than there are of these, because some toys take longer
    /// than others.
    /// </summary>
    private const int k_slices = 32;

    /// <summary>With fewer that move, waking the threads takes longer than showing them.</summary>
    private const int k_movingForThreads = 400;

    private readonly Slice[] m_slices = [.. Enumerable.Range(0, k_slices).Select(_ => new Slice())];
    private readonly Action<Parallel.Batch> m_endSlices;
    private readonly Action<Parallel.Batch> m_showSlices;
    private Action<RigidBody, List<Collider>> m_show = null!;
    private float m_fraction;

    /// <summary>Puts true poses back into the transforms of interpolated bodies, before the hooks of a step.</summary>
    internal void BeginStep() => Show(static (body, moved) => body.ShowTruePose(moved));

    /// <summary>Shows interpolated bodies between their last two steps.</summary>
    internal void Interpolate(float fraction)
    {
        m_fraction = fraction;
        Show(static (body, moved) => body.ShowBetween(body.Space.m_fraction, moved));
    }

    /// <summary>Shows where the step has brought the bodies. Whoever hasn't come anywhere is left alone until the next step: in a heap most haven't.</summary>
    private void ShowPoses()
    {
        Share(k_slices, m_endSlices);
        foreach (Slice slice in m_slices)
        {
            foreach (RigidBody body in slice.Later)
            {
                body.StayInWorld();
                if (body.EndStep())
                    slice.Moving.Add(body);
            }
            slice.Later.Clear();
        }
        Show(static (body, moved) => body.ShowPose(moved));
        foreach (RigidBody body in m_bodies)
            body.ShowAgainIfMoved();
        foreach (Slice slice in m_slices)
            foreach (RigidBody body in slice.Moving)
            {
                body.FitBoxes();
                body.StirContacts();
                body.TellStirred();
            }
    }

    /// <summary>Shows the bodies that moved in the last step, each in the given way.</summary>
    private void Show(Action<RigidBody, List<Collider>> show)
    {
        m_show = show;
        int moving = 0;
        foreach (Slice slice in m_slices)
        {
            moving += slice.Moving.Count;
            // What they hang on together must not be worked out by several threads, and they join it here.
            foreach (RigidBody body in slice.Moving)
                _ = body.Transform.Stamp;
        }
        if (moving > k_movingForThreads)
            Share(k_slices, m_showSlices);
        else
            ShowSlices(new Parallel.Batch(0, k_slices));
        LetThreadsRest();
        foreach (Slice slice in m_slices)
        {
            foreach (RigidBody body in slice.Later)
                show(body, slice.Moved);
            slice.Later.Clear();
        }
        // In the order of the bodies, whatever the threads did.
        foreach (Slice slice in m_slices)
        {
            foreach (Collider collider in slice.Moved)
                NoteStale(collider);
            slice.Moved.Clear();
        }
    }

    private void EndSlices(Parallel.Batch batch)
    {
        for (int number = batch.Start; number < batch.End; number++)
        {
            Slice slice = m_slices[number];
            slice.Moving.Clear();
            foreach (RigidBody body in BodiesIn(number))
                if (body.IsLost)
                    slice.Later.Add(body);
                else if (body.EndStep())
                    slice.Moving.Add(body);
        }
    }

    private void ShowSlices(Parallel.Batch batch)
    {
        for (int number = batch.Start; number < batch.End; number++)
        {
            Slice slice = m_slices[number];
            foreach (RigidBody body in slice.Moving)
                if (body.Solid is null)
                    continue;
                else if (body.IsBelowAnother)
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
        /// <summary>Bodies that came somewhere else in the last step.</summary>
        internal List<RigidBody> Moving { get; } = [];

        /// <summary>Colliders that the tree has to be told of.</summary>
        internal List<Collider> Moved { get; } = [];

        /// <summary>Bodies that have to do with others: they come afterwards, in their order.</summary>
        internal List<RigidBody> Later { get; } = [];

        /// <summary>Colliders on bodies that don't sleep.</summary>
        internal int Awake { get; set; }
    }
}
