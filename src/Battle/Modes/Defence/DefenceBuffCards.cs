namespace Fablemarch.Battle;

/// <summary>
/// State of the buff cards in a defence: the player's points, the selected card, and the remaining rounds of each buff.
/// </summary>
public sealed class DefenceBuffCards
{
    const int MaxPoints = 10; // Largest number of points that the player can save for buff cards.

    readonly List<BuffDuration> addBuffList = [];
    readonly int[] buffTargets = new int[DefenceManager.BUFF_NONE_INDEX];
    int selectBuffId, selectBuffPoint;

    /// <summary>Points with which the player can buy buff cards.</summary>
    public int Points { get; private set; }

    /// <summary>Index of the selected card. -1 for none.</summary>
    public int Selected { get; private set; } = -1;

    /// <summary>
    /// Parameters of the command that buys the selected card: the card's ID and the remaining points.
    /// </summary>
    public CommandParameters Bill => [selectBuffId, Points - selectBuffPoint];

    public void Select(int index, DefenceBuffScript? card)
    {
        Selected = index;
        selectBuffId = card?.id ?? 0;
        selectBuffPoint = card?.point ?? 0;
    }

    public void Drop() => Select(-1, null);

    /// <summary>Adds a point after a won round, and removes buffs that have expired.</summary>
    public void Earn()
    {
        Points = Math.Min(MaxPoints, Points + 1);
        removeBuff();
    }

    public void Clear()
    {
        Points = 0;
        addBuffList.Clear();
        Drop();
    }

    public void useBuffCard(DefenceBuffScript card)
    {
        Points -= card.point;
        if (card.target == DefenceBuffScript.Target.LAST_DEATH)
        {
            if (BattleContext.Units.getBlueLastDie() is not { } fallen) return;
            fallen.Active = true;
            Command.send(fallen, Command.Type.commandRevival, [0, false, card.buff1?.Value ?? 0]);
            BattleContext.Units.removeBlueDie(fallen);
        }
        else
        {
            int only = Selected is >= 0 and < DefenceManager.BUFF_NONE_INDEX ? buffTargets[Selected] : 0;
            foreach (var hero in Living())
                if (card.target == DefenceBuffScript.Target.ALL || hero.Get<StageUnitStatus>()!.getUnit().id == only)
                    addBuff(hero, card);
        }
        setHeroDefenceBuff();
    }

    public void setBuffTarget(int index, int unitId) => buffTargets[index] = unitId;

    /// <summary>Returns the hero who would get the card's buff. Null if it is for all heroes or for none.</summary>
    public SceneObject? getBuffTarget(DefenceBuffScript card) => useBuffTarget(card.target, Living());

    public static SceneObject? useBuffTarget(DefenceBuffScript.Target target, List<SceneObject> heroes)
    {
        if (target == DefenceBuffScript.Target.LAST_DEATH) return BattleContext.Units.getBlueLastDie();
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
            hero.Get<StageBuffHandler>()!.Actives.Send(buff.ID, null, isForAllParts: false);
            if (card.type != DefenceBuffScript.Type.ONCE)
                addBuffList.Add(new() { target = hero, id = buff.ID, remainRound = (int)card.type });
        }
    }

    /// <summary>Removes the buffs that have lasted for their number of rounds.</summary>
    public void removeBuff()
    {
        for (int i = addBuffList.Count - 1; i >= 0; i--)
        {
            var lasting = addBuffList[i];
            if (--lasting.remainRound >= 1) continue;
            addBuffList.RemoveAt(i);
            if (lasting.target.OrNull()?.Get<StageBuffHandler>() is not { } buffs) continue;
            if (buffs.getActiveBuffs().Find(buff => buff.Script.ID == lasting.id) is { } active)
                buffs.Actives.SendRemoval(active);
        }
        setHeroDefenceBuff();
    }

    public static void setHeroDefenceBuff()
    {
        foreach (var hero in Living()) hero.Get<StageBuffHandler>()!.checkExistDefenceBuff();
    }

    /// <summary>Returns the heroes who are alive.</summary>
    static List<SceneObject> Living()
    {
        var heroes = new List<SceneObject>();
        if (BattleContext.IsOpen) BattleContext.Units.GetBlueTeam(false, heroes);
        heroes.RemoveAll(static hero => hero.Get<StageUnitStatus>()!.isEnd());
        return heroes;
    }

    /// <summary>Buff from a card, with the number of rounds for which it still lasts.</summary>
    sealed class BuffDuration
    {
        public required SceneObject target { get; init; }

        public int id { get; init; }

        public int remainRound { get; set; }
    }
}
