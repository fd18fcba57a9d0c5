namespace Brelun.UI;

/// <summary>
/// Pictures of things and rooms that come with the program, which takes them itself. Builds that ship nothing have none.
/// </summary>
public sealed class Photos
{
    private const int k_longestSide = 1024;

    private readonly Dictionary<string, Material?> m_materials = [];

    /// <summary>Of something from the catalogue, cut out.</summary>
    public static string NameOf(ItemType type, int id) => $"{type}/{id}";

    /// <summary>Shows the picture as it is.</summary>
    public Material? Find(string name)
    {
        if (m_materials.TryGetValue(name, out Material? known))
            return known;
        Texture? photo = World.Current.Shipped.Find($"photos/{name}.png") is { } file ? PictureFile.LoadPhoto(File.ReadAllBytes(file), k_longestSide) : null;
        return m_materials[name] = photo is null ? null : new Material(Shading.Unlit, Colour.White) { Texture = photo, IsTransparent = true };
    }
}
