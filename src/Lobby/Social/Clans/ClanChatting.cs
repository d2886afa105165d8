using System.Globalization;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>Turns messages of the clan chat into lines for the chat panel.</summary>
static class ClanChatting
{
    const string ReminderMark = "reminder";

    static ChattingPopupManager Talk => ChattingPopupManager.Instance;

    static int Now => (int)TimeUtil.GetUnixTimestamp();

    /// <summary>Returns the text of an entry in the clan's history; empty if there is nothing to tell.</summary>
    /// <param name="kind">Number of a <see cref="ClanNewsKind"/>.</param>
    public static string GetClanHistoryContent(int kind, string v1, string v2)
    {
        if (kind is < (int)ClanNewsKind.Captain or > (int)ClanNewsKind.RollCall) return "";
        string text = $"CLAN_HISTORY_{kind}";
        switch ((ClanNewsKind)kind)
        {
            case ClanNewsKind.Sync:
                return Lang.Format(text, Lang.Escape(v1), UserData.SYNC_WITH_COLOR(SyncLevels.StepOf(Number(v2))));
            case ClanNewsKind.Points:
                return Lang.Format(text, Lang.Escape(v1), Number(v2));
            case ClanNewsKind.Hero:
                return Lang.Format(text, Lang.Escape(v1), StageUnitScript.GET(Number(v2))?.name);
            case ClanNewsKind.ResearchStarted when ClanResearchScript.GET(Number(v1)) is { } research:
                string effect = research.IsPassive() ? "CLAN_HISTORY_12_0" : "CLAN_HISTORY_12_1";
                return $"{Lang.Format(text, research.Name)}\n{Lang.Format(effect, research.GetDesc())}";
            case ClanNewsKind.ResearchStarted or ClanNewsKind.ResearchReady or ClanNewsKind.ResearchOver:
                return Lang.Format(text, ClanResearchScript.GET(Number(v1))?.Name);
            case ClanNewsKind.NewMission or ClanNewsKind.MissionDone:
                return Lang.Format(text, ClanMissionScript.GET(Number(v1))?.name);
            default:
                return Lang.Format(text, Lang.Escape(v1), Lang.Escape(v2));
        }
    }

    /// <summary>
    /// Tells the player's clan in its chat that he has found a valuable item or mod. Does nothing if he has no clan.
    /// </summary>
    internal static void Tell(LootingData find)
    {
        if (ClanData.Instance.state == ClanData.State.Join) ClanData.Instance.Start(Send(MessageJson.Write(find)));
    }

    static IEnumerator<Wait> Send(string find)
    {
        yield return Wait.Until(() => Nets.IsOpenClanChatting || ClanData.Instance.state != ClanData.State.Join);
        if (ClanData.Instance.state == ClanData.State.Join) ClanEventChat.REQ(find);
    }

    static void AddEvent(ClanEventChat news)
    {
        Add(Read(news.nickname, news.data, TimeOf(news)), Talk.OnAddAllChat);
        if (Event(ChatNewsText.Decode(news.data)) is not { } about) return;
        ClanData.Instance.RefreshDatas();
        string? me = UserData.Instance.Nickname;
        var kind = (ClanNewsKind)about.kind;
        if (kind == ClanNewsKind.ManagerDismissed && about.value1 == me) TellDismissal();
        else if (kind == ClanNewsKind.ManagerAppointed && about.value1 == me) TellOffice("CLAN_NOW_MATE");
        else if (kind == ClanNewsKind.Captain && about.value2 == me) TellOffice("CLAN_NOW_CAPTAIN");
    }

    /// <summary>Tells the player his office after a reconnect, because he hasn't got the news about it.</summary>
    /// <param name="before">His former office.</param>
    static void TellOfficeAfterReconnect(int before)
    {
        if (ClanData.Instance.IsClanMaster) TellOffice("CLAN_NOW_CAPTAIN");
        else if (ClanData.Instance.IsClanManager && before < (int)ClanData.CLAN_GRADE.MANAGER)
            TellOffice("CLAN_NOW_MATE");
        else if (!ClanData.Instance.IsClanStaff) TellDismissal();
    }

    static void TellDismissal() => IBattleState.Current.RunInLobby(static () =>
        PopupMessage.MSG(null, "", Lang.MSG("FIRE_MANAGER_MSG"), modal: true, null));

    /// <summary>Tells the player that he has a new office in his clan.</summary>
    static void TellOffice(string text) =>
        PopupAlarm.SHOW_TOP_PARENT(Lang.Escape(ClanData.Instance.clan_name), Lang.MSG(text), isOkButton: true, null);

    static int TimeOf<T>(ClanMessage<T> said) where T : ClanMessage<T> => said.time > 0 ? said.time : Now;

    /// <summary>
    /// Replaces the lines by the history from the server. Reminders that the game itself has added, for example about
    /// today's attendance, stay.
    /// </summary>
    static void TakeHistory(Connect said)
    {
        if (said.nickname != "") return;
        var reminders = Talk.ClanChatDataList.FindAll(line => line.data == ReminderMark);
        Talk.RemoveClanChats();
        foreach (var entry in said.c_h)
            Add(entry.kind switch
            {
                0 => Typed(entry.nickname, entry.msg, (int)entry.time),
                1 => Phrase(entry.nickname, entry.msg, (int)entry.time),
                _ => Read(entry.nickname, entry.data, (int)entry.time),
            }, Talk.OnRecentClanChat);
        reminders.ForEach(Talk.AddInOrder);
    }

    static void Add(ChattingPopupManager.ChatData? line, Action<ChattingPopupManager.ChatData?> add)
    {
        if (line is { data: not "" }) Talk.OnAddClanFind(line);
        else add(line);
    }

    /// <summary>Creates a line that a member has written.</summary>
    static ChattingPopupManager.ChatData? Typed(string nickname, string words, int time) =>
        CreateLine(nickname, UIColor.SetColorHtml(UIColor.Color.GREEN, Lang.Escape(words)), time, isSpoken: true);

    /// <summary>Creates a line from a prepared phrase.</summary>
    static ChattingPopupManager.ChatData? Phrase(string nickname, string id, int time) =>
        MacroScript.GET(ChatNewsText.Id(id)) is { } phrase
            ? CreateLine(nickname, phrase.desc, time, isSpoken: true)
            : null;

    /// <summary>Data of a clan event.</summary>
    sealed record ClanEventChatData(int kind, string value1, string value2);

    /// <summary>
    /// Returns the chat line for a valuable find or a clan event; null if the data can't be read or the event gets no
    /// line.
    /// </summary>
    static ChattingPopupManager.ChatData? Read(string nickname, string data, int time)
    {
        if (ChatNewsText.Decode(data) is not { } about) return null;
        if (Event(about) is { } done)
            return done.kind == (int)ClanNewsKind.NewMission
                ? null
                : CreateLine(Lang.MSG("CLAN"), GetClanHistoryContent(done.kind, done.value1, done.value2), time);
        return ChatNewsText.Write(ChattingPopupManager.Kind.Looting, about) is { } found
            ? CreateLine(nickname, UIColor.OnDark(found), time, about)
            : null;
    }

    static ClanEventChatData? Event(string? about) =>
        about != null && ChatNewsText.Read<ClanEventChatData>(about) is { kind: > 0 } known ? known : null;

    static ChattingPopupManager.ChatData? CreateLine(string nickname, string contents, int time, string data = "",
        bool isSpoken = false) => contents == "" ? null
        : new() { kind = ChattingPopupManager.Kind.ClanEventChat, nickname = nickname, contents = contents, time = time,
            data = data, IsSpoken = isSpoken };

    internal static void Register()
    {
        Connect.Received += TakeHistory;
        ClanChat.Received += said => Talk.OnAddAllChat(Typed(said.nickname, said.msg, TimeOf(said)));
        ClanMacroChat.Received += said => Talk.OnAddAllChat(Phrase(said.nickname, said.msg, TimeOf(said)));
        ClanEventChat.Received += AddEvent;
        ClanData.NoticeAdded += text => Talk.OnAddAllChat(CreateLine(Lang.MSG("CLAN"), text, Now, ReminderMark));
        ClanData.ChangeStateEvent += (_, _) => Talk.RemoveClanChats();
        ClanData.OfficeChangedUnheard += TellOfficeAfterReconnect;
    }

    static int Number(string text) =>
        int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number) ? number : 0;
}
