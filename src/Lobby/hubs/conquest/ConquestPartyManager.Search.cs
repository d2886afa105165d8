using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

// How one comes to a fire: by a search, by lighting one, or because somebody calls.
public sealed partial class ConquestPartyManager
{
    const float SEARCH_DELAY = 1, LongestConnecting = 10;

    WebSocketAgent? connection;
    Coroutine? PartySearchRoutine, connecting;
    PopupAlarm? popupAlarm;
    string invitedBy = "";

    static ConquestPartySearchPopup? partySearchPopup =>
        UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.CONQUEST_PARTY_SEARCH)?.Get<ConquestPartySearchPopup>();

    /// <summary>Keeps the connection to the server of marches open, and brings it back.</summary>
    public void ConnectSocket()
    {
        if (connection == Nets.CONQUEST) return;
        connection = Nets.CONQUEST;
        Start(connection.StayOpen());
    }

    /// <param name="rank">The class, from 0 for E.</param>
    public void OnClickSearch(int rank) =>
        PopupMessage.RESOURCE_GOLD(GameMaster.Instance.GetBattleCost(GameMaster.SceneType.CONQUEST, 1), null, Lang.MSG("CONQUEST_PARTY_IN_QUESTION"), "",
            modal: true, () => WhenOpen(() => StartSearch(rank)));

    public void OnClickCreate(int rank, bool sceret) => WhenOpen(() => ConquestCreate.REQ(rank, sceret));

    public void searchCancel()
    {
        PartySearchRoutine?.Stop();
        PartySearchRoutine = null;
        partySearchPopup.OrNull()?.Close();
        if (NowState == State.Search) ChangeState(State.None);
    }

    public void InviteUser(string nickname) =>
        PopupMessage.QUESTION(null, Lang.MSG("INVITE"), Lang.FORMAT("CONQUEST_PARTY_INVITE", Lang.ESCAPED(nickname)), "", modal: true,
            () => ConquestInvite.REQ(nickname), null);

    /// <summary>Only who could march at all hears of invitations.</summary>
    internal void Listen()
    {
        if (SubViewConquest.IsOpen) ConnectSocket();
    }

    /// <summary>One step that waits, and says so when nobody is there.</summary>
    void WhenOpen(Action go)
    {
        if (connecting is { Ended: false }) return;
        ConnectSocket();
        connecting = Start(Connecting());

        IEnumerator<Wait> Connecting()
        {
            double end = Clock.RealNow + LongestConnecting;
            while (!Nets.CONQUEST.IsOpen && Clock.RealNow < end) yield return Wait.Frame;
            yield return Wait.Frame; // First it is said who speaks.
            if (Nets.CONQUEST.IsOpen) go();
            else PopupMessage.MSG_WARNING(null, Lang.MSG("CONQUEST_NOBODY_THERE"), modal: true, null);
        }
    }

    void StartSearch(int rank)
    {
        if (NowState != State.None) return;
        Conquest.rank = rank;
        ChangeState(State.Search);
        partySearchPopup.OrNull()?.StartSearch(0);
        ConquestJoin.REQ(rank);
    }

    void Hear(ConquestJoin said)
    {
        if (said.info is { } info)
        {
            searchCancel();
            ShowMembers(info);
        }
        else if (NowState == State.Search) // Else the player has had enough of it.
        {
            partySearchPopup.OrNull()?.StartSearch(said.average_time);
            PartySearchRoutine?.Stop();
            PartySearchRoutine = Start(AskAgain());
        }

        IEnumerator<Wait> AskAgain()
        {
            yield return Wait.RealSeconds(SEARCH_DELAY);
            ConquestJoin.REQ(Conquest.rank);
        }
    }

    /// <summary>The line was cut, or the server away: what was under way when it broke is said again.</summary>
    void GoOn()
    {
        if (isLeaving) ConquestExit.REQ();
        else if (NowState == State.Search) ConquestJoin.REQ(Conquest.rank);
    }

    /// <summary>While a scene is loading it waits.</summary>
    IEnumerator<Wait> Invite(ConquestInvite call)
    {
        if (!GameMaster.Instance.isLoadingComplete) yield return Wait.Until(static () => GameMaster.Instance.isLoadingComplete);
        if (call.receiver != Own) yield break;
        if (popupAlarm != null && (!call.isOver || invitedBy == call.sender)) popupAlarm.Object.Destroy();
        if (HasParty || call.isOver) yield break;
        invitedBy = call.sender;
        popupAlarm = PopupAlarm.SHOW_TOP_PARENT(Lang.FORMAT("CONQEUST_INVITE_POPUP_TITLE", SubViewConquest.RANK_STR[call.rank], Lang.ESCAPED(call.sender)),
            Lang.MSG("CONQEUST_INVITE_POPUP_DESC"), isOkButton: true, () => CheckBattle(call));
        popupAlarm.WaitTime = (float)ConquestRanks.InvitationTime.TotalSeconds;
    }

    /// <summary>Whoever follows a call pays as for a fire of his own, and leaves his battle for it.</summary>
    void CheckBattle(ConquestInvite call)
    {
        bool isFree = GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW || BattleContext.IsOpen && BattleContext.IsOver;
        PopupMessage.RESOURCE_GOLD(UserData.Instance.ValidSuperPassTime() ? 0 : BattlePrices.Conquest(call.rank), MessageBox.GET_TOP_PARENT(),
            Lang.MSG(isFree ? "CONQUEST_PARTY_IN_QUESTION" : "BATTLE_PVE_END_QUESTION"), "", modal: true,
            () => WhenOpen(() => ConquestInviteJoin.REQ(call.sender)));
    }
}
