namespace Fablemarch.Game;

// What the company has studied, and what that changes for the player.
public sealed partial class ClanData
{
    ClanResearchEffects? effects;
    DateTime counted;

    /// <summary>Those with an end, the next one first.</summary>
    public List<ClanActiveBuff> activeBuffs { get; } = [];

    /// <summary>Those that work for good.</summary>
    public List<int> passiveBuffs { get; } = [];

    /// <summary>All that were ever begun.</summary>
    public List<int> clearBuffs { get; } = [];

    public event Action ChangeBuffEvent = delegate { };

    /// <param name="researched">None if it is not told: then it is what was known, and all that works.</param>
    public void SetClanBuffs(ClanActiveBuff[] actives, int[] passives, int[]? researched)
    {
        activeBuffs.Clear();
        activeBuffs.AddRange(actives.Where(one => one.id != 0 && EndOf(one) > ServerTime.Now).OrderBy(EndOf));
        passiveBuffs.Clear();
        passiveBuffs.AddRange(passives);
        if (researched != null)
        {
            clearBuffs.Clear();
            clearBuffs.AddRange(researched);
        }
        clearBuffs.AddRange(activeBuffs.Select(one => one.id).Concat(passives).Except(clearBuffs).ToArray());
        effects = null;
        ChangeBuffEvent();
    }

    public static DateTime EndOf(ClanActiveBuff research) =>
        long.TryParse(research.e_t, out long seconds) ? DateTimeOffset.FromUnixTimeSeconds(seconds).UtcDateTime : default;

    /// <summary>It works, and has an end.</summary>
    public ClanActiveBuff? ActiveBuff(int id) => activeBuffs.Find(one => one.id == id && EndOf(one) > ServerTime.Now);

    public float GetBattleCostDiscountValue(LineupManager.KIND kind) => Effects.PriceOf(March(kind));

    public int GetSerialCountUpValue(LineupManager.KIND kind) => Effects.ExtraSeriesLength(March(kind));

    /// <summary>Prices are asked for with every picture: they are counted anew once a second.</summary>
    ClanResearchEffects Effects
    {
        get
        {
            var now = ServerTime.Now;
            if (effects != null && (now - counted).Duration() < TimeSpan.FromSeconds(1)) return effects;
            counted = now;
            return effects = new([.. passiveBuffs.Select(id => Effect(id, DateTime.MaxValue)), .. activeBuffs.Select(one => Effect(one.id, EndOf(one)))], now);
        }
    }

    static ClanResearchEffects.ActiveResearch Effect(int id, DateTime until) => ClanResearchScript.GET(id)?.Research.Effect(until) ?? default;

    static ClanBuffModes March(LineupManager.KIND kind) => kind switch
    {
        LineupManager.KIND.WORLD => IBattleState.Current.IsTombstoneSelected ? ClanBuffModes.Tombstone : ClanBuffModes.World,
        LineupManager.KIND.LEAGUE => ClanBuffModes.League,
        LineupManager.KIND.DEFENCE => ClanBuffModes.Defence,
        LineupManager.KIND.SUMMON => ClanBuffModes.Summon,
        _ => ClanBuffModes.None,
    };
}
