using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>
/// Manages the public chat: keeps the connection open, stores the lines, and shows them in a panel. Also shows
/// notifications about news, which are automatic messages about other players.
/// </summary>
public sealed partial class ChattingPopupManager : Singleton<ChattingPopupManager>
{
    /// <summary>Age in seconds from which lines of the chat history are ignored.</summary>
    const int HistorySeconds = 7200;

    static readonly IReadOnlyList<int> most = [30, 60, 100]; // Largest number of lines, by graphics level.

    ChattingAlarm? chattingAlram;

    /// <summary>All lines, the oldest first.</summary>
    public List<ChatData> AllChatDataList { get; } = [];

    public List<ChatData> NormalChatDataList { get; } = [];

    public List<ChatData> SystemChatDataList { get; } = [];

    /// <summary>Lines of the player's clan. <see cref="AllChatDataList"/> contains them, too.</summary>
    public List<ChatData> ClanChatDataList { get; } = [];

    /// <summary>Whether news about others is shown as notifications.</summary>
    public bool AlramOn { get; private set; } = true;

    /// <summary>The panel of the current scene; null until it is opened.</summary>
    public ChattingPopupPanel? ChattingPopupPanel { get; private set; }

    /// <summary>Unsent text that the player is typing. It survives a change of the scene.</summary>
    public string Draft { get; set; } = "";

    /// <summary>The line that the player has typed last. If the server refuses it, it returns to the field.</summary>
    string lastTyped = "";

    /// <summary>Counter that changes whenever a chat line is added or removed.</summary>
    public int Version { get; private set; }

    static int Most => most[Math.Clamp(SettingManager.Instance.settingData.graphic, 0, most.Count - 1)];

    public static ChatData MAKE_NORMAL_CHAT_DATA(string nickname, string msg, int time, bool isRecent) =>
        new() { kind = Kind.Normal, nickname = nickname, contents = msg, time = time, isRecent = isRecent,
            IsSpoken = true };

    /// <summary>Creates a chat line from a piece of news.</summary>
    /// <returns>Null for news that can't be read.</returns>
    public static ChatData? MAKE_CHAT_DATA(Kind kind, string nickname, string data, int time, bool isRecent)
    {
        if (ChatNewsText.Decode(data) is not { } about || ChatNewsText.Write(kind, about) is not { } contents)
            return null;
        if (kind is Kind.TreasureShipListRefresh or Kind.TreasureShipSpecialList) nickname = Lang.MSG("JOE_NAME");
        return new() { kind = kind, nickname = nickname, contents = UIColor.OnDark(contents), time = time,
            isRecent = isRecent, data = about };
    }

    public void Init() => Start(Nets.GAME_CHATTING.StayOpen());

    /// <summary>Sends a line that the player has typed.</summary>
    /// <param name="toClan">Whether only the player's clan gets it.</param>
    public void Say(string text, bool toClan)
    {
        lastTyped = text;
        if (toClan) ClanChat.REQ(text);
        else NormalChat.REQ(text);
    }

    /// <summary>Returns a refused line to the field, unless the player is already typing the next one.</summary>
    /// <param name="text">Null if an older server doesn't tell which line it has refused.</param>
    void ReturnLine(string? text)
    {
        if (Draft != "") return;
        Draft = text ?? lastTyped;
        if (ChattingPopupPanel != null) ChattingPopupPanel.ReturnLine(Draft);
    }

    /// <summary>
    /// Returns what the player has said but the server hasn't confirmed, oldest first. It is sent as soon as the chat
    /// is connected again.
    /// </summary>
    /// <param name="toClan">Whether only the player's clan gets it.</param>
    public static IEnumerable<ChatData> GetUnsent(bool toClan)
    {
        string nickname = UserData.Instance.Nickname ?? "";
        foreach (object? line in (toClan ? Nets.CLAN_CHATTING : Nets.GAME_CHATTING).GetDelayed())
            if (Describe(line) is ({ } contents, var kind))
                yield return new() { kind = kind, nickname = nickname, contents = contents, IsUnsent = true };

        static (string? Contents, Kind Kind) Describe(object? line) => line switch
        {
            TypedLine typed => (typed.msg, Kind.Normal),
            ChosenPhrase phrase => (MacroScript.GET(phrase.msg)?.desc, Kind.Normal),
            // The game sends all other news by itself.
            ChatNews news when ChatNewsText.Id(news.kind) == (int)Kind.Info =>
                (MAKE_CHAT_DATA(Kind.Info, "", news.data, 0, false)?.contents, Kind.Info),
            _ => default,
        };
    }

    /// <summary>
    /// Whether the player can say something more before the server has confirmed what he said last. Otherwise tells him
    /// to wait, as the server would do.
    /// </summary>
    internal static bool CanSayMore(WebSocketAgent agent)
    {
        if (agent.GetDelayed().Count() < PlayerLimits.ChatLinesAtOnce) return true;
        PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(ErrorCode.TooFast), true, null);
        return false;
    }

    /// <summary>Removes everything that a player has said from all tabs.</summary>
    void Silence(string nickname)
    {
        foreach (var list in (ReadOnlySpan<List<ChatData>>)[AllChatDataList, NormalChatDataList, SystemChatDataList,
            ClanChatDataList])
            list.RemoveAll(line => line.nickname == nickname);
        Version++;
    }

    /// <summary>Tries to connect to the chat at once instead of waiting for the next automatic attempt.</summary>
    [FixedName] public void CheckSocket() => Nets.GAME_CHATTING.Retry();

    /// <summary>Adds a line to the public chat. Null, which stands for unreadable news, is ignored.</summary>
    public void OnAddAllChat(ChatData? line) => Add(line);

    /// <summary>
    /// Adds a line about a valuable item or mod that a clan member has found to the clan's list only, because the
    /// public chat has it already.
    /// </summary>
    public void OnAddClanFind(ChatData line)
    {
        AddLine(ClanChatDataList, line);
        Version++;
    }

    public void OnRecentClanChat(ChatData? line)
    {
        if (line != null && IsFresh(line.time)) AddInOrder(line);
    }

    /// <summary>Adds a line of the clan below all older lines, and above those that are newer.</summary>
    internal void AddInOrder(ChatData line)
    {
        Add(line);
        foreach (var list in (ReadOnlySpan<List<ChatData>>)[AllChatDataList, ClanChatDataList])
        {
            list.RemoveAt(list.Count - 1);
            list.Insert(list.FindLastIndex(one => one.time <= line.time) + 1, line);
        }
    }

    public void RemoveClanChats()
    {
        AllChatDataList.RemoveAll(line => line.kind == Kind.ClanEventChat);
        ClanChatDataList.Clear();
        Version++;
    }

    public void OnChattingPanel()
    {
        if (TutorialManager.Instance.isPlayTutorial()) return;
        if (ChattingPopupPanel == null)
            ChattingPopupPanel = Resources.Load<SceneObject>("ChattingPopupPanel")!.Copy().Get<ChattingPopupPanel>()!;
        ChattingPopupPanel.Object.Get<Popup>()!.FinishLeaving();
        ChattingPopupPanel.Object.Active = true;
    }

    /// <summary>Opens the chat, or closes it if it is open. For the button with the speech bubble.</summary>
    public void ToggleChattingPanel()
    {
        bool isOpen = ChattingPopupPanel is { Destroyed: false, Object.Active: true } panel
            && !panel.Object.Get<Popup>()!.IsLeaving;
        if (isOpen) CloseChattingPanel();
        else OnChattingPanel();
    }

    public void CloseChattingPanel()
    {
        if (ChattingPopupPanel != null) ChattingPopupPanel.OnClickClose();
    }

    public void ShowItemInfo(int itemId) => ChattingPopupPanel!.ShowItemInfo(itemId);

    public void ShowModInfo(int modId) => ChattingPopupPanel!.ShowModInfo(modId);

    /// <summary>Sets where notifications appear; null for nowhere.</summary>
    public void SetAlramPanel(SceneObject? toast)
    {
        chattingAlram = toast.OrNull()?.Get<ChattingAlarm>();
        // Loads the panel behind the loading screen, so that opening it later doesn't delay a frame.
        Resources.Load<SceneObject>("ChattingPopupPanel");
    }

    public void OnClickAlram() => AlramOn = !AlramOn;

    public void OnClickDeclare(ChatData line) => PopupMessage.QUESTION_TOP_PARENT(Lang.MSG("CHATTING_DECLARE"),
        Lang.Format("CHATTING_DECLARE_QUESTION", Lang.Escape(line.nickname)), "", true,
        () => NormalChatReport.REQ(line.nickname, line.time), null);

    internal static void OpenNotice(int number) =>
        UIViewManager.Instance.PushView(View.message, FormattableString.Invariant($"notice,{number}"));

    internal static void Open(ChatData line)
    {
        switch (line.kind)
        {
            case Kind.Review or Kind.WeekReward: Leave(line); break;
            case Kind.Looting or Kind.ClanEventChat when ChatNewsText.Read<LootingData>(line.data) is { } find:
                Open(find.item_id, find.mod_id);
                break;
            case Kind.Info when ChatNewsText.Read<InfoData>(line.data) is { } thing: Open(thing.item_id, thing.mod_id);
                break;
            case Kind.TreasureShipDraw when line.data.Split(',') is [var kind, var id]:
                Open(kind == "item" ? ChatNewsText.Id(id) : 0, kind == "mod" ? ChatNewsText.Id(id) : 0);
                break;
            case Kind.TreasureShipTrade: Open(0, ChatNewsText.Id(line.data)); break;
        }
    }

    /// <summary>
    /// Closes the chat and opens the screen that a line is about. Works only in the lobby, so that the player doesn't
    /// leave a battle.
    /// </summary>
    static void Leave(ChatData line)
    {
        if (GameMaster.Instance.LoadedScene != GameMaster.SceneType.UIFLOW) return;
        Instance.CloseChattingPanel();
        if (line.kind == Kind.WeekReward) WeeklyRewardView.OpenRanking(ChatNewsText.Id(line.data));
        else BookView.OpenReview([.. ChatNewsText.Heroes(line.data)!.Select(hero => hero.id)]);
    }

    static void Open(int item, int mod)
    {
        if (item > 0) Instance.ShowItemInfo(item);
        else if (mod > 0) Instance.ShowModInfo(mod);
    }

    /// <summary>
    /// Replaces the public lines by the history, which the server sends after each connection. Lines of the clan stay.
    /// </summary>
    void TakeHistory(NormalConnect said)
    {
        AllChatDataList.RemoveAll(line => line.kind != Kind.ClanEventChat);
        NormalChatDataList.Clear();
        SystemChatDataList.Clear();
        foreach (var entry in said.t_h)
            if (IsFresh(entry.time) && Line(entry) is { } line) AddLine(AllChatDataList, line);
        foreach (var entry in said.n_h.Concat(said.s_h))
            if (IsFresh(entry.time) && Line(entry) is { } line)
                AddLine(line.kind == Kind.Normal ? NormalChatDataList : SystemChatDataList, line);
        // Unlike List.Sort, this keeps the order of lines of the same second.
        ChatData[] sorted = [.. AllChatDataList.OrderBy(line => line.time)];
        AllChatDataList.Clear();
        AllChatDataList.AddRange(sorted);
        Version++;
    }

    /// <summary>Creates a chat line from an entry of the history.</summary>
    static ChatData? Line(NormalConnect.RecentData entry) => (Kind)entry.kind switch
    {
        Kind.Normal => MAKE_NORMAL_CHAT_DATA(entry.nickname, entry.msg, entry.time, true),
        Kind.Macro => Phrase(entry.nickname, entry.msg, entry.time, true),
        var kind => MAKE_CHAT_DATA(kind, entry.nickname, entry.data, entry.time, true),
    };

    /// <summary>Creates a chat line from a prepared phrase.</summary>
    static ChatData? Phrase(string nickname, string id, int time, bool isRecent) =>
        MacroScript.GET(ChatNewsText.Id(id)) is { } phrase
            ? MAKE_NORMAL_CHAT_DATA(nickname, phrase.desc, time, isRecent)
            : null;

    static bool IsFresh(int time) => Now - time < HistorySeconds;

    static int Now => (int)TimeUtil.GetUnixTimestamp();

    void Add(ChatData? line)
    {
        if (line == null) return;
        AddLine(AllChatDataList, line);
        AddLine(
            line.kind switch
            {
                Kind.Normal => NormalChatDataList,
                Kind.ClanEventChat => ClanChatDataList,
                _ => SystemChatDataList,
            }, line);
        Version++;
    }

    static void AddLine(List<ChatData> list, ChatData line)
    {
        if (list.Count >= Most) list.RemoveRange(0, list.Count - Most + 1);
        list.Add(line);
    }

    void AddNews(SystemChat news)
    {
        if (MAKE_CHAT_DATA((Kind)news.kind, news.nickname, news.data, news.time, false) is not { } line) return;
        Add(line);
        if (checkAlramShow(line)) chattingAlram!.Show(line);
    }

    bool checkAlramShow(ChatData line)
    {
        if (!AlramOn || line.IsOwn || chattingAlram == null) return false;
        bool isChatOpen = ChattingPopupPanel != null && ChattingPopupPanel.Object.Active;
        return !isChatOpen && GameMaster.Instance.isLoadingComplete && !TutorialManager.Instance.isPlayTutorial()
            && !BatterySavingManager.Instance.isSavingMode;
    }

    internal static void Register()
    {
        TestLogin.AccountFilled += _ => Instance.Init();
        NormalConnect.Received += said => Instance.TakeHistory(said);
        NormalChat.Received += said => Instance.Add(MAKE_NORMAL_CHAT_DATA(said.nickname, said.msg, said.time, false));
        NormalMacroChat.Received += said =>
            Instance.Add(Phrase(said.nickname, said.msg, said.time > 0 ? said.time : Now, false));
        NormalChatReport.Received += said => Instance.Silence(said.nickname);
        NormalChat.Refused += text => Instance.ReturnLine(text);
        ClanChat.Refused += text => Instance.ReturnLine(text);
        SystemChat.Received += news => Instance.AddNews(news);
        UserData.Rewarded += (place, gifts, data) => Instance.AddLooting(place, gifts, data);
        HeroData.Raised += (hero, rank, tech) =>
        {
            if (hero.Rank != rank) Instance.AddRankUp(hero.ID, hero.Rank);
            if (hero.Tech != tech) Instance.AddTechUp(hero.ID, hero.Tech);
        };
    }

    /// <summary>Kind of a chat line. The numbers are part of the protocol.</summary>
    public enum Kind
    {
        Normal = 0,
        Macro = 1,
        Event = 2,
        Review = 3,
        WeekReward = 4,
        RankUp = 5,
        TechUp = 6,
        Looting = 7,
        Info = 8,
        TreasureShipDraw = 9,
        TreasureShipTrade = 10,
        TreasureShipListRefresh = 11,
        ClanEventChat = 12,
        TreasureShipSpecialList = 13,
    }

    /// <summary>A line of the chat.</summary>
    public sealed class ChatData
    {
        public Kind kind { get; init; }
        public string nickname { get; init; } = "";

        /// <summary>Text with tags. If a player has typed it, its tags are not interpreted.</summary>
        public string contents { get; init; } = "";

        /// <summary>Time of the message, in Unix seconds.</summary>
        public int time { get; init; }

        /// <summary>
        /// True for lines from the chat history, which the server sends after each connection; false for new lines.
        /// </summary>
        public bool isRecent { get; init; }

        /// <summary>Data of an automatic message; empty if a player has typed the line.</summary>
        public string data { get; init; } = "";

        /// <summary>
        /// Whether the player named in the line has typed it, or has chosen it as a phrase. Others can report him for
        /// it.
        /// </summary>
        public bool IsSpoken { get; init; }

        /// <summary>Whether the player wants to send the line, but the server hasn't confirmed it yet.</summary>
        public bool IsUnsent { get; init; }

        public bool IsOwn => nickname == UserData.Instance.Nickname;
    }
}
