/*
 * Checks what the back key does in the lobby, in a lesson and in a battle. The first tests set the
 * loaded scene and the current lobby or tutorial by hand and call GoBack; the others open a battle
 * from the gallery and press the key itself. In each case the nearest thing is closed first, and a
 * question is asked before anything is left for good.
 */
namespace Fablemarch.Game.Tests;

public sealed class BackKeyTests : GameBed
{
    static GameMaster Master => GameMaster.Instance;

    /// <summary>
    /// A dialog that has been destroyed does not count as asking.
    /// </summary>
    bool AsksToQuit => Loop.Scenes.Find("GameEnd") is { Destroyed: false };

    [Test]
    public void In_the_lobby_it_leads_from_box_to_view_to_the_way_out()
    {
        Master.LoadedScene = GameMaster.SceneType.UIFLOW;
        var lobby = new OneViewLobby();
        ILobby.Current = lobby;
        var box = PopupMessage.MSG(null, "", "A word", true, null);
        Master.GoBack();
        // The message box takes the first press, so the view behind it is still there.
        Assert.That((lobby.Views, AsksToQuit), Is.EqualTo((1, false)));
        Seconds(0.3f);
        Assert.That(box == null);
        Master.GoBack();
        Assert.That((lobby.Views, AsksToQuit), Is.EqualTo((0, false)));
        // No view is left to close, so HandleBack returns false and the question about quitting
        // comes up.
        Master.GoBack();
        Assert.That(AsksToQuit);
    }

    [TestCase(GameMaster.SceneType.UIFLOW, true)]
    [TestCase(GameMaster.SceneType.STAGE, true)]
    [TestCase(GameMaster.SceneType.CONQUEST, true)]
    [TestCase(GameMaster.SceneType.NONE, false)]
    public void A_lesson_is_only_left_with_the_game(GameMaster.SceneType scene, bool asks)
    {
        Master.LoadedScene = scene;
        // While a lesson is playing, the key does not close single views but asks about quitting,
        // except where no scene is loaded.
        ITutorial.Current = new PlayingTutorial();
        Master.GoBack();
        Assert.That(AsksToQuit, Is.EqualTo(asks));
    }

    [Test]
    public void In_a_battle_it_asks_and_a_yes_leads_out()
    {
        Gallery.Open("battle");
        // Pressed right after opening, while the battle still loads; the press must not be kept
        // for later.
        Ui.Press(Key.Back);
        Seconds(10);
        Assert.That(Question(), Is.Null, "nobody asks while it loads");
        Ui.Press(Key.Back);
        Seconds(0.3f);
        Assert.That(Question()!.Desc!.Text, Is.EqualTo(Lang.MSG("BATTLE_PVE_END_QUESTION")));
        Assert.That(Loop.Clock.Scale, Is.Zero, "the fight waits for the answer");
        Ui.Press(Key.Back);
        Seconds(0.3f);
        Assert.That((Question(), Loop.Clock.Scale), Is.EqualTo(((PopupMessage?)null, 1f)), "back again is a no");
        Ui.Press(Key.Back);
        Seconds(0.3f);
        Ui.Click("Answers/Yes");
        Seconds(10);
        Assert.That((Gallery.Shown!.Name, Loop.View.Figures.Length), Is.EqualTo(("scenes", 0)));
    }

    [Test]
    public void A_battle_that_is_decided_can_no_longer_be_given_up()
    {
        Gallery.Open("battle");
        // Runs until the battle is decided, for 300 seconds at most. The check below includes
        // IsOver, so a battle without an end cannot pass.
        for (int i = 0; i < 300 && !BattleContext.IsOver; i++) Seconds(1);
        Ui.Press(Key.Back);
        Seconds(0.3f);
        Assert.That((BattleContext.IsOver, Question()), Is.EqualTo((true, (PopupMessage?)null)), "its result is on the way");
    }

    PopupMessage? Question() => Loop.Scenes.Get<PopupMessage>();

    sealed class OneViewLobby : LobbyService
    {
        public int Views { get; private set; } = 1;

        /// <summary>
        /// Compares first and lowers afterwards: with 1 view it returns true and leaves 0, with 0
        /// it returns false.
        /// </summary>
        public override bool HandleBack() => Views-- > 0;
    }
}
