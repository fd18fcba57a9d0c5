using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Platform.Models.Gltf;

/// <summary>
/// Prepares the text of a model for the package that reads it, which refuses whole models for things that nobody would see:
/// an empty list, or the wrong strength of a lamp that isn't shown anyway.
/// </summary>
internal static class GltfText
{
    internal const string k_tooOld = "It is glTF 1:<br>save it as glTF 2";

    private const string k_webPicture = "EXT_texture_webp", k_quantized = "KHR_mesh_quantization";

    /// <summary>
    /// Part of the names of extensions without which there is nothing to be seen. All else that a model calls necessary is a lamp or an effect.
    /// </summary>
    private const string k_packing = "compression";

    /// <summary>Extensions that are shown. All others are taken out.</summary>
    private static readonly string[] s_shown =
    [
        "EXT_mesh_gpu_instancing", "KHR_materials_emissive_strength", "KHR_materials_pbrSpecularGlossiness", "KHR_materials_transmission",
        "KHR_materials_unlit", "KHR_materials_volume", k_quantized, "KHR_texture_transform",
    ];

    private static readonly JsonDocumentOptions s_lenient = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    /// <param name="packed">Gets the lists of numbers that have to be unpacked once the model is open.</param>
    /// <exception cref="ModelException">The model can't be shown without an extension that is missing here.</exception>
    internal static string Prepare(string text, List<I_PackedPart> packed)
    {
        JsonNode? root = JsonNode.Parse(text.TrimStart('\uFEFF'), documentOptions: s_lenient);
        if (root is not JsonObject model)
            return text;
        if ($"{model["asset"]?["version"]}".StartsWith("1.", StringComparison.Ordinal))
            throw new ModelException(k_tooOld);
        CheckNeeds(model);
        PackedNumbers.Find(model, packed);
        DracoPart.Find(model, packed);
        foreach (JsonObject texture in (model["textures"] as JsonArray ?? []).OfType<JsonObject>())
            if (texture["source"] is null && texture["extensions"]?[k_webPicture]?["source"] is { } source)
                texture["source"] = source.DeepClone();
        Clean(model);
        return model.ToJsonString();
    }

    private static void CheckNeeds(JsonObject model)
    {
        string? missing = (model["extensionsRequired"] as JsonArray ?? [])
            .Select(name => $"{name}")
            .FirstOrDefault(name => name.Contains(k_packing) && !PackedNumbers.s_extensions.Contains(name) && name != DracoPart.k_extension);
        if (missing is not null)
            throw new ModelException($"It is compressed with {missing}");
        // Small numbers are only read where this one is asked for.
        model["extensionsRequired"] = new JsonArray(k_quantized);
        // Many files use more than they say.
        model["extensionsUsed"] = new JsonArray([.. s_shown.Select(name => JsonValue.Create(name))]);
    }

    private static void Clean(JsonObject part)
    {
        part.Remove("extras");
        foreach ((string name, JsonNode? value) in part.ToArray())
        {
            if (name == "extensions" && value is JsonObject extensions)
                foreach ((string extension, _) in extensions.ToArray())
                    if (!s_shown.Contains(extension))
                        extensions.Remove(extension);
            if (IsEmpty(value))
                part.Remove(name);
            else if (Whole(value) is { } whole)
                part[name] = whole;
            else
                CleanBelow(value);
        }
    }

    private static void CleanBelow(JsonNode? value)
    {
        if (value is JsonObject part)
            Clean(part);
        else if (value is JsonArray list)
            for (int i = 0; i < list.Count; i++)
                if (Whole(list[i]) is { } whole)
                    list[i] = whole;
                else
                    CleanBelow(list[i]);
    }

    private static bool IsEmpty(JsonNode? value) => value is null or JsonArray { Count: 0 };

    /// <summary>The whole number that a value stands for, or null. Some programs write 4 as 4.0, also where only whole numbers make sense.</summary>
    private static long? Whole(JsonNode? value)
    {
        if (value?.GetValueKind() != JsonValueKind.Number || value.ToJsonString() is not { } digits || !digits.EndsWith(".0"))
            return null;
        return long.TryParse(digits.AsSpan(0, digits.Length - 2), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long whole) ? whole : null;
    }
}
