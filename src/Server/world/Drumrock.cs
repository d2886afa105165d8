using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who waits on Drumrock, and what is found there.</summary>
sealed class Drumrock
{
    const int Parts = 5, Rare = 1, Super = 3, Story = 8;

    readonly Dictionary<(int Round, int Wave), int[]> waves = [];
    readonly List<Prize> supers = [];
    readonly List<int> rares = [];
    readonly int[] friendship;

    public Drumrock(Func<string, TableReader> table)
    {
        var units = new Dictionary<int, (float Hp, float Growth)>();
        for (var row = table("unit"); row.Read();) units[row.Id] = (row.Float("hero_hp"), row.Float("hero_hp_value"));
        for (var row = table("summon"); row.Read();)
            Colossals.Add(row.Id, new(row.Id, row.Int("day_week"), [(row.Id, false, units[row.Id]),
                .. Enumerable.Range(0, Parts).Select(i => (Id: row.Int($"part{i}_id"), Rises: row.Int($"part{i}_death_drop_rise") == 1)).Where(part => part.Id != 0).Select(part => (part.Id, part.Rises, units[part.Id]))]));
        for (var row = table("defence_wave"); row.Read();)
            if (row.Int("wave_kind") < Story) waves[(row.Int("round"), row.Int("wave_kind"))] = [.. Enumerable.Range(0, 7).Select(i => row.Int($"unit{i}")).Where(id => id != 0)];
        for (var row = table("mod"); row.Read();)
        {
            if (row.Int("rank") == Rare) rares.Add(row.Id);
            string[] summon = row.Text("drop_summon").Split(';');
            if (row.Int("rank") == Super) supers.Add(new(row.Id, row.Int("drop_defence"), Cell.ToInt(summon[0]), summon[1..]));
        }
        int all = 0;
        var levels = new SortedDictionary<int, int>();
        for (var row = table("fellowship"); row.Read();) levels[row.Int("level")] = row.Int("exp");
        friendship = [0, .. levels.Values.Select(exp => all += exp)];
    }

    public Dictionary<int, Colossal> Colossals { get; } = [];

    /// <summary>All that it takes to reach that level.</summary>
    public int FriendshipOf(int level) => friendship[Math.Min(level, friendship.Length - 1)];

    /// <summary>Everybody who comes in that round.</summary>
    public HashSet<int> FoesOf(int round) => [.. waves.Where(one => one.Key.Round == round).SelectMany(one => one.Value)];

    /// <summary>The bookmark found after a colossal is calm; 0 for none.</summary>
    /// <param name="luck">1 for what is usual.</param>
    public int FindOfColossal(int unit, int rank, double ordinary, double luck, Random dice) =>
        Find([.. supers.Where(one => one.Colossal == DropCells.Everywhere || one.Colossal == unit && one.Ranks.Contains($"{"EDCBAS"[rank - 1]}")).Select(one => one.Id)], DrumrockFinds.OfColossal(rank) * luck, ordinary * luck, dice);

    /// <summary>The same after a round on the bridge.</summary>
    /// <param name="start">Where the run has begun.</param>
    public int FindOfBridge(int start, double ordinary, double luck, Random dice) =>
        Find([.. supers.Where(one => one.Bridge == DropCells.Everywhere || one.Bridge > 0 && one.Bridge <= start).Select(one => one.Id)], DrumrockFinds.OfBridge(start) * luck, ordinary * luck, dice);

    int Find(int[] best, double chance, double ordinary, Random dice)
    {
        if (best.Length > 0 && dice.NextDouble() < chance) return best[dice.Next(best.Length)];
        return dice.NextDouble() < ordinary ? rares[dice.Next(rares.Count)] : 0;
    }

    /// <param name="Day">Monday is 1.</param>
    /// <param name="Body">The core first, then each part: its unit, whether its loss betters the finds, and what it can bear.</param>
    public sealed record Colossal(int Id, int Day, (int Unit, bool Rises, (float Hp, float Growth) Strength)[] Body)
    {
        public int[] Health(int rank) => [.. Body.Select(piece => Rules.Colossals.Health(piece.Strength.Hp, piece.Strength.Growth, rank))];
    }

    /// <param name="Bridge">From which start on; 0 for never.</param>
    sealed record Prize(int Id, int Bridge, int Colossal, string[] Ranks);
}
