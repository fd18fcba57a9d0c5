using SharpGLTF.Schema2;
using Material = Platform.Graphics.Material;
using GltfMaterial = SharpGLTF.Schema2.Material;
using Texture = Platform.Graphics.Texture;

namespace Platform.Models.Gltf;

/// <summary>Makes our material of one in a file.</summary>
internal sealed class GltfSurfaceReader
{
    /// <summary>How much of what is behind it glass lets through: the clearest, and the one with the deepest colour.</summary>
    private const float k_clearestGlass = 0.8f, k_deepestGlass = 0.3f;

    /// <summary>Part of a picture's points on the smooth rims of its holes.</summary>
    private const float k_mostOnRims = 0.03f;

    /// <summary>Taken off the least alpha that shows: what has exactly that much is there, and no less than half a step of 255 lies between.</summary>
    private const float k_underCutoff = 0.001f;

    /// <summary>Detail of metal without a picture. Without any it would mirror as if it were a little round, which suits our own toys only.</summary>
    private static readonly SurfaceDetail s_evenMetal = new();

    private readonly GltfMaterial m_source;
    private readonly GltfPictures m_pictures;

    /// <summary>The channel whose texture points and placement the mesh's first points follow.</summary>
    private readonly MaterialChannel? m_leader;

    private readonly Matrix3x2 m_toLeader = Matrix3x2.Identity;
    private int m_secondPoints = -1;

    private GltfSurfaceReader(GltfMaterial source, GltfPictures pictures)
    {
        (m_source, m_pictures) = (source, pictures);
        string[] order = [IsGlossy ? "Diffuse" : "BaseColor", "Normal", "MetallicRoughness", "Emissive", "Occlusion"];
        m_leader = order.Select(source.FindChannel).FirstOrDefault(channel => channel?.Texture is not null);
        if (m_leader is { } leader)
            m_toLeader = PlacementOf(leader);
    }

    /// <summary>The older description by gloss and mirrored colour, which many models still carry beside the usual one.</summary>
    private bool IsGlossy => m_source.FindChannel("SpecularGlossiness") is not null;

    /// <summary>What has no material is white and neither metal nor smooth.</summary>
    internal static GltfSurface Plain() => new(new Material(Shading.Lit, Colour.White) { Roughness = 1 }, 0, Matrix3x2.Identity, -1);

    internal static GltfSurface Read(GltfMaterial source, GltfPictures pictures) => new GltfSurfaceReader(source, pictures).Read();

    private GltfSurface Read()
    {
        Material material = IsGlossy && !m_source.Unlit ? ReadGlossy() : ReadUsual();
        material.IsDoubleSided = m_source.DoubleSided;
        // Many programs let everything blend that has any hole. Holes alone are better cut: then what is behind stays behind.
        bool isCut = m_source.Alpha == AlphaMode.MASK || m_source.Alpha == AlphaMode.BLEND && material.Colour.A >= 1
            && material.Texture is { } picture && PictureEdges.Find(picture, k_mostOnRims) == PictureEdge.CutOut;
        material.IsTransparent = m_source.Alpha == AlphaMode.BLEND && !isCut;
        material.AlphaCutoff = isCut ? MathF.Max(m_source.AlphaCutoff - k_underCutoff, 0) : 0;
        if (m_source.Alpha == AlphaMode.OPAQUE)
            material.Colour = material.Colour.WithAlpha(1);
        if (m_source.FindChannel("Transmission") is { Texture: null } glass && glass.GetFactor("TransmissionFactor") is > 0 and var clear)
            (material.IsTransparent, material.Colour) = (true, ColourOfGlass(Scalar.Clamp01(clear), material.Colour.A));
        return new GltfSurface(material, m_leader is { } leader ? PointsOf(leader) : 0, m_toLeader, m_secondPoints);
    }

    /// <summary>
    /// The colour with which glass covers what is behind it. Glass takes from the light that comes through, but blending can only cover: the deeper the colour,
    /// the more of it, and with the more of it the less is left of the glass's own brightness.
    /// </summary>
    /// <param name="alpha">Where less than all of it is there, more is seen behind.</param>
    private Colour ColourOfGlass(float clear, float alpha)
    {
        Vector3 light = (m_source.FindChannel("BaseColor")?.Color ?? Vector4.One).AsVector3() * LeftByVolume();
        // Blending knows only the numbers on the screen.
        Vector3 left = Colour.FromLight(new Vector4(light, 1)).ToVector().AsVector3();
        float through = Math.Clamp(MathF.Min(left.X, MathF.Min(left.Y, left.Z)), k_deepestGlass, k_clearestGlass) * clear;
        Vector3 own = Vector3.Clamp((left - new Vector3(through)) / (1 - through), Vector3.Zero, Vector3.One);
        return new Colour(own.X, own.Y, own.Z, (1 - through) * alpha);
    }

    /// <summary>How much of each colour thick glass lets through, which may have its colour inside.</summary>
    private Vector3 LeftByVolume()
    {
        if (m_source.FindChannel("VolumeAttenuation") is not { } inside || m_source.FindChannel("VolumeThickness") is not { } volume)
            return Vector3.One;
        float way = volume.GetFactor("ThicknessFactor") / inside.GetFactor("AttenuationDistance");
        Vector4 left = inside.Color;
        return way > 0 ? new Vector3(MathF.Pow(left.X, way), MathF.Pow(left.Y, way), MathF.Pow(left.Z, way)) : Vector3.One;
    }

    private Material ReadUsual()
    {
        MaterialChannel? colour = m_source.FindChannel("BaseColor"), metal = m_source.FindChannel("MetallicRoughness");
        SurfaceMap? metalMap = m_source.Unlit ? null : MapOf("MetallicRoughness");
        float metallic = Scalar.Clamp01(metal?.GetFactor("MetallicFactor") ?? 1);
        return new Material(m_source.Unlit ? Shading.Unlit : Shading.Lit, Colour.FromLight(colour?.Color ?? Vector4.One))
        {
            Texture = m_pictures.Find(colour?.Texture, HasAlpha),
            Metallic = metallic,
            Roughness = Scalar.Clamp01(metal?.GetFactor("RoughnessFactor") ?? 1),
            Detail = m_source.Unlit ? null : DetailWith(metalMap) ?? (metallic > 0 ? s_evenMetal : null),
        };
    }

    private Material ReadGlossy()
    {
        MaterialChannel? diffuse = m_source.FindChannel("Diffuse"), gloss = m_source.FindChannel("SpecularGlossiness");
        Vector4 scattered = diffuse?.Color ?? Vector4.One;
        var converter = new GlossConverter(
            HasAlpha ? scattered : scattered with { W = 1 },
            gloss?.Parameters.FirstOrDefault(parameter => parameter.Name == "SpecularFactor")?.Value is Vector3 specular ? specular : Vector3.One,
            gloss?.GetFactor("GlossinessFactor") ?? 1);
        Texture? colour = m_pictures.Find(diffuse?.Texture, HasAlpha), mirrored = m_pictures.Find(gloss?.Texture, hasAlpha: true);
        if (colour is null && mirrored is null)
            return converter.Convert(DetailWith(null));
        (Texture converted, Texture metal) = converter.Convert(colour, mirrored);
        return new Material(Shading.Lit, Colour.White)
        {
            Texture = converted,
            Metallic = 1,
            Roughness = 1,
            Detail = DetailWith(new SurfaceMap(metal)),
        };
    }

    private bool HasAlpha => m_source.Alpha != AlphaMode.OPAQUE;

    private SurfaceDetail? DetailWith(SurfaceMap? metal)
    {
        MaterialChannel? emissive = m_source.FindChannel("Emissive");
        Vector4 glow = emissive?.Color ?? default;
        var detail = new SurfaceDetail
        {
            Normals = MapOf("Normal", "NormalScale"),
            Occlusion = MapOf("Occlusion", "OcclusionStrength"),
            Metal = metal,
            GlowMap = MapOf("Emissive"),
            Glow = new Vector3(glow.X, glow.Y, glow.Z) * (emissive?.GetFactor("EmissiveStrength") ?? 1),
        };
        return detail.Glow == default && !detail.Maps.Any() ? null : detail;
    }

    private SurfaceMap? MapOf(string name, string? strength = null)
    {
        if (m_source.FindChannel(name) is not { } channel || m_pictures.Find(channel.Texture, hasAlpha: false) is not { } texture)
            return null;
        (bool isOnSecond, Matrix3x2 placement) = Place(channel);
        return new SurfaceMap(texture)
        {
            Strength = strength is null ? 1 : channel.GetFactor(strength),
            IsOnSecondPoints = isOnSecond,
            Placement = placement,
        };
    }

    /// <summary>
    /// Which texture points a map uses, and where it lies on them. The first points already lie as the colour wants them, so other maps on them go back from
    /// there.
    /// </summary>
    private (bool IsOnSecond, Matrix3x2 Placement) Place(MaterialChannel channel)
    {
        int points = PointsOf(channel);
        Matrix3x2 placement = PlacementOf(channel);
        if (m_leader is { } leader && points == PointsOf(leader) && Matrix3x2.Invert(m_toLeader, out Matrix3x2 back))
            return (false, placement == m_toLeader ? Matrix3x2.Identity : back * placement);
        if (m_secondPoints < 0)
            m_secondPoints = points;
        return (true, placement);
    }

    private static int PointsOf(MaterialChannel channel) => channel.TextureTransform?.TextureCoordinateOverride ?? channel.TextureCoordinate;

    private static Matrix3x2 PlacementOf(MaterialChannel channel) => channel.TextureTransform?.Matrix ?? Matrix3x2.Identity;
}
