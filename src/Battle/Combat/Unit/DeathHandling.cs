namespace Fablemarch.Battle;

/// <summary>Handles the death and revival of a unit, and checks whether the battle ends with it.</summary>
sealed class DeathHandling(StageAnimationHandler unit)
{
    /// <summary>
    /// Duration of the slow motion when a super monster dies, in seconds of game time. In real time, it lasts longer.
    /// </summary>
    const float SlowMotionForSuperMonster = 0.075f;

    /// <summary>
    /// Duration of the slow motion for the death of any other unit, in seconds of game time. In real time, it lasts
    /// longer.
    /// </summary>
    const float SlowMotionForOthers = 0.05f;

    Coroutine? fence;

    StageAIHandler Mind => unit.aihandler;

    bool IsHero => unit.script.kind == Unit.KIND.HERO && !Mind.isBlueSummon;

    /// <summary>Kills a unit without health, unless a buff of its own or of a teammate revives it.</summary>
    public void Check(SceneObject? attacker)
    {
        unit.doStart();
        bool canReturn = !BattleContext.IsOver && !Mind.isBlueSummon && !Mind.isRedSummon
            && !Unit.isObject(unit.script.kind);
        if (canReturn && unit.buffHandler.IsPossibleRevival()) Revive(unit.buffHandler, isSupport: false);
        else if (canReturn && unit.buffHandler.Specials.FindSupporter() is { } friend) Revive(friend, isSupport: true);
        else Command.send(unit.Object, Command.Type.commandCheckDie, [CommandName.IdOf(attacker)]);
    }

    public void Die(string killer)
    {
        unit.ForcedMovement.StopPush();
        unit.ChargeMovement.Stop();
        unit.ForcedMovement.Halt();
        if (Mind.Targeting.HasOrder && BattleContext.Field.interactionManager is { } interaction)
            interaction.RemoveAttackerOnDie(Mind);
        bool canReturn = BattleMode.Current.IsDefence && Mind.IsBlueTeam() && unit.script.kind == Unit.KIND.HERO;
        unit.SetState(canReturn ? ActorState.DEATH_DEALY : ActorState.DEATH, [killer]);
    }

    /// <summary>
    /// Removes the dead unit from the battlefield. A hero of the lineup is only deactivated, so that it can be revived.
    /// </summary>
    public void Leave()
    {
        unit.buffHandler.stopRepeat();
        int slot = IsHero ? BattleContext.Heroes.getHeroNo(unit.Object) : -1;
        if (slot < 0)
        {
            Command.send(unit.Object, Command.Type.commandFadeoutMob, []);
            return;
        }
        unit.Object.Active = false;
        unit.CheckGameEnd(slot < LineupManager.MEMBEM_MAX);
        // With the last hero, the battle is lost. The hero lies in the picture until all of them sit up.
        bool isLost = BattleContext.Controller is { isOver: true, IsDefeated: true };
        // The last opponent of a match lies between the winners.
        bool isKept = BattleContext.Controller?.Ending.Boss == unit.Object;
        if (!unit.Loop.View.HasWindow) return;
        if (isLost || isKept) unit.Object.Active = true;
        else if (unit.Object.Get<Figure>() is { } figure && unit.Clips.Death is { } death)
            FallenBody.Show(figure, death.Name);
    }

    public void ResumeAfterRevival()
    {
        unit.buffHandler.startRepeat();
        if (IsHero && BattleContext.Heroes.getHeroNo(unit.Object) is >= 0 and < LineupManager.MEMBEM_MAX)
            unit.battleActor.OrNull()?.playRevival();
    }

    public void SlowTime() =>
        BattleContext.Clock.playSlowCamera(unit.IsSuperMonster() ? SlowMotionForSuperMonster : SlowMotionForOthers);

    public void CheckGameEnd(bool isBlue)
    {
        if (BattleContext.Controller is not { } controller) return;
        // After a defeat, allies fall with the heroes, without a word.
        bool isNpc = unit.script.kind == Unit.KIND.NPC, isDecided = controller.isOver;
        controller.CheckGameEnd(isNpc, isBlue && !unit.IsSuperMonster());
        if (!isNpc || isDecided) return;
        if (BattleContext.Clock.GetRemainTime() > 0)
            BattleContext.Field.stageEvent?.Play(StageEventScript.GET(Config.STAGE_EVENT_LINK_UNIT_DIE));
        using var heroes = unit.Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, heroes);
        foreach (var hero in heroes)
            if (hero is { Destroyed: false, ActiveInScene: true }
                && hero.Get<StageAnimationHandler>() is { script.kind: Unit.KIND.HERO } mourner)
            {
                mourner.CombatText.ShowWarning("NPC_DIE", isBig: true);
            }
    }

    /// <summary>
    /// Starts the countdown after which a fence is destroyed by itself. Does nothing for units without such a time
    /// limit.
    /// </summary>
    public void StartFence()
    {
        if (fence is { Ended: false } || unit.script.bomb_timer == 0) return;
        fence = unit.Start(CountDown());

        IEnumerator<Wait> CountDown()
        {
            for (float left = unit.script.bomb_timer; left > 0; left -= unit.Clock.Delta)
            {
                if (unit.status.isDie()) yield break;
                yield return Wait.Frame;
            }
            if (unit.status.isDie()) yield break;
            unit.status.SetHP(0);
            unit.checkDie(null);
        }
    }

    /// <summary>
    /// Kills a weak unit (an ordinary monster, an object or a part) with the given chance. Stronger units get a fear
    /// debuff instead.
    /// </summary>
    public void TryKill(SceneObject attacker, float chance)
    {
        if (chance <= CommandDice.Percent()) return;
        if (!Unit.isLowUnit(unit.script.kind))
        {
            unit.buffHandler.Actives.Send(Config.BUFF_ID_FEAR, attacker);
            return;
        }
        unit.CombatText.ShowWarning("DESPAIR");
        PendingDamage.Send(unit.Object, new(CommandName.IdOf(attacker), unit.status.GetCurrentHP(), IsSkill: true));
    }

    void Revive(StageBuffHandler helper, bool isSupport)
    {
        float percent = helper.Specials.SpendRevival(isSupport)?.Value ?? 0;
        Command.send(unit.Object, Command.Type.commandRevival,
            new RevivalCommand(CommandName.IdOf(helper.Object), isSupport, percent));
    }
}
