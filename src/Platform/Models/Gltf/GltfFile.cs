using System.Buffers.Binary;
using System.Text.Json;
using Platform.Storage;
using SharpGLTF.Schema2;
using SharpGLTF.Validation;

namespace Platform.Models.Gltf;

/// <summary>A glTF file, text or binary, with the files beside it. Models come from strangers: they may reach no others.</summary>
internal sealed class GltfFile
{
    private const int k_bytesPerObject = 500, k_headOfBinary = 12;

    private readonly I_FileLayer m_files;
    private readonly string m_folder, m_root;
    private readonly List<I_PackedPart> m_packed = [];
    private long m_size;

    /// <summary>Bytes for what is packed in the files.</summary>
    private long m_unpacked;

    private GltfFile(I_FileLayer files, string path, string? root)
    {
        m_files = files;
        m_folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
        m_root = root is null ? m_folder : Path.GetFullPath(root);
        byte[] file = files.Read(path);
        if (file.AsSpan().StartsWith("glTF"u8) && (file.Length < k_headOfBinary || BinaryPrimitives.ReadUInt32LittleEndian(file.AsSpan(8)) > file.Length))
            throw new ModelException("The end of its file is missing") { IsDamaged = true };
        if (file.AsSpan().StartsWith("glTF\u0001"u8))
            throw new ModelException(GltfText.k_tooOld);
        m_size = file.Length;
        ReadContext context = ReadContext.Create(ReadSideFile);
        // Strict reading refuses too many models that can be shown. What matters is checked where it is used.
        context.Validation = ValidationMode.Skip;
        context.JsonPreprocessor = PrepareText;
        try
        {
            Root = context.ReadSchema2(new MemoryStream(file));
        }
        catch (LinkException e)
        {
            throw new ModelException($"The model needs what is not supported: {e.Message}");
        }
        Allowance = new Allowance(m_size);
        Parallel.ForEach(m_packed, packed => packed.Unpack(Root));
    }

    internal ModelRoot Root { get; }
    internal Allowance Allowance { get; }

    /// <summary>The first picture that should lie beside the file.</summary>
    internal string? Missing { get; private set; }

    /// <summary>What couldn't be unpacked.</summary>
    internal IEnumerable<string> Flaws => m_packed.Select(static part => part.Flaw).OfType<string>().Distinct();

    internal static GltfFile Read(I_FileLayer files, string path, string? root) => new(files, path, root);

    private ArraySegment<byte> ReadSideFile(string address)
    {
        if (PackedNumbers.SizeOfEmpty(address) is { } size)
        {
            new Allowance(m_size).Take(m_unpacked += size, 1);
            return new byte[size];
        }
        string path = Path.GetFullPath(Path.Combine(m_folder, Uri.UnescapeDataString(address).Replace('\\', '/')));
        if (!path.StartsWith(m_root + Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new ModelException("The model asks for a file outside of its own folder");
        if (!m_files.FileExists(path))
        {
            Missing ??= Path.GetFileName(path);
            Log.Warning($"The model lacks its file {Path.GetFileName(path)}");
            // A model without one of its pictures can still be seen.
            return path.EndsWith(".bin", StringComparison.OrdinalIgnoreCase) ? throw new ModelException(PackedModel.TellMissing(path)) : default;
        }
        byte[] content = m_files.Read(path);
        m_size += content.Length;
        return content;
    }

    /// <summary>Makes the text ready to be read, unless it would take too much memory: two letters can stand for an object of hundreds of bytes.</summary>
    private string PrepareText(string json)
    {
        new Allowance(json.Length).Take(json.AsSpan().Count('{'), k_bytesPerObject);
        try
        {
            return GltfText.Prepare(json, m_packed);
        }
        catch (JsonException e)
        {
            throw new ModelException("Its description can't be read", e) { IsDamaged = true };
        }
    }
}
