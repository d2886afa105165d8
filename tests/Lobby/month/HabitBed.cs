using static Fablemarch.Game.LineupManager;

namespace Fablemarch.Lobby.Tests;

/// <summary>What somebody does who plays sensibly. Each habit begins in the square, and goes by what can be seen.</summary>
public abstract class HabitBed : MonthBed
{
    /// <summary>So many balls he keeps for tomorrow's trade.</summary>
    const int ForTheTrade = 100;

    /// <summary>So often he looks again at what keeps calling.</summary>
    const int Looks = 3;

    /// <summary>After so many defeats he leaves it for today.</summary>
    const int Patience = 2;

    protected static IEnumerable<HeroData> Five => LineupManager.Instance.GetLineupInfo(KIND.WORLD)!.line_up.Select(id => HeroData.GET(id)!);

    /// <summary>He keeps his yarn: nothing there is lit.</summary>
    static bool IsOnlyTradeLeft => !Enumerable.Range(0, UserRecord.MISSION_MAX).Any(static place =>
        UserRecord.Instance.IsMissionReward(place) && !UserRecord.Instance.IsCompletedMission(place) && !UserRecord.Instance.GetMission(place)!.IsTrade());

    /// <summary>Follows each mark in the square, and does there what is lit. A lesson that takes a while may go on calling.</summary>
    protected void LookRound()
    {
        GoHome();
        HashSet<string> seen = [];
        List<string> again = [];
        while (Eye.Controls().Find(control => control.IsMarked && !seen.Contains(control.Object.Name)) is { } marked)
        {
            string name = marked.Object.Name;
            seen.Add(name);
            HasLost = false;
            Press(marked);
            // It has rolled out a strip.
            if (StandsInSquare
                && Eye.Controls().Exists(control => control.IsMarked && control.Object.IsBelow(marked.Object) && control.Object != marked.Object))
                continue;
            Enjoy();
            GoHome();
            bool stays = name != "School" && !(name == "Missions" && IsOnlyTradeLeft) && Eye.Find(name) is { IsMarked: true };
            if ((HasLost || stays) && again.Count(name.Equals) < Looks)
            {
                again.Add(name);
                seen.Remove(name); // He looks once more: something newer may have come meanwhile, or several heroes at once.
            }
            else if (stays && !HasLost) Complain($"the mark at {name} stays");
        }
    }

    /// <summary>Presses whatever is lit or marked here, for as long as something comes of it.</summary>
    protected void Enjoy()
    {
        Until(() => !PopupAlarm.IsAnyShown, "the news are read, which may lie over something", step: 0.5f);
        var done = new HashSet<string>();
        bool isSure = false;
        for (int presses = 0; presses < 80 && !StandsInSquare; presses++)
        {
            var all = Eye.Controls()
                .FindAll(control =>
                    (control.IsLit || control.IsMarked || IsPresent(control)) && !done.Contains(control.Place) && control.Object.Name is not ("BattleButton" or "BattleStartButton"));
            if ((all.Find(control => control.IsLit) ?? all.FirstOrDefault()) is { } next)
            {
                string before = Eye.Read();
                Press(next);
                if (Eye.Read() == before) done.Add(next.Place);
                isSure = false;
            }
            else if (done.Count > 0 && Eye.GoesOn() is { } list) Scroll(list, -3); // What is still marked has more further down.
            else if (isSure) return;
            else
            {
                Seconds(1); // Something may still be going away.
                isSure = true;
            }
        }
    }

    /// <summary>What he has earned: in a golden frame or for his points on the wall, or where it hangs on the map.</summary>
    static bool IsPresent(Control control) => control.Object.Find("Ready") is { ActiveInScene: true }
        || control.IsUsable && control.Object.Name.StartsWith("PointReward", StringComparison.Ordinal)
        || control.Object.GetAbove<JpnWorldClearEventButtonManager>() is { Icon.Grey: false };

    /// <summary>Says hello to whoever is there.</summary>
    protected void Talk()
    {
        GoHome();
        if (Press("Right/Chat") && Press("Macro") && Press("Phrase")) Press("Send");
        Press("Board/Close");
    }

    /// <summary>Today's guest comes along as soon as there is yarn for him; what is more than that is
    /// unrolled, and so are balls beyond those for the trade.</summary>
    protected void VisitYarnHouse()
    {
        GoHome();
        if (!Press("Station")) return;
        int price = Eye.Number("TodayHeroPrice/Label");

        if (price > 0 && price <= Eye.Number("Supers/Label")) Press("TodayHeroPrice");
        Unroll("SuperBall/Basket", Eye.Number("Supers/Label") - (Eye.Number("TodayHeroPrice/Label") > 0 ? price : 0));
        Unroll("NormalBall/Basket", Eye.Number("Balls/Label") - ForTheTrade);
    }

    void Unroll(string basket, int count)
    {
        if (count <= 0 || !Press(basket)) return;
        for (int more = 1; more < count && Eye.Find("PlusButton") is { } plus; more++) Tap(plus);
        Press("OpenButton");
    }

    /// <summary>Shares his gold and buttons among his five, the weakest first, and pins on what Rubadub
    /// advises. Gold that they have no use for goes to the next five.</summary>
    protected void Raise()
    {
        GoHome();
        Press("Shelf/Row/Heroes");
        if (Eye.Find("ButtonLineup1") == null) Press("HeroList/Change"); // Only those who march.
        Press("ButtonLineup1");
        bool isAtTop = Five.All(IsAtTop);
        Raise(Five, withCraft: true);
        if (Five.Any(hero => hero.Rank < UpgradeCosts.Sure)) return;
        Press("HeroList/Change");
        Raise(HeroData.GET_HERO_DATAS().Where(hero => hero.IsOwn).Except(Five).OrderByDescending(hero => hero.Rank).Take(MEMBEM_MAX), isAtTop);
    }

    void Raise(IEnumerable<HeroData> heroes, bool withCraft)
    {
        int left = MEMBEM_MAX;
        foreach (var hero in heroes.Where(hero => !IsAtTop(hero)).OrderBy(hero => hero.Rank + hero.Tech).ToList())
        {
            if (Eye.Controls().Find(control => control.Object.Get<HeroFace>() is { } face && face.heroData == hero) is not { } face) continue;
            Press(face);
            Press("Upgrade");
            Plan("Rank", "GoldText", Eye.Number("Gold/Label"), left);
            if (withCraft) Plan("Tech", "ChipText", Eye.Number("Chips/Label"), left);
            left--;
            for (int i = 0; i < 6 && Eye.Find("Apply") is { IsUsable: false }; i++) Seconds(1); // One after the other.
            Press("Apply");
            Press("Cancel");
            if (!Press("ModSlot0")) continue;
            if (Press("ModRecommendButton") && !Press("Buttons/EquipButton")) Press("OkButton");
            for (int i = 0; i < 4 && Eye.Find("HeroFace") == null; i++) GoBack();
        }
    }

    static bool IsAtTop(HeroData hero) => Math.Min(hero.Rank, hero.Tech) >= UpgradeCosts.Sure;

    /// <summary>One step if there is enough for it, and more of his share.</summary>
    void Plan(string what, string price, int purse, int left)
    {
        for (int steps = 0, now = 0; steps < 60 && Eye.Find($"{what}Up") is { } up; steps++)
        {
            Tap(up);
            int next = Eye.Number(price);
            if (next == now) return; // There is no further one.
            if (next > (steps == 0 ? purse : purse / left))
            {
                if (Eye.Find($"{what}Down") is { } down) Tap(down);
                return;
            }
            now = next;
        }
    }

    /// <summary>
    /// Tells so many pages, and takes what advice there is when one is lost. Who has lost twice tells an old tale for its gold; and when
    /// there is no new one, one is told again each day, a little darker.
    /// </summary>
    protected void Tell(int pages)
    {
        bool isBold = true;
        for (int told = 0, lost = 0; told < pages;)
        {
            GoHome();
            Press("Middle/World");
            if (Flags().LastOrDefault() is { } newest) Press(newest);
            if (IsTold() && isBold) TurnDarker();
            else if (lost >= Patience)
            {
                LeafBack(() => !IsTold());
                for (int i = Patience; i < lost && Press("Prev"); i++) ; // The one that he has lost as well pays little.
            }
            isBold = !IsTold() && lost < Patience;
            told += Battles(pages - told, ref lost);
        }
    }

    /// <summary>Of the tales that are open, as far as the map shows them.</summary>
    IEnumerable<Control> Flags() => Eye.Controls().Where(control => control.Object.Get<WorldStage>() is { Flag.Sprite.Name: "icons/tale/flag_open" });

    /// <summary>Finds a tale that nobody has asked for again yet, and has it told one level up.</summary>
    void TurnDarker()
    {
        LeafBack(() => IsTold() && !Eye.Text("Name/Title").Contains("100%", StringComparison.Ordinal));
        if (IsTold()) Press("UpgradeButton");
    }

    void LeafBack(Func<bool> goesOn)
    {
        for (int i = 0; i < 15 && goesOn() && Press("Prev"); i++) ;
    }

    /// <summary>To its end, at the level that is open: then its percent are golden.</summary>
    bool IsTold() => Eye.Text("Name/Title").Contains("<color=amberL>", StringComparison.Ordinal);

    /// <summary>Along the road, back to its beginning: the guides have presents, and pay for favours.</summary>
    protected void Stroll()
    {
        GoHome();
        Press("Middle/World");
        for (int steps = 0; steps < 20; steps++)
        {
            for (int i = 0; i < 3
                && Eye.Controls()
                    .Find(control =>
                        control.Object.GetAbove<EventStage>() is { SuperballEffect.ActiveInScene: true }
                            or { MissionBoxEffect.ActiveInScene: true }) is { } guide; i++)
            {
                Press(guide);
                if (Press("ReceiveButton")) GoBack();
            }
            string before = Eye.Read();
            if (Flags().FirstOrDefault() is not { } flag) return;
            Scroll(flag.At, 5);
            if (Eye.Read() == before) return;
        }
    }

    protected void Fight(int times, params string[] way)
    {
        GoHome();
        if (!way.All(Press)) return; // It is not open yet.
        Press("Wake/Button");
        int lost = 0;
        if (Eye.Find("BattleButton") is { IsUsable: true }) Battles(times, ref lost);
    }

    /// <summary>Each match won has filled a box.</summary>
    protected void OpenBoxes()
    {
        GoHome();
        if (!Press("League")) return;
        for (string before = ""; Eye.Text("BoxText/Label") is var boxes && boxes != before && Press("Own/Reward"); before = boxes)
        {
            Seconds(1); // The lid flies open first.
            Rest();
        }
    }

    /// <summary>Sets out, and goes on for as long as he wins and the tale has not come to its end. Answers how often he fought.</summary>
    int Battles(int most, ref int lost)
    {
        bool isOld = UserData.Instance.IsCompletedStage(GameMaster.Instance.SelectedStageID);
        do
        {
            HasLost = false;
            Press("BattleButton");
        }
        while (HasLost && !BattleContext.IsOpen && Eye.Find("BattleButton") != null);
        for (int fought = 1; ; fought++)
        {
            if (!BattleContext.IsOpen) return most; // Enough for today.
            Until(IsDecided, $"the end of a battle of {GameMaster.Instance.LoadedScene} {GameMaster.Instance.SelectedStageID}", step: 0.5f);
            Rest();
            for (int i = 0; i < 9 && Press("ResultUI/Unfinished"); i++)
            {
                Seconds(1);
                Dress();
            }
            if (Eye.Find("Campfire/Advice/Buttons/Home") != null)
            {
                if (Press("Campfire/Advice/Buttons/AutoEquipButton")) Dress();
                lost++;
                return fought;
            }
            var goOn = Eye.Find("Buttons/Repeat") ?? Eye.Find("Buttons/Start"); // Where both are, the second leads to the map.
            if (fought >= most || (!isOld && UserData.Instance.IsCompletedStage(GameMaster.Instance.SelectedStageID)) || goOn is not { IsUsable: true })
                return fought;
            Press(goOn);
        }
    }

    /// <summary>Whoever gains by what Rubadub holds gets it.</summary>
    void Dress()
    {
        for (int i = 0; i < 10
            && Eye.Controls().Find(control => control.IsUsable && control.Object.Parent.OrNull()?.Name == "EquipHeroSelectButtons") is { } wearer; i++)
        {
            Press(wearer);
            for (int steps = 0; steps < 3 && Press("Stage/Go"); steps++) ;
        }
    }

    /// <summary>Meanwhile he hears whoever speaks, and picks a card where some lie on the table.</summary>
    bool IsDecided()
    {
        if (!BattleContext.IsOpen && StandsInSquare) return true; // An answer got lost, and the game began anew.
        if (IsResultShown) return Eye.Controls().Count > 0;
        if (!Listen() && Eye.Controls().Find(control => control.IsUsable && control.Object.Get<DefenceBuffCard>() != null) is { } card) Tap(card);
        return false;
    }
}
