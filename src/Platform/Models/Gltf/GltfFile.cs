using Platform.Storage;
using SharpGLTF.Schema2;
using SharpGLTF.Validation;

namespace Platform.Models.Gltf;

/// <summary>A glTF file, text or binary, with the files beside it. Models come from strangers: they may reach no others.</summary>
internal sealed class GltfFile
{
    private const int k_bytesPerObject = 500;

    private readonly I_FileLayer m_files;
    private readonly string m_folder;
    private readonly List<PackedNumbers> m_packed = [];
    private long m_size;

    /// <summary>Bytes for what is packed in the files.</summary>
    private long m_unpacked;

    private GltfFile(I_FileLayer files, string path)
    {
        m_files = files;
        m_folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
        byte[] file = files.Read(path);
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
        foreach (PackedNumbers packed in m_packed)
            packed.Unpack(Root);
    }

    internal ModelRoot Root { get; }
    internal Allowance Allowance { get; }

    internal static GltfFile Read(I_FileLayer files, string path) => new(files, path);

    private ArraySegment<byte> ReadSideFile(string address)
    {
        if (PackedNumbers.SizeOfEmpty(address) is { } size)
        {
            new Allowance(m_size).Take(m_unpacked += size, 1);
            return new byte[size];
        }
        string path = Path.GetFullPath(Path.Combine(m_folder, Uri.UnescapeDataString(address).Replace('\\', '/')));
        if (!path.StartsWith(m_folder + Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new ModelException("The model asks for a file outside of its own folder");
        // A model without one of its pictures can still be seen.
        if (!m_files.FileExists(path))
        {
            Log.Warning($"The model lacks its file {Path.GetFileName(path)}");
            return default;
        }
        byte[] content = m_files.Read(path);
        m_size += content.Length;
        return content;
    }

    /// <summary>Two letters can stand for an object that takes hundreds of bytes.</summary>
    private string PrepareText(string json)
    {
        new Allowance(json.Length).Take(json.AsSpan().Count('{'), k_bytesPerObject);
        return GltfText.Prepare(json, m_packed);
    }
}
