using System.Text.RegularExpressions;
using Brelun.UI;

namespace Brelun.Tests.UI;

/// <summary>What a text says to somebody who has no such thing in the hands.</summary>
internal static partial class DeviceWords
{
    /// <summary>Texts that are seen now and name a device other than the one that the world's user has.</summary>
    internal static IEnumerable<string> FindForeign(World world, SceneObject? root = null) =>
        from text in root?.GetAllBelow<UIText3D>() ?? world.FindAll<UIText3D>()
        where text.SceneObject.IsActiveInHierarchy && NamesOther(text.m_text, world)
        select text.m_text;

    internal static bool NamesOther(string text, World world) =>
        world.Desk.HasGamepad ? Mouse().IsMatch(text) || Keys().IsMatch(text)
        : world.Desk.HasNoMouse ? Mouse().IsMatch(text) || Gamepad().IsMatch(text)
        : Gamepad().IsMatch(text);

    [GeneratedRegex(@"\b(mouse|wheel|drag|click)\b", RegexOptions.IgnoreCase)]
    private static partial Regex Mouse();

    /// <summary>"Enter a code" is no key.</summary>
    [GeneratedRegex(@"\b(Esc|Tab|W A S D|arrows?|keyboard|(Hold|hold|Press|press) (Enter|F))\b")]
    private static partial Regex Keys();

    [GeneratedRegex(@"\b((left|right|the) stick|triggers|(Hold|hold|Press|press) ([ABXY]|Back|Start))\b")]
    private static partial Regex Gamepad();
}
