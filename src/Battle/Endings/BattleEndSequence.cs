namespace Fablemarch.Battle;

/// <summary>
/// Plays the end of a battle: both teams stop, the winners cheer and leave, the log is closed, and the result appears.
/// </summary>
sealed class BattleEndSequence(StagePlayController controller, bool isBlueWin, List<SceneObject> winners,
    List<SceneObject> losers)
{
    /// <summary>Longest time in seconds for which a tutorial can delay the end of the battle.</summary>
    const float MaxTutorialSeconds = 3;

    /// <summary>
    /// Longest time in seconds for which a story scene can delay the end of the battle. Longer scenes are considered
    /// stuck.
    /// </summary>
    const float MaxStorySeconds = 20;

    /// <summary>Longest time in seconds for which the results of a chain attack can delay the cheering.</summary>
    const float MaxChainResultSeconds = 4;

    /// <summary>Longest time in seconds for which the fall of a super monster can delay the cheering.</summary>
    const float MaxFallSeconds = 6;

    /// <summary>
    /// Seconds for which the banner is shown before the battle's log is closed: after a victory, while the winners
    /// cheer and leave (BannerTime), and after a defeat, while the heroes sit down (DefeatTime). LostMatchTime is for
    /// defeats of which no picture is drawn, except in tales.
    /// </summary>
    const float BannerTime = 3.4f, DefeatTime = 2.2f, LostMatchTime = 1.4f;

    /// <summary>Seconds after which the victory or defeat banner disappears if no result page replaces it.</summary>
    const float MaxBannerSeconds = 10;

    /// <summary>
    /// Longest time in seconds for which enemies cheer beside the fallen heroes. Large bosses would hold their pose for
    /// a second more.
    /// </summary>
    const float LongestTriumph = 0.9f;

    /// <summary>
    /// Longest time in seconds for which the enemy cheers if a close-up has already shown how the last hero fell.
    /// </summary>
    const float AfterLastFall = 0.1f;

    /// <summary>Number of texts that can comfort the player after a defeat.</summary>
    const int Comforts = 8;

    /// <summary>Seconds for which the winners of a match cheer where they have fought.</summary>
    const float BeforeGathering = 0.2f;

    bool isAlone;
    Coroutine? gathering;

    BattleEnding Ending => controller.Ending;

    /// <summary>
    /// Whether the heroes cheer at the end: after a victory, or because they leave with what they have won.
    /// </summary>
    bool IsCheerful => isBlueWin || controller.IsFarewell;

    /// <summary>
    /// Whether a fallen boss lies in the section. The heroes then run to its sides at once, because they would hide it
    /// if they cheered where they have fought.
    /// </summary>
    bool IsBossLyingHere =>
        IsCheerful && Ending is { Boss.Destroyed: false, Phase: < EndingPhase.Speech }
        && !BattleEnding.IsBehindChainResults;

    /// <summary>The super monster that has been defeated. Null if there is none, and always without a window.</summary>
    StageAnimationHandler? Colossal =>
        IsCheerful && Ending.Boss?.Get<StageAnimationHandler>() is { } boss && boss.IsSuperMonster() ? boss : null;

    bool IsColossalFalling =>
        Colossal is { Destroyed: false, Clips.Death: { On: true } fall } && fall.Time < fall.Length;

    /// <summary>
    /// Whether a super monster has received the last blow, and staggers or falls. This takes so long that the heroes
    /// gather meanwhile.
    /// </summary>
    bool IsColossalStaggering => Colossal is { Destroyed: false, Clips.Death: { } fall }
        && fall.Time > fall.Length * LastBlow.Recoil;

    public IEnumerator<Wait> Play()
    {
        StopFight();
        while (!BattleContext.Clock.IsDefaultTimeScale()) yield return Wait.Frame;
        // The last hero, who lies there, is visible again from the next frame.
        if (!IsCheerful && controller.Loop.View.HasWindow) yield return Wait.Frame;

        yield return Wait.Seconds(ShowWinners());
        SoundManager.instance.EndBGM();
        HideDisplay();
        if (!BattleMode.Current.IsDuel) yield return Wait.For(WaitForWords());
        yield return Wait.For(IsCheerful ? CelebrateVictory() : ShowDefeat());
        CommandManager.Instance.close();
        yield return Wait.Seconds(0.1f);
        PlayResultSound();
        controller.SetResult(isBlueWin);
    }

    void StopFight()
    {
        ClosePanels();
        controller.coPlayWave?.Stop();
        HideDisplay();
        if (BattleMode.Current.IsDuel) controller.Start(HideSummoned());
        else if (!IsCheerful) controller.Start(DefeatScene.HideOthers(winners));
        foreach (var unit in winners) SetHeroEnd(unit, isWinner: true);
        foreach (var unit in losers) SetHeroEnd(unit, isWinner: false);
    }

    /// <summary>
    /// Leaves only the heroes of both lineups in the picture, also if a skill that was under way summons others.
    /// </summary>
    IEnumerator<Wait> HideSummoned()
    {
        const float CheckInterval = 0.2f;
        while (controller.Loop.View.HasWindow) // PERF: without a window, no picture is drawn.
        {
            BattleContext.Units.GroupControl.HideSummoned();
            yield return Wait.Seconds(CheckInterval);
        }
    }

    /// <summary>
    /// Lets the winners cheer where they have fought, or beside the fallen hero or boss, and shows them in a close-up.
    /// </summary>
    /// <returns>Seconds for which they cheer there.</returns>
    float ShowWinners()
    {
        float cheering = MathF.Max(CheerWinners(), DropLosers());
        var (cast, centre) = FindLeads();
        if (IsBossLyingHere)
        {
            controller.Start(VictoryCheer.CheerBesideFall());
            gathering = controller.Start(GatherBesideBoss(new(cast, centre)));
        }
        else if (!IsCheerful && !BattleMode.Current.IsDuel && centre is [.., var victor] && cast.Count > 0
            && controller.Loop.View.HasWindow)
        {
            controller.Start(DefeatScene.OfLineup().CheerBesideFallen(victor));
        }
        BattleContext.Camera.CloseUps.ShowWinners(cast, centre, FindCloseUpText());
        // The player has seen the fall of the last opponent in a close-up, and sees the heroes cheer together.
        if (IsCheerful && BattleMode.Current.IsDuel && controller.Loop.View.HasWindow) return BeforeGathering;
        if (IsCheerful) return cheering;
        return MathF.Min(cheering, Ending.LastHero == null ? LongestTriumph : AfterLastFall);
    }

    CloseUpText FindCloseUpText()
    {
        if (IsCheerful) return CloseUpText.Banner;
        if (Ending.LastHero != null) return CloseUpText.None;
        return BattleMode.Current.IsDuel ? CloseUpText.Banner : CloseUpText.Line;
    }

    /// <summary>Waits until the texts of a tutorial and of a story scene have been read.</summary>
    IEnumerator<Wait> WaitForWords()
    {
        if (!isBlueWin) yield return Wait.For(WaitWhile(static () => ITutorial.Current.IsShown, MaxTutorialSeconds));
        yield return Wait.For(WaitWhile(IsStoryShown, MaxStorySeconds));

        static bool IsStoryShown() =>
            BattleContext.Field.stageEvent?.talkevent?.TalkGroup is { Destroyed: false, ActiveInScene: true };
    }

    /// <summary>Shows the defeated heroes on their knees, then the banner, under which they sit exhausted.</summary>
    IEnumerator<Wait> ShowDefeat()
    {
        // PERF: without a window, no picture is drawn.
        if (!BattleMode.Current.HasStory && !controller.Loop.View.HasWindow)
        {
            ShowBanner();
            yield return Wait.Seconds(LostMatchTime);
            yield break;
        }
        var scene = DefeatScene.OfLineup();
        if (BattleMode.Current.IsDuel) yield return Wait.For(scene.SitBefore(VictoryCheer.FindCast(winners)));
        else yield return Wait.For(scene.SitUp(winners));
        ShowBanner();
        controller.Start(scene.Rest());
        yield return Wait.Seconds(DefeatTime);
    }

    void PlayResultSound()
    {
        if (isAlone) SoundManager.instance.PlayLonelyVictory();
        else if (!BattleMode.Current.IsDuel || !ITutorial.Current.IsPlaying)
            SoundManager.instance.PlayResultUISound(isBlueWin);
    }

    /// <summary>
    /// Returns the units that the camera shows first, and those in their middle. After a defeat, these are fallen
    /// heroes and the boss.
    /// </summary>
    (List<SceneObject> Cast, List<SceneObject> Centre) FindLeads()
    {
        if (IsCheerful) return (VictoryCheer.FindParty(winners), Ending.Centre);
        if (BattleMode.Current.IsDuel && Ending.LastHero == null)
            return (VictoryCheer.FindCast(winners), Ending.Centre);
        if (DefeatCast.ChooseVictor(winners) is not { } victor)
            return ([.. VictoryCheer.FindCast(winners), .. DefeatCast.Fallen], []);
        var fallen = DefeatCast.FindFallen(victor);
        return (fallen, [.. fallen, victor]); // As in the picture of the last fall, so that the camera stays.
    }

    /// <summary>
    /// Lets the heroes run to the sides of a fallen boss as soon as the player has seen its fall. They watch together
    /// how a super monster falls, which takes longer.
    /// </summary>
    IEnumerator<Wait> GatherBesideBoss(VictoryCheer call)
    {
        var closeUps = BattleContext.Camera.CloseUps;
        while (closeUps.Shot != null || closeUps.IsFallUnfinished && !IsColossalStaggering) yield return Wait.Frame;
        if (Colossal != null) HideDisplay();
        yield return Wait.For(call.Gather(isCheering: true));
        for (float waited = 0; waited < MaxFallSeconds && IsColossalFalling; waited += controller.Clock.Delta)
            yield return Wait.Frame;
    }

    /// <summary>
    /// Coroutine that lets the heroes cheer under the banner, then leave one by one. With a window, they go on cheering
    /// until the result page covers them.
    /// </summary>
    IEnumerator<Wait> CelebrateVictory()
    {
        var cast = VictoryCheer.FindParty(winners);
        isAlone = VictoryCheer.FindCast(winners).Count(static one => !one.Get<StageUnitStatus>()!.isDie()) == 1;
        // The results of a chain attack would cover the heroes.
        yield return Wait.For(WaitWhile(static () => BattleEnding.IsBehindChainResults, MaxChainResultSeconds));
        if (gathering is { } running) yield return running;
        var centre = Ending.Centre;
        // Before the next phase, because it asks whether they have gathered already.
        var call = new VictoryCheer(cast, centre);
        Ending.MoveOn(EndingPhase.Cheering);
        if (cast.Count > 0) BattleContext.Camera.CloseUps.EndFall();
        // Keeps all heroes in the picture while they run together.
        BattleContext.Camera.CloseUps.ShowWinners(cast, centre);
        yield return Wait.For(call.Gather(isCheering: true));
        ShowBanner();
        if (controller.Loop.View.HasWindow)
        {
            Ending.Winners.AddRange(cast);
            if (cast.Count > 0) ThrowScraps(cast);
            yield return Wait.For(call.Cheer(BannerTime));
            yield break;
        }
        float leaving = BattleContext.Heroes.HeroAppearExitTerm;
        yield return Wait.For(call.Cheer(BannerTime - cast.Count * leaving));
        foreach (var hero in cast)
        {
            if (hero == null) continue;
            BattleContext.Heroes.PlayHeroExit(hero);
            yield return Wait.Seconds(leaving);
        }
    }

    /// <summary>Lets scraps of paper fly up behind the winners.</summary>
    static void ThrowScraps(List<SceneObject> winners)
    {
        const float Behind = 1.5f, Aside = 3.2f; // Distance behind the winners, and from their middle to each side.
        const float Size = 1.7f;
        var middle = new Vector3(winners.Average(static one => one.Transform.Position.X), 0,
            winners.Max(static one => one.Transform.Position.Z) + Behind);
        Throw(-Aside, new(255, 248, 231), new(226, 84, 66));
        Throw(Aside, new(255, 196, 64), new(74, 152, 214));

        void Throw(float aside, Color color, Color other)
        {
            var scraps = new SceneObject("Scraps").Add<ScrapsEffect>();
            scraps.Transform.Position = middle + new Vector3(aside, 0, 0);
            scraps.Size = Size;
            scraps.Color = color;
            scraps.Other = other;
        }
    }

    /// <summary>Hides the controls, because the player can't control anything any more.</summary>
    /// <param name="isAtOnce">Whether they disappear in this frame. Otherwise they leave the picture.</param>
    internal static void HideDisplay(bool isAtOnce = false)
    {
        BattleContext.Field.HeroHPUICanvas.Active = false;
        if (BattleContext.Display is not { } display) return;
        display.ShowDisplay(false);
        if (!isAtOnce) return;
        display.Object.Get<TweenPlayer>()!.Finish();
        display.HideChainAttackResultUI(); // They would cover the last fall.
    }

    static void ClosePanels()
    {
        BattleContext.MapSettings.settingPanel.OrNull()?.Close();
        BattleContext.Field.skillrangemanager.RemoveAllRange();
    }

    static void SetHeroEnd(SceneObject unit, bool isWinner)
    {
        if (unit == null || !unit.ActiveInScene || unit.Get<StageUnitStatus>() is not { } status || status.isEnd())
            return;
        unit.Get<StageAIHandler>()!.setHeroEnd();
        BattleContext.Field.buffmanager.removeAllBuff(unit, false);
        if (!isWinner) unit.Get<HeroStateManager>()?.RemoveHP();
    }

    /// <summary>Lets the winners cheer. Returns the seconds until they can gather.</summary>
    float CheerWinners()
    {
        float longest = 0;
        // All have stood together for a while, and cheer under the banner.
        bool isAfterTalk = IsCheerful && Ending.HaveGathered;
        bool isGathering = IsBossLyingHere || isAfterTalk;
        bool isFalling = BattleContext.Camera.CloseUps.IsWatchingFall;
        foreach (var winner in winners)
        {
            if (winner == null || winner.Get<StageAnimationHandler>() is not { Clips.Cheer: not null } actor) continue;
            actor.SetState(isGathering ? ActorState.IDLE : ActorState.CHEER, []);
            float cheering = actor.EntranceAnimations.Cheer();
            if (!isGathering || isFalling) longest = MathF.Max(longest, cheering);
        }
        return longest;
    }

    /// <summary>Whether a loser of the battle still lives, and dies at its end.</summary>
    internal static bool IsToFall(SceneObject? loser) =>
        loser != null && loser.Get<StageAnimationHandler>() is { Clips.Death: not null } actor
        && actor.GetNowState() != ActorState.DEATH;

    /// <summary>Lets all losers die who still live. Returns the seconds until the visible ones have fallen.</summary>
    float DropLosers()
    {
        float longest = 0;
        foreach (var loser in losers)
        {
            if (!IsToFall(loser)) continue;
            var actor = loser.Get<StageAnimationHandler>()!;
            actor.checkDie(null);
            if (loser.Get<Figure>() is { Enabled: true }) longest = MathF.Max(longest, actor.Clips.Death!.Length);
        }
        return longest;
    }

    void ShowBanner()
    {
        SoundManager.instance.PlayUISound(SoundManager.UISound.end_battle);
        if (BattleContext.Field.GetResultPopup(isBlueWin) is not { Destroyed: false } banner) return;
        if (!isBlueWin && BattleMode.Current.ConsolationTexts is { } words)
        {
            SetText("Ribbon/Label", words.Title);
            SetText("Comfort/Label", words.Comfort);
        }
        else if (!isBlueWin) SetText("Comfort/Label", FindComfort());
        banner.Active = true;
        BattleContext.Field.After(MaxBannerSeconds, () => banner.Active = false);

        void SetText(string part, string text)
        {
            var label = banner.Part<Label>(part);
            label.Key = "";
            label.Text = text;
        }
    }

    /// <summary>
    /// Returns one of the texts that comfort the player. It depends only on the stage and the seed of the battle.
    /// </summary>
    static string FindComfort()
    {
        var battle = GameMaster.Instance.SelectedBattle;
        var dice = new VisualDice((ulong)(Mathfx.Get(battle.Seed) + battle.StageID * 100 + battle.StageNow));
        return Lang.MSG($"DEFEAT_COMFORT_{1 + dice.Below(Comforts)}");
    }

    /// <summary>Waits as long as a condition is true, but not longer than a time limit.</summary>
    IEnumerator<Wait> WaitWhile(Func<bool> holds, float longest)
    {
        for (float waited = 0; waited < longest && holds(); waited += controller.Clock.Delta) yield return Wait.Frame;
    }
}
