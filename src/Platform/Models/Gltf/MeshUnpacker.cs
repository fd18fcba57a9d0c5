using System.Runtime.InteropServices;

namespace Platform.Models.Gltf;

/// <summary>Unpacks numbers of a mesh by meshoptimizer, a Debian package that <c>./run</c> installs.</summary>
/// <param name="mode">What they are.</param>
/// <param name="filter">What was done to them before they were packed.</param>
/// <param name="count">Of vertices or corners.</param>
/// <param name="stride">Bytes of each.</param>
internal sealed partial class MeshUnpacker(string mode, string filter, int count, int stride)
{
    private const string k_library = "libmeshoptimizer.so.0.18";
    private const int k_widest = 256;

    /// <exception cref="ModelException">It is damaged, or the package is missing.</exception>
    internal void Unpack(ReadOnlySpan<byte> source, Span<byte> target)
    {
        // The library trusts whoever calls it.
        bool isVertices = mode == "ATTRIBUTES", isSound = count > 0 && (long)count * stride <= target.Length
            && (isVertices ? stride % 4 == 0 && stride is > 0 and <= k_widest : stride is 2 or 4 && (mode != "TRIANGLES" || count % 3 == 0));
        try
        {
            if (!isSound || Decode(source, target) != 0)
                throw new ModelException("Its compressed shapes are damaged");
            if (isVertices)
                Restore(target);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            throw new ModelException("It is compressed with meshopt");
        }
    }

    private int Decode(ReadOnlySpan<byte> source, Span<byte> target) => mode switch
    {
        "ATTRIBUTES" => DecodeVertices(target, (nuint)count, (nuint)stride, source, (nuint)source.Length),
        "TRIANGLES" => DecodeTriangles(target, (nuint)count, (nuint)stride, source, (nuint)source.Length),
        "INDICES" => DecodeIndices(target, (nuint)count, (nuint)stride, source, (nuint)source.Length),
        _ => -1,
    };

    private void Restore(Span<byte> numbers)
    {
        if (filter == "OCTAHEDRAL" && stride is 4 or 8)
            RestoreDirections(numbers, (nuint)count, (nuint)stride);
        else if (filter == "QUATERNION" && stride == 8)
            RestoreTurns(numbers, (nuint)count, (nuint)stride);
        else if (filter == "EXPONENTIAL")
            RestoreFloats(numbers, (nuint)count, (nuint)stride);
    }

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeVertexBuffer")]
    private static partial int DecodeVertices(Span<byte> target, nuint count, nuint stride, ReadOnlySpan<byte> source, nuint length);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeIndexBuffer")]
    private static partial int DecodeTriangles(Span<byte> target, nuint count, nuint stride, ReadOnlySpan<byte> source, nuint length);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeIndexSequence")]
    private static partial int DecodeIndices(Span<byte> target, nuint count, nuint stride, ReadOnlySpan<byte> source, nuint length);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeFilterOct")]
    private static partial void RestoreDirections(Span<byte> numbers, nuint count, nuint stride);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeFilterQuat")]
    private static partial void RestoreTurns(Span<byte> numbers, nuint count, nuint stride);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeFilterExp")]
    private static partial void RestoreFloats(Span<byte> numbers, nuint count, nuint stride);
}
