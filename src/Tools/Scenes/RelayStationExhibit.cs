/*
 * Signs in, opens the relay station and, 2.5 seconds after the scene has loaded, presses one of
 * its buttons. Open sets the balls and today's hero before it requests the view. Touch turns the
 * touch setting into calls of the view's own click handlers, and for the receipt it first adds the
 * rewards from Sample.
 */
using static Fablemarch.Lobby.BallChoice;

namespace Fablemarch.Tools;

/// <summary>
/// Development scene that shows the relay station (players: the Yarn House), with one of its buttons pressed.
/// </summary>
public sealed class RelayStationExhibit : Exhibit
{
    public override string About =>
        "the relay station: touch=normal, super, unroll, thread, next, guest, pass, snack or receipt, turned=yes (back of the receipt), guest=58 (today's hero)";

    public override float Moment => 7;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings) => ExhibitSignIn.Enter(() =>
    {
        UserData.Instance.UpdateBalls(1216, 38);
        // Without the guest setting the current hero is written back unchanged.
        UIDataManager.Instance.TodayHeroID = (int)settings.Number("guest", UIDataManager.Instance.TodayHeroID);
        GameMaster.Instance.SceneToUIFlow(View.relayStation);
        // The delay runs on the view manager and gives the station time to appear before Touch
        // looks it up.
        GameMaster.Instance.SceneLoaded += _ =>
            UIViewManager.Instance.After(2.5f,
                () =>
                    Touch(UIViewManager.Instance.GetUIView(View.relayStation)!.Object.Get<RelayStationView>()!,
                        settings));
    });

    static void Touch(RelayStationView room, Settings settings)
    {
        // An unknown text presses the button of the normal ball.
        switch (settings.Text("touch", "normal"))
        {
            case "super": room.OnClickSuperBall(); break;
            case "next": room.TodayHero.OnClickTodayHeroNext(); break;
            case "guest": room.OnclickTodayHero(); break;
            case "pass": room.OnClickPass(); break;
            case "snack": room.OnClickTimeBox(); break;
            case "receipt":
                // The rewards have to be added before Show, so that the receipt has something to
                // list.
                room.RewardHistory.AddResource(Sample(), 38);
                room.RewardHistory.Show(BallKind.Super, () => { });
                // With an empty turned setting the receipt keeps its front in view; otherwise the
                // next two clicks lead to its back.
                if (settings.Text("turned") == "") break;
                room.RewardHistory.OnClickMods();
                room.RewardHistory.OnClickButton();
                break;
            case "thread": room.BallDirectingGroup.Show(isSuper: true, isSpecial: true); break;
            case "unroll":
                // Opening follows the choice of a ball, so the super ball is clicked first.
                room.OnClickSuperBall();
                room.OnClickOpen();
                break;
            default: room.OnClickNormalBall(); break;
        }
    }

    /// <summary>
    /// Makes a bundle that is large enough to fill a long receipt.
    /// </summary>
    static AddResourceData Sample()
    {
        var bundle = new AddResourceData().AddGold(48_200).AddChip(356).AddHero(3).AddSkin(SkinScript.GET_LIST()[0].ID);
        // The counts vary from 1 to 3: ID 7 gives 1 + 7 % 3 = 2, and ID 9 gives 1.
        foreach (var mod in ModScript.GET_LIST().Take(20)) bundle.AddMod(mod.ID, 1 + mod.ID % 3);
        foreach (var item in ItemScript.GET_LIST().Take(30)) bundle.AddItem(item.ID, 1);
        foreach (var spray in SprayScript.GET_LIST().Take(5)) bundle.AddSpray(spray.ID, 2);
        return bundle;
    }
}
