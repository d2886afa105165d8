using System.Globalization;
using Fablemarch.Rules;
using ICSharpCode.SharpZipLib.BZip2;

namespace Fablemarch.Server;

/// <summary>What the log of a battle tells.</summary>
sealed class BattleLog
{
    const int PartsOfHero = 12, StrengthsOfHero = 10, FirstMod = 7;
    const int TimeLimit = 300, StampsASecond = 100;

    /// <summary>No battle has a tenth as much to tell. In letters.</summary>
    const int Longest = 4_000_000;

    readonly Dictionary<string, (int Id, bool IsRed)> units = [];
    readonly HashSet<string> fallen = [];
    readonly Dictionary<UnitStat, long> stats = [];
    readonly List<(string Unit, int Amount)> wounds = [];
    string[] team = [], foes = [];
    int lastStamp;

    /// <exception cref="FormatException">It is no log, or breaks off.</exception>
    public BattleLog(string text)
    {
        if (!text.EndsWith(CommandPacket.RecordEnd)) throw new FormatException("the log has no end");
        foreach (var record in text.AsSpan(0, text.Length - 1).Split(CommandPacket.RecordEnd)) Read(CommandPacket.Read(text[record]));
    }

    /// <summary>How long it has lasted, at least.</summary>
    public int Seconds => lastStamp / StampsASecond;

    /// <summary>What its last record of an ending says; null when it has none.</summary>
    public string[]? ChainAttack { get; private set; }

    /// <summary>For battles that are over once the heroes have nobody left to fight.</summary>
    public bool IsWon => ChainAttack != null;

    /// <summary>Who fought and how strong: <see cref="TeamOf"/>.</summary>
    public string Team => StrengthOf(team);

    /// <summary>The same of the lineup against them, if it was one.</summary>
    public string Foes => StrengthOf(foes);

    /// <summary>The bookmarks that they carried.</summary>
    public IEnumerable<int> FoesMods => foes.Where((_, i) => i % PartsOfHero >= FirstMod).Select(Number).Where(id => id > 0);

    public IEnumerable<int> Heroes => team.Where((_, i) => i % PartsOfHero == 0).Select(Number);

    /// <summary>Everybody who was there, by the row of his unit.</summary>
    public IEnumerable<int> Units => units.Values.Select(unit => unit.Id);

    /// <summary>The same for the enemies who fell.</summary>
    public IEnumerable<int> Beaten => fallen.Where(units.ContainsKey).Select(name => units[name]).Where(unit => unit.IsRed).Select(unit => unit.Id);

    /// <summary>The same for those who have not.</summary>
    public IEnumerable<int> Standing => units.Where(unit => unit.Value.IsRed && !fallen.Contains(unit.Key)).Select(unit => unit.Value.Id);

    /// <summary>Nobody of the lineup against them was left.</summary>
    public bool HasBeatenFoes => !foes.Where((_, i) => i % PartsOfHero == 0).Select(Number).Except(Beaten).Any();

    public int Kills => (int)Math.Clamp(stats.GetValueOrDefault(UnitStat.KILL_COUNT), 0, int.MaxValue);

    public int Deaths => fallen.Count(IsHero);

    /// <summary>How many were broken open.</summary>
    public int Parcels { get; private set; }

    /// <summary>What an enemy has left who began the battle with so much.</summary>
    /// <param name="most">What it can have at all.</param>
    public int Left(int unit, int health, int most)
    {
        foreach (var (name, amount) in wounds)
            if (health > 0 && units.TryGetValue(name, out var one) && one.IsRed && one.Id == unit) health = Math.Clamp(health - amount, 0, most);
        return health;
    }

    /// <summary>As it travels; null when it is none.</summary>
    public static BattleLog? Unpack(string packed)
    {
        try
        {
            return new BattleLog(CompressedText.Unpack(packed, Longest));
        }
        catch (Exception fault) when (fault is FormatException or OverflowException or BZip2Exception or IOException)
        {
            return null;
        }
    }

    /// <param name="level">How often the tale has been told again.</param>
    public int Points(int level)
    {
        long left = Math.Max(0, TimeLimit - lastStamp / StampsASecond), survivors = units.Keys.Count(IsHero) - Deaths;
        long damage = stats.Where(one => one.Key != UnitStat.KILL_COUNT).Sum(one => one.Value);
        return (int)Math.Min(int.MaxValue, (left * 100 + survivors * 10_000 + Kills * 100 + damage) * (1 + 0.1 * Math.Max(0, level - 1)));
    }

    /// <summary>What the log of these heroes' battle will say of them.</summary>
    public static string TeamOf(IEnumerable<HeroInfo> heroes) =>
        string.Join(',', heroes.SelectMany(hero => (int[])[hero.id, hero.r, hero.t, hero.s, hero.i, hero.m0, hero.m1, hero.m2, hero.m3, hero.m4]));

    /// <summary>Who they are.</summary>
    /// <param name="team">See <see cref="TeamOf"/>.</param>
    public static IEnumerable<int> HeroesOf(string team) =>
        team.Split(',', StringSplitOptions.RemoveEmptyEntries).Where((_, i) => i % StrengthsOfHero == 0).Select(Number);

    static string StrengthOf(string[] heroes) => string.Join(',', heroes.Where((_, i) => i % PartsOfHero is not (1 or 2))); // Costume and dye strike nobody.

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
                // Who stands there since an earlier round is not named again.
                foreach (int hero in Heroes) units.TryAdd(place++.ToString(CultureInfo.InvariantCulture), (hero, false));
                break;
            case BattleCommand.Type.commandRedInfo: foes = parameters; break;
            case BattleCommand.Type.commandUnitID when parameters.Length == 4:
                units[record.target] = (Number(parameters[0]), parameters[3] == "1");
                break;
            case BattleCommand.Type.commandCheckDie: fallen.Add(record.target); break;
            case BattleCommand.Type.commandPlayHeroScene: ChainAttack = parameters; break;
            case BattleCommand.Type.commandOpenSupplyBox: Parcels++; break;
            case BattleCommand.Type.commandDoDamageEvent when parameters.Length > 1: wounds.Add((record.target, Number(parameters[1]))); break;
            case BattleCommand.Type.commandUpdateStat when parameters.Length == 2:
                Count(record.target, (UnitStat)Number(parameters[0]), Number(parameters[1]));
                break;
        }
    }

    void Count(string unit, UnitStat stat, int amount)
    {
        if (stat == UnitStat.HEAL_POINT) wounds.Add((unit, -amount));
        else if (CountsForPoints(stat) && IsHero(unit)) stats[stat] = stats.GetValueOrDefault(stat) + amount;
    }

    static bool CountsForPoints(UnitStat stat) => stat is UnitStat.COMMON_GET_DAMAGE or UnitStat.SKILL_GET_DAMAGE
        or UnitStat.COMMON_GIVE_DAMAGE or UnitStat.SKILL_GIVE_DAMAGE or UnitStat.KILL_COUNT;

    static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);
}
