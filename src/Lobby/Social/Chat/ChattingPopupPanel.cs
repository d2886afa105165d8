using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using static Fablemarch.Lobby.ChattingPopupManager;

namespace Fablemarch.Lobby;

/// <summary>Chat panel above the lobby or a battle. The battle continues behind it.</summary>
public sealed class ChattingPopupPanel : Screen
{
    /// <summary>Tabs of the panel, named as in the template.</summary>
    enum Division { All, Normal, System, Clan }

    /// <summary>
    /// Height of the panel in the lobby (HeightInLobby), and in a battle, where it must end above the row of heroes
    /// (HeightInBattle).
    /// </summary>
    const float HeightInLobby = 640, HeightInBattle = 474;

    /// <summary>
    /// Values for scrolling to a new line: the speed (ScrollSpeed), the duration in seconds (FollowSeconds), and how
    /// near to its end the list must be (EndTolerance).
    /// </summary>
    const float ScrollSpeed = 14, FollowSeconds = 0.6f, EndTolerance = 24;

    const float NoticeGap = 6; // Distance between the notice and the list below it.

    const float SheetMargin = 28; // Height of the sheet with predefined phrases, without its rows.
    const float PhraseHeight = 56; // Height of each row of phrases.

    const int PhrasesPerRow = 3;

    int shown = -1, shownUnsent, noticeNumber;
    float phraseRoom; // Height by which the list is lower while the phrases are open.
    Division nowDivision;
    double followsUntil;
    bool isTurned; // Whether another tab was opened. The list then jumps to its end.
    ChatData? reported;
    SceneObject? info;

    public required Rect Window { get; set; }

    public required ToggleGroup Tabs { get; set; }

    public required Rect Notice { get; set; }

    public required Label NoticeContents { get; set; }

    public required SceneObject NoticeNew { get; set; }

    public required ScrollArea View { get; set; }

    public required Column Content { get; set; }

    /// <summary>Object that is shown if the chat has no lines.</summary>
    public required SceneObject Silence { get; set; }

    public required Image AlramIcon { get; set; }

    public required Label AlramDesc { get; set; }

    public required TextInput ChattingInput { get; set; }

    /// <summary>Parent for the details of an item or a mod, which are shown beside the panel.</summary>
    public required SceneObject InfoPanel { get; set; }

    public required SceneObject MacroList { get; set; }

    public required Grid MacroChattingContent { get; set; }

    static ChattingPopupManager Talk => ChattingPopupManager.Instance;

    List<ChatData> Lines => nowDivision switch
    {
        Division.Normal => Talk.NormalChatDataList,
        Division.System => Talk.SystemChatDataList,
        Division.Clan => Talk.ClanChatDataList,
        _ => Talk.AllChatDataList
    };

    /// <summary>Lines of this tab that the player wants to send, but the server hasn't confirmed yet.</summary>
    IEnumerable<ChatData> Unsent => nowDivision switch
    {
        Division.System => GetUnsent(toClan: false).Where(static line => line.kind != Kind.Normal),
        Division.Normal => GetUnsent(toClan: false).Where(static line => line.kind == Kind.Normal),
        Division.Clan => GetUnsent(toClan: true),
        _ => [.. GetUnsent(toClan: false), .. GetUnsent(toClan: true)],
    };

    /// <summary>Whether the clan's tab is open. Only clan members can read what the player writes there.</summary>
    bool IsAmongOwn => nowDivision == Division.Clan;

    static bool HasClan => ClanData.Instance.state == ClanData.State.Join;

    /// <summary>Connection over which the player speaks on this tab.</summary>
    WebSocketAgent Agent => IsAmongOwn ? Nets.CLAN_CHATTING : Nets.GAME_CHATTING;

    bool IsConnected => Agent.IsOpen;

    bool IsAtEnd => View.Offset.Y >= View.Reach.Y - EndTolerance;

    void OnClickDivision(Division tab)
    {
        nowDivision = tab;
        ShowLines(fromStart: true);
        SlideIn.Play(View.Object);
        ChattingInput.Offer();
    }

    /// <summary>Sends the typed text. If that is impossible, the text stays in the field.</summary>
    public void OnClickSend()
    {
        ChattingInput.Offer(); // The player may go on typing after a click on the button.
        string text = ChattingInput.Text;
        if (text.Trim() == "") return;
        if (text.Length > PlayerLimits.LongestChatLine)
            PopupMessage.MSG_WARNING(null, Lang.MSG("REGISTER_COMMENT_ERROR_MAX"), true, null);
        else if (WritableText.Check(text) && CanSayMore(Agent) && CanSpeak())
        {
            ChattingInput.Text = "";
            ChattingInput.Offer();
            Talk.Say(text, IsAmongOwn);
        }
    }

    public void OnClickMacroButton()
    {
        var phrases = MacroScript.GET_LIST(IsAmongOwn ? MacroScript.Kind.Clan : MacroScript.Kind.Public);
        var sheet = MacroList.Get<Rect>()!;
        int rows = (phrases.Count + PhrasesPerRow - 1) / PhrasesPerRow;
        sheet.Size = sheet.Size with { Y = SheetMargin + rows * PhraseHeight };
        LeaveRoom(sheet.Size.Y);
        MacroChattingContent.Show(phrases, (button, phrase) =>
        {
            button.Part<Label>("Label").Text = phrase.name;
            button.Get<Button>()!.Tapped = () => SendPhrase(phrase);
        });
        MacroList.Active = true;
    }

    /// <summary>Returns whether the chat is connected. If not, tries to connect at once.</summary>
    bool CanSpeak()
    {
        Agent.Retry();
        return IsConnected;
    }

    /// <summary>
    /// Sends a phrase. If the chat isn't connected, the phrase waits among the lines until it is, because the player
    /// couldn't keep it in the field.
    /// </summary>
    void SendPhrase(MacroScript phrase)
    {
        ExitMacroList();
        if (IsAmongOwn && !HasClan || !CanSayMore(Agent)) return; // Without a clan, the list says so.
        Agent.Retry();
        if (IsAmongOwn) ClanMacroChat.REQ(phrase.id);
        else NormalMacroChat.REQ(phrase.id);
    }

    public void ExitMacroList()
    {
        MacroList.Active = false;
        LeaveRoom(0);
        ChattingInput.Offer();
    }

    /// <summary>Makes the list of lines lower, so that the phrases below it cover none.</summary>
    void LeaveRoom(float height)
    {
        if (IsAtEnd) (followsUntil, isTurned) = (Clock.RealNow + FollowSeconds, true);
        View.Rect.Extra += new Vector2(0, phraseRoom - height);
        phraseRoom = height;
    }

    public void OnClickNotice()
    {
        if (noticeNumber == 0) return;
        OnClickClose();
        if (GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW)
            ChattingPopupManager.OpenNotice(noticeNumber);
        else NoticeView.Read(noticeNumber, null);
    }

    public void OnClickAlram() => Talk.OnClickAlram();

    public void OnClickClose() => Object.Get<Popup>()!.Leave();

    /// <summary>Shows the details of an item that a player has found or has linked in the chat.</summary>
    public void ShowItemInfo(int itemId) => ShowInfo<ItemDetail>("item_detail", sheet =>
    {
        sheet.Leaving = OnClickClose;
        sheet.SetData(itemId);
    });

    /// <summary>Shows the details of a mod that somebody has found or shows to others.</summary>
    public void ShowModInfo(int modId) => ShowInfo<ModDetail>("mod_detail", sheet => sheet.SetData(modId));

    public void OnClickCloseInfo()
    {
        InfoPanel.Active = false;
        if (info != null) info.Destroy();
    }

    void ShowInfo<T>(string template, Action<T> fill) where T : EquipmentDetail
    {
        OnClickCloseInfo();
        info = Resources.Load<SceneObject>($"lobby/shelf/{template}")!.Copy(InfoPanel);
        info.Get<Rect>()!.AnchorTo(Anchor.TopLeft, Vector2.Zero, info.Get<Rect>()!.Size);
        var sheet = info.Get<T>()!;
        fill(sheet);
        sheet.ChattingInfoButton.Active = false;
        InfoPanel.Active = true;
    }

    internal void OfferReport(ChatData? line)
    {
        reported = line == reported ? null : line;
        followsUntil = 0;
        shown = -1;
    }

    /// <summary>Writes a refused line into the empty field again. Like after typing, the caret is behind it.</summary>
    internal void ReturnLine(string text) => ((IKeyboardFocus)ChattingInput).OnText(text);

    protected override void OnCreate()
    {
        ChattingInput.Text = Talk.Draft;
        ChattingInput.Changed = text => Talk.Draft = text;
        ChattingInput.Entered = OnClickSend;
        InfoPanel.GetOrAdd<Opening>();
        MacroList.GetOrAdd<Opening>();
        Tabs.Changed = tab => OnClickDivision(Enum.Parse<Division>(tab.Object.Name));
    }

    protected override void OnShow()
    {
        Window.Size =
            Window.Size with { Y = GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW
                ? HeightInLobby
                : HeightInBattle };
        ExitMacroList();
        OnClickCloseInfo();
        setNoticeData();
        NoticeList.Request(WhileAlive((NoticeList _) => setNoticeData()));
        ShowLines(fromStart: true);
    }

    protected override void OnFrame()
    {
        if (shown != Talk.Version || shownUnsent != Unsent.Count()) ShowLines(fromStart: false);
        if (Interface.Pointer.Held && View.Rect.ScreenBox().Contains(Interface.Pointer.At)) followsUntil = 0;
        if (Clock.RealNow < followsUntil) ScrollToEnd();

        AlramIcon.Grey = !Talk.AlramOn;
        bool isOffline = !IsConnected && (!IsAmongOwn || HasClan);
        string alarm = Talk.AlramOn ? "CHATTING_ALRAM_ON" : "CHATTING_ALRAM_OFF";
        AlramDesc.Text = Lang.MSG(isOffline ? "CHAT_OFFLINE" : alarm);
    }

    void ScrollToEnd()
    {
        if (isTurned) Interface.LayOutNow(); // Otherwise the list would jump to where its end was in the last frame.
        View.Offset += (View.Reach - View.Offset) * (isTurned ? 1 : 1 - MathF.Exp(-ScrollSpeed * Clock.RealDelta));
    }

    /// <summary>Shows the newest notice above the lines, which get less room meanwhile.</summary>
    void setNoticeData()
    {
        var newest = RecordManager.Instance.GetNoticeDataList().FirstOrDefault();
        noticeNumber = newest?.number ?? 0;
        if (Notice.Object.Active != (newest != null))
        {
            float room = Notice.Size.Y + NoticeGap;
            Notice.Object.Active = newest != null;
            View.Rect.Extra += new Vector2(0, newest != null ? -room : room);
            View.Rect.Offset += new Vector2(0, newest != null ? -room : room);
        }
        if (newest == null) return;
        (NoticeContents.Text, NoticeNew.Active) = (newest.title, !newest.read);
    }

    void ShowLines(bool fromStart)
    {
        List<ChatData> lines = [.. Lines, .. Unsent];
        // The button for reporting a line stays under the pointer.
        bool isReporting = reported != null && lines.Contains(reported);
        if (fromStart || (IsAtEnd && !isReporting) || lines is [.., { IsOwn: true }])
            (followsUntil, isTurned) = (Clock.RealNow + FollowSeconds, fromStart);
        (shown, shownUnsent) = (Talk.Version, lines.Count(line => line.IsUnsent));
        Silence.Active = lines.Count == 0;
        Silence.Get<Label>()!.Text = Lang.MSG(IsAmongOwn && !HasClan ? "CHAT_NO_CLAN" : "CHAT_EMPTY");
        Content.Show(lines, (slip, line) => slip.Get<GameChat>()!.SetData(line, line == reported));
    }
}
