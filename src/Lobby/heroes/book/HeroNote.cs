using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>What holds for whoever wants to write about a hero.</summary>
static class HeroNote
{
    const int Shortest = 4, Longest = 128, Grown = 50;

    static readonly string heroNotHere = "24";

    /// <summary>Whether he knows his hero well enough.</summary>
    public static bool MayWrite(HeroData hero) => hero.Rank >= Grown && hero.Tech >= Grown;

    /// <param name="written">Only when it is kept. Otherwise the player is told why not.</param>
    public static void Send(HeroData hero, string text, Action written)
    {
        if (text == "") return;
        string? fault = !hero.IsOwn ? Lang.ERROR_MSG(heroNotHere)
            : text.Length < Shortest ? Lang.MSG("REGISTER_COMMENT_ERROR_MIN")
            : text.Length > Longest ? Lang.MSG("REGISTER_COMMENT_ERROR_MAX")
            : !MayWrite(hero) ? Lang.MSG("REGISTER_HERO_COMMMENT_ERROR") : null;
        if (fault != null) PopupMessage.MSG_WARNING(null, fault, true, null);
        else AnalyticsHeroReview.Request(text, hero.ID, reply =>
        {
            if (reply.IsSucceed()) written();
        });
    }
}
