using System.Text;

namespace Brelun.UI;

/// <summary>Entries in one text, with commas between them. A comma inside an entry stands behind a backslash.</summary>
internal static class StoredList
{
    public static string Join(IEnumerable<string> entries) =>
        string.Join(',', entries.Select(entry => entry.Replace("\\", "\\\\").Replace(",", "\\,")));

    public static List<string> Split(string text)
    {
        var entries = new List<string>();
        var entry = new StringBuilder();
        for (int i = 0; i < text.Length; i++)
        {
            // Older texts hold single backslashes as they were typed.
            if (text[i] == '\\' && i + 1 < text.Length && text[i + 1] is '\\' or ',')
                entry.Append(text[++i]);
            else if (text[i] != ',')
                entry.Append(text[i]);
            else
            {
                entries.Add(entry.ToString());
                entry.Clear();
            }
        }
        entries.Add(entry.ToString());
        return entries;
    }
}
