using SharpGLTF.Schema2;

namespace Platform.Models.Gltf;

/// <summary>Numbers of a model that can only be read once they are unpacked.</summary>
internal interface I_PackedPart
{
    /// <exception cref="ModelException">It is damaged, or what unpacks it is missing.</exception>
    void Unpack(ModelRoot root);
}
