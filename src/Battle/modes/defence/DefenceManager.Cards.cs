/*
 * Keeps the chosen buff card, takes its price from the points and applies it to the heroes.
 * selectCard notes the slot and closes the selection; commandDefenceBuff hands the card to
 * useBuffCard, which revives the last fallen hero or passes living ones to addBuff. Buffs that
 * last are listed in addBuffList, where removeBuff counts them down. A card for a single hero
 * needs its unit id stored through setBuffTarget first.
 */
namespace Fablemarch.Game;

// The card that is bought between two rounds, and what it does.
public sealed partial class DefenceManager
{
    readonly List<BuffDuration> addBuffList = [];
    /// <summary>
    /// Unit ids by card slot. BUFF_NONE_INDEX stands for no card, so it has no entry here and valid
    /// slots end one below it.
    /// </summary>
    readonly int[] buffTargets = new int[BUFF_NONE_INDEX];
    int selectBuffId, selectBuffPoint;

    public DefenceBuffCardSelect? warDefenceBuffSelect { get; set; }

    /// <summary>-1 for none.</summary>
    public int selectedIndex { get; private set; } = -1;

    public void selectCard(int index)
    {
        selectedIndex = index;
        var card = index == BUFF_NONE_INDEX ? null : warDefenceBuffSelect.OrNull()?.BuffList[index].buff;
        (selectBuffId, selectBuffPoint) = (card?.id ?? 0, card?.point ?? 0);
        Story.Done();
        warDefenceBuffSelect.OrNull()?.disable();
    }

    /// <summary>Its id, and what is left then.</summary>
    public void commandDefenceBuff(Parameters parameters)
    {
        // An id of 0, or one without a script, costs nothing. The card is used before the
        // selection is cleared, because useBuffCard finds its hero through selectedIndex.
        if (parameters.Int(0) is not 0 and var id && DefenceBuffScript.GET(id) is { } card) useBuffCard(card);
        (selectedIndex, selectBuffId, selectBuffPoint) = (-1, 0, 0);
    }

    public void useBuffCard(DefenceBuffScript card)
    {
        buffPoint -= card.point;
        if (card.target == DefenceBuffScript.Target.LAST_DEATH)
        {
            if (Battle.Units.getBlueLastDie() is not { } fallen) return;
            fallen.Active = true;
            Command.send(fallen, Command.Type.commandRevival, [0, false, card.buff1?.Value ?? 0]);
            // Off the list of the fallen, or the next reviving card could be given the same hero.
            Battle.Units.removeBlueDie(fallen);
        }
        else
        {
            // The hero was fixed when setBuffTarget was called; it is not worked out again here.
            // Cards for ALL ignore this id.
            int only = selectedIndex is >= 0 and < BUFF_NONE_INDEX ? buffTargets[selectedIndex] : 0;
            foreach (var hero in Living())
                if (card.target == DefenceBuffScript.Target.ALL || hero.Get<StageUnitStatus>()!.getUnit().id == only) addBuff(hero, card);
        }
        setHeroDefenceBuff();
    }

    public void setBuffTarget(int index, int unitId) => buffTargets[index] = unitId;

    /// <summary>Whom it would help; null for everybody, or nobody.</summary>
    public SceneObject? getBuffTarget(DefenceBuffScript card) => useBuffTarget(card.target, Living());

    /// <summary>
    /// Sorts the given list in place and takes its first hero: HP_LOW orders by current health
    /// ascending, so the lowest comes out. Targets without an order, such as ALL, and an empty list
    /// give null.
    /// </summary>
    public static SceneObject? useBuffTarget(DefenceBuffScript.Target target, List<SceneObject> heroes)
    {
        if (target == DefenceBuffScript.Target.LAST_DEATH) return Battle.Units.getBlueLastDie();
        Comparison<SceneObject>? order = target switch
        {
            DefenceBuffScript.Target.HP_LOW => StageAIPattern.currenthpAscending,
            DefenceBuffScript.Target.HP_HIGH => StageAIPattern.currenthpDescending,
            DefenceBuffScript.Target.ATK_HIGH => StageAIPattern.baseatkDescending,
            DefenceBuffScript.Target.ATK_LOW => StageAIPattern.baseatkAscending,
            DefenceBuffScript.Target.DEF_HIGH => StageAIPattern.basedefDescending,
            DefenceBuffScript.Target.DEF_LOW => StageAIPattern.basedefAscending,
            DefenceBuffScript.Target.ATK_SPEED_HIGH => StageAIPattern.baseatkspeedDescending,
            DefenceBuffScript.Target.ATK_SPEED_LOW => StageAIPattern.baseatkspeedAscending,
            DefenceBuffScript.Target.MOVE_SPEED_HIGH => StageAIPattern.movingspeedDescending,
            DefenceBuffScript.Target.MOVE_SPEED_LOW => StageAIPattern.movingspeedAscending,
            DefenceBuffScript.Target.ATK_ATK_SPEED_HIGH => StageAIPattern.baseatkAndAtkspeedDescending,
            DefenceBuffScript.Target.HP_DEF_HIGH => StageAIPattern.basemaxhpAndbasedefDescending,
            DefenceBuffScript.Target.CRITICAL_RATE_HIGH => StageAIPattern.BaseCriticalRateDescending,
            _ => null,
        };
        if (order == null || heroes.Count == 0) return null;
        StageAIPattern.initTargets(heroes[0]);
        heroes.Sort(order);
        return heroes[0];
    }

    public void addBuff(SceneObject hero, DefenceBuffScript card)
    {
        foreach (var buff in (ReadOnlySpan<BuffScript?>)[card.buff1, card.buff2, card.buff3])
        {
            if (buff == null) continue;
            hero.Get<StageBuffHandler>()!.addActiveBuff(buff.ID, null, false, false, false);
            // The number behind the card's type is its length in rounds. A card of type ONCE is
            // not listed, so removeBuff never ends what it gave.
            if (card.type != DefenceBuffScript.Type.ONCE) addBuffList.Add(new() { target = hero, id = buff.ID, remainRound = (int)card.type });
        }
    }

    /// <summary>A round is over: what lasted so long ends.</summary>
    public void removeBuff()
    {
        // Backwards, so that RemoveAt does not shift entries still to be visited.
        for (int i = addBuffList.Count - 1; i >= 0; i--)
        {
            var lasting = addBuffList[i];
            // Counts first, then checks: a buff entered with 2 drops to 1 and stays, and ends at
            // the next call, at 0.
            if (--lasting.remainRound >= 1) continue;
            if (lasting.target != null && lasting.target.Get<StageBuffHandler>() is { } buffs && buffs.getActiveBuffs().Find(buff => buff.Script.ID == lasting.id) is { } active) buffs.removeActiveBuff(active);
            addBuffList.RemoveAt(i);
        }
        setHeroDefenceBuff();
    }

    public static void setHeroDefenceBuff()
    {
        foreach (var hero in Living()) hero.Get<StageBuffHandler>()!.checkExistDefenceBuff();
    }

    /// <summary>Everybody stands again on a new field: nobody has to be called back there.</summary>
    bool CanHelpNow(DefenceBuffScript card) => !IsReloaded && Battle.IsOpen && getBuffTarget(card) != null;

    /// <summary>
    /// Builds a new list at each call, so useBuffTarget may reorder it freely. It is empty while no
    /// battle is open.
    /// </summary>
    static List<SceneObject> Living()
    {
        var heroes = new List<SceneObject>();
        if (Battle.IsOpen) Battle.Units.GetBlueTeam(false, heroes);
        heroes.RemoveAll(static hero => hero.Get<StageUnitStatus>()!.isEnd());
        return heroes;
    }

    /// <summary>What a card has given, and for how many round starts.</summary>
    sealed class BuffDuration
    {
        public required SceneObject target { get; init; }

        public int id { get; init; }

        public int remainRound { get; set; }
    }
}
