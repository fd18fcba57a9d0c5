/*
 * Builds the library's addresses from the present service settings on each access, so a change of
 * settings counts at once. Login and account addresses come from Library, while search, categories
 * and models come from Models. A Library that begins with a slash is a mere path, and only then is
 * there a guest address. IsOwn decides whether Ask attaches the token to a request.
 */
namespace Brelun.Content.Cloud;

public sealed partial class SketchfabManager
{
    /// <summary>Where the model library answers what.</summary>
    public static class Urls
    {
        public static string dummyClientId => ServiceAddresses.Current.LibraryClient;
        public static string oauth => $"{Server}/oauth2/token/?grant_type=password&client_id={dummyClientId}";

        /// <summary>Gives a token to whoever has none; null where an account is needed.</summary>
        internal static string? guest => Server.StartsWith('/') ? Server + "/guest" : null;

        public static string userMe => Server + "/v3/me";
        public static string userAccount => Server + "/v3/me/account";
        public static string searchEndpoint => BaseApi + "/v3/search?type=models&downloadable=true&";
        public static string ownModelsSearchEndpoint => BaseApi + "/v3/me/search?type=models&downloadable=true";
        public static string categoryEndpoint => BaseApi + "/v3/categories";
        public static string modelEndPoint => BaseApi + "/v3/models";

        private static string BaseApi => ServiceAddresses.Current.Models;
        private static string Server => ServiceAddresses.Current.Library;

        /// <summary>Whether an address belongs to the library itself, whose login concerns nobody else.</summary>
        internal static bool IsOwn(World world, string url) => url.StartsWith('/')
            ? Server.StartsWith('/')
            : AuthorityOf(url) is { } asked && (asked == AuthorityOf(world.Web.WithHost(Server)) || !Server.StartsWith('/') && asked == AuthorityOf(BaseApi));

        private static string? AuthorityOf(string url) => Uri.TryCreate(url, UriKind.Absolute, out Uri? address) ? address.GetLeftPart(UriPartial.Authority) : null;
    }
}
