/*
 * Turns the animations of a glTF model into clips of tracks, one track for each channel that can
 * be used. Read goes through the channels, ReadTrack picks the sampler and the change of axes by
 * what the channel moves, and the inner Read collects and checks its keys. A channel that fails
 * costs only its own track and clears the flag that is returned with the clips. A ModelException,
 * such as the allowance throws, ends the whole reading instead.
 */
using Platform.Animation;
using SharpGLTF.Schema2;

namespace Platform.Models.Gltf;

internal static class GltfAnimationReader
{
    /// <summary>Reads all motions of a model, which is shown all the same when something in it can't move.</summary>
    /// <param name="numberOf">The number of a file's node in our model, or -1.</param>
    internal static (AnimationClip[] Clips, bool AreWhole) Read(ModelRoot root, Func<Node, int> numberOf, Allowance allowance)
    {
        var clips = new List<AnimationClip>();
        bool areWhole = true;
        foreach (SharpGLTF.Schema2.Animation source in root.LogicalAnimations)
        {
            // Null means that there is nothing to move; only a failure makes the model count as
            // not whole.
            AnimationTrack[] tracks = [.. source.Channels.Select(TryReadTrack).OfType<AnimationTrack>()];
            if (tracks.Length > 0)
                clips.Add(new AnimationClip(FreeName(source.Name, clips), tracks));
        }
        return ([.. clips], areWhole);

        AnimationTrack? TryReadTrack(AnimationChannel channel)
        {
            try
            {
                return ReadTrack(channel, numberOf, allowance);
            }
            catch (Exception e) when (e is not ModelException)
            {
                Log.Warning($"A part of the model stands still, because its animation can't be read: {e.Message}");
                areWhole = false;
                return null;
            }
        }
    }

    private static string FreeName(string? wanted, List<AnimationClip> taken)
    {
        // Three clips called Walk become Walk, Walk 2 and Walk 3.
        string first = string.IsNullOrEmpty(wanted) ? "Animation" : wanted, name = first;
        for (int i = 2; taken.Exists(clip => clip.Name == name); i++)
            name = $"{first} {i}";
        return name;
    }

    /// <summary>Reads a part's motion. Null for what can't be moved here.</summary>
    private static AnimationTrack? ReadTrack(AnimationChannel channel, Func<Node, int> numberOf, Allowance allowance)
    {
        if (channel.TargetNode is not { } target || numberOf(target) is not (>= 0 and var node))
            return null;
        // The model is mirrored along x: places change the sign of x, rotations that of y and z,
        // and scales stay as they are. This has to agree with how the corners of triangles are
        // turned round.
        return channel.TargetNodePath switch
        {
            PropertyPath.translation => Read(channel.GetTranslationSampler(), TrackTarget.Position, static v => [-v.X, v.Y, v.Z]),
            PropertyPath.rotation => Read(channel.GetRotationSampler(), TrackTarget.Rotation, static q => [q.X, -q.Y, -q.Z, q.W]),
            PropertyPath.scale => Read(channel.GetScaleSampler(), TrackTarget.Scale, static v => [v.X, v.Y, v.Z]),
            PropertyPath.weights => Read(channel.GetMorphSampler(), TrackTarget.Morphs, static weights => weights),
            _ => null,
        };

        AnimationTrack? Read<T>(IAnimationSampler<T> sampler, TrackTarget kind, Func<T, float[]> toNumbers)
        {
            var times = new List<float>();
            var values = new List<float>();
            Interpolation interpolation = sampler.InterpolationMode switch
            {
                AnimationInterpolationMode.STEP => Interpolation.Steps,
                AnimationInterpolationMode.CUBICSPLINE => Interpolation.Curves,
                _ => Interpolation.Lines,
            };
            // A key of a curve holds three sets of numbers, kept in the order arriving, value,
            // leaving.
            if (interpolation == Interpolation.Curves)
                foreach ((float time, (T arriving, T value, T leaving)) in sampler.GetCubicKeys())
                    Add(time, [.. toNumbers(arriving), .. toNumbers(value), .. toNumbers(leaving)]);
            else
                foreach ((float time, T value) in sampler.GetLinearKeys())
                    Add(time, toNumbers(value));
            // Numbers per key and set: five keys of a curved rotation give 60 values, and 60 / 5 /
            // 3 = 4. It is 0 without keys or when the keys are empty, and then there is no track.
            int width = times.Count == 0 ? 0 : values.Count / times.Count / (interpolation == Interpolation.Curves ? 3 : 1);
            if (width == 0)
                return null;
            // Equal times may follow each other. A time that is NaN fails these comparisons too.
            bool isSound = times[0] >= 0 && times.Zip(times.Skip(1)).All(pair => pair.First <= pair.Second) && values.TrueForAll(float.IsFinite);
            // TryReadTrack catches this, so the other tracks of the clip remain.
            return isSound ? new AnimationTrack(node, kind, interpolation, [.. times], [.. values], width)
                : throw new InvalidDataException("its times don't run forward, or its numbers are none");

            void Add(float time, float[] numbers)
            {
                // Counted before the lists grow, with one more for the time: a curved rotation
                // takes 13 floats a key.
                allowance.Take(numbers.Length + 1, sizeof(float));
                times.Add(time);
                values.AddRange(numbers);
            }
        }
    }
}
