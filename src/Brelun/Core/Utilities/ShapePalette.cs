/*
 * Maps fixed names to colours, each paired with a second number that is either shared through a
 * constant or given singly. The table is built once, when the type is initialised, and all readers
 * get the same instance. Names are plain strings, so a renamed key still compiles and fails only
 * when somebody looks up the old one.
 */
namespace Brelun.Core;

/// <summary>The colours of toys and furniture, by name.</summary>
public static class ShapePalette
{
    /// <summary>
    /// Changing one of these constants alters all entries that name it; night, glass and apple have
    /// numbers of their own and stay as they are.
    /// </summary>
    private const float k_toy = 0.42f;
    private const float k_soft = 0.55f;
    private const float k_furniture = 0.9f;

    /// <summary>
    /// Keys are compared exactly, so "Oak" doesn't find "oak", and the indexer throws for an
    /// unknown name where TryGetValue returns false. The initialiser assigns through the indexer: a
    /// name listed twice raises no error, and the later entry replaces the earlier one.
    /// </summary>
    public static IReadOnlyDictionary<string, ShapeColour> Colours { get; } = new Dictionary<string, ShapeColour>
    {
        ["coral"] = new(Colour.Hex("E4573D"), k_toy),
        ["gold"] = new(Colour.Hex("EDA02F"), k_toy),
        ["teal"] = new(Colour.Hex("2A9D96"), k_toy),
        ["indigo"] = new(Colour.Hex("37315F"), k_toy),
        ["cream"] = new(Colour.Hex("F5EAD6"), k_toy),
        ["sky"] = new(Colour.Hex("8CC8E8"), k_toy),
        ["steel"] = new(Colour.Hex("4F7FA6"), k_toy),
        ["lamp"] = new(Colour.Hex("FFEFC4"), k_toy),
        ["beam"] = new(Colour.Hex("4CC3FF"), k_toy),
        ["violet"] = new(Colour.Hex("7E84FF"), k_toy),
        ["white"] = new(Colour.White, k_toy),
        ["skin"] = new(Colour.Hex("F0C39A"), k_toy),

        ["wood"] = new(Colour.Hex("D9A772"), k_soft),
        ["bark"] = new(Colour.Hex("8A5A3C"), k_soft),
        ["chestnut"] = new(Colour.Hex("A65A38"), k_soft),
        ["azure"] = new(Colour.Hex("4A8FD0"), k_soft),
        ["blush"] = new(Colour.Hex("E88AA6"), k_soft),
        ["plum"] = new(Colour.Hex("8A5AA8"), k_toy),
        ["sand"] = new(Colour.Hex("F3DFAE"), k_soft),
        ["sage"] = new(Colour.Hex("7FB685"), k_soft),

        ["night"] = new(Colour.Hex("26233F"), 0.7f),
        ["glass"] = new(Colour.Hex("5B86A8"), 0.12f),
        ["apple"] = new(Colour.Hex("DE4A34"), 0.28f),

        ["oak"] = new(Colour.Hex("C7A986"), k_furniture),
        ["oakleg"] = new(Colour.Hex("B39270"), k_furniture),
        ["felt"] = new(Colour.Hex("9DB5B0"), k_furniture),
        ["felt2"] = new(Colour.Hex("92ABA6"), k_furniture),
        ["rose"] = new(Colour.Hex("EBB7A3"), k_furniture),
        ["honey"] = new(Colour.Hex("EED095"), k_furniture),
        ["birch"] = new(Colour.Hex("DEC4A2"), k_furniture),
        ["linen"] = new(Colour.Hex("E9DCC3"), k_furniture),
        ["terra"] = new(Colour.Hex("C77B5E"), k_furniture),
        ["frame"] = new(Colour.Hex("D3B08A"), k_furniture),
        ["paper"] = new(Colour.Hex("F7EFE0"), k_furniture),
        ["moss"] = new(Colour.Hex("AFC49C"), k_furniture),
        ["iris"] = new(Colour.Hex("8C98BD"), k_furniture),
    };
}
