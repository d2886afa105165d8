using System.Security.Cryptography;
using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The fights of a march. The map lies in the games: each tells of a fight right after it, and the log is judged like any other.</summary>
[Hears(Circle.Party, first: nameof(Parties.ConquestLogin))]
static class MarchFights
{
    /// <summary>The clocks of both sides need not run alike. In seconds.</summary>
    const int Leeway = 10;

    /// <summary>How far a master is beaten, his core, and his parts.</summary>
    const int MostNumbers = 8;

    /// <summary>A log that comes again, since its answer got lost, changes nothing.</summary>
    public static object ConquestFight(Call call)
    {
        var (march, place) = (Begun(call), call.Int("place"));
        string mark = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(call.Text("result", int.MaxValue))));
        if (march.Logs.Contains(mark)) return march.State;

        if (call.Log is not { } log || !call.World.MarchPlaces.TryGetValue(place, out var where) || march.Feet == 0 || march.Has(place, where.Wins))
            throw new Refusal(ErrorCode.Unclear);
        double passed = (call.Now - march.End!.Value).TotalSeconds + MarchClasses.Length;
        string team = BattleLog.TeamOf(call.Account.Lineup(LineupKind.Conquest));
        bool isWon = where.IsWon(log);
        if (log.Team != team
            || march.Seconds > MarchClasses.Length
            || march.Seconds + log.Seconds > passed + Leeway
            || isWon && !where.IsFought(call.World, log))
            throw new Refusal(ErrorCode.Unclear);

        Battles.Tell(call, Fought.Of(new() { Mode = OpenBattle.Kind.March, Place = march.Rank, Team = team }, log, isWon));
        march.Logs.Add(mark);
        march.Seconds += log.Seconds;
        if (!isWon)
        {
            march.Feet--;
            if (call.Says("left") && call.Text("left").Split(',').Length is <= MostNumbers and var count) march.Hurt(place, call.Ints("left", count));
        }
        else if (march.Win(place, where.Wins))
        {
            if (where.IsHidden) call.Account.Records.TotalConquestHidden++;
            else call.Account.Records.TotalConquestMission++;
        }
        Campfire.Report(call, Parties.Mine(call), call.Account.Id, place, isWon);
        return march.State;
    }

    /// <summary>Whoever rests his feet in warm water walks on as if he had never lost.</summary>
    public static object ConquestRest(Call call)
    {
        var march = Begun(call);
        call.Account.Pay(MarchClasses.FootPrice[march.Rank] * (MarchClasses.MostFeet - march.Feet));
        march.Feet = MarchClasses.MostFeet;
        return call.WithTotals(march.State);
    }

    static PaidMarch Begun(Call call) =>
        Parties.Mine(call).Begun != null && call.Account.March is { End: not null } march ? march : throw new Refusal(ErrorCode.Unclear);
}
