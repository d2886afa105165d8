/*
 * Names the platforms; in development a non-empty token itself serves as the id, otherwise
 * NoService is thrown.
 */
namespace Fablemarch.Server;

static class Platform
{
    public const string Google = "google", Facebook = "facebook";

    /// <summary>Who the platform says it is.</summary>
    public static string IdOf(RequestContext context, string token) =>
        context.IsDevelopment && token != "" ? token : throw new RequestRefusedException(ErrorCode.NoService);
}
