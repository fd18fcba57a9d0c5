using System.Runtime.InteropServices;

namespace Platform.Models;

/// <summary>
/// The Debian package meshoptimizer, which <c>./run</c> installs. It trusts whoever calls it: check all counts before. Where it is
/// missing the calls end in a <see cref="DllNotFoundException"/>.
/// </summary>
internal static partial class MeshOptimizer
{
    private const string k_library = "libmeshoptimizer.so.2d";

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeVertexBuffer")]
    internal static partial int DecodeVertices(Span<byte> target, nuint count, nuint stride, ReadOnlySpan<byte> source, nuint length);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeIndexBuffer")]
    internal static partial int DecodeTriangles(Span<byte> target, nuint count, nuint stride, ReadOnlySpan<byte> source, nuint length);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeIndexSequence")]
    internal static partial int DecodeIndices(Span<byte> target, nuint count, nuint stride, ReadOnlySpan<byte> source, nuint length);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeFilterOct")]
    internal static partial void RestoreDirections(Span<byte> numbers, nuint count, nuint stride);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeFilterQuat")]
    internal static partial void RestoreTurns(Span<byte> numbers, nuint count, nuint stride);

    [LibraryImport(k_library, EntryPoint = "meshopt_decodeFilterExp")]
    internal static partial void RestoreFloats(Span<byte> numbers, nuint count, nuint stride);

    /// <summary>Leaves out what changes the shape least.</summary>
    /// <param name="target">With room for all corners that there are.</param>
    /// <param name="mostError">Part of the mesh's size.</param>
    /// <returns>How many corners are left.</returns>
    [LibraryImport(k_library, EntryPoint = "meshopt_simplify")]
    internal static partial nuint Simplify(Span<int> target, ReadOnlySpan<int> corners, nuint cornerCount, ReadOnlySpan<float> vertices, nuint vertexCount,
        nuint stride, nuint wanted, float mostError, uint options, out float error);

    /// <summary>What an error of 1 means in the mesh's own frame.</summary>
    [LibraryImport(k_library, EntryPoint = "meshopt_simplifyScale")]
    internal static partial float SizeOf(ReadOnlySpan<float> vertices, nuint count, nuint stride);
}
