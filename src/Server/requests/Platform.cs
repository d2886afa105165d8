namespace Fablemarch.Server;

static class Platform
{
    public const string Google = "google", Facebook = "facebook";

    /// <summary>Who the platform says it is.</summary>
    public static string IdOf(Call call, string token) => call.IsDevelopment && token != "" ? token : throw new Refusal(ErrorCode.NoService);
}
