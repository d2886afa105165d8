namespace Fablemarch.Battle;

/// <summary>Starts, pauses and stops groups of units, such as all heroes or all monsters of a wave.</summary>
sealed class UnitGroupControl(StageUnitController units)
{
    static StagePlayController Controller => BattleContext.Controller!;

    /// <summary>Starts the fight after the opening story scene.</summary>
    public void Begin()
    {
        if (BattleContext.Field.stageEvent == null) return;
        Controller.SectionStory.End();
        BeginWithoutStory();
        if (!units.isExistBoss()) Controller.StartHeroInBattleEvent();
    }

    public void BeginWithoutStory()
    {
        Controller.resumeBuffTimer();
        if (!GameMaster.Instance.IsPVP()) CallMobs();
        Controller.StartHeroAI();
        Controller.playGameCamera(GameMaster.Instance.IsTombstone ? 0 : 2);
    }

    /// <summary>Lets the monsters of the wave enter, each after its own delay.</summary>
    public void CallMobs()
    {
        var mobs = units.getInvisibleMobs([], isOnlyPreloading: false);
        Controller.MoveMobsStartAI(mobs);

        bool isBossAmongThem = BattleMode.Current.IsDefence;
        float last = 0;
        foreach (var mob in mobs)
        {
            var mind = mob.Get<StageAIHandler>()!;
            if (isBossAmongThem && mob.Get<StageUnitStatus>()!.getUnit().kind == Unit.KIND.BOSS)
                Controller.StartBossAI();
            else if (!mind.Spawn.HasBegun)
            {
                mind.Spawn.EnterLater();
                last = MathF.Max(last, mind.Spawn.Delay);
            }
        }
        int wave = Controller.getWave();
        if (BattleContext.Field.stageEvent is { } story
            && story.isEventExist(wave, StageEventScript.SECTION_KIND.START_LAST_MOB_APPEAR))
        {
            story.PlayEventDelay(wave, StageEventScript.SECTION_KIND.START_LAST_MOB_APPEAR, last, isFirst: false);
        }
    }

    public void StartHeroes()
    {
        foreach (var mind in Heroes(isIncludeSummon: true)) mind.startAI();
    }

    public void PauseHeroes()
    {
        foreach (var mind in Heroes(isIncludeSummon: true))
        {
            mind.isPause = true;
            mind.aniHandler.playIdle();
        }
        BattleContext.Heroes.isAllPause = true;
    }

    public void ResumeHeroes()
    {
        foreach (var mind in Heroes(isIncludeSummon: true)) mind.isPause = false;
        BattleContext.Heroes.isAllPause = false;
    }

    /// <summary>Makes the units of the blue team stand still, except for their summoned units.</summary>
    public void CalmHeroes()
    {
        foreach (var mind in Heroes(isIncludeSummon: false)) mind.aniHandler.SetIdleStateInEvent();
    }

    public void Pause(bool isPause)
    {
        foreach (var unit in units.getAll(true, [])) unit.Get<StageAIHandler>()!.isPause = isPause;
    }

    /// <summary>Lets monsters that stand outside of the fight walk away.</summary>
    public void DismissBystanders()
    {
        var mobs = new List<SceneObject>();
        units.GetLineOutMobs(mobs);
        foreach (var unit in mobs)
        {
            var mind = unit.Get<StageAIHandler>()!;
            mind.Start(mind.Movement.WalkOff());
        }
    }

    /// <summary>
    /// Removes summoned units, remaining enemies and objects from the picture. Bystanders who walk away stay, and so do
    /// bosses that are falling, and the enemy around whom the heroes gather.
    /// </summary>
    /// <param name="victor">Enemy who stays after a defeat. Bystanders don't stay then, and those outside of the
    /// picture leave without an effect.</param>
    /// <param name="hasEffect">Whether the player sees how they disappear after a defeat. Otherwise, those who are
    /// falling disappear, too.</param>
    public void HideOthers(SceneObject? victor = null, bool hasEffect = true)
    {
        List<SceneObject> heroes = [];
        units.GetBlueTeam(false, heroes);
        heroes = VictoryCheer.FindCast(heroes);
        var lying = BattleContext.Controller?.Ending.Boss;
        var friends = BattleContext.Controller?.Ending.Friends;
        var shown = BattleContext.Camera.CloseUps.Fallen;
        foreach (var unit in units.getAll(true, []))
        {
            if (unit == victor || heroes.Contains(unit) || friends?.Contains(unit) == true
                || unit.Get<StageAIHandler>() is not { status: { } status } mind)
            {
                continue;
            }
            if (victor == null && mind.isLineOut) continue;
            var body = unit.Get<StageAnimationHandler>()!.CorpseRemoval;
            bool isLyingThere = victor != null || lying == null || body.IsBoss || unit == lying || unit == shown;
            bool isShown = hasEffect && status.isDie() && isLyingThere;
            if (!isShown) body.Vanish(hasEffect && victor != null && !BattleContext.Camera.IsOutside(unit));
        }
    }

    /// <summary>Removes all enemies from the picture, because the heroes leave the battle.</summary>
    public void HideEnemies()
    {
        using var enemies = Loop.Current.RentList<SceneObject>();
        units.GetRedTeam(isIncludeSummon: true, enemies);
        foreach (var enemy in enemies) enemy.Get<StageAnimationHandler>()!.CorpseRemoval.Vanish();
    }

    /// <summary>Removes all summoned units of both teams from the picture after the battle.</summary>
    public void HideSummoned()
    {
        using var all = Loop.Current.RentList<SceneObject>();
        foreach (var unit in units.getAll(true, all))
            if (unit.Get<StageAIHandler>() is { isBlueSummon: true } or { isRedSummon: true })
                unit.Get<StageAnimationHandler>()!.CorpseRemoval.Vanish(hasEffect: false);
    }

    /// <summary>Stops the enemies' skills that start automatically at fixed intervals.</summary>
    public void StopClockwork()
    {
        var mobs = new List<SceneObject>();
        units.GetAutoSkillMobs(mobs);
        foreach (var unit in mobs) unit.Get<StageAIHandler>()!.PlayAutoSkillMobStop();
    }

    /// <summary>
    /// Removes the remaining units of the section that the heroes leave, and shows the prepared units of the next one.
    /// </summary>
    public void ClearSection()
    {
        DismissBystanders();
        StopClockwork();
        var things = new List<SceneObject>(); // A copy, because exploding objects can change the team.
        units.GetRemainObjects(things);
        foreach (var thing in things)
        {
            thing.Get<StageUnitStatus>()!.SetHP(0);
            thing.Get<StageAnimationHandler>()!.ObjectDestruction.Break(null);
        }
        foreach (var mob in units.getInvisibleMobs([], isOnlyPreloading: true))
        {
            mob.Active = true;
            mob.Get<ShadowScript>()?.TurnOnShadow();
        }
    }

    List<StageAIHandler> Heroes(bool isIncludeSummon)
    {
        using var heroes = units.Loop.RentList<SceneObject>();
        units.GetBlueTeam(isIncludeSummon, heroes);
        return heroes.ConvertAll(static hero =>
        {
            var mind = hero.Get<StageAIHandler>()!;
            mind.Prepare();
            return mind;
        });
    }
}
