/*
 * Checks the announced sizes, lets the native meshopt library decode into the target, and then
 * undoes the filter in place if the numbers belong to vertices. Any failure reaches the caller as
 * a ModelException.
 */
namespace Platform.Models.Gltf;

/// <summary>Unpacks numbers of a mesh.</summary>
/// <param name="mode">What they are.</param>
/// <param name="filter">What was done to them before they were packed.</param>
/// <param name="count">Of vertices or corners.</param>
/// <param name="stride">Bytes of each.</param>
internal sealed class MeshUnpacker(string mode, string filter, int count, int stride)
{
    private const int k_widest = 256;

    /// <exception cref="ModelException">It is damaged, or the package is missing.</exception>
    internal void Unpack(ReadOnlySpan<byte> source, Span<byte> target)
    {
        // The native code writes count times stride bytes, so this must fit before it is called.
        // The product is taken as long because 20,000,000 times 256 overflows an int. An unknown
        // mode is judged like indices here and then fails in Decode with -1.
        bool isVertices = mode == "ATTRIBUTES", isSound = count > 0 && (long)count * stride <= target.Length
            && (isVertices ? stride % 4 == 0 && stride is > 0 and <= k_widest : stride is 2 or 4 && (mode != "TRIANGLES" || count % 3 == 0));
        try
        {
            if (!isSound || Decode(source, target) != 0)
                throw new ModelException("Its compressed shapes are damaged");
            if (isVertices)
                Restore(target);
        }
        catch (DllNotFoundException)
        {
            // The library is only loaded at the first native call, so its absence shows up here.
            throw new ModelException("It is compressed with meshopt");
        }
    }

    private int Decode(ReadOnlySpan<byte> source, Span<byte> target) => mode switch
    {
        "ATTRIBUTES" => MeshOptimizer.DecodeVertices(target, (nuint)count, (nuint)stride, source, (nuint)source.Length),
        "TRIANGLES" => MeshOptimizer.DecodeTriangles(target, (nuint)count, (nuint)stride, source, (nuint)source.Length),
        "INDICES" => MeshOptimizer.DecodeIndices(target, (nuint)count, (nuint)stride, source, (nuint)source.Length),
        _ => -1,
    };

    private void Restore(Span<byte> numbers)
    {
        // Each filter works on the decoded numbers where they lie. Other names, including none,
        // leave them as decoded.
        if (filter == "OCTAHEDRAL" && stride is 4 or 8)
            MeshOptimizer.RestoreDirections(numbers, (nuint)count, (nuint)stride);
        else if (filter == "QUATERNION" && stride == 8)
            MeshOptimizer.RestoreTurns(numbers, (nuint)count, (nuint)stride);
        else if (filter == "EXPONENTIAL")
            MeshOptimizer.RestoreFloats(numbers, (nuint)count, (nuint)stride);
    }
}
