namespace Cloud.Things;

/// <summary>
/// The one field that a document asks for, with its arguments: "mutation{deleteImport(user_uid:"7")}". Members of an
/// argument that is an object stand beside the arguments. What the asker wants selected is not looked at.
/// </summary>
internal sealed class GraphQLCall
{
    private const int k_mostLevels = 8;

    private readonly Dictionary<string, string> m_arguments = [];
    private readonly string m_text;
    private int m_at;

    private GraphQLCall(string text) => m_text = text;

    internal string Name { get; private set; } = "";

    internal string? this[string argument] => m_arguments.GetValueOrDefault(argument);

    /// <summary>Reads a question. Null for what can't be read.</summary>
    internal static GraphQLCall? Parse(string document)
    {
        var call = new GraphQLCall(document);
        return call.Read() ? call : null;
    }

    private bool Read()
    {
        if (ReadName() is "mutation" or "query")
            Skip();
        if (!Take('{') || ReadName() is not { Length: > 0 } name)
            return false;
        Name = name;
        return !Take('(') || ReadMembers(')', 0);
    }

    private bool ReadMembers(char end, int depth)
    {
        while (!Take(end))
        {
            if (ReadName() is not { Length: > 0 } name || !Take(':'))
                return false;
            if (Take('{'))
            {
                if (depth == k_mostLevels || !ReadMembers('}', depth + 1))
                    return false;
            }
            else if ((Take('"') ? ReadText() : ReadName()) is { } value)
                m_arguments[name] = value;
            else
                return false;
        }
        return true;
    }

    private string ReadName()
    {
        Skip();
        int start = m_at;
        while (m_at < m_text.Length && (char.IsAsciiLetterOrDigit(m_text[m_at]) || m_text[m_at] is '_' or '-' or '.'))
            m_at++;
        return m_text[start..m_at];
    }

    /// <summary>Reads a text up to the closing quote; escapes are those of JSON.</summary>
    private string? ReadText()
    {
        int start = m_at;
        for (; m_at < m_text.Length && m_text[m_at] != '"'; m_at++)
            if (m_text[m_at] == '\\')
                m_at++;
        return m_at < m_text.Length ? Json.Parse($"\"{m_text[start..m_at++]}\"").Text : null;
    }

    private bool Take(char wanted)
    {
        Skip();
        if (m_at >= m_text.Length || m_text[m_at] != wanted)
            return false;
        m_at++;
        return true;
    }

    private void Skip()
    {
        while (m_at < m_text.Length && (char.IsWhiteSpace(m_text[m_at]) || m_text[m_at] == ','))
            m_at++;
    }
}
