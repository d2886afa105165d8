using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The best marches through a tale that is told again: those of players, and of the invented ones who are that far.</summary>
static class BestMarches
{
    /// <summary>How far luck and a liking for a tale change what somebody scores there.</summary>
    const double Spread = 0.12;

    /// <summary>The best first.</summary>
    public static IEnumerable<TopRanking> Of(Call call, int stage) => Others(call, stage)
        .Concat(call.Account.Points.TryGetValue(stage, out int own) ? [new() { nickname = call.Account.Nickname, s = own }] : [])
        .OrderByDescending(one => one.s);

    /// <summary>Everybody but who asks.</summary>
    public static IReadOnlyCollection<TopRanking> Others(Call call, int stage) =>
    [
        .. call.Accounts.Ranking(stage).Where(one => one.Id != call.Account.Id).Select(one => new TopRanking { nickname = one.Nickname, s = one.Points }),
        .. call.World.People.All.Select(person => new TopRanking { nickname = person.nickname, s = Points(call.World.People, person, stage) })
            .Where(one => one.s > 0),
    ];

    public static IEnumerable<int> Points(People people, int stage) => people.All.Select(person => Points(people, person, stage));

    /// <summary>The same whenever it is asked for.</summary>
    static int Points(People people, People.Person person, int stage)
    {
        var tier = people.TierOf(person);
        return tier.challenge == 0 || stage > tier.stage ? 0 : (int)(tier.points * (1 + Spread * (2 * new Random(person.id * 31 + stage).NextDouble() - 1)));
    }
}
