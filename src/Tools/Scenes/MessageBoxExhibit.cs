/*
 * Lists the message boxes beside a copy of the lobby square and opens the chosen one. Open
 * prepares what the boxes rely on, namely the script data, the loaded scene, the player's
 * resources and the popups. Boxes pairs each name with an action, and the index in that array
 * links the list, the box setting and the action.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Tools;

public sealed class MessageBoxExhibit : Exhibit
{
    public override string About => "all message boxes over the lobby: box=NUMBER opens one";

    public override float Moment => 1;

    /// <summary>
    /// The position is the number for box=, so 0 opens "A word" and 13 "A silent server"; inserting
    /// an entry shifts the later ones. Texts and sample data are fetched inside the actions, thus
    /// only when a box opens, after Init has run.
    /// </summary>
    static (string Name, Action Open)[] Boxes =>
    [
        ("A word", () => PopupMessage.MSG(null, "", Lang.MSG("NetworkError"), true, null)),
        ("A refusal", () => PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(ErrorCode.StageLocked), true, null)),
        ("A question",
            () => PopupMessage.QUESTION(null, Lang.MSG("QUIT"), Lang.MSG("QUIT_QUESTION"), "", true, null, null)),
        ("A question of the day",
            () => PopupMessage.QUESTION_TODAY(null, "exhibit", "", Lang.MSG("QUIT_QUESTION"), "", true, null, null)),
        ("A name to enter",
            () =>
                PopupMessage.MSG_INPUT(null, Lang.MSG("LOGIN_NAME_TITLE"), Lang.MSG("ACCOUNT_RESET_QUESTION2"),
                    Lang.MSG("LOGIN_NAME_HINT"), true, null)),
        ("A price",
            () =>
                PopupMessage.RESOURCE_GOLD(1_200, null,
                    Lang.Format("TODAY_HERO_BUY_QUESTION", StageUnitScript.GET(3)!.name), "", true, null)),
        ("A price too high",
            () => PopupMessage.RESOURCE_SUPER_BALL(50, null, Lang.MSG("FORMATION_SLOT_BUY_QUESTION"), "", true, null)),
        ("Too little of one", () => PopupMessage.NOT_ENOUGH_CHIP(1_000)),
        ("Too little of both", () => PopupMessage.NOT_ENOUGH_GOLD_CHIP(1_000_000, 25_000)),
        ("Battles in a row",
            () => PopupMessage.MSG(null, "", BattleSeriesLimit.Text(LineupManager.KIND.WORLD), true, null)),
        ("A letter with gifts", () => PopupMessageGM.SHOW(null, Letter(), true, null, true)),
        ("A long notice",
            () =>
                PopupMessageGM.SHOW(null, Lang.MSG("NOTICE"), LongText(), true, null, true).GotoCommunityPanel!.Active =
                    true),
        ("A slow reply", () => HttpTransport.Instance.Notice.ShowSlow()),
        ("A silent server", () => HttpTransport.Instance.Notice.Ask()),
    ];

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        GameMaster.Instance.LoadedScene = GameMaster.SceneType.UIFLOW;
        UserData.Instance.SetResources(12_500, 320, 21, 38);
        ScreensExhibit.Copy(loop, "square");
        Resources.Load<SceneObject>("lobby/ui/popups")!.Copy();
        // Each read of Boxes builds a new array, so one copy is kept for the names, the bounds and
        // the actions.
        var boxes = Boxes;
        int first = settings.Number("box", 0, 0, boxes.Length - 1);
        // The list passes the index of the chosen row, which equals the index in boxes.
        SelectionScreen.Open(loop, "Message boxes", before: true)
            .ShowLeft([.. boxes.Select(box => (box.Name, ""))], chosen => boxes[chosen].Open(), first);
        // The first box is opened here explicitly; the callback above serves later choices.
        boxes[first].Open();
    }

    /// <summary>
    /// Sample letter with several kinds of gifts at once. The IDs come from the script tables, so
    /// it stays valid when they change, but First throws if no mod is RARE or no item LEGENDARY.
    /// </summary>
    static MessageData Letter() => new()
    {
        sender = Lang.MSG("ANN_NAME"),
        contents = $"{Lang.MSG("HUB_GREETING_1")}\n\n{Lang.MSG("MAIL_EMPTY")}",
        gold = 5_000,
        ball_super = 5,
        rare_mod_id = ModScript.GET_LIST().First(mod => mod.Rank == UIDefine.RANK.RARE).ID,
        rare_mod_count = 2,
        legendary_item_id = ItemScript.GET_LIST().First(item => item.Rank == UIDefine.RANK.LEGENDARY).ID,
        legendary_item_count = 1,
        spray_id = SprayScript.GET_LIST()[0].ID,
        spray_count = 3,
    };

    /// <summary>
    /// Joins name and speech of the first eight units with blank lines, to get a notice of real
    /// length.
    /// </summary>
    static string LongText() =>
        string.Join("\n\n", StageUnitScript.GET_LIST().Take(8).Select(unit => $"{unit.name}\n{unit.hero_speech1}"));
}
