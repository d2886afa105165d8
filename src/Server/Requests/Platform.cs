namespace Fablemarch.Server;

static class Platform
{
    public const string Google = "google", Facebook = "facebook";

    /// <summary>
    /// The player's ID on the platform. Only a development server accepts it, because the token isn't checked.
    /// </summary>
    public static string IdOf(RequestContext context, string token) =>
        context.IsDevelopment && token != "" ? token : throw new RequestRefusedException(ErrorCode.NoService);
}
