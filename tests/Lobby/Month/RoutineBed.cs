using System.Globalization;
using static Fablemarch.Game.LineupManager;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Simulates the regular actions of a sensible player. Each method starts from the main view and uses only what is
/// visible.
/// </summary>
public abstract class RoutineBed : MonthBed
{
    /// <summary>Balls that the player keeps for the trade mission of the next day.</summary>
    const int BallsForTrade = 100;

    /// <summary>How often the player follows the same badge again.</summary>
    const int MaxRepeats = 3;

    /// <summary>After this many defeats the player stops trying new stages for the day.</summary>
    const int MaxDefeats = 2;

    /// <summary>Time for which the player holds a button down that has to be held.</summary>
    const float HoldSeconds = 2.2f;

    /// <summary>Day on which the player last completed a challenge level.</summary>
    int challengeDay;

    protected static IEnumerable<HeroData> Five =>
        LineupManager.Instance.GetLineupInfo(KIND.WORLD)!.line_up.Select(id => HeroData.GET(id)!);

    /// <summary>
    /// Whether only trade missions are left. The player keeps the balls for later, so the badge may stay.
    /// </summary>
    static bool IsOnlyTradeLeft => !Enumerable.Range(0, UserRecord.MISSION_MAX).Any(static place =>
        UserRecord.Instance.IsMissionReward(place) && !UserRecord.Instance.IsCompletedMission(place)
        && !UserRecord.Instance.GetMission(place)!.IsTrade());

    /// <summary>
    /// Follows each badge in the main view and presses what is highlighted there. The badge of a long lesson may stay.
    /// </summary>
    protected void FollowBadges()
    {
        ReturnToMainView();
        HashSet<string> seen = [];
        List<string> again = [];
        while (ScreenReader.Controls()
            .Find(control => control.IsMarked && !seen.Contains(control.Object.Name)) is { } marked)
        {
            string name = marked.Object.Name;
            seen.Add(name);
            HasLost = false;
            Press(marked);
            // The button has opened a menu with further badges.
            if (IsMainViewFree
                && ScreenReader.Controls()
                    .Exists(control =>
                        control.IsMarked && control.Object.IsBelow(marked.Object) && control.Object != marked.Object))
            {
                continue;
            }
            PressHighlighted();
            if (!IsMainViewFree)
            {
                GoBack();
                PressHighlighted(); // The shelf may show more new things than the one that a hero has just got.
            }
            ReturnToMainView();
            bool stays = name != "School" && !(name == "Missions" && IsOnlyTradeLeft)
                && ScreenReader.Find(name) is { IsMarked: true };
            if ((HasLost || stays) && again.Count(name.Equals) < MaxRepeats)
            {
                again.Add(name);
                seen.Remove(name); // Look again: something new may have come, or there are several heroes.
            }
            else if (stays && !HasLost) ReportFault($"the badge at {name} stays");
        }
    }

    /// <summary>Presses all highlighted controls and badges of this view, as long as this changes something.</summary>
    protected void PressHighlighted()
    {
        Until(() => !PopupAlarm.IsAnyShown, "messages are closed, because they may cover a button", step: 0.5f);
        var done = new HashSet<string>();
        bool isSure = false;
        for (int presses = 0; presses < 80 && !IsMainViewFree; presses++)
        {
            var all = ScreenReader.Controls()
                .FindAll(control =>
                    (control.IsLit || control.IsMarked || IsReward(control)) && !done.Contains(control.Place)
                    && control.Object.Name is not ("BattleButton" or "BattleStartButton"));
            if ((all.Find(control => control.IsLit) ?? all.FirstOrDefault()) is { } next)
            {
                string before = ScreenReader.Read();
                Press(next);
                if (ScreenReader.Read() == before) done.Add(next.Place);
                isSure = false;
            }
            // The remaining badges may be further down in the list.
            else if (done.Count > 0 && ScreenReader.FindScrollableList() is { } list) Scroll(list, -3);
            else if (isSure) return;
            else
            {
                Seconds(1); // An animation may still be running.
                isSure = true;
            }
        }
    }

    /// <summary>Whether it is a reward: with a golden frame, for points, or on the map.</summary>
    static bool IsReward(Control control) => control.Object.Find("Ready") is { ActiveInScene: true }
        || control.IsUsable && control.Object.Name.StartsWith("PointReward", StringComparison.Ordinal)
        || control.Object.GetAbove<JpnWorldClearEventButtonManager>() is { Icon.Grey: false };

    /// <summary>Sends a phrase in the chat.</summary>
    protected void SendChatLine()
    {
        ReturnToMainView();
        if (Press("Right/Chat") && Press("Macro") && Press("Phrase")) Press("Send");
        Press("Board/Close");
    }

    /// <summary>
    /// Buys today's hero when there are enough super balls. Opens the super balls that aren't needed for this, and the
    /// balls that aren't needed for the trade mission.
    /// </summary>
    protected void BuyHeroAndOpenBalls()
    {
        ReturnToMainView();
        if (!Press("Station")) return;
        int price = ScreenReader.Number("TodayHeroPrice/Label");

        if (price > 0 && price <= ScreenReader.Number("Supers/Label")) Press("TodayHeroPrice");
        OpenBalls("SuperBall/Basket", "Supers/Label", ScreenReader.Number("TodayHeroPrice/Label") > 0 ? price : 0);
        OpenBalls("NormalBall/Basket", "Balls/Label", BallsForTrade);
    }

    /// <summary>Opens all balls but the given number.</summary>
    /// <param name="owned">Label with the number of balls that the player has.</param>
    void OpenBalls(string basket, string owned, int kept)
    {
        for (int before = int.MaxValue; ScreenReader.Number(owned) is var now && now > kept && now < before
            && Press(basket); before = now)
        {
            for (int more = 1; more < now - kept && ScreenReader.Find("PlusButton") is { IsUsable: true } plus; more++)
                Tap(plus);
            Press("OpenButton"); // Opens only some of them if the player has many.
            Press("RewardHistory/Buttons/Close");
        }
    }

    /// <summary>
    /// Takes spare equipment apart for chips, as a lesson of the school teaches: normal mods and items, and sprays. The
    /// player keeps one piece of each, and all that research needs.
    /// </summary>
    protected void TakeSparesApart()
    {
        ReturnToMainView();
        if (!Press("Shelf/Row/Mods") || !Press("ToChips")) return;
        TakeApart("Normal");
        Press("RightButton");
        TakeApart("Normal");
        Press("RightButton");
        TakeApart("Normal", "Rare");
    }

    void TakeApart(params string[] ranks)
    {
        Press("ExceptResearch");
        foreach (string rank in ranks)
        {
            Press($"Ranks/{rank}"); // Shows only this rank.
            Press($"Ranks/{rank}"); // Selects all that is shown.
        }
        Press("ExceptCountPanel/Plus");
        if (ScreenReader.Number("ExceptCountPanel/ExceptCount") == 0) return; // There is only one piece of each.
        var button = Loop.Scenes.Find("ExcuteManager/Hold")!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(button);
        Seconds(HoldSeconds);
        Ui.Pointer.Up(button);
        WaitUntilIdle();
    }

    /// <summary>
    /// Spends gold and chips on the five heroes of the line-up, the weakest first, and equips recommended mods. When
    /// those five need no gold, the next five get it.
    /// </summary>
    protected void UpgradeHeroes()
    {
        SpendOnHeroes();
        ReturnToMainView();
        if (ScreenReader.Find("School") is not { IsMarked: true }) return;
        FollowBadges(); // The upgrades have finished lessons of the school, which pay gold.
        SpendOnHeroes();
    }

    void SpendOnHeroes()
    {
        OpenHeroList();
        // Shows only the heroes of the line-up.
        if (ScreenReader.Find("ButtonLineup1") == null) Press("HeroList/Change");
        Press("ButtonLineup1");
        bool isAtTop = Five.All(IsAtHighestLevel);
        UpgradeHeroes(Five, withCraft: true);
        if (Five.Any(hero => hero.Rank < UpgradeCosts.LastCertainLevel)) return;
        Press("HeroList/Change");
        UpgradeHeroes(
            HeroData.GET_HERO_DATAS().Where(hero => hero.IsOwn).Except(Five).OrderByDescending(hero => hero.Rank)
                .Take(MEMBEM_MAX), isAtTop);
    }

    void UpgradeHeroes(IEnumerable<HeroData> heroes, bool withCraft)
    {
        int left = MEMBEM_MAX;
        foreach (var hero in heroes.Where(hero => !IsAtHighestLevel(hero)).OrderBy(hero => hero.Rank + hero.Tech)
            .ToList())
        {
            if (ScreenReader.Controls()
                .Find(control => control.Object.Get<HeroFace>() is { } face && face.heroData == hero) is not { } face)
            {
                continue;
            }
            Press(face);
            Press("Upgrade");
            PlanUpgrade("Rank", "GoldText", ScreenReader.Number("Gold/Label"), left);
            if (withCraft) PlanUpgrade("Tech", "ChipText", ScreenReader.Number("Chips/Label"), left);
            left--;
            // Upgrades are applied one after the other.
            for (int i = 0; i < 6 && ScreenReader.Find("Apply") is { IsUsable: false }; i++) Seconds(1);
            Press("Apply");
            Press("Cancel");
            if (!Press("ModSlot0")) continue;
            if (Press("ModRecommendButton") && !Press("Buttons/EquipButton")) Press("OkButton");
            for (int i = 0; i < 4 && ScreenReader.Find("HeroFace") == null; i++) GoBack();
        }
    }

    /// <summary>Opens the list of heroes, once more if a lesson has begun there and led to another screen.</summary>
    void OpenHeroList()
    {
        for (int tries = 0; tries < 2 && ScreenReader.Find("HeroList/Change") == null; tries++)
        {
            ReturnToMainView();
            Press("Shelf/Row/Heroes");
        }
    }

    static bool IsAtHighestLevel(HeroData hero) => Math.Min(hero.Rank, hero.Tech) >= UpgradeCosts.LastCertainLevel;

    /// <summary>
    /// Plans one upgrade if there is enough for it, and more as long as they cost no more than the hero's share.
    /// </summary>
    void PlanUpgrade(string what, string price, int purse, int left)
    {
        for (int steps = 0, now = 0; steps < 60 && ScreenReader.Find($"{what}Up") is { } up; steps++)
        {
            Tap(up);
            int next = ScreenReader.Number(price);
            if (next == now) return; // The highest level is reached.
            if (next > (steps == 0 ? purse : purse / left))
            {
                if (ScreenReader.Find($"{what}Down") is { } down) Tap(down);
                return;
            }
            now = next;
        }
    }

    /// <summary>
    /// Plays this many sub-stages and follows the advice after a defeat. After two defeats the player repeats a
    /// completed stage for its gold. When all stages are completed, the player completes the next challenge level of
    /// one each day.
    /// </summary>
    protected void PlayStages(int pages)
    {
        bool isBold = true;
        for (int told = 0, lost = 0; told < pages;)
        {
            ReturnToMainView();
            Press("Middle/World");
            if (OpenStages().LastOrDefault() is { } newest) Press(newest);
            bool isChallenge = IsStageCompleted() && isBold && challengeDay != Day;
            if (isChallenge) RaiseChallengeLevel();
            else if (lost >= MaxDefeats)
            {
                SelectEarlierStage(() => !IsStageCompleted());
                for (int i = MaxDefeats; i < lost && Press("Prev"); i++) ; // A stage that was lost as well pays little.
            }
            isBold = !IsStageCompleted() && lost < MaxDefeats;
            int before = lost;
            told += FightSeries(pages - told, ref lost);
            if (isChallenge && lost == before) challengeDay = Day;
        }
    }

    /// <summary>The open stages that are visible on the map.</summary>
    IEnumerable<Control> OpenStages() =>
        ScreenReader.Controls()
            .Where(control => control.Object.Get<WorldStage>() is { Flag.Sprite.Name: "icons/tale/flag_open" });

    /// <summary>
    /// Selects the stage with the lowest challenge level that isn't completed yet, the first one if there are several,
    /// and raises its level.
    /// </summary>
    void RaiseChallengeLevel()
    {
        var levels = new List<int>(); // From the last stage to the first one.
        for (string before = ""; ScreenReader.Text("Name/Title") is var title && title != before; before = title)
        {
            levels.Add(ReadProgress(title) + (IsStageCompleted() ? 1 : 0));
            Press("Prev"); // Does nothing at the first stage.
        }
        for (int i = levels.LastIndexOf(levels.Min()); i < levels.Count - 1; i++) Press("Next");
        if (IsStageCompleted()) Press("UpgradeButton");
    }

    /// <summary>
    /// Percentage before the name of a stage. It is 100 for a completed stage, and one more for each challenge level.
    /// </summary>
    static int ReadProgress(string title) =>
        int.TryParse(title.Split('%')[0].Split('>')[^1], NumberStyles.None, CultureInfo.InvariantCulture,
            out int progress) ? progress : 0;

    void SelectEarlierStage(Func<bool> goesOn)
    {
        for (int i = 0; i < 15 && goesOn() && Press("Prev"); i++) ;
    }

    /// <summary>Whether the stage is completed at its current level: then its percentage is shown in gold.</summary>
    bool IsStageCompleted() => ScreenReader.Text("Name/Title").Contains("<color=amberL>", StringComparison.Ordinal);

    /// <summary>Scrolls along the map to its beginning and collects the rewards of the world missions.</summary>
    protected void CollectMapRewards()
    {
        ReturnToMainView();
        Press("Middle/World");
        for (int steps = 0; steps < 20; steps++)
        {
            for (int i = 0; i < 3
                && ScreenReader.Controls()
                    .Find(control =>
                        control.Object.GetAbove<EventStage>() is { SuperballEffect.ActiveInScene: true }
                            or { MissionBoxEffect.ActiveInScene: true }) is { } guide; i++)
            {
                Press(guide);
                if (Press("ReceiveButton")) GoBack();
            }
            string before = ScreenReader.Read();
            if (OpenStages().FirstOrDefault() is not { } flag) return;
            Scroll(flag.At, 5);
            if (ScreenReader.Read() == before) return;
        }
    }

    protected void Fight(int times, params string[] way)
    {
        ReturnToMainView();
        if (!way.All(Press)) return; // The screen isn't unlocked yet.
        Press("Wake/Button");
        int lost = 0;
        if (ScreenReader.Find("BattleButton") is { IsUsable: true }) FightSeries(times, ref lost);
    }

    /// <summary>Each match won has filled a time box.</summary>
    protected void OpenTimeBoxes()
    {
        ReturnToMainView();
        if (!Press("League")) return;
        for (string before = ""; ScreenReader.Text("BoxText/Label") is var boxes && boxes != before
            && Press("Own/Reward"); before = boxes)
        {
            Seconds(1); // Wait for the animation of the lid.
            WaitUntilIdle();
        }
    }

    /// <summary>
    /// Starts a battle and repeats it until one is lost, the stage is completed or the number is reached. Returns the
    /// number of battles, or the whole number if no attempts are left for the day.
    /// </summary>
    int FightSeries(int most, ref int lost)
    {
        bool isOld = UserData.Instance.IsCompletedStage(GameMaster.Instance.SelectedStageID);
        do
        {
            HasLost = false;
            Press("BattleButton");
        }
        while (HasLost && !BattleContext.IsOpen && ScreenReader.Find("BattleButton") != null);
        for (int fought = 1; ; fought++)
        {
            if (!BattleContext.IsOpen) return most; // No attempts are left for the day.
            Until(IsBattleDecided,
                $"the end of a battle of {GameMaster.Instance.LoadedScene} {GameMaster.Instance.SelectedStageID}",
                step: 0.5f);
            WaitUntilIdle();
            for (int i = 0; i < 9 && Press("ResultUI/Unfinished"); i++)
            {
                Seconds(1);
                EquipFoundItems();
            }
            if (ScreenReader.Find("Campfire/Advice/Buttons/Home") != null)
            {
                if (Press("Campfire/Advice/Buttons/AutoEquipButton")) EquipFoundItems();
                lost++;
                return fought;
            }
            // If both exist, the second one leads to the map.
            var goOn = ScreenReader.Find("Buttons/Repeat") ?? ScreenReader.Find("Buttons/Start");
            if (fought >= most || (!isOld && UserData.Instance.IsCompletedStage(GameMaster.Instance.SelectedStageID))
                || goOn is not { IsUsable: true })
            {
                return fought;
            }
            Press(goOn);
        }
    }

    /// <summary>Gives found equipment to each hero who gains by it.</summary>
    void EquipFoundItems()
    {
        for (int i = 0; i < 10
            && ScreenReader.Controls()
                .Find(control =>
                    control.IsUsable
                    && control.Object.Parent.OrNull()?.Name == "EquipHeroSelectButtons") is { } wearer; i++)
        {
            Press(wearer);
            for (int steps = 0; steps < 3 && Press("Stage/Go"); steps++) ;
        }
    }

    /// <summary>
    /// Whether the battle has ended. Until then it closes dialogues and selects a card when a defence offers some.
    /// </summary>
    bool IsBattleDecided()
    {
        if (!BattleContext.IsOpen && IsMainViewFree) return true; // A response was lost, and the game has restarted.
        if (IsResultShown) return ScreenReader.Controls().Count > 0;
        if (!HandleInterruption()
            && ScreenReader.Controls()
                .Find(control => control.IsUsable && control.Object.Get<DefenceBuffCard>() != null) is { } card)
        {
            Tap(card);
        }
        return false;
    }
}
