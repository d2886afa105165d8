namespace Fablemarch.Battle;

// Reactions to events of the hero.
public sealed partial class BattleSlot
{
    // Seconds after which the icons follow the hero's buffs. Some buffs last for one frame and would only flicker.
    const float MarkDelay = 0.25f;

    readonly Action showMarks; // PERF: a field, so that buffs allocate nothing.
    bool IsBuff, IsDeBuff, isDead, isRaised;
    Sprite? card;

    public BattleSlot() => showMarks = ShowMarks;

    void Listen()
    {
        hero!.OnDieEvent += OnDie;
        hero.OnRevivalEvent += OnRevival;
        hero.OnChangeBattlePointEvent += OnBattlePoint;
        hero.OnChangeMaxBattlePointEvent += OnMaxBattlePoint;
        hero.OnChangeBuffListEvent += OnBuffList;
        hero.OnChangeDefenceBuffEvent += OnDefenceBuff;
        hero.OnChangeCurrentHP += OnHP;
        hero.onAddBuffEvent += battleHeroInfo.AddBuff;
        hero.onRemoveBuffEvent += battleHeroInfo.RemoveBuff;
    }

    void Leave()
    {
        // Not "== null", which is also true for a destroyed hero: his events must be removed, too.
        if (ReferenceEquals(hero, null)) return;
        hero.OnDieEvent -= OnDie;
        hero.OnRevivalEvent -= OnRevival;
        hero.OnChangeBattlePointEvent -= OnBattlePoint;
        hero.OnChangeMaxBattlePointEvent -= OnMaxBattlePoint;
        hero.OnChangeBuffListEvent -= OnBuffList;
        hero.OnChangeDefenceBuffEvent -= OnDefenceBuff;
        hero.OnChangeCurrentHP -= OnHP;
        hero.onAddBuffEvent -= battleHeroInfo.AddBuff;
        hero.onRemoveBuffEvent -= battleHeroInfo.RemoveBuff;
    }

    void OnHP(float current, float baseHp)
    {
        hpBar.UpdateHP(current, baseHp);
        warning.SetHealth(current, baseHp, Clock.RealNow);
        hpText.Show((int)(current / baseHp * 100), Lang.Notation.PercentFormat);
    }

    void OnDie()
    {
        isDead = true;
        if (battleHeroInfo.isActive) BattleContext.Display?.CloseHeroInfo(); // A dead hero has no buffs to list.
        foreach (var skill in skillPanel)
        {
            skill.SetBlackAndWhite();
            skill.Object.Get<SkillIconEffectHandler>()!.turnOffDie();
        }
        heroPRT.SetBlackAndWhite();
        Rise(false);
        ShowMarks();
    }

    void OnRevival()
    {
        isDead = false;
        foreach (var skill in skillPanel) skill.SetNormal();
        heroPRT.SetNormal();
        ShowMarks();
    }

    void OnBattlePoint(int skill, int points)
    {
        var (card, effects) = (skillPanel[skill], skillPanel[skill].Object.Get<SkillIconEffectHandler>()!);
        if (card.IsReady && points == 0) effects.setSkillUseEffect();
        card.SetBattlePoint(points);
        effects.showCount(points, card.maxBattlePoint);
        Rise(!isDead && Array.Exists(skillPanel, static skill => skill.IsReady));
    }

    /// <summary>Raises the portrait on the hero's card while one of the hero's skills is ready, or lowers it.</summary>
    void Rise(bool isUp)
    {
        if (isUp == isRaised) return;
        isRaised = isUp;
        heroPRT.Object.Get<TweenPlayer>()!.Play(isUp ? "up" : "down");
    }

    void OnMaxBattlePoint(int skill, int maximum) => skillPanel[skill].SetMaxBattlePoint(maximum);

    void OnBuffList(bool hasBuff, bool hasDebuff)
    {
        (IsBuff, IsDeBuff) = (hasBuff, hasDebuff);
        if (!IsPending(showMarks)) After(MarkDelay, showMarks);
    }

    void OnDefenceBuff(int id)
    {
        card = id != 0 && DefenceBuffScript.GET_DEFENCE_BUFF(id) is { type: not 0 } found
            ? Resources.Load<Sprite>($"defence/d_buff_{(int)found.sort}")
            : null;
        ShowMarks();
    }

    /// <summary>
    /// Shows the icons for buffs, debuffs and the buff card bought in a defence. Hides them while the hero is dead.
    /// </summary>
    void ShowMarks()
    {
        (buff.Object.Active, debuff.Object.Active) = (IsBuff && !isDead, IsDeBuff && !isDead);
        defenceBuff.Object.Active = !isDead && card != null;
        defenceBuff.Sprite = card;
        chain.Grey = isDead;
    }
}
