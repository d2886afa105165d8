using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What of a battle the others read on the board of the company.</summary>
readonly record struct Feats(int Bond, int Points, int Grade, int Round, int Calmed)
{
    public static Feats Of(Account account) => new(Rules.Bond.StepOf(account.Exp), account.Stages.Max(tale => account.Points.GetValueOrDefault(tale.id)),
        account.Records.TotalLeagueRank, account.Records.TotalDefenceRound, account.Records.TotalSummonWin);

    /// <param name="before">How far he was when it began.</param>
    /// <param name="reply">What he was told of it, also of his place among others.</param>
    public static void Tell(Call call, Feats before, JsonObject reply)
    {
        var now = Of(call.Account);
        bool leads = reply["c_s_r"] is JsonObject rank && (int?)rank["u_t_r"] == 1 && (int)rank["u_s"]! == (int)rank["u_t_s"]!;
        if (now == before && !leads || Companies.Of(call, call.Account.Id) is not { } company) return;
        string name = call.Account.Nickname;
        if (now.Bond > before.Bond) company.Tell(call, call.Now, News.Of.Bond, name, $"{call.Account.Exp}");
        if (now.Points > before.Points) company.Tell(call, call.Now, News.Of.Points, name, $"{now.Points}");
        if (now.Grade > before.Grade && now.Grade == Grades.Letters.Length - 1) company.Tell(call, call.Now, News.Of.Green, name);
        if (now.Round > before.Round && now.Round == BridgeRounds.Last) company.Tell(call, call.Now, News.Of.Bridge, name);
        if (now.Calmed > before.Calmed) company.Tell(call, call.Now, News.Of.Colossal, name);
        if (leads && !company.News.Exists(one => one.Kind == News.Of.Leads && one.First == name)) company.Tell(call, call.Now, News.Of.Leads, name);
    }
}
