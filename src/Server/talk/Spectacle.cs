namespace Fablemarch.Server;

/// <summary>Battles that others watch. Nothing of them is kept, and only who asks for one hears of it.</summary>
[Hears(Circle.Talk, first: nameof(Talk.NormalConnect))]
static class Spectacle
{
    /// <summary>In letters. Nobody sees the end of a longer battle.</summary>
    const int Longest = 1 << 19;

    public static object? BattleLog(Call call) => call.Says("host") ? Follow(call) : Show(call);

    static object? Follow(Call call)
    {
        var host = call.Find(call.Text("host")) ?? throw new Refusal(ErrorCode.NobodyFound);
        call.Line!.Follows = host.Id;
        var (from, battle) = (call.Int("known"), call.Lines.In(Circle.Talk).FirstOrDefault(line => line.Account == host.Id)?.Battle);
        return battle?.Length > from ? new { nickname = host.Nickname, from, battle_log = battle.ToString(from, battle.Length - from) } : null;
    }

    static object? Show(Call call)
    {
        var battle = call.Line!.Battle;
        string battle_log = call.Text("battle_log", 1_000_000);
        if (call.Flag("begins")) battle.Clear();
        int from = battle.Length;
        if (from > Longest) return null;
        battle.Append(battle_log);
        call.Lines.Tell(Circle.Talk, nameof(BattleLog), new { nickname = call.Account.Nickname, from, battle_log },
            call.Lines.In(Circle.Talk).Where(line => line.Follows == call.Account.Id).Select(line => line.Account));
        return null;
    }
}
