/*
 * Plays defence runs in simulated game time and checks the break between two rounds, when the
 * player buys a buff card or goes on without one. Begin fixes the seed and the start round in
 * shared singletons and loads the battle, so it comes before a test reads Run. The tests then step
 * time with Seconds until the run reaches the state they need; a waiting loop with a counter ends
 * quietly, and a later step reports what never came. Waves and boss of later rounds are checked
 * too, and the points are tested alone, without a battle.
 */
namespace Fablemarch.Game.Tests;

public sealed class DefenceBuffCardTests : GameBed
{
    static DefenceManager Run => DefenceManager.Instance;

    [Test]
    public void Defence_card_can_be_bought_when_the_next_wave_is_ready_and_points_suffice()
    {
        Begin(round: 1);
        // No story scene explains the cards, so that they appear before the next wave is ready.
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.DEFENCE_BUFF_SELECT, 1);
        // The first result marks the end of round 1. The limit is 600 steps of 0.2 s, or 120 s of
        // game time.
        for (int i = 0; i < 600 && Run.Results.Count == 0; i++) Seconds(0.2f);
        foreach (var hero in BattleContext.Heroes.heroStatus) hero.updateCurrentHP(hero.GetBaseHP() / 2);
        // The negated pattern also matches null, so this waits through a missing, a destroyed and
        // a hidden screen alike.
        for (int i = 0; i < 100 && Run.warDefenceBuffSelect is not { Destroyed: false, isShow: true }; i++)
            Seconds(0.2f);
        var cards = Run.warDefenceBuffSelect!;

        for (int i = 0; i < 100 && !Ui.Reaches("Next"); i++) Seconds(0.1f);
        Ui.Click(cards, "ClickNext");
        // The third value proves that the click came while the monsters were still loading; the
        // first two prove that it neither closed the cards nor chose one.
        Assert.That((cards.isShow, Run.selectedIndex, Run.isMonsterLoadingComplete), Is.EqualTo((true, -1, false)),
            "the next wave isn't ready");
        for (int i = 0; i < 100 && !Run.isMonsterLoadingComplete; i++) Seconds(0.2f);
        Seconds(1.5f);
        HealthBars.Check(Loop);
        Assert.That(Run.buffPoint, Is.EqualTo(1));
        Assert.That(
            BattleContext.Heroes.heroStatus.Where(hero => !hero.isDie())
                .Select(hero => hero.Object.Get<Collider>()!.Enabled), Is.All.True, "the heroes can be hit again");
        // With one point in hand, a card for 1 must be usable and a card for 2 must not. A place
        // without a buff counts as price 0 and so has to stay usable.
        foreach (var card in cards.BuffList)
            if (card.Object.Active)
                Assert.That(card.Object.Get<Button>()!.Usable, Is.EqualTo((card.buff?.point ?? 0) <= 1),
                    card.Object.Name);

        // Stopped at once, the random choice must not finish later, which is why three seconds
        // pass before the index is checked.
        cards.StartSelectRandomCard();
        cards.StopSelectRandomCard(); // A touch does the same.
        Seconds(3);
        Assert.That(Run.selectedIndex, Is.EqualTo(-1));
        // Hides the place at BUFF_NONE_INDEX, so that the random choice is tested on the remaining
        // ones. If nothing were chosen within 2.2 s, selectedIndex would still be -1 and the array
        // access below would throw.
        cards.BuffList[DefenceManager.BUFF_NONE_INDEX].Object.Active = false;
        cards.StartSelectRandomCard();
        Seconds(2.2f);
        Assert.That(cards.BuffList[Run.selectedIndex].buff?.point, Is.LessThanOrEqualTo(1),
            "a random card that the player can pay");
    }

    [Test]
    public void Cards_fade_in_after_the_words_that_explain_them()
    {
        Begin(round: 1);
        for (int i = 0; i < 600 && !Run.IsChoosing; i++) Seconds(0.2f);
        var screen = Run.warDefenceBuffSelect!.Object.Get<Group>()!;
        Assert.That(screen.Alpha, Is.Zero);
        // Keeps the largest rise of the opacity within one frame. Cards that appeared at a stroke
        // would give 1 here and fail the limit of 0.3, although their final opacity is right.
        float most = 0;
        for (int i = 0; i < 1000 && screen.Alpha < 1; i++)
        {
            float before = screen.Alpha;
            Frame();
            most = MathF.Max(most, screen.Alpha - before);
        }
        Assert.That((screen.Alpha, most < 0.3f), Is.EqualTo((1f, true)));
    }

    [Test]
    public void Selected_defence_card_can_not_be_changed_and_helps_in_the_next_round()
    {
        Begin(round: 1);
        // The number is that of the round to which the choice leads: the first pass follows round
        // 1 and buys for round 2.
        for (int round = 2; round <= 4; round++)
        {
            for (int i = 0; i < 600 && !(Run.IsChoosing && Run.isMonsterLoadingComplete); i++) Seconds(0.2f);
            for (int i = 0; i < 100 && !Ui.Reaches("BuffCardSelect/Next"); i++) Seconds(0.1f);
            Seconds(1); // The cards fall onto the table.
            var cards = Run.warDefenceBuffSelect!;
            // Read before the click, as the price is later subtracted from this amount.
            int points = Run.buffPoint;
            int index = Array.FindIndex(cards.BuffList,
                static place => place.Object.Active && place.buff!.point <= Run.buffPoint);
            int price = cards.BuffList[index].buff!.point;
            // The centres are stored before a card is clicked, so the presses below go to the same
            // points even if the buttons move or vanish meanwhile.
            Vector2[] others = [.. new[] { "Next", "AbortButton", "Cards/Card4" }
                .Select(button => cards.Object.Part<Rect>(button).ScreenBox().Center)];
            Ui.Click($"Cards/Card{index}");
            List<(SceneObject Object, Box Area, float Opacity)> shown = [];
            // Runs for as long as the choice stays open and presses the other buttons at intervals
            // of 0.1 s, because a change of the selection could slip in at any moment before the
            // next round.
            for (; Run.IsChoosing; Seconds(0.1f))
            {
                Ui.CollectVisible(shown);
                foreach (var other in others)
                {
                    Ui.Pointer.Look();
                    Ui.Pointer.Down(other);
                    Ui.Pointer.Up(other);
                    Assert.That((Run.selectedIndex, Loop.Scenes.Get<PopupMessage>()),
                        Is.EqualTo((index, (PopupMessage?)null)));
                }
            }
            // An area whose top is at 0 or below lies outside the screen and doesn't count.
            Assert.That(
                shown.Where(one => one.Object.IsBelow(cards.Cards) && one.Area.Top > 0).Select(one => one.Object.Name),
                Is.Empty, "no part of a card stays at the lower edge");
            Seconds(1);
            // The price has been paid exactly once, for example 3 - 2 = 1, and the selection is
            // back at -1, ready for the next break.
            Assert.That((Run.buffPoint, Run.selectedIndex), Is.EqualTo((points - price, -1)), $"round {round}");
        }
    }

    /// <summary>The cards of the next round appear where the player has clicked the last one.</summary>
    [Test]
    public void Clicks_that_go_on_after_a_card_was_selected_select_none_in_the_next_round(
        [Values(1, 3)] int clicksPerSecond)
    {
        const float SecondsWithCards = 4;
        Begin(round: 1);
        for (int i = 0; i < 600 && !(Run.IsChoosing && Run.isMonsterLoadingComplete); i++) Seconds(0.2f);
        for (int i = 0; i < 100 && !Ui.Reaches("Cards/Card4"); i++) Seconds(0.1f);
        Seconds(1);
        Ui.Click("Cards/Card4");
        // Only time in which the cards of round 2 can be chosen adds to seen, so the four seconds
        // mean four clicks at one per second and about twelve at three. Reaching round 3 ends the
        // loop early, as a click has then selected something.
        for (float seen = 0; seen < SecondsWithCards && Run.round < 3; Seconds(1f / clicksPerSecond))
        {
            // Presses where the pointer already is, on the spot of Card4, without moving it first.
            Ui.Pointer.Down(Ui.Pointer.At);
            Ui.Pointer.Up(Ui.Pointer.At);
            if (Run.round == 2 && Run.IsChoosing && Run.isMonsterLoadingComplete) seen += 1f / clicksPerSecond;
        }
        Assert.That((Run.round, Run.IsChoosing, Run.selectedIndex), Is.EqualTo((2, true, -1)));
    }

    [Test]
    public void Pause_that_begins_with_the_defence_cards_blocks_nothing()
    {
        Begin(round: 1);
        for (int i = 0; i < 600 && Run.Results.Count == 0; i++) Seconds(0.2f);
        Seconds(1); // Before the cards begin to come, a pause holds the round.
        BattleContext.Display!.ClickPauseButton(); // As the settings do: the button itself is hidden.
        for (int i = 0; i < 100 && !Run.isMonsterLoadingComplete; i++) Seconds(0.2f);
        Seconds(1.5f);
        Ui.Click("BuffCardSelect/Next");
        Seconds(2);
        // A clock scale of 1 shows that no pause is left over once the cards are gone.
        Assert.That((Run.warDefenceBuffSelect!.isShow, Loop.Clock.Scale, Run.IsBetweenRounds),
            Is.EqualTo((false, 1f, false)));
        Assert.That(BattleContext.Display!.Object.Get<Group>()!.Touchable, "the player can give orders again");
    }

    [Test]
    public void Waves_of_a_later_battlefield_have_the_monsters_and_strength_of_their_round()
    {
        const int Round = 11;
        Begin(Round);
        for (int i = 0; i < 100 && !(BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete); i++) Seconds(0.2f);
        var units = BattleContext.Units;
        // Adding 1 to WaveOf puts the foes on the same count as calculationWave, whose result is
        // the first wave of the round.
        var foes = units.Placed.Where(unit => unit.Get<StageAIHandler>()!.IsRedTeam())
            .Select(foe => (Wave: units.WaveOf(foe) + 1, Data: foe.Get<StageUnitStatus>()!.GetHeroData())).ToList();
        int first = DefenceManager.calculationWave(Round);
        // Kinds 1 to 3 belong to the waves first to first + 2. The order of the monsters within a
        // wave doesn't matter to the comparison.
        for (int wave = 1; wave <= 3; wave++)
            Assert.That(foes.Where(foe => foe.Wave == first + wave - 1).Select(foe => foe.Data.ID),
                Is.EquivalentTo(DefenceWaveScript.GET_ROUND(Round, (DefenceWaveScript.WaveKind)wave)!), $"wave {wave}");
        // Distinct must leave a single rank, so a foe with the strength of another round fails the
        // test.
        Assert.That(foes.Select(foe => foe.Data.Rank).Distinct(),
            Is.EqualTo(new[] { StageUnitScript.GetDefenceRank(Round) }));
    }

    [Test]
    public void Defence_boss_appears_after_the_dialog_of_its_round()
    {
        Begin(round: 20);
        for (int i = 0; i < 200
            && BattleContext.Controller is not { isPlayingBossDirection: true }; i++)
            Seconds(0.2f);
        Assert.That(BattleContext.Controller!.isPlayingBossDirection);
        Seconds(15);
        // A unit below its base health proves that the fight went on after the entrance of the
        // boss.
        Assert.That(BattleContext.Units.getAll(false, [])
            .Exists(static unit =>
                unit.Get<StageUnitStatus>() is { } status && status.GetCurrentHP() < status.GetBaseHP()));
    }

    [Test]
    public void Defence_card_costs_its_points_and_at_most_ten_are_saved()
    {
        var cards = new DefenceBuffCards();
        // Earns twelve times to run into the limit of ten.
        for (int round = 0; round < 12; round++) cards.Earn();
        Assert.That(cards.Points, Is.EqualTo(10));
        var card = new DefenceBuffScript(Cells.Blank) { id = 7, point = 3 };
        cards.Select(0, card);
        Assert.That((cards.Bill.Int(0), cards.Bill.Int(1)), Is.EqualTo((7, 7)));
        // The card for 3 is paid once: 10 - 3 = 7.
        cards.useBuffCard(card);
        Assert.That(cards.Points, Is.EqualTo(7));
    }

    static void Begin(int round)
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 400);
        GameMaster.Instance.SelectedBattle.Seed = "1";
        Run.SetStartRound(round);
        // Confirms a round at once with an empty reply, so the run goes on without a server.
        Run.Report = (_, answered, _) => answered(new());
        GameMaster.Instance.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null,
            CommandManager.Mode.RECODING);
    }
}
