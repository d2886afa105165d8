/*
 * Fills the chat with sample lines and opens it over the square or over a battle. Samples lists
 * the raw lines, CreateLine turns them into chat data, and Open adds them to the chat manager
 * before anything is shown. The settings then choose between a toast, a delayed opening and the
 * open panel; the first two return early, so flood and the other show values work with the open
 * panel alone.
 */
using static Fablemarch.Lobby.ChattingPopupManager;

namespace Fablemarch.Tools;

/// <summary>Development scene that shows the chat with every kind of line, without a server.</summary>
public sealed class ChatExhibit : Exhibit
{
    const int SecondsPerMinute = 60;

    public override string About =>
        "the chat: show=phrases, thing, unsent or toast, battle=yes, flood=1000 (lines per second), open=6 (opens after so many seconds)";

    public override float Moment => 2;

    public override void Open(Loop loop, Settings settings)
    {
        ScreensExhibit.LoadSampleAccount();
        bool isBattle = settings.Text("battle") == "yes";
        if (isBattle) new BattleHudExhibit().Open(loop, settings);
        else
        {
            GameMaster.Instance.LoadedScene = GameMaster.SceneType.UIFLOW;
            ScreensExhibit.Copy(loop, "square");
        }
        var talk = ChattingPopupManager.Instance;
        int now = (int)TimeUtil.GetUnixTimestamp();
        // Stamps the lines in rising order, one minute apart: the first of the 15 samples is 20
        // minutes old and the last 6. OfType drops samples for which no chat data could be made.
        ChatData[] lines = [.. Samples().Select((sample, i) => CreateLine(sample, now - (20 - i) * SecondsPerMinute))
            .OfType<ChatData>()];
        foreach (var line in lines) talk.OnAddAllChat(line);
        if (settings.Text("show") == "toast")
        {
            // The alarm gets the first Looting line, the one with a place, an item and data. The
            // panel stays closed, as the toast is what is to be seen.
            loop.Scenes.Get<ChattingAlarm>(hiddenToo: true)!.Show(lines.First(line => line.kind == Kind.Looting));
            return;
        }
        if (settings.Number("open") is > 0 and var late)
        {
            talk.After(late, talk.OnChattingPanel);
            return;
        }
        talk.OnChattingPanel();
        // Flood is a rate, so its inverse is the interval: 1000 lines per second means a call
        // every 0.001 s. The lines repeat, picked from the same samples.
        if (settings.Number("flood") is > 0 and var flood)
            talk.Every(1 / flood, () => talk.OnAddAllChat(loop.VisualDice.Pick(lines)));
        if (settings.Text("show") == "unsent") talk.Say(Lang.MSG("macro_desc_5"), toClan: false);
        if (settings.Text("show") == "thing") talk.ShowItemInfo(2021);
        if (settings.Text("show") == "phrases") talk.ChattingPopupPanel!.OnClickMacroButton();
    }

    /// <summary>
    /// Normal lines carry their text as it is, while the other kinds pass theirs through Encode
    /// first. A new sample of another kind therefore needs the raw argument text, such as the JSON
    /// of Looting.
    /// </summary>
    static ChatData? CreateLine((Kind Kind, string Nickname, string About) sample, int time) => sample.Kind switch
    {
        Kind.Normal => MAKE_NORMAL_CHAT_DATA(sample.Nickname, sample.About, time, false),
        _ => MAKE_CHAT_DATA(sample.Kind, sample.Nickname, Lang.Instance.Encode(sample.About), time, false),
    };

    internal static IEnumerable<(Kind Kind, string Nickname, string About)> Samples() =>
    [
        (Kind.Normal, "OwlAtNoon", Lang.MSG("macro_desc_5")),
        (Kind.Review, "HattieWren", "3"),
        (Kind.Review, "HattieWren", "1,2,3,4,5"),
        (Kind.WeekReward, "LunaTorcida", $"{WeeklyRewardScript.GET_LIST()[0].id}"),
        (Kind.RankUp, "豆電球", """{"hero_id":7,"value":70}"""),
        (Kind.TechUp, "달빛우체부", """{"hero_id":57,"value":99}"""),
        (Kind.Looting, "TomThimble", """{"place":0,"item_id":2021,"data":"1,3"}"""),
        (Kind.Looting, "半盏灯", """{"place":11,"hero_id":36}"""),
        (Kind.Info, "BiscuitBaron", """{"mod_id":101}"""),
        (Kind.TreasureShipDraw, "GatoGris", "item,3012"),
        (Kind.TreasureShipTrade, "はるさめ", "101"),
        (Kind.TreasureShipListRefresh, "", ""),
        (Kind.TreasureShipSpecialList, "", ""),
        (Kind.ClanEventChat, "SirNaps", Lang.MSG("macro_desc_12")),
        (Kind.Normal, "LateForTea", "I < 3 <color=red>you</color> " + Lang.MSG("macro_desc_7")),
    ];
}
