namespace Fablemarch.Game;

// Researches of the clan and their effects for the player.
public sealed partial class ClanData
{
    ClanResearchEffects? effects;
    DateTime counted;

    /// <summary>Active clan researches whose effect is temporary, ordered by the time at which it ends.</summary>
    public List<ClanActiveBuff> activeBuffs { get; } = [];

    /// <summary>Ids of the active clan researches whose effect is permanent.</summary>
    public List<int> passiveBuffs { get; } = [];

    /// <summary>Ids of all clan researches that were ever started.</summary>
    public List<int> clearBuffs { get; } = [];

    public event Action ChangeBuffEvent = delegate { };

    /// <summary>Sets the research whose effects the clan has now.</summary>
    /// <param name="researched">Ids of all researches that were ever started; null keeps the known ones. The active
    /// ones are added in both cases.</param>
    public void SetClanBuffs(ClanActiveBuff[] actives, int[] passives, int[]? researched)
    {
        activeBuffs.Clear();
        activeBuffs.AddRange(actives.Where(buff => buff.id != 0 && EndOf(buff) > ServerTime.Now).OrderBy(EndOf));
        passiveBuffs.Clear();
        passiveBuffs.AddRange(passives);
        if (researched != null)
        {
            clearBuffs.Clear();
            clearBuffs.AddRange(researched);
        }
        clearBuffs.AddRange(activeBuffs.Select(buff => buff.id).Concat(passives).Except(clearBuffs).ToArray());
        effects = null;
        ChangeBuffEvent();
    }

    public static DateTime EndOf(ClanActiveBuff research) =>
        long.TryParse(research.e_t, out long seconds)
            ? DateTimeOffset.FromUnixTimeSeconds(seconds).UtcDateTime
            : default;

    /// <summary>Finds an active clan research with a temporary effect; null if it is not active.</summary>
    public ClanActiveBuff? ActiveBuff(int id) =>
        activeBuffs.Find(buff => buff.id == id && EndOf(buff) > ServerTime.Now);

    public float GetBattleCostDiscountValue(LineupManager.KIND kind) => Effects.PriceOf(GetBuffMode(kind));

    public int GetSerialCountUpValue(LineupManager.KIND kind) => Effects.ExtraSeriesLength(GetBuffMode(kind));

    /// <summary>
    /// Combined bonuses of all active clan researches. They are calculated at most once a second, because screens ask
    /// for prices in every frame.
    /// </summary>
    ClanResearchEffects Effects
    {
        get
        {
            var now = ServerTime.Now;
            if (effects != null && (now - counted).Duration() < TimeSpan.FromSeconds(1)) return effects;
            counted = now;
            var active = activeBuffs.Select(buff => Effect(buff.id, EndOf(buff)));
            return effects = new([.. passiveBuffs.Select(id => Effect(id, DateTime.MaxValue)), .. active], now);
        }
    }

    /// <summary>Returns the effect of a research.</summary>
    static ClanResearchEffects.ActiveResearch Effect(int id, DateTime until) =>
        ClanResearchScript.GET(id)?.Research.Effect(until) ?? default;

    static ClanBuffModes GetBuffMode(LineupManager.KIND kind) => kind switch
    {
        LineupManager.KIND.WORLD =>
            IBattleState.Current.IsTombstoneSelected ? ClanBuffModes.Tombstone : ClanBuffModes.World,
        LineupManager.KIND.LEAGUE => ClanBuffModes.League,
        LineupManager.KIND.DEFENCE => ClanBuffModes.Defence,
        LineupManager.KIND.SUMMON => ClanBuffModes.Summon,
        _ => ClanBuffModes.None,
    };
}
