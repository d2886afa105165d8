using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>
/// Lists of possible rewards with their probabilities. The game shows these lists, and the server draws from them.
/// </summary>
public sealed class DropRates(IReadOnlyList<DropCandidate> mods, IReadOnlyList<DropCandidate> items,
    IReadOnlyList<DropCandidate> sprays)
{
    const int LeagueItemGrade = 2; // Grade of the items that league matches can give.
    const int KindOfGoldenBall = 2; // Value of the column "ball" for things that are only in super balls.

    /// <summary>
    /// Number by which the probability of a reward is multiplied if the player has bought better chances for the day:
    /// 1.2 raises it by 20 %.
    /// </summary>
    const double Luck = 1.2;

    /// <summary>Shares of mods, items and sprays among the rewards, for each source.</summary>
    static readonly (double Mod, double Item, double Spray) world = (0.5, 0.49, 0.01), league = (0.96, 0.03, 0.01),
        balls = (0.43, 0.52, 0.05);

    /// <summary>Probability that a super monster drops a mod, by the monster's rank from E to S.</summary>
    static readonly double[] summon = [0.001, 0.005, 0.01, 0.02, 0.03, 0.1];

    /// <summary>
    /// Start rounds of a defence at which the probability of a mod rises. <c>defence</c> contains the probability from
    /// each of these rounds on.
    /// </summary>
    static readonly int[] rounds = [0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 96];
    static readonly double[] defence = [0, 0.0004, 0.0008, 0.0012, 0.0016, 0.002, 0.0028, 0.004, 0.006, 0.008, 0.01];

    /// <summary>Shares of the grades among super items, from grade 1.</summary>
    static readonly double[] grades = [0.1, 0.57, 0.254889, 0.05, 0.02, 0.005, 0.0001, 0.00001, 0.000001];

    /// <summary>Draws one entry from a list of possible rewards, according to the probabilities.</summary>
    public static DropChance Pick(IEnumerable<DropChance> chances, double dice)
    {
        foreach (var dropChance in chances)
            if ((dice -= dropChance.Chance) < 0) return dropChance;
        return default;
    }

    /// <summary>Possible rewards of a battle in a stage, with their probabilities.</summary>
    /// <param name="level">0 for the story of a stage, otherwise the challenge level.</param>
    public IEnumerable<DropChance> World(int stage, int level)
    {
        var (mod, item, spray) = world;
        var dyes = GiveEach(DropKind.Spray, spray, sprays.Where(IsHere).Take(1));
        var modsHere = mods.Where(IsHere);
        var itemsHere = items.Where(IsHere);
        if (level == 0)
        {
            var rareMods = ShareAmong(DropKind.Mod, mod * 0.01, modsHere.Where(IsRare));
            var rareItems = ShareAmong(DropKind.Item, item * 0.2, itemsHere.Where(IsRare));
            return [.. dyes, .. rareMods, .. rareItems];
        }
        var superMods = GiveEach(DropKind.Mod, mod * 0.0005 * level, modsHere.Where(IsSuper));
        var bestItems = GiveEach(DropKind.Item, item * 0.002,
            itemsHere.Where(candidate => candidate.Rank >= Legendary && candidate.Grade == level));
        return [.. dyes, .. superMods, .. bestItems];

        bool IsHere(DropCandidate candidate) => candidate.Drop.IsAtStage(stage);
    }

    /// <summary>
    /// Additional rewards of a stage that the game doesn't show: normal mods and items, legendary mods of the stage,
    /// and in a challenge also the rewards of the story.
    /// </summary>
    public IEnumerable<DropChance> Unlisted(int stage, int level, double mod, double item, double legendaryMod)
    {
        var plainMods = ShareAmong(DropKind.Mod, mod, mods.Where(IsPlain));
        var plainItems = ShareAmong(DropKind.Item, item, items.Where(IsPlain));
        var legendaryMods = ShareAmong(DropKind.Mod, legendaryMod,
            mods.Where(candidate => candidate.Rank == Legendary && candidate.Drop.IsAtStage(stage)));
        var story = level > 0 ? World(stage, 0).Where(dropChance => dropChance.Kind != DropKind.Spray) : [];
        return [.. plainMods, .. plainItems, .. legendaryMods, .. story];
    }

    public IEnumerable<DropChance> League()
    {
        var dyes = ShareAmong(DropKind.Spray, league.Spray, sprays.Where(IsInLeague));
        var superMods = ShareAmong(DropKind.Mod, league.Mod * 0.003, mods.Where(IsInLeague).Where(IsSuper));
        var bestItems = items.Where(IsInLeague)
            .Where(candidate => candidate.Rank >= Legendary && candidate.Grade == LeagueItemGrade)
            .OrderByDescending(candidate => candidate.Rank).ThenBy(candidate => candidate.Id);
        return [.. dyes, .. superMods, .. ShareAmong(DropKind.Item, league.Item * 0.1, bestItems)];
    }

    /// <summary>Additional rewards of the league that the game doesn't show in a list.</summary>
    public IEnumerable<DropChance> UnlistedLeague()
    {
        var commonMods = mods.Where(candidate => IsPlain(candidate) || IsRareInLeague(candidate));
        var rareItems = items.Where(IsRareInLeague);
        return
        [
            .. ShareAmong(DropKind.Mod, league.Mod * (1 - 0.003), commonMods),
            .. ShareAmong(DropKind.Item, league.Item * (1 - 0.1), rareItems),
        ];

        static bool IsRareInLeague(DropCandidate candidate) => IsRare(candidate) && IsInLeague(candidate);
    }

    /// <summary>
    /// Mods that a super monster can drop. The probability is 0 for those that it drops at another rank.
    /// </summary>
    /// <param name="rank">From 1 for E to 6 for S. 0 if the player hasn't fought it yet.</param>
    public IEnumerable<DropChance> Summon(int superMonster, int rank, bool isLucky)
    {
        var listed = mods.Where(IsDropped)
            .OrderByDescending(mod => mod.Drop.Summon == DropSources.Everywhere)
            .ThenByDescending(mod => mod.Drop.SummonRanks.FirstOrDefault(), StringComparer.Ordinal);
        return Open(listed, IsNow, rank > 0 ? summon[rank - 1] : 0, isLucky);

        bool IsDropped(DropCandidate mod)
        {
            int from = mod.Drop.Summon;
            return IsSuper(mod) && (from == DropSources.Everywhere || from != 0 && from == superMonster);
        }

        bool IsNow(DropCandidate mod)
        {
            string[] ranks = mod.Drop.SummonRanks;
            return rank > 0 && (ranks.Length == 0 || ranks.Contains($"{LeagueGrades.Letters[rank - 1]}"));
        }
    }

    /// <summary>Mods that a defence can give. The probability is 0 for those that need a later round.</summary>
    /// <param name="record">The last round that the player has won.</param>
    public IEnumerable<DropChance> Defence(int record, bool isLucky)
    {
        int start = DefenceRounds.StartAfter(record);
        var listed = mods.Where(IsDropped)
            .OrderByDescending(mod => mod.Drop.Defence == DropSources.Everywhere)
            .ThenBy(mod => mod.Drop.Defence);
        return Open(listed, IsNow, defence[Array.FindLastIndex(rounds, from => from <= start)], isLucky);

        static bool IsDropped(DropCandidate mod) => IsSuper(mod) && mod.Drop.Defence > 0;

        bool IsNow(DropCandidate mod) => mod.Drop.Defence is DropSources.Everywhere || mod.Drop.Defence <= start;
    }

    /// <summary>
    /// Heroes, skins and equipment that a super ball can contain, besides gold and chips. The probabilities add up to
    /// 1.
    /// </summary>
    public IEnumerable<DropChance> BallSuper()
    {
        DropChance[] figures =
        [
            new(DropKind.Hero, 0, 0.02),
            new(DropKind.Skin, 0, 0.03 * 0.95),
            new(DropKind.LegendarySkin, 0, 0.03 * 0.05),
        ];
        var superItems = grades.Select((share, i) =>
            new DropChance(DropKind.SuperItem, i + 1, Math.Max(0.00001, balls.Item * 0.1 * share)));
        DropChance[] named =
        [
            .. figures,
            .. ShareAmong(DropKind.Spray, balls.Spray, sprays.Where(IsIn)),
            .. ShareAmong(DropKind.Mod, balls.Mod * 0.04, mods.Where(IsSuper).Where(IsIn)),
            .. superItems,
            new(DropKind.LegendaryMod, 0, balls.Mod * 0.96),
        ];
        return [.. named, new(DropKind.LegendaryItem, 0, 1 - named.Sum(dropChance => dropChance.Chance))];

        static bool IsIn(DropCandidate candidate) => candidate.Drop.Ball is KindOfGoldenBall or DropSources.Everywhere;
    }

    /// <summary>Mods that can be won in a tombstone battle: those that the opponent's five heroes wear.</summary>
    /// <param name="grade">Selected grade of the tombstone, 0 to 9.</param>
    /// <param name="level">Selected strength of the opponents, 0 to 2.</param>
    public static IEnumerable<DropChance> Tombstone(IReadOnlyList<(int Id, int Rank)> worn, int grade, int level,
        bool isLucky)
    {
        // Chance that a tombstone battle gives a mod at all. It is divided among the opponent's mods.
        const double ChanceOfAnyMod = 0.5;
        double better = grade > 0 ? 0.05 + 0.03 * grade : 0, best = 0.001 * grade, learnt = 0.0005 * level;
        double rare = Of(Rare, 1 - better - best - learnt);
        double legendary = Of(Legendary, better), super = Of(Super, best + learnt);
        bool isMore = isLucky && grade > 0 && super > 0;
        double more = isMore ? super * (Luck - 1) : 0;
        var chances = from mod in worn
                      let chance = ChanceOf(mod.Rank)
                      where chance > 0
                      group chance by mod;
        // Several heroes can wear the same mod.
        return chances.Select(same =>
            new DropChance(DropKind.Mod, same.Key.Id, same.Sum() * ChanceOfAnyMod, isMore && same.Key.Rank == Super));

        double ChanceOf(int rank) => rank switch
        {
            Rare => rare - more,
            Legendary => legendary,
            Super => super + more,
            _ => 0,
        };

        double Of(int rank, double share) =>
            worn.Count(mod => mod.Rank == rank) is > 0 and var count ? share / count : 0;
    }

    static bool IsRare(DropCandidate candidate) => candidate.Rank == Rare;

    static bool IsSuper(DropCandidate candidate) => candidate.Rank == Super;

    static bool IsPlain(DropCandidate candidate) => candidate is { Rank: 0, Drop.Ball: > 0 };

    static bool IsInLeague(DropCandidate candidate) => candidate.Drop.League == 1;

    /// <summary>Gives each candidate the same probability.</summary>
    static IEnumerable<DropChance> GiveEach(DropKind kind, double chance, IEnumerable<DropCandidate> all) =>
        all.Select(candidate => new DropChance(kind, candidate.Id, chance));

    /// <summary>Divides a probability equally among candidates.</summary>
    static IEnumerable<DropChance> ShareAmong(DropKind kind, double chance, IEnumerable<DropCandidate> all) =>
        GiveEach(kind, chance / all.Count(), all);

    static IEnumerable<DropChance> Open(IEnumerable<DropCandidate> listed, Func<DropCandidate, bool> isNow,
        double chance, bool isLucky)
    {
        double share = chance / listed.Count(isNow) * (isLucky ? Luck : 1);
        return listed.Select(mod => isNow(mod)
            ? new DropChance(DropKind.Mod, mod.Id, share, isLucky)
            : new DropChance(DropKind.Mod, mod.Id, 0));
    }
}
