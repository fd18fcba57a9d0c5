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
        Show(static (body, moved) => body.ShowBetween(body.Space.m_fraction, moved));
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

    private void Show(Action<RigidBody, List<Collider>> show)
    {
        m_show = show;
        // What they hang on together must not be worked out by several threads.
        foreach (RigidBody body in m_bodies)
            _ = body.Transform.Parent?.Stamp;
        Share(k_slices, m_showSlices);
        foreach (Slice slice in m_slices)
        {
            foreach (RigidBody body in slice.Below)
                show(body, slice.Moved);
            slice.Below.Clear();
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
            for (int i = m_bodies.Count * number / k_slices; i < m_bodies.Count * (number + 1) / k_slices; i++)
                if (m_bodies[i].IsBelowAnother)
                    slice.Below.Add(m_bodies[i]);
                else
                    m_show(m_bodies[i], slice.Moved);
            slice.Moved.RemoveAll(static collider => collider.Follow());
        }
    }

    /// <summary>A part of the bodies, which one thread shows.</summary>
    private sealed class Slice
    {
        /// <summary>Colliders that the tree has to be told of.</summary>
        internal List<Collider> Moved { get; } = [];

        /// <summary>Bodies that another one carries along: they have to wait for it.</summary>
        internal List<RigidBody> Below { get; } = [];
    }
}
