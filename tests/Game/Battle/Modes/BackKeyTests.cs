/*
 * Tests what the back key closes, asks or leaves in the lobby, the tutorial and battles. The first
 * tests swap in a lobby or tutorial of their own and call GoBack on GameMaster. Most battle tests
 * open a scene with Gallery, press keys or buttons through Ui and let time run so that boxes can
 * open and close. Question returns the open message box or null, and several tests also check that
 * the game stands still behind it.
 */
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game.Tests;

public sealed class BackKeyTests : GameBed
{
    static GameMaster Master => GameMaster.Instance;

    /// <summary>
    /// A GameEnd object that is already destroyed does not count as an open question.
    /// </summary>
    bool AsksToQuit => Loop.Scenes.Find("GameEnd") is { Destroyed: false };

    [Test]
    public void Back_key_in_the_lobby_closes_box_then_view_then_asks_to_quit()
    {
        Master.LoadedScene = GameMaster.SceneType.UIFLOW;
        var lobby = new OneViewLobby();
        ILobby.Current = lobby;
        var box = PopupMessage.MSG(null, "", "A word", true, null);
        // Each press undoes one layer: this one closes the box and leaves the view alone, the
        // second closes the view, and the third finds nothing left and asks to quit.
        Master.GoBack();
        Assert.That((lobby.Views, AsksToQuit), Is.EqualTo((1, false)));
        Seconds(0.3f);
        // The variable is not set again after the box was made, so this holds because a destroyed
        // box compares equal to null.
        Assert.That(box == null);
        Master.GoBack();
        Assert.That((lobby.Views, AsksToQuit), Is.EqualTo((0, false)));
        Master.GoBack();
        Assert.That(AsksToQuit);
    }

    /// <summary>
    /// The open lobby view or battle does not matter during the tutorial. With no scene loaded
    /// there is no question at all.
    /// </summary>
    [TestCase(GameMaster.SceneType.UIFLOW, true)]
    [TestCase(GameMaster.SceneType.STAGE, true)]
    [TestCase(GameMaster.SceneType.CONQUEST, true)]
    [TestCase(GameMaster.SceneType.NONE, false)]
    public void Back_key_during_the_tutorial_only_asks_to_quit(GameMaster.SceneType scene, bool asks)
    {
        Master.LoadedScene = scene;
        ITutorial.Current = new PlayingTutorial();
        Master.GoBack();
        Assert.That(AsksToQuit, Is.EqualTo(asks));
    }

    [Test]
    public void Back_key_in_a_battle_asks_and_a_yes_leaves_it()
    {
        Gallery.Open("battle");
        // This press comes while the battle loads. It must be dropped, not answered once loading
        // is done, hence the long wait before the check.
        Ui.Press(Key.Back);
        Seconds(10);
        Assert.That(Question(), Is.Null, "no question while the battle loads");
        Ui.Press(Key.Back);
        Seconds(0.3f);
        Assert.That(Question()!.Desc!.Text, Is.EqualTo(Lang.MSG("BATTLE_PVE_END_QUESTION")));
        Assert.That(Loop.Clock.Scale, Is.Zero, "the battle is paused during the question");
        Ui.Press(Key.Back);
        Seconds(0.3f);
        Assert.That((Question(), Loop.Clock.Scale), Is.EqualTo(((PopupMessage?)null, 1f)),
            "the back key answers with no");
        Ui.Press(Key.Back);
        Seconds(0.3f);
        Ui.Click("Answers/Yes");
        Seconds(10);
        // A yes leads back to the list of scenes, and no figures of the battle stay behind.
        Assert.That((Gallery.Shown!.Name, Loop.View.Figures.Length), Is.EqualTo(("scenes", 0)));
    }

    [TestCase("battle", "BATTLE_PVE_END_QUESTION", "CONQUEST_LEAVES_BATTLE")]
    [TestCase("league", "BATTLE_PVP_END_QUESTION", "CONQUEST_LEAVES_MATCH")]
    [TestCase("defence", "DEFENCE_END_QUESTION", "CONQUEST_LEAVES_BRIDGE")]
    [TestCase("summon", "SUMMON_END_QUESTION", "CONQUEST_LEAVES_COLOSSAL")]
    public void Player_reads_what_it_costs_to_leave_a_battle_also_for_a_conquest(string scene, string question,
        string warning)
    {
        Gallery.Open(scene);
        Seconds(10);
        (UserData.Instance.Nickname, UserRecord.Instance.SummonTry) = ("Mio", 2); // The first colossal was free.
        Ui.Press(Key.Back);
        Seconds(0.5f);
        // Only the start is compared, as the question may go on with what leaving costs.
        Assert.That(Question()!.Desc!.Text, Does.StartWith(Lang.MSG(question)));
        Ui.Click("Answers/No");
        Seconds(0.5f);
        // The receiver has the player's nickname, so the accepted invitation concerns this player
        // and calls them out of the running battle.
        new ConquestInvite { sender = "Uta", receiver = "Mio" }.Succeeded();
        Seconds(1);
        Ui.Click("PopupAlarm/Okbutton");
        Seconds(0.5f);
        Assert.That(Question()!.Desc!.Text, Does.Contain(Lang.MSG(warning)));
    }

    [Test]
    public void Paused_defence_ends_when_it_is_given_up()
    {
        var settings = new Settings();
        foreach (string option in (string[])["auto=0", "hero=60", "tech=60",
            "tap=BuffCardSelect/Next,Menu/Pause,Menu/Setup,EndButton,Answers/Yes"])
            settings.Add(option);
        new DefenceExhibit().Open(Loop, settings);
        // Waits at most 400 * 0.2 = 80 seconds for the defeat to be shown.
        for (int i = 0; i < 400 && !IsResultTold(); i++) Seconds(0.2f);
        // The battle was given up from the pause menu, so the clock must also run at normal speed
        // again.
        Assert.That((IsResultTold(), Loop.Clock.Scale), Is.EqualTo((true, 1f)));

        bool IsResultTold() => Loop.Scenes.Find("ResultDefeat/Ribbon/Label") is { ActiveInScene: true };
    }

    [Test]
    public void Decided_battle_cannot_be_given_up()
    {
        Gallery.Open("battle");
        for (int i = 0; i < 300 && !BattleContext.IsOver; i++) Seconds(1);
        Ui.Press(Key.Back);
        Seconds(0.3f);
        // IsOver is checked as well, because the loop above also ends when its 300 seconds run out
        // with the battle undecided.
        Assert.That((BattleContext.IsOver, Question()), Is.EqualTo((true, (PopupMessage?)null)),
            "the result is about to appear");
    }

    [Test]
    public void Film_and_its_results_wait_while_the_player_is_asked_whether_to_leave()
    {
        Loop.View.HasWindow = true;
        SettingManager.Instance.settingData.chainSkill = 1;
        Gallery.Open("battle");
        for (int i = 0; i < 60 && !Ui.Reaches("Menu/Pause"); i++) Seconds(1);
        BattleContext.Field.chainAttackManager.PlayChainAttackForTest();
        Seconds(5);
        var film = Loop.Scenes.Get<ChainAttackFilm>()!;
        var scene = film.Object.Get<ClipPlayer>()!["ending"]!;
        // The question stays open far longer than the check below tolerates, so a film that ran on
        // behind it would be noticed.
        AskFor(20);
        Assert.That(film.Object.ActiveInScene);
        float left = 0;
        for (; film.Object.ActiveInScene && left < 20; left += 0.1f) Seconds(0.1f);
        // What is left must be the full length less the few seconds played before the question.
        // The 20 seconds of waiting must not be taken off.
        Assert.That(left, Is.EqualTo(ChainAttackFilm.LengthFor(heroes: 3) - 4).Within(1));
        Seconds(1.5f);
        // The results of the film are open now and must outlast the question. Without one they are
        // gone within 3 seconds.
        AskFor(5);
        Assert.That(BattleContext.Display!.IsChainAttackResultShown);
        Seconds(3);
        Assert.That(BattleContext.Display.IsChainAttackResultShown, Is.False);

        // Opens the question, checks that the clip's time stands still for the given seconds and
        // answers no. The time is noted only after a second, when the question has opened and
        // stopped the clip.
        void AskFor(float seconds)
        {
            Ui.Press(Key.Back);
            Seconds(1);
            float before = scene.Time;
            Seconds(seconds);
            Assert.That(scene.Time, Is.EqualTo(before));
            Ui.Click("Answers/No");
            Seconds(0.1f);
        }
    }

    [Test]
    public void Tap_beside_the_question_does_not_reach_the_talk_behind_it()
    {
        Gallery.Open("battle");
        Seconds(10);
        Assert.That(IsFieldTapped(), "before the question");
        Ui.Press(Key.Back);
        Seconds(1);
        Assert.That(IsFieldTapped(), Is.False);

        bool IsFieldTapped()
        {
            var place = Ui.Size * new Vector2(0.5f, 0.15f);
            Ui.Pointer.Down(place);
            Seconds(0.01f);
            // The touch is read while the pointer is still down, before Up ends it.
            bool isTapped = TalkEvent.IsTouched(Loop);
            Ui.Pointer.Up(place);
            return isTapped;
        }
    }

    [Test]
    public void Settings_opened_just_after_the_pause_button_offer_to_continue_and_close_before_a_hero_panel()
    {
        Gallery.Open("battle");
        for (int i = 0; i < 60 && !Ui.Reaches("Menu/Pause"); i++) Seconds(1);
        // The hero panel is opened first, so it lies below the settings and must still be there
        // once they are closed.
        BattleContext.Display!.openHeroInfo(0);
        Ui.Click("Menu/Pause");
        Seconds(0.1f);
        Ui.Click("Menu/Setup");
        Seconds(1);
        Assert.That(Loop.Clock.Scale, Is.Zero);
        Assert.That(Loop.Scenes.Find("StopButton/Line/Label")!.Get<Label>()!.Text, Is.EqualTo(Lang.MSG("ResumeBattle")));
        Ui.Press(Key.Back);
        Seconds(1);
        Assert.That((Loop.Scenes.Get<SettingPanel>(), BattleContext.Display.HasHeroInfo),
            Is.EqualTo(((SettingPanel?)null, true)));
        // The second press closes the hero panel and stops there, so no question about leaving
        // appears yet.
        Ui.Press(Key.Back);
        Seconds(1);
        Assert.That((BattleContext.Display.HasHeroInfo, Question()), Is.EqualTo((false, (PopupMessage?)null)));
    }

    PopupMessage? Question() => Loop.Scenes.Get<PopupMessage>();

    sealed class OneViewLobby : LobbyService
    {
        public int Views { get; private set; } = 1;

        /// <summary>
        /// The comparison uses the value before the decrement: with one view it returns true and
        /// leaves 0, and the next call returns false, so GoBack goes on to the question.
        /// </summary>
        public override bool HandleBack() => Views-- > 0;
    }
}
