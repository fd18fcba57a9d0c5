/*
 * Checks that half a surrogate pair in JSON becomes U+FFFD without harming the rest, while whole
 * pairs and escaped backslashes stay and unfinished JSON gives null.
 */
using Platform.Web;

namespace Platform.Tests.Web;

public class JsonTests
{
    [Theory]
    [InlineData("""{"title": "Cut off in a face \ud83d"}""", "Cut off in a face \uFFFD")]
    [InlineData("""{"title": "\uDE00 \ud83d\uDe00 \\ud83d"}""", "\uFFFD \U0001F600 \\ud83d")]
    [InlineData("""{"\ud83d": 1, "title": "whole"}""", "whole")]
    [InlineData("""{"title": "no end""", null)]
    public void Half_a_letter_costs_no_more_than_itself(string json, string? title) => Assert.Equal(title, Json.Parse(json)["title"].Text);
}
