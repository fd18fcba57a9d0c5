using Platform.Web;

namespace Brelun.Content.Cloud;

/// <summary>The documents that the product's cloud understands.</summary>
internal static class GraphQL
{
    internal const string k_info = "{info}";

    internal static string Body(string document) => $$"""{"query":{{Json.Quote(document)}}}""";

    internal static string CreateAsset(string? userId, string title, string description) =>
        $$$"""mutation{createAsset(user_uid:{{{Json.Quote(userId)}}},input:{title:{{{Json.Quote(title)}}},description:{{{Json.Quote(description)}}}}){uid status}}""";

    internal static string PublishAsset(string? userId, string assetId, int type) =>
        $$$"""mutation{publishAsset(user_uid:{{{Json.Quote(userId)}}},asset_uid:{{{Json.Quote(assetId)}}},input:{type:"{{{type}}}","""
        + $$$"""version:"{{{AppVersion.Text}}}",status:"PUBLISHED"}){uid status type}}""";

    /// <summary>Asks for a new import. Only the built-in cloud knows it.</summary>
    internal static string CreateImport(string? userId, BrelunImport import) =>
        $$$"""mutation{createImport(user_uid:{{{Json.Quote(userId)}}},input:{name:{{{Json.Quote(import.title)}}},"""
        + $$$"""data:{{{Json.Quote(import.data)}}},type:"{{{(int)import.type}}}"}){status uid}}""";

    internal static string DeleteImport(string? userId, string importId) =>
        $$$"""mutation{deleteImport(user_uid:{{{Json.Quote(userId)}}},import_uid:{{{Json.Quote(importId)}}})}""";

    internal static string Imports(string? userId) => "{user(uid:" + Json.Quote(userId) + "){imports{uid name data type}}}";

    internal static string Room(string roomId) => "{room(uid:" + Json.Quote(roomId) + "){uid title description owner{uid}}}";

    /// <summary>Failures come with code 200 and a member that tells them.</summary>
    internal static bool HasErrors(WebTransfer answer) => Json.Parse(answer.Text)["errors"].Items.Any();
}
