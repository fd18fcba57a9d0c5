/*
 * Starts a cloud server in this process on a temporary folder and times requests to it over HTTP,
 * one after another. Fill first writes the database and one file, then the server starts, and a
 * refresh token is exchanged for the bearer token that the timed requests carry. Show repeats each
 * request and prints the median and the 95 percent mark. Post serves the requests that send a
 * body, the others are plain gets.
 */
using System.Diagnostics;
using System.Text;
using Cloud;
using Cloud.Accounts;
using Platform.Storage;
using Platform.Web;

namespace Bench;

/// <summary>How long the services take to answer when ten thousand things are published and nothing is written.</summary>
internal static class ServiceFigures
{
    private const int k_assets = 10_000;
    private const int k_imports = 900;
    private const int k_rounds = 500;

    internal static void Measure()
    {
        string root = Directory.CreateTempSubdirectory("services").FullName;
        // Leaving this block disposes the client, then the server, then the data, all before the
        // folder is deleted.
        using (var data = DataFolder.Open(root))
        {
            Fill(data);
            using CloudServer server = CloudServer.Start(new CloudOptions
            {
                Data = data,
                Shelf = Path.Combine(AppContext.BaseDirectory, "../../../../src/App/bin/Release/net10.0/shipped/shelf"),
            });
            using var http = new HttpClient { BaseAddress = server.Home };
            string refresh = server.Welcome("ann@brelun.example");
            string token = Json.Parse(Post(http, "/cloud/v1/refresh", $$"""{"token":"{{refresh}}"}"""))["AuthenticationResult"]["IdToken"].Text!;
            http.DefaultRequestHeaders.Authorization = new("Bearer", token);
            Show("refresh", () => Post(http, "/cloud/v1/refresh", $$"""{"token":"{{refresh}}"}"""));
            Show("asset", () => Post(http, "/cloud/v1/asset", """{"uid":"asset-7777"}"""));
            Show("featured", () => Post(http, "/cloud/v1/featured", "-"));
            Show("imports", () => Post(http, "/cloud/v1/graphql", """{"query":"{user{imports{uid name data type} } }"}"""));
            Show("GIF search", () => http.GetStringAsync("/gifs/v1/gifs/search?q=horse&limit=24").GetAwaiter().GetResult());
            Show("community", () => http.GetStringAsync("/links/r/pics/.json?limit=100").GetAwaiter().GetResult());
            Show("model search", () => http.GetStringAsync("/models/v3/search?type=models&q=horse").GetAwaiter().GetResult());
            Show("file", () => http.GetByteArrayAsync($"/files/{ContentFiles.NameOf(s_file, "png")}").GetAwaiter().GetResult());
            Show("page", () => http.GetStringAsync("/share/asset/asset-7777").GetAwaiter().GetResult());
        }
        Directory.Delete(root, recursive: true);
    }

    /// <summary>
    /// Fill stores these bytes under a name that NameOf computes, and the file request computes it
    /// again, so both must pass the same bytes and ending.
    /// </summary>
    private static readonly byte[] s_file = new byte[100_000];

    private static void Fill(DataFolder data)
    {
        data.Write("cloud/accounts.db", []);
        using var database = new Database(data.PathOf("cloud/accounts.db"));
        data.Write(ContentFiles.PlaceOf(ContentFiles.NameOf(s_file, "png")), s_file);
        database.Execute($"insert into users values ('ann', 'ann@brelun.example', 'ann')");
        // One transaction holds the 10,900 rows of the two loops, which saves a commit for each
        // insert.
        database.Execute($"begin");
        for (int i = 0; i < k_assets; i++)
            database.Execute($"insert into assets values ({$"asset-{i}"}, 'ann', 0, 'A title', 'A description', '0.1', 'PUBLISHED', 'a.prev', 'a.dat', 0)");
        for (int i = 0; i < k_imports; i++)
            database.Execute($"insert into imports values ({$"import-{i}"}, 'ann', 'A name', 0, '/files/a.png')");
        database.Execute($"commit");
    }

    private static string Post(HttpClient http, string path, string body)
    {
        using var content = new StringContent(body, Encoding.UTF8, "application/json");
        using HttpResponseMessage answer = http.PostAsync(path, content).GetAwaiter().GetResult();
        // An error status throws and ends the run, so no failed answer is timed as a quick one.
        // Reading the body counts as well.
        return answer.EnsureSuccessStatusCode().Content.ReadAsStringAsync().GetAwaiter().GetResult();
    }

    private static void Show(string name, Action ask)
    {
        // Fifty untimed calls first, so that compiling and first-time loading stay out of the
        // figures.
        for (int i = 0; i < 50; i++)
            ask();
        double[] times = new double[k_rounds];
        for (int i = 0; i < k_rounds; i++)
        {
            long start = Stopwatch.GetTimestamp();
            ask();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        // Once sorted, the entry at 500 / 2 = 250 is the median, and 475 entries lie before the
        // one at 500 * 95 / 100 = 475.
        Array.Sort(times);
        Console.WriteLine($"{name,-14} {times[k_rounds / 2],6:0.00} ms, 95 of 100 within {times[k_rounds * 95 / 100],6:0.00} ms");
    }
}
