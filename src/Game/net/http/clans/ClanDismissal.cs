namespace Fablemarch.Game.Net.Http;

/// <summary>Makes a mate a member.</summary>
public sealed class ClanDismissal : HttpHandler
{
    public static void Request(string nickname, Action<ClanDismissal>? callback) => Ask(new { nickname }, callback);
}
