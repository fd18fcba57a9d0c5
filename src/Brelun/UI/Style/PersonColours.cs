namespace Brelun.UI;

/// <summary>Everybody in a room has a colour of their own.</summary>
internal static class PersonColours
{
    internal static readonly Colour s_face = Colour.Hex("#F5EAD6"), s_eyes = Colour.Hex("#3D3848");

    /// <summary>The colours of people by the seat that they have in the room.</summary>
    internal static readonly Colour[] s_flat = Array.ConvertAll(
        ["#D9604C", "#2F9C93", "#EBBE4A", "#E58FA6", "#6FA857", "#EE8F42", "#B0487E", "#6FB9DC", "#93623F", "#DCD5DE"], Colour.Hex);
}
