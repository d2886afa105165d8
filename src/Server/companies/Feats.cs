using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What of a battle the others read on the board of the company.</summary>
readonly record struct Feats(int Bond, int Grade, int Round, int Calmed)
{
    public static Feats Of(Account account) => new(Rules.Bond.StepOf(account.Exp), account.Records.t_l_r, account.Records.t_d_r, account.Records.t_s_w);

    /// <param name="before">How far he was when it began.</param>
    public static void Tell(Call call, Feats before)
    {
        var now = Of(call.Account);
        if (now == before || Companies.Of(call, call.Account.Id) is not { } company) return;
        string name = call.Account.Nickname;
        if (now.Bond > before.Bond) company.Tell(call, call.Now, News.Of.Bond, name, $"{call.Account.Exp}");
        if (now.Grade > before.Grade && now.Grade == Grades.Letters.Length - 1) company.Tell(call, call.Now, News.Of.Green, name);
        if (now.Round > before.Round && now.Round == BridgeRounds.Last) company.Tell(call, call.Now, News.Of.Bridge, name);
        if (now.Calmed > before.Calmed) company.Tell(call, call.Now, News.Of.Colossal, name);
    }
}
