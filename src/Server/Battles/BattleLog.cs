using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Reads the log of a battle, which the game writes.</summary>
sealed class BattleLog
{
    const int PartsOfHero = 12; // Number of values for each hero in the list of a lineup.
    const int StrengthsOfHero = 10; // Number of values for each hero in the list of strengths.
    const int FirstMod = 7; // Index of a hero's first mod among his values.
    const int StampsASecond = 100; // The log counts time in hundredths of a second.

    /// <summary>Maximum length of a log in characters. The longest real battle had 110,000.</summary>
    const int Longest = 400_000;

    readonly Dictionary<string, (int Id, bool IsRed)> units = [];
    readonly HashSet<string> fallen = [];
    readonly Dictionary<UnitStat, long> stats = [];
    readonly List<(string Unit, int Amount)> healthChanges = [];
    string[] team = [], foes = [];
    int lastStamp;

    /// <exception cref="FormatException">The text is not a log, or it is cut off.</exception>
    public BattleLog(string text)
    {
        if (!text.EndsWith(CommandPacket.RecordEnd)) throw new FormatException("the log has no end");
        foreach (var record in text.AsSpan(0, text.Length - 1).Split(CommandPacket.RecordEnd))
            Read(CommandPacket.Read(text[record]));
    }

    /// <summary>
    /// Time from the start of the battle to the final record of the log, in seconds. The battle may have lasted a
    /// little longer.
    /// </summary>
    public int Seconds => lastStamp / StampsASecond;

    /// <summary>
    /// Parameters of the last record that ends the battle or a round; null if there is none. Their meaning depends on
    /// the mode.
    /// </summary>
    public string[]? EndRecord { get; private set; }

    /// <summary>
    /// Whether the player has won. Only valid for battles by the rules of stages, whose log gets the final record only
    /// after a victory.
    /// </summary>
    public bool IsWon => EndRecord != null;

    /// <summary>The player's heroes and their strength, as <see cref="TeamOf"/> writes them.</summary>
    public string Team => StrengthOf(team);

    /// <summary>
    /// The heroes of the other player as <see cref="TeamOf"/> writes them; empty if no other player's lineup was
    /// fought.
    /// </summary>
    public string Foes => StrengthOf(foes);

    /// <summary>IDs of the mods that the heroes of the other player wear.</summary>
    public IEnumerable<int> FoesMods =>
        foes.Where((_, i) => i % PartsOfHero >= FirstMod).Select(Number).Where(id => id > 0);

    public IEnumerable<int> Heroes => team.Where((_, i) => i % PartsOfHero == 0).Select(Number);

    /// <summary>Unit IDs of everybody who took part.</summary>
    public IEnumerable<int> Units => units.Values.Select(unit => unit.Id);

    /// <summary>Unit IDs of the enemies that fell.</summary>
    public IEnumerable<int> FallenEnemies =>
        fallen.Where(units.ContainsKey).Select(name => units[name]).Where(unit => unit.IsRed).Select(unit => unit.Id);

    /// <summary>Unit IDs of the enemies that were not defeated.</summary>
    public IEnumerable<int> RemainingEnemies =>
        units.Where(unit => unit.Value.IsRed && !fallen.Contains(unit.Key)).Select(unit => unit.Value.Id);

    /// <summary>Whether all heroes of the other player's lineup fell.</summary>
    public bool HasBeatenFoes => !foes.Where((_, i) => i % PartsOfHero == 0).Select(Number).Except(FallenEnemies).Any();

    public int Kills => (int)Math.Clamp(stats.GetValueOrDefault(UnitStat.KILL_COUNT), 0, int.MaxValue);

    /// <summary>
    /// Number of the player's heroes who have fallen. After a battle lost on time, these are all heroes, also those who
    /// had health left.
    /// </summary>
    public int Deaths => fallen.Count(IsHero);

    /// <summary>Number of the player's heroes who haven't fallen, see <see cref="Deaths"/>.</summary>
    public int Survivors => units.Keys.Count(IsHero) - Deaths;

    /// <summary>Sum of the damage that the heroes have dealt and the damage that they have taken.</summary>
    public long Damage => stats.Where(pair => pair.Key != UnitStat.KILL_COUNT).Sum(pair => pair.Value);

    /// <summary>Number of supply boxes that were opened.</summary>
    public int SupplyBoxes { get; private set; }

    /// <summary>
    /// Remaining hit points of an enemy at the end of the battle, computed from its hit points at the start and the
    /// damage and healing in the log.
    /// </summary>
    /// <param name="most">The enemy's maximum health, which healing can't exceed.</param>
    public int GetRemainingHealth(int unit, int health, int most)
    {
        foreach (var (name, amount) in healthChanges)
            if (health > 0 && units.TryGetValue(name, out var one) && one.IsRed && one.Id == unit)
                health = Math.Clamp(health - amount, 0, most);
        return health;
    }

    /// <summary>Reads a log as the game sends it, compressed. Null if it can't be read.</summary>
    public static BattleLog? Unpack(string packed)
    {
        try
        {
            return new BattleLog(CompressedText.Unpack(packed, Longest));
        }
        catch (Exception) // Decompressing damaged data can throw anything.
        {
            return null;
        }
    }

    /// <summary>Computes the score of the battle.</summary>
    /// <param name="level">Challenge level; 0 outside a challenge.</param>
    public int Points(int level) => BattlePoints.OfStage(Seconds, Survivors, Kills, Damage, level);

    /// <summary>
    /// Writes heroes and their equipment as text, so that two lineups can be compared: ten numbers for each hero,
    /// without skin and spray.
    /// </summary>
    public static string TeamOf(IEnumerable<HeroInfo> heroes) =>
        string.Join(',',
            heroes.SelectMany(hero =>
                (int[])[hero.id, hero.r, hero.t, hero.s, hero.i, hero.m0, hero.m1, hero.m2, hero.m3, hero.m4]));

    /// <summary>IDs of the heroes in a text of <see cref="TeamOf"/>.</summary>
    /// <param name="team">Text of <see cref="TeamOf"/>.</param>
    public static IEnumerable<int> HeroesOf(string team) =>
        team.Split(',', StringSplitOptions.RemoveEmptyEntries).Where((_, i) => i % StrengthsOfHero == 0).Select(Number);

    /// <summary>IDs and ranks of the heroes in a text of <see cref="TeamOf"/>.</summary>
    public static IEnumerable<(int Id, int Rank)> RanksOf(string team) =>
        team.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(Number).Chunk(StrengthsOfHero)
            .Select(hero => (hero[0], hero[1]));

    /// <summary>Returns the part of a lineup that influences a battle, without skins and sprays.</summary>
    static string StrengthOf(string[] heroes) =>
        string.Join(',', heroes.Where((_, i) => i % PartsOfHero is not (1 or 2)));

    bool IsHero(string name) => units.TryGetValue(name, out var unit) && !unit.IsRed && Heroes.Contains(unit.Id);

    void Read(CommandPacket record)
    {
        string[] parameters = record.parameter;
        lastStamp = Math.Max(lastStamp, record.frameCount);
        switch ((BattleCommand.Type)record.command)
        {
            case BattleCommand.Type.commandBlueInfo:
                team = parameters;
                int place = 0;
                // The log of a later round doesn't name the heroes again who have been there since an earlier one.
                foreach (int hero in Heroes)
                    units.TryAdd(place++.ToString(CultureInfo.InvariantCulture), (hero, false));
                break;
            case BattleCommand.Type.commandRedInfo: foes = parameters; break;
            case BattleCommand.Type.commandUnitID when parameters.Length == 4:
                units[record.target] = (Number(parameters[0]), parameters[3] == "1");
                break;
            case BattleCommand.Type.commandCheckDie: fallen.Add(record.target); break;
            case BattleCommand.Type.commandPlayHeroScene: EndRecord = parameters; break;
            case BattleCommand.Type.commandOpenSupplyBox: SupplyBoxes++; break;
            case BattleCommand.Type.commandDoDamageEvent when parameters.Length > 1:
                healthChanges.Add((record.target, Math.Max(0, Number(parameters[1]))));
                break;
            case BattleCommand.Type.commandUpdateStat when parameters.Length == 2:
                Count(record.target, (UnitStat)Number(parameters[0]), Number(parameters[1]));
                break;
        }
    }

    void Count(string unit, UnitStat stat, int amount)
    {
        amount = Math.Max(0, amount); // The game writes no negative ones, which would hide impossible damage.
        if (stat == UnitStat.HEAL_POINT) healthChanges.Add((unit, -amount));
        else if (CountsForPoints(stat) && IsHero(unit)) stats[stat] = stats.GetValueOrDefault(stat) + amount;
    }

    static bool CountsForPoints(UnitStat stat) => stat is UnitStat.COMMON_GET_DAMAGE or UnitStat.SKILL_GET_DAMAGE
        or UnitStat.COMMON_GIVE_DAMAGE or UnitStat.SKILL_GIVE_DAMAGE or UnitStat.KILL_COUNT;

    static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);
}
