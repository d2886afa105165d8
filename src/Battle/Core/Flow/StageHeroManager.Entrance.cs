namespace Fablemarch.Battle;

// Heroes enter and leave the battlefield.
public partial class StageHeroManager
{
    /// <summary>Seconds from the start of the entrance until the battle begins.</summary>
    const float EntranceSeconds = 1.5f;

    bool haveCome;

    /// <summary>Starts the battle. Lets the heroes enter first, unless they have done so for a story scene.</summary>
    public void playHeroScene()
    {
        float slowest = haveCome ? 0 : HeroAppear();
        if (BattleContext.Controller != null) BattleContext.Controller.StartPlay(slowest);
        After(slowest, SetDefaultHP);
        After(EntranceSeconds, SetOnUI);
        After(EntranceSeconds, static () => BattleContext.Display?.ShowDisplay(true));
    }

    /// <summary>
    /// Starts a battle in which the heroes enter later. The title and the hero cards stay hidden until then.
    /// </summary>
    public void playHeroSceneDelay()
    {
        if (BattleContext.Controller != null) BattleContext.Controller.StartPlay(0);
        After(EntranceSeconds, SetDefaultHP);
        After(EntranceSeconds, SetOnUI);
    }

    /// <summary>Lets the heroes enter. Returns the duration of the longest entrance in seconds.</summary>
    public float HeroAppear()
    {
        haveCome = true;
        float slowest = 0;
        foreach (var hero in Everybody())
        {
            float seconds = PlayHeroAppearAndAni(hero);
            Start(EndHeroMove(hero, seconds));
            slowest = MathF.Max(slowest, seconds);
        }
        return slowest;
    }

    public void SetOnUI()
    {
        BattleContext.Field.BattleUICanvas.Enabled = true;
        BattleContext.Field.HeroHPUICanvas.Active = true;
        float wait = BattleContext.Controller?.LookSeconds ?? 0;
        if (wait > 0) After(wait, BattleContext.Clock.StartBattle);
        else BattleContext.Clock.StartBattle();
    }

    public void SetDefaultHP()
    {
        foreach (var hero in Everybody())
        {
            hero.Get<ConditionBuffManager>()!.RefreshConditionBuff();
            var status = hero.Get<StageUnitStatus>()!;
            status.setCurHp();
            status.UpdateHP();
        }
    }

    public void PlayHeroAppear(SceneObject hero)
    {
        if (BattleContext.Field.AppearEffect is { Destroyed: false } template)
            ShowOnce(template.Copy(null, hero.Transform.Position, Quaternion.Identity));
        SoundManager.instance.PlayUISound(SoundManager.UISound.end_hero_down);
        Show(hero);
    }

    public void PlayHeroExit(SceneObject hero)
    {
        ShowExit(hero);
        SoundManager.instance.PlayUISound(SoundManager.UISound.end_hero_up);
        hero.Active = false;
    }

    /// <summary>Shows the effect of a unit that leaves its place.</summary>
    internal static void ShowExit(SceneObject unit)
    {
        if (BattleContext.Field.ExitEffect is not { Destroyed: false } template) return;
        var effect = template.Copy(unit.Parent);
        effect.ApplyTransform(unit);
        ShowOnce(effect);
    }

    [FixedName] public void SetHeroAppear(SceneObject hero) => Show(hero);

    /// <summary>
    /// Sends the command that lets a hero enter or leave the battle. A hero enters at a random free position, or in the
    /// middle of the section if isCenter is true.
    /// </summary>
    public void ChangeHero(SceneObject unit, bool isIn, bool isCenter)
    {
        var place = BattleContext.Controller!.GetRandomPosition(unit, isIn, isCenter);
        Command.send(Object, Command.Type.commandChangeHero,
            new ChangeHeroCommand(unit.Get<CommandName>()!.id, isIn, place));
    }

    public void commandChangeHero(CommandParameters parameters)
    {
        var (id, isIn, place) = ChangeHeroCommand.Read(parameters);
        if (!isSkillOK() || CommandManager.Instance.getTarget(id) is not { } unit) return;
        if (isIn) Start(PlayChangeHeroIn(unit, place));
        else PlayChangeHeroOut(unit);
    }

    IEnumerator<Wait> PlayChangeHeroIn(SceneObject unit, Vector3 place)
    {
        unit.Transform.Position = place;
        unit.Get<Agent>()?.Warp(place);
        PlayHeroAppear(unit);
        yield return Wait.Seconds(PlayHeroAppearAndAni(unit));

        var mind = unit.Get<StageAIHandler>()!;
        mind.initUnitState();
        mind.startAI();
        unit.Get<StageBuffHandler>()!.Passives.GiveOwn(false, false);
        BattleContext.Field.buffmanager.addPassiveOneTarget(unit, false, false);
        unit.Get<StageUnitStatus>()!.UpdateHP();
        mind.isPause = isAllPause;
        unit.Get<HeroStateManager>()?.TurnOnHP();
    }

    void PlayChangeHeroOut(SceneObject unit)
    {
        unit.Get<StageAIHandler>()!.initUnitState();
        unit.Active = false;
        PlayHeroExit(unit);
        unit.Get<HeroStateManager>()?.TurnOffHP();
        BattleContext.Field.buffmanager.removeExceptionPassiveBuff(unit);
        BattleContext.Field.buffmanager.RemoveExceptionActiveBuff(unit);
        BattleContext.Field.skillrangemanager.RemoveRange(unit);
    }

    static float PlayHeroAppearAndAni(SceneObject hero)
    {
        Show(hero);
        return hero.Get<StageAnimationHandler>()!.EntranceAnimations.Appear(0);
    }

    /// <summary>Shows a hero, or an actor of a story scene.</summary>
    static void Show(SceneObject hero)
    {
        if (hero.Get<StageAIHandler>() is { } mind) mind.Appear();
        else hero.Active = true;
    }

    static IEnumerator<Wait> EndHeroMove(SceneObject hero, float seconds)
    {
        hero.Get<StageAIHandler>()!.StartShadow();
        yield return Wait.Seconds(seconds);
        if (hero == null) yield break;
        hero.Get<StageAnimationHandler>()!.playIdle();
        hero.Get<StageAIHandler>()!.Spawn.ShowHealth();
    }

    /// <summary>Destroys an effect when it has ended. Effects without a duration stay.</summary>
    static void ShowOnce(SceneObject effect)
    {
        effect.Active = true;
        if (effect.Get<FxEffect>() is { _totalTime: > 0 and var seconds }) effect.DestroyAfter(seconds);
    }

    /// <summary>Returns all heroes in their order, then the ally that the map has placed.</summary>
    List<SceneObject> Everybody()
    {
        var all = new List<SceneObject>();
        foreach (var hero in heros) if (hero != null) all.Add(hero);
        if (BattleContext.Units.GetLinkUnit() is { } ally) all.Add(ally);
        return all;
    }
}
