using Fablemarch.Rules;

namespace Fablemarch.Balance;

/// <summary>
/// The five heroes with whom players begin and whom they keep, as simulated players had them on each evening of their
/// first weeks. <c>MONTH=20 dotnet test tests/Lobby --filter MonthTests</c> prints them again after a change of the
/// economy.
/// </summary>
static class FirstFives
{
    /// <summary>The evenings of each player, earliest first.</summary>
    static readonly Lazy<List<List<List<HeroInfo>>>> players = new(Read);

    /// <summary>
    /// Returns a lineup whose average rank is the given one, with the equipment that one of the players had then. Each
    /// seed takes the next player.
    /// </summary>
    public static string At(int rank, int seed)
    {
        var evenings = players.Value[seed % players.Value.Count];
        var five = evenings.MinBy(heroes => Math.Abs(heroes.Average(hero => hero.r) - rank))!;
        int missing = (rank * five.Count) - five.Sum(hero => hero.r);
        return LineupLogText.Write([.. five.Select((hero, place) =>
        {
            int levels = (int)Math.Floor((missing + place) / (double)five.Count);
            return hero with { r = Math.Max(1, hero.r + levels), t = Math.Max(1, hero.t + levels) };
        })]);
    }

    /// <summary>
    /// Returns other heroes with the ranks and equipment that the first five have at that rank. Each has a weapon
    /// that suits him and is as good.
    /// </summary>
    public static string At(int rank, int seed, IEnumerable<int> heroes) =>
        LineupLogText.Write([.. LineupLogText.Read(CommandParameters.Read(At(rank, seed).Split(',')))
            .Zip(heroes, (first, hero) => first with { id = hero, i = FindWeapon(first.i, hero) })]);

    static int FindWeapon(int like, int hero)
    {
        var (rank, grade) = (ItemScript.GET(like)!.Rank, ItemScript.GET(like)!.Grade);
        return ItemScript.GET_LIST().First(item => item.Rank == rank && item.Grade == grade && item.Suits(hero)).ID;
    }

    /// <summary>Reads lines such as "3 7,0,0,21,16,…": a day, and the lineup as battle logs contain it.</summary>
    static List<List<List<HeroInfo>>> Read()
    {
        using var stream = typeof(FirstFives).Assembly.GetManifestResourceStream("FirstFives.txt")!;
        using var reader = new StreamReader(stream);
        List<List<List<HeroInfo>>> all = [];
        while (reader.ReadLine()?.Split(' ') is [var day, var lineup])
        {
            if (day == "1") all.Add([]);
            all[^1].Add(LineupLogText.Read(CommandParameters.Read(lineup.Split(','))));
        }
        return all;
    }
}
