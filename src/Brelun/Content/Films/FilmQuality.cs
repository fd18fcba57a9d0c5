/*
 * Lends a device's configuration a limit for film quality, kept as the number bestFilmStep and
 * cast to and from YoutubeQuality.
 */
using static Brelun.Content.YoutubePlayerModel;

namespace Brelun.Content;

public static class FilmQuality
{
    extension(DeviceConfiguration device)
    {
        /// <summary>Better films are played in this quality.</summary>
        public YoutubeQuality maximumVideoQuality
        {
            get => (YoutubeQuality)device.bestFilmStep;
            set => device.bestFilmStep = (int)value;
        }
    }
}
