namespace Fablemarch.Game.Net.Http;

/// <summary>Makes a manager of the clan an ordinary member.</summary>
public sealed class ClanDismissal : HttpHandler
{
    public static void Request(string nickname, Action<ClanDismissal>? callback) => Ask(new { nickname }, callback);
}
