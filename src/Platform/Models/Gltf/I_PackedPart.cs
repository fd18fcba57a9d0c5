using SharpGLTF.Schema2;

namespace Platform.Models.Gltf;

/// <summary>Numbers of a model that can only be read once they are unpacked.</summary>
internal interface I_PackedPart
{
    /// <summary>What of it is lost, in words for the model's user; known once it is unpacked.</summary>
    string? Flaw => null;

    /// <exception cref="ModelException">It is damaged, or what unpacks it is missing.</exception>
    void Unpack(ModelRoot root);
}
