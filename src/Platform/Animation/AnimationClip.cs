namespace Platform.Animation;

/// <summary>A motion of several objects together. Shared by all players that know it.</summary>
public sealed class AnimationClip(string name, AnimationTrack[] tracks)
{
    public string Name => name;
    public AnimationTrack[] Tracks => tracks;

    /// <summary>Seconds from its beginning to its end.</summary>
    public float Length { get; } = tracks.Select(track => track.Length).DefaultIfEmpty().Max();
}
