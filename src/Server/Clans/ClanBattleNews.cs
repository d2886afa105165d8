using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// A player's progress before or after a battle, such as the League grade (Grade) and the number of victories over
/// SuperMonsters (Calmed). If the battle has improved one of the values, this can become news for the clan.
/// </summary>
readonly record struct ClanBattleNews(int Sync, int Points, int Grade, int Round, int Calmed)
{
    public static ClanBattleNews Of(Account account) =>
        new(Rules.SyncLevels.StepOf(account.Exp),
            account.Stages.Max(stage => account.Points.GetValueOrDefault(stage.id)), account.Records.TotalLeagueRank,
            account.Records.TotalDefenceRound, account.Records.TotalSummonWin);

    /// <summary>Adds news to the clan about what the battle has changed.</summary>
    /// <param name="before">Progress of the player before the battle.</param>
    /// <param name="reply">Reply to the end of the battle. Its comparison with other players shows whether the player
    /// leads the ranking.</param>
    public static void Announce(RequestContext context, ClanBattleNews before, JsonObject reply)
    {
        var now = Of(context.Account);
        bool leads = reply["c_s_r"] is JsonObject rank && (int?)rank["u_t_r"] == 1
            && (int)rank["u_s"]! == (int)rank["u_t_s"]!;
        if (now == before && !leads || Clans.FindByMember(context, context.Account.Id) is not { } clan) return;
        string name = context.Account.Nickname;
        if (now.Sync > before.Sync)
            clan.AddNews(context, context.Now, ClanNewsKind.Sync, name, $"{context.Account.Exp}");
        if (now.Points > before.Points)
            clan.AddNews(context, context.Now, ClanNewsKind.Points, name, $"{now.Points}");
        if (now.Grade > before.Grade && now.Grade == LeagueGrades.Letters.Length - 1)
            clan.AddNews(context, context.Now, ClanNewsKind.League, name);
        if (now.Round > before.Round && now.Round == DefenceRounds.LastRound)
            clan.AddNews(context, context.Now, ClanNewsKind.Defence, name);
        if (now.Calmed > before.Calmed) clan.AddNews(context, context.Now, ClanNewsKind.Summon, name);
        if (leads && !clan.News.Exists(news => news.Kind == ClanNewsKind.Leads && news.First == name))
            clan.AddNews(context, context.Now, ClanNewsKind.Leads, name);
    }
}
