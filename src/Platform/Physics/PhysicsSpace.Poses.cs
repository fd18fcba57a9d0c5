using Parallel = Jitter2.Parallelization.Parallel;

namespace Platform.Physics;

/// <summary>Bodies write their poses into the scene, many of them at once on all processors.</summary>
public sealed partial class PhysicsSpace
{
    /// <summary>More than there are threads, because some toys take longer than others.</summary>
    private const int k_slices = 32;

    private readonly Slice[] m_slices = [.. Enumerable.Range(0, k_slices).Select(_ => new Slice())];
    private readonly Action<Parallel.Batch> m_showSlices;
    private Action<RigidBody, List<Transform>?> m_show = null!;
    private float m_fraction;

    /// <summary>What bodies carry then moves along, which the solver knows.</summary>
    private bool m_isShowing;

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
        m_isShowing = true;
        foreach (RigidBody body in m_bodies)
            body.ShowAgainIfMoved();
        m_isShowing = false;
    }

    private void Show(Action<RigidBody, List<Transform>?> show)
    {
        m_isShowing = true;
        if (m_isBusy)
            ShowAtOnce(show);
        else
            foreach (RigidBody body in m_bodies)
                show(body, null);
        m_isShowing = false;
    }

    /// <summary>Whatever the threads do, listeners hear of it in the order of the bodies.</summary>
    private void ShowAtOnce(Action<RigidBody, List<Transform>?> show)
    {
        // What they hang on together must not be worked out by several threads.
        foreach (RigidBody body in m_bodies)
            _ = body.Transform.Parent?.Stamp;
        m_show = show;
        OnThreads(k_slices, m_showSlices);
        foreach (Slice slice in m_slices)
        {
            foreach (Transform transform in slice.Moved)
                transform.TellMoved();
            slice.Moved.Clear();
        }
        foreach (Slice slice in m_slices)
        {
            foreach (RigidBody body in slice.Below)
                show(body, null);
            slice.Below.Clear();
        }
    }

    private void ShowSlices(Parallel.Batch batch)
    {
        for (int number = batch.Start; number < batch.End; number++)
            for (int i = m_bodies.Count * number / k_slices; i < m_bodies.Count * (number + 1) / k_slices; i++)
                if (m_bodies[i].IsBelowAnother)
                    m_slices[number].Below.Add(m_bodies[i]);
                else
                    m_show(m_bodies[i], m_slices[number].Moved);
    }

    /// <summary>A part of the bodies, which one thread shows.</summary>
    private sealed class Slice
    {
        /// <summary>Their listeners have yet to be told.</summary>
        internal List<Transform> Moved { get; } = [];

        /// <summary>Those carried along by another body: they have to wait for it.</summary>
        internal List<RigidBody> Below { get; } = [];
    }
}
