namespace Platform.Animation;

/// <summary>What a track moves: a place, a turn or a size of an object, or the shares of its mesh's other shapes.</summary>
public enum TrackTarget { Position, Rotation, Scale, Morphs }

public enum Interpolation { Steps, Lines, Curves }

/// <summary>How one property of one object changes with time.</summary>
/// <param name="times">Seconds, never falling.</param>
/// <param name="values">
/// <paramref name="width"/> numbers for each time. Curves have three times as many: how they arrive, the value, how they
/// leave.
/// </param>
public sealed class AnimationTrack(int node, TrackTarget target, Interpolation interpolation, float[] times, float[] values, int width)
{
    /// <summary>Which of the player's objects it moves.</summary>
    public int Node => node;

    public TrackTarget Target => target;
    public int Width => width;
    public float Length => times[^1];
    public float[] Times => times;
    public float[] Values => values;
    public Interpolation Interpolation => interpolation;

    /// <summary>Writes the values at a time. Before the first and after the last they stand still.</summary>
    public void Sample(float time, Span<float> result)
    {
        int next = Array.BinarySearch(times, time);
        next = next < 0 ? ~next : next + 1;
        if (next == 0 || next == times.Length)
        {
            ValueAt(Math.Min(next, times.Length - 1)).CopyTo(result);
            return;
        }
        float span = times[next] - times[next - 1], part = span > 0 ? (time - times[next - 1]) / span : 0;
        if (interpolation == Interpolation.Steps)
            ValueAt(next - 1).CopyTo(result);
        else if (interpolation == Interpolation.Curves)
            SampleCurve(next, span, part, result);
        else if (target == TrackTarget.Rotation)
            Write(Quaternion.Slerp(Turn(ValueAt(next - 1)), Turn(ValueAt(next)), part), result);
        else
            for (int i = 0; i < width; i++)
                result[i] = float.Lerp(ValueAt(next - 1)[i], ValueAt(next)[i], part);
    }

    /// <summary>Moves all places of a track that nobody plays yet.</summary>
    internal void Move(Vector3 by)
    {
        bool isCurved = interpolation == Interpolation.Curves;
        for (int i = isCurved ? width : 0; i < values.Length; i += isCurved ? 3 * width : width)
            (values[i], values[i + 1], values[i + 2]) = (values[i] + by.X, values[i + 1] + by.Y, values[i + 2] + by.Z);
    }

    public static Quaternion Turn(ReadOnlySpan<float> numbers) => new(numbers[0], numbers[1], numbers[2], numbers[3]);

    private void SampleCurve(int next, float span, float t, Span<float> result)
    {
        ReadOnlySpan<float> from = ValueAt(next - 1), to = ValueAt(next), leaving = Numbers(next - 1, 2), arriving = Numbers(next, 0);
        float t2 = t * t, t3 = t2 * t;
        for (int i = 0; i < width; i++)
            result[i] = (2 * t3 - 3 * t2 + 1) * from[i] + (t3 - 2 * t2 + t) * span * leaving[i]
                + (3 * t2 - 2 * t3) * to[i] + (t3 - t2) * span * arriving[i];
    }

    private ReadOnlySpan<float> ValueAt(int key) => interpolation == Interpolation.Curves ? Numbers(key, 1) : values.AsSpan(key * width, width);

    private ReadOnlySpan<float> Numbers(int key, int third) => values.AsSpan((key * 3 + third) * width, width);

    private static void Write(Quaternion turn, Span<float> result) =>
        (result[0], result[1], result[2], result[3]) = (turn.X, turn.Y, turn.Z, turn.W);
}
