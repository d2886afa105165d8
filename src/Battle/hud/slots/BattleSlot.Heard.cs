/*
 * Keeps the slot's portrait, skills, health and marks in step with its hero through his events.
 * Listen subscribes and Leave takes back the same handlers, so the two lists must match. The
 * handlers share isDead, the buff flags and the card, from which ShowMarks works out what is
 * visible.
 */
namespace Fablemarch.Battle;

// What the slot hears of its hero.
public sealed partial class BattleSlot
{
    bool IsBuff, IsDeBuff, isDead, isRaised;
    Sprite? card;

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
        // Asks only whether the field holds a reference, so the handlers also come off a hero whom
        // == might call null.
        if (ReferenceEquals(hero, null)) return; // Also one who has gone before.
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
        // Goes out at zero as well as at LowHealthShare or above.
        danger.Active = current > 0 && current < baseHp * HeroStateManager.LowHealthShare;
        // The cast cuts off the fraction: 199 of 200 shows 99%, and 1 of 200 shows 0% though he
        // still lives.
        hpText.Show((int)(current / baseHp * 100), "0'%'");
    }

    void OnDie()
    {
        // Must come before ShowMarks, which reads it to hide the marks.
        isDead = true;
        foreach (var skill in skillPanel)
        {
            skill.SetBlackAndWhite();
            skill.Object.Get<SkillIconEffectHandler>()!.turnOffDie();
        }
        heroPRT.SetBlackAndWhite();
        danger.Active = false;
        Rise(false);
        ShowMarks();
    }

    /// <summary>
    /// Doesn't lift the portrait; that waits for the next OnBattlePoint.
    /// </summary>
    void OnRevival()
    {
        isDead = false;
        foreach (var skill in skillPanel) skill.SetNormal();
        heroPRT.SetNormal();
        ShowMarks();
    }

    void OnBattlePoint(int gauge, int points)
    {
        var (card, effects) = (skillPanel[gauge], skillPanel[gauge].Object.Get<SkillIconEffectHandler>()!);
        // Asked before SetBattlePoint stores the new points: a card that was ready and now has
        // none has just been used. The local card hides the field of the same name.
        if (card.IsReady && points == 0) effects.setSkillUseEffect();
        card.SetBattlePoint(points);
        effects.showCount(points, card.maxBattlePoint);
        Rise(!isDead && Array.Exists(skillPanel, static skill => skill.IsReady));
    }

    /// <summary>Who is about to use a skill lifts his head out of the row.</summary>
    void Rise(bool isUp)
    {
        // Points change often, so the tween plays only when the state really turns.
        if (isUp == isRaised) return;
        isRaised = isUp;
        heroPRT.Object.Get<TweenPlayer>()!.Play(isUp ? "up" : "down");
    }

    void OnMaxBattlePoint(int gauge, int maximum) => skillPanel[gauge].SetMaxBattlePoint(maximum);

    void OnBuffList(bool hasBuff, bool hasDebuff)
    {
        (IsBuff, IsDeBuff) = (hasBuff, hasDebuff);
        ShowMarks();
    }

    void OnDefenceBuff(int id)
    {
        // Id 0 or a script of type 0 clears the card.
        card = id != 0 && DefenceBuffScript.GET_DEFENCE_BUFF(id) is { type: not 0 } found ? Resources.Load<Sprite>($"defence/d_buff_{(int)found.sort}") : null;
        ShowMarks();
    }

    /// <summary>The fallen have neither buffs nor cards; they get them back with their life.</summary>
    void ShowMarks()
    {
        (buff.Object.Active, debuff.Object.Active) = (IsBuff && !isDead, IsDeBuff && !isDead);
        // The card is only hidden at death, not forgotten, so OnRevival can show it again.
        defenceBuff.Object.Active = !isDead && card != null;
        defenceBuff.Sprite = card;
        chain.Grey = isDead;
    }
}
