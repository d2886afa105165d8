using Fablemarch.Rules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>Content tables for Defence and Summon battles: enemies and drops.</summary>
sealed class WarIslandContent
{
    const int MaxMonsterParts = 5; // Highest number of parts that a SuperMonster has besides its core.
    const int MostEnemiesOfWave = 7; // Highest number of enemies in a wave of Defence.
    // Rows of the wave table whose "wave_kind" is this or higher belong to the story, not to a round.
    const int FirstWaveKindOfStory = 8;

    readonly Dictionary<(int Round, int Wave), int[]> waves = [];
    readonly IReadOnlyDictionary<int, UnitHealth> units;
    readonly List<int> rareMods = [];
    readonly int[] fellowshipPoints;

    public WarIslandContent(Func<string, TableReader> table, IReadOnlyDictionary<int, UnitHealth> units)
    {
        this.units = units;
        for (var row = table("summon"); row.Read();)
        {
            List<(int, bool, UnitHealth)> body = [(row.Id, false, units[row.Id])];
            for (int i = 0; i < MaxMonsterParts; i++)
                if (row.Int($"part{i}_id") is not 0 and var part)
                    body.Add((part, row.Int($"part{i}_death_drop_rise") == 1, units[part]));
            SuperMonsters.Add(row.Id, new(row.Id, row.Int("day_week"), [.. body]));
        }
        for (var row = table("defence_wave"); row.Read();)
        {
            if (row.Int("wave_kind") >= FirstWaveKindOfStory) continue;
            var enemies = Enumerable.Range(0, MostEnemiesOfWave).Select(i => row.Int($"unit{i}"));
            waves[(row.Int("round"), row.Int("wave_kind"))] = [.. enemies.Where(id => id != 0)];
        }
        for (var row = table("mod"); row.Read();)
            if (row.Int("rank") == Rare) rareMods.Add(row.Id);
        int all = 0;
        var levels = new SortedDictionary<int, int>();
        for (var row = table("fellowship"); row.Read();) levels[row.Int("level")] = row.Int("exp");
        fellowshipPoints = [0, .. levels.Values.Select(exp => all += exp)];
    }

    public Dictionary<int, SuperMonsterRow> SuperMonsters { get; } = [];

    /// <summary>Total fellowship points that are needed to reach a level.</summary>
    public int GetFellowshipPoints(int level) => fellowshipPoints[Math.Min(level, fellowshipPoints.Length - 1)];

    /// <summary>Unit IDs of all enemies in a round of Defence.</summary>
    public HashSet<int> FoesOf(int round) => [.. EnemiesOf(round)];

    /// <summary>Hit points of all enemies in a round of Defence together.</summary>
    public double HealthOf(int round) =>
        EnemiesOf(round).Sum(id => (double)units[id].At(EnemyRanks.OfDefence(round)));

    /// <summary>Unit ID of each enemy in a round of Defence. An ID can occur several times.</summary>
    IEnumerable<int> EnemiesOf(int round) =>
        waves.Where(wave => wave.Key.Round == round).SelectMany(wave => wave.Value);

    /// <summary>Draws a mod that a battle drops. Returns its ID, or 0 for none.</summary>
    /// <param name="listed">The mods that the drop list names.</param>
    /// <param name="ordinary">Chance of any other rare mod.</param>
    /// <param name="luck">Factor for all these chances.</param>
    public int DrawMod(IEnumerable<DropChance> listed, double ordinary, double luck, Random dice)
    {
        var others = rareMods.Select(id => new DropChance(DropKind.Mod, id, ordinary / rareMods.Count));
        return DropRates.Pick(listed.Concat(others), dice.NextDouble() / luck).Id;
    }

    /// <summary>Table row: a super monster.</summary>
    /// <param name="Day">Weekday on which the monster appears, from 1 for Monday.</param>
    /// <param name="Body">First the core, then each part: its unit ID, whether its loss improves the finds, and its
    /// health.</param>
    public sealed record SuperMonsterRow(int Id, int Day, (int Unit, bool Rises, UnitHealth Strength)[] Body)
    {
        /// <summary>Factor for the chances of finds: each destroyed part that improves them adds a tenth.</summary>
        /// <param name="left">Remaining hit points of each piece, in the order of <see cref="Body"/>.</param>
        public double Luck(int[] left) => 1 + 0.1 * Body.Where((piece, i) => piece.Rises && left[i] == 0).Count();

        public int[] Health(int rank) =>
            [.. Body.Select(piece => Rules.SummonRanks.Health(piece.Strength.Base, piece.Strength.Growth, rank))];
    }
}
