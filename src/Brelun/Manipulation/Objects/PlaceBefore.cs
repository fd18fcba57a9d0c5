namespace Brelun.Manipulation;

/// <summary>Where a thing stood, and how large it was, before a step in which the whole scene changed.</summary>
internal readonly record struct PlaceBefore(int Step, Vector3 Position, Quaternion Rotation, float Scale)
{
    private const int k_numbers = 9;

    /// <summary>The unit in which places are shared and saved.</summary>
    private const double k_unit = 1e-6;

    internal static int[] Write(PlaceBefore[] places) => [.. places.SelectMany(static place => (int[])
    [
        place.Step, ToUnits(place.Position.X), ToUnits(place.Position.Y), ToUnits(place.Position.Z),
        ToUnits(place.Rotation.X), ToUnits(place.Rotation.Y), ToUnits(place.Rotation.Z), ToUnits(place.Rotation.W), ToUnits(place.Scale),
    ])];

    /// <summary>Reads places that come from a peer or a file.</summary>
    internal static PlaceBefore[] Read(int[] numbers) =>
        [.. numbers.Chunk(k_numbers).Where(static place => place.Length == k_numbers && place[^1] > 0).Take(SceneSpread.k_mostSteps).Select(static place =>
        {
            float[] n = Array.ConvertAll(place, static number => (float)(number * k_unit));
            return new PlaceBefore(place[0], new Vector3(n[1], n[2], n[3]), new Quaternion(n[4], n[5], n[6], n[7]).Sane(), n[8]);
        })];

    private static int ToUnits(float number) => (int)Math.Clamp(Math.Round(number / k_unit), -int.MaxValue, int.MaxValue);
}
