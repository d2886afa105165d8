using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>
/// Web endpoint for content packs: lists the packs in a folder and sends them to games. <c>tools/NewPages </c> writes
/// the packs. Without a folder, it has no packs to send.
/// </summary>
sealed class ContentPackEndpoint(string? folder)
{
    public const string Root = "/game/Japan/Android";

    // Addresses below that of the server.
    const string PackPath = "packs/", ListName = "AssetBundles", SizesName = "filesize.json";

    public async Task Answer(HttpContext context)
    {
        string path = context.Request.Path.Value![Root.Length..].TrimStart('/');
        if (path == "version.json")
        {
            await context.Response.WriteAsync(
                JsonSerializer.Serialize(
                    new { path = PackPath.TrimEnd('/'), asset_version = Edition(), apk_version = "0",
                        server_url = AddressOf(context.Request.Host) }));
            return;
        }
        string name = path.StartsWith(PackPath, StringComparison.Ordinal) ? path[PackPath.Length..] : "";
        if (folder != null && PackNames.IsName(name) && Path.Combine(folder, name) is var file && File.Exists(file))
            await context.Response.SendFileAsync(file);
        else if (name == SizesName) await context.Response.WriteAsync("""{"TotalSize":0,"fileSizeList":[]}""");
        else if (name != ListName) context.Response.StatusCode = StatusCodes.Status404NotFound;
    }

    /// <summary>
    /// Address under which the game can download packs: the host name that it has used for this request, perhaps that
    /// of a proxy or a tunnel. It starts with https, unless the server runs on the same machine as the game.
    /// </summary>
    static string AddressOf(HostString host) =>
        Uri.TryCreate($"http://{host}/", UriKind.Absolute, out var address) && address.IsLoopback
            ? address.AbsoluteUri
            : $"https://{host}/";

    /// <summary>
    /// Version of the list of packs: the date on which the list file was last written, as yyMMdd. Empty if there is no
    /// list.
    /// </summary>
    string Edition() =>
        folder != null && Path.Combine(folder, ListName) is var list && File.Exists(list)
            ? $"{File.GetLastWriteTimeUtc(list):yyMMdd}"
            : "";
}
