namespace Fablemarch.Battle;

// Between two rounds: the heroes return to their places, the player selects a card, and the next monsters are placed.
public sealed partial class DefenceManager
{
    const float RoundPause = 0.5f; // Seconds between the end of a round and the preparation of the next one.
    // Longest time in seconds for which a story scene can delay the preparation of the next round.
    const float MaxStorySeconds = 3;
    const float RunSpeed = 10; // Speed at which heroes return to their positions after a round, in metres a second.
    // A supply box appears before each round whose number is a multiple of this one.
    const float RoundsPerSupplyBox = 5;

    int createWave;
    Coroutine? coRoundStart;

    /// <summary>Whether a new battlefield is being loaded, or was loaded, for the next round.</summary>
    public bool IsReloaded { get; private set; }

    /// <summary>
    /// Whether the monsters of the next round are placed. The player can't select a buff card before that.
    /// </summary>
    public bool isMonsterLoadingComplete { get; private set; }

    /// <summary>Whether the player is choosing a buff card now.</summary>
    public bool IsChoosing => warDefenceBuffSelect is { Destroyed: false, isShow: true };

    static EventSceneHandler Story => BattleContext.Field.stageEvent!;

    public IEnumerator<Wait> PlayRoundStart()
    {
        coRoundStart?.Stop();
        var starting = Start(roundStart());
        coRoundStart = starting;
        yield return starting;
    }

    /// <summary>Applies the selected buff card and starts the next round.</summary>
    public IEnumerator<Wait> PlayAfterLoading()
    {
        IsReloaded = false;
        BattleContext.Display?.UpdateWaveUI(calculationRound(wave + 1));
        BattleContext.Display?.ShowDisplay(true);
        if ((round + 1) % RoundsPerSupplyBox == 0) BattleContext.MapSettings.CreateSupplyBox();
        while (Story.IsEventPlaying()) yield return Wait.Frame;
        BattleContext.Camera.playGameCamera();
        Command.send(Object, Command.Type.commandDefenceBuff, cards.Bill);
        isStop = false;
    }

    /// <summary>Coroutine that lets all heroes walk back to their positions in the formation.</summary>
    public IEnumerator<Wait> PlayHeroOwnPlace()
    {
        BattleContext.Camera.playDefaultCamera();
        var places = BattleContext.Controller!.heroVecs;
        var ways = new List<(SceneObject Hero, Vector3 To)>();
        float longest = 0; // Seconds until the last hero has arrived.
        for (int i = 0; i < Math.Min(places.Length, BattleContext.Heroes.heros.Count); i++)
            if (BattleContext.Heroes.heros[i] is { Destroyed: false, ActiveInScene: true } hero
                && !hero.Get<StageUnitStatus>()!.isEnd())
            {
                hero.Get<StageAnimationHandler>()!.SetCollider(false);
                hero.Get<StageAIHandler>()!.Movement.Stop();
                ways.Add((hero, places[i]));
                longest = MathF.Max(longest, Vector3.Distance(hero.Transform.Position, places[i]) / RunSpeed);
            }
        // Those who have left the picture of the last blow run back from where the player has seen them.
        foreach (var (hero, _) in ways) VictoryCheer.StandWhereDrawn(hero);
        var starts = ways.ConvertAll(static way => way.Hero.Transform.Position);
        for (float t = 0; t < longest;)
        {
            yield return Wait.Frame;
            t += Clock.Delta;
            for (int i = 0; i < ways.Count; i++)
                if (ways[i].Hero != null) Walk(ways[i].Hero, starts[i], ways[i].To, t);
        }
        foreach (var (hero, to) in ways)
        {
            if (hero == null) continue;
            Stand(hero, to);
            hero.Get<StageAnimationHandler>()!.SetCollider(true);
        }
        if (BattleContext.Controller is { } controller) controller.isAllArrive = true;

        void Walk(SceneObject hero, Vector3 from, Vector3 to, float passed)
        {
            float length = Vector3.Distance(from, to), speed = MathF.Max(RunSpeed, length / longest);
            if (passed * speed >= length)
            {
                Stand(hero, to);
                return;
            }
            var acts = hero.Get<StageAnimationHandler>()!;
            hero.Transform.Rotation =
                Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.Atan2(to.X - from.X, to.Z - from.Z));
            acts.playDoMove(acts.getMovingSpeed(speed));
            hero.Transform.Position = Vector3.Lerp(from, to, passed * speed / length);
        }

        static void Stand(SceneObject hero, Vector3 place)
        {
            (hero.Transform.Position, hero.Transform.Rotation) = (place, Quaternion.Identity);
            hero.Get<Agent>()?.Warp(place);
            hero.Get<StageAnimationHandler>()!.playIdle();
        }
    }

    /// <summary>Freezes the heroes while the player chooses a buff card, or lets them move again.</summary>
    public void setHeroAnimation(bool isPlay)
    {
        using var heroes = Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(true, heroes);
        foreach (var hero in heroes)
        {
            hero.Get<ClipPlayer>()?.Enabled = isPlay;
            foreach (var effect in hero.Get<StageBuffHandler>()!.Effects.List)
                if (effect != null) effect.Active = isPlay;
        }
        // Those who have fallen meanwhile return in the picture of the defeat.
        if (isPlay)
            foreach (var hero in BattleContext.Heroes.Own) hero.Get<ClipPlayer>()?.Enabled = true;
        var controller = BattleContext.Controller!;
        controller.isPlay = isPlay;
        if (isPlay) controller.resumeBuffTimer();
        else controller.pauseBuffTimer();
    }

    IEnumerator<Wait> roundStart()
    {
        yield return Wait.Seconds(RoundPause);
        for (float waited = 0; waited < MaxStorySeconds && Story.IsEventPlaying(); waited += Clock.Delta)
            yield return Wait.Frame;
        cards.Earn();
        createWave = wave + 1;
        bool isNewField = round % DefenceRounds.RoundsOfBlock == 0;
        BattleContext.Display?.ShowDisplay(false);
        cards.Drop();
        (isMonsterLoadingComplete, IsReloaded) = (isNewField, isNewField);
        BattleContext.Field.StartDefenceBuffSelectUI(isNewField);
        yield return Wait.For(PlayHeroOwnPlace());
        yield return Wait.Seconds(1);
        if (!BattleContext.IsOver) setHeroAnimation(false);
        while (Story.IsEventPlaying()) yield return Wait.Frame;
        if (isNewField)
        {
            yield return Wait.For(AwaitCard());
            if (BattleContext.IsOver) yield break;
            setNextWave(wave + 1);
            GameMaster.Instance.LoadSceneForDefence(DefenceMode.Preview(round));
            yield break;
        }

        Story.ClearHero();
        PreadingEventActor(calculationRound(createWave));
        for (bool isLast = false; !isLast && createWave <= WAVE_MAX; createWave++)
        {
            yield return Wait.For(BattleContext.MapSettings.LoadingActor(createWave));
            isLast = isLastWave(createWave);
        }
        isMonsterLoadingComplete = true;
        warDefenceBuffSelect.OrNull()?.monsterLoadingComplete();
        yield return Wait.For(AwaitCard());
        if (BattleContext.IsOver) yield break;
        setHeroAnimation(true);
        yield return Wait.For(PlayAfterLoading());
    }

    /// <summary>
    /// Waits until a card is selected. In an automatic series, and while the screen is dark, the game selects one.
    /// </summary>
    IEnumerator<Wait> AwaitCard()
    {
        bool isSeries = GameMaster.Instance.isAutoPlaying, wasDark = false;
        if (isSeries) warDefenceBuffSelect.OrNull()?.StartSelectRandomCard();
        while (IsChoosing)
        {
            bool isDark = BatterySavingManager.Instance.IsDark;
            if (isDark && !wasDark) warDefenceBuffSelect!.StartSelectRandomCard();
            else if (wasDark && !isDark && !isSeries) warDefenceBuffSelect!.StopSelectRandomCard();
            wasDark = isDark;
            yield return Wait.Frame;
        }
    }
}
