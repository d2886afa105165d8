/*
 * Follows a player from the gallery into a battle and back to the square, once with the server at
 * hand and once with it gone. Both tests wait for the loaded scene before they act, since a battle
 * or the square is reached only after a while.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class AdventureTests : OnlineBed
{
    [Test]
    public void A_player_comes_from_the_list_to_his_battle_and_back_and_goes_on_where_he_was()
    {
        Gallery.Open();
        Seconds(0.5f);
        for (int i = 0; i < 2; i++) // Whoever clicks twice goes but once.
        {
            Ui.Pointer.Down(new(640, 580));
            Ui.Pointer.Up(new(640, 580));
        }
        Until(() => IsResultShown, "the result", step: 0.5f);
        // One won stage shows that the second click began no second battle.
        Assert.That(UserRecord.Instance.TotalWorld, Is.EqualTo(1));
        string player = UserData.Instance.Nickname!;
        Seconds(3);
        Ui.Click("Buttons/Home");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the square");

        Gallery.Open("adventure");
        Until(() => GameMaster.Instance.LoadedScene == GameMaster.SceneType.STAGE && GameMaster.Instance.isLoadingComplete, "the next battle");
        Assert.That((UserData.Instance.Nickname, GameMaster.Instance.SelectedStageNow), Is.EqualTo((player, UserData.Instance.GetStageNow(1))));
    }

    [Test]
    public void Nobody_is_stuck_after_a_battle_whose_server_is_gone()
    {
        Gallery.Open("adventure");
        Until(() => GameMaster.Instance.LoadedScene == GameMaster.SceneType.STAGE && GameMaster.Instance.isLoadingComplete, "the battle");
        // The address is changed only once the battle has loaded, so the failure comes at a later
        // request. Nobody listens there, hence the box, and its No must lead back to the square.
        ContentManager.SET_GAME_SERVER_URL("http://127.0.0.1:9/");
        ContentManager.SET_SERVER_URL("GAME1");
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the box", step: 0.5f);
        Ui.Click("Answers/No");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the square");
    }
}
