using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>
/// Manages the player's party for a conquest, a battle mode in which several players cooperate. It works on all screens
/// and during battles.
/// </summary>
public sealed partial class ConquestPartyManager : Singleton<ConquestPartyManager>
{
    const int NON_ACTION_TIME = 120; // Seconds after which a member who is not ready is removed from the party.

    readonly ConquestInvitations invitations;

    /// <summary>
    /// Whether the player is leaving the party. Until the server has processed this, its messages still contain the
    /// party.
    /// </summary>
    bool isLeaving;

    /// <summary>Time of the last phrase that the player has heard, see <see cref="ConquestMacroChat.time"/>.</summary>
    double lastPhraseTime;

    /// <summary>The last box that has told the player that he is no longer in the party.</summary>
    PopupMessage? endNotice;

    public ConquestPartyManager()
    {
        Notices = new(this);
        invitations = new(this);
        Readiness = new(this, NON_ACTION_TIME);
    }

    public enum State { None, Search, PartyIn, Game }

    /// <summary>Raised when the party has changed: its members, its master, or who is ready.</summary>
    public static event Action OnChangeUserData = delegate { };

    public static event Action<State> OnChangeState = delegate { };

    /// <summary>Raised when a member says a phrase.</summary>
    public static event Action<MacroChatData> OnReviceChat = delegate { };

    public State NowState { get; private set; }

    /// <summary>
    /// Rank of the conquest that the player has last selected, from 0 for E. Stays selected until he signs out.
    /// </summary>
    public int SelectedRank { get; set; }

    public string masterNickname { get; private set; } = "";

    /// <summary>Whether only clan members of the master, and players who were invited, can join.</summary>
    public bool isSecret { get; private set; }

    /// <summary>Members in the order in which they joined.</summary>
    public List<PartyUserData> UserList { get; } = [];

    /// <summary>Players who can be invited to the party now.</summary>
    public IReadOnlyList<string> Guests { get; private set; } = [];

    /// <summary>Players who have been invited and haven't answered yet.</summary>
    public IReadOnlyList<string> Asked { get; private set; } = [];

    /// <summary>Whether the party doesn't set out yet, so that its members can invite friends.</summary>
    public bool IsWaitingForFriends { get; private set; }

    public bool HasParty => UserList.Count > 0;

    /// <summary>
    /// Whether to open the party's screen as soon as no scene is loading and no other screen is opening.
    /// </summary>
    internal bool IsRoomDue { get; private set; }

    internal ConquestReadiness Readiness { get; }

    internal ConquestNotices Notices { get; }

    [FixedName] public bool isGameStartCounting => Readiness.SecondsUntilStart != null;

    static ConquestGameManager Conquest => ConquestGameManager.Instance;

    static string Own => UserData.Instance.Nickname ?? "";

    PartyUserData? Me => UserList.Find(one => one.nickname == Own);

    public bool IsPartyMaster() => Me != null && IsPartyMaster(Own);

    public bool IsPartyMaster(string nickname) => nickname == masterNickname;

    public bool isUserReady() => Me is { isReady: true };

    /// <summary>Whether all members except the master are ready.</summary>
    public bool isAllReady() => UserList.TrueForAll(one => one.isReady || IsPartyMaster(one.nickname));

    /// <summary>Number of members from the player's clan, including the player. 0 if he has no clan.</summary>
    public int GetSameClanCount() =>
        ClanData.Instance.GetJoinedClanName() is not "" and var own ? UserList.Count(one => one.clanname == own) : 0;

    public void OnClickReady()
    {
        if (Me is { } me) ConquestReady.REQ(!me.isReady);
    }

    public void ChangeSecret()
    {
        if (IsPartyMaster()) ConquestSecret.REQ(!isSecret);
    }

    public void ExitParty()
    {
        if (!HasParty) return;
        SendExit();
        OutParty();
    }

    void SendExit()
    {
        isLeaving = true;
        ConquestExit.REQ();
    }

    /// <summary>Opens the party's screen from any other screen, as soon as no scene is loading.</summary>
    public void ShowRoom() => IsRoomDue = true;

    /// <summary>Replaces the party's data with the state that the server has sent.</summary>
    public void ChangeRoomData(PartyRoomData info)
    {
        Conquest.Party = info.id;
        masterNickname = info.master;
        isSecret = info.secret;
        Conquest.rank = info.rank;
        Guests = info.guests;
        Asked = info.asked;
        IsWaitingForFriends = info.waits;
        UserList.Clear();
        for (int i = 0; i < info.nickname.Length; i++) UserList.Add(new(info, i));
        Conquest.ClanMemberCount = GetSameClanCount();
        if (info.left is { } left && NowState != State.Game) Begin(left);
        Readiness.Update();
        OnChangeUserData();
    }

    void ChangeState(State newState)
    {
        NowState = newState;
        Readiness.Update();
        OnChangeState(newState);
    }

    /// <summary>Begins the conquest for this player.</summary>
    /// <param name="left">Seconds until the conquest ends.</param>
    void Begin(float left)
    {
        Conquest.ConquestStart(left);
        ChangeState(State.Game);
    }

    /// <summary>Clears the party's data. The party's screen then closes by itself.</summary>
    void OutParty()
    {
        UserList.Clear();
        (IsRoomDue, Conquest.ClanMemberCount) = (false, 0);
        Conquest.Leave();
        ChangeState(State.None);
    }

    /// <summary>
    /// Clears the party and tells the player why he is no longer in it. During a battle, the message waits until he is
    /// back in the lobby.
    /// </summary>
    void EndMembership(string title, string text)
    {
        if (!HasParty) return;
        OutParty();
        TellInLobby(Lang.MSG(title), Lang.MSG(text));
    }

    /// <summary>Leaves the party because the player wasn't ready for too long.</summary>
    internal void LeaveIdle()
    {
        SendExit();
        EndMembership("CONQUEST", "CONQUEST_NO_READY_EXIT");
    }

    static void TellInLobby(string title, string text) =>
        IBattleState.Current.RunInLobby(() => PopupMessage.MSG(null, title, text, modal: true, null));

    void ShowMembers(PartyRoomData info)
    {
        isLeaving = false;
        ShowRoom();
        ChangeRoomData(info);
        if (NowState != State.Game) ChangeState(State.PartyIn);
    }

    protected override void OnFrame()
    {
        Notices.Update();
        invitations.Update();
        if (!IsRoomDue || !GameMaster.Instance.isLoadingComplete
            || UIViewManager.IsOpen && UIViewManager.Instance.IsChangingView())
        {
            return;
        }
        IsRoomDue = false;
        if (!UIViewManager.IsOpen || UIViewManager.Instance.NowView() != View.conquest_main)
            GameMaster.Instance.ToConquestPartyRoom();
    }

    /// <summary>
    /// Shows what the server knows after the game has connected, and does what could not be done without a connection.
    /// </summary>
    void Handle(ConquestLogin said)
    {
        invitations.Replace(said.calls);
        if (said.info is { } info) TakeAndTellNews(info);
        Conquest.Resume(said);
        foreach (var phrase in said.phrases)
            if (phrase.time > lastPhraseTime) phrase.Succeeded(); // As if it came now.
        if (said.info != null) return;
        bool isUnpaid = said.feet != null;
        // After the end of the conquest, the player may still be in his last fight. The map sends the exit after it.
        bool isOver = NowState == State.Game && Conquest.IsOver;
        // The player has lost his place. The reply tells him what he gets.
        if (isUnpaid && !isLeaving && !isOver) SendExit();
        if (isUnpaid) return;
        isLeaving = false;
        EndMembership("BANISH", "CONQUEST_BANISH_OK");
        if (NowState == State.Search) ConquestJoin.REQ(Conquest.rank);
    }

    /// <summary>
    /// Takes the state of the party after a reconnect, and tells the player who can't come and whether he leads it now,
    /// because the messages about it were lost.
    /// </summary>
    void TakeAndTellNews(PartyRoomData info)
    {
        bool wasGuest = HasParty && !IsPartyMaster();
        var members = UserList.Select(static member => member.nickname);
        string[] declined = HasParty ? [.. Asked.Except([.. members, .. info.nickname, .. info.asked])] : [];
        Take(info);
        if (wasGuest && IsPartyMaster()) TellLeadership();
        Array.ForEach(declined, TellDeclined);
    }

    /// <summary>Takes the current state of the player's party, which he may not know yet.</summary>
    void Take(PartyRoomData info)
    {
        if (HasParty) ChangeRoomData(info);
        else if (!isLeaving)
        {
            EndSearch();
            ChangeRoomData(info);
            if (NowState == State.Game) return; // A notice leads to the map.
            ChangeState(State.PartyIn);
            ShowRoom();
        }
    }

    void Handle(ConquestExile said)
    {
        if (said.info is { } info)
        {
            Take(info);
            return;
        }
        TellEnd(said);
        SendExit(); // The server pays after it has got all fights from before.
    }

    void Handle(ConquestExit said)
    {
        if (said.info is { } info)
        {
            ChangeRoomData(info);
            return;
        }
        isLeaving = false;
        TellEnd(said);
        // If the player left without a connection and searches again, the server has taken him for a member until now.
        if (NowState == State.Search) ConquestJoin.REQ(Conquest.rank);
    }

    /// <summary>
    /// Clears the party. Tells the player what he gets, if anything, and that he has lost his place, unless he has left
    /// by himself. An expelled player is told twice; the reward comes with the second message.
    /// </summary>
    void TellEnd<T>(LeavingMessage<T> said) where T : LeavingMessage<T>
    {
        string loss = HasParty || said.exile ? Lang.MSG("CONQUEST_BANISH_OK") : "";
        string reward = said switch
        {
            { won: > 0 and var won } =>
                Lang.Format(said.exile ? "CONQUEST_PAID_EARLY" : "CONQUEST_PAID", won, said.r_gold),
            { won: 0 } => Lang.MSG("CONQUEST_UNPAID"),
            { r_gold: > 0 } => Lang.Format("CONQUEST_REPAID", said.r_gold),
            _ => "",
        };
        if (HasParty) OutParty();
        if (loss + reward == "") return;
        string title = Lang.MSG(said.exile ? "BANISH" : "CONQUEST"), text = $"{loss}\n{reward}".Trim();
        IBattleState.Current.RunInLobby(() =>
        {
            if (said.exile && endNotice is { Destroyed: false }) endNotice.Desc!.Text = text;
            else endNotice = PopupMessage.MSG(null, title, text, modal: true, null);
        });
    }

    void Handle(ConquestMandate said)
    {
        masterNickname = said.nickname;
        if (IsPartyMaster()) TellLeadership();
        Readiness.Update();
        OnChangeUserData();
    }

    static void TellLeadership() =>
        TellInLobby(Lang.MSG("DELEGATE"), Lang.MSG("CONQUEST_MASTER_DELEGATE_OK"));

    static void TellDeclined(string nickname) => PopupAlarm.SHOW_TOP_PARENT(Lang.MSG("CONQUEST"),
        Lang.Format("CONQUEST_DECLINED", Lang.Escape(nickname)), isOkButton: true, null);

    void Handle(ConquestReady said)
    {
        if (UserList.Find(one => one.nickname == said.nickname) is not { } one) return;
        one.isReady = said.ready;
        Readiness.Update();
        OnChangeUserData();
    }

    void Handle(ConquestMacroChat said)
    {
        lastPhraseTime = said.time;
        OnReviceChat(new(int.TryParse(said.msg, out int phrase) ? phrase : 0, said.nickname));
    }

    internal static void Register()
    {
        ConquestLogin.Received += static said => Instance.Handle(said);
        ConquestCreate.Received += static said => Instance.ShowMembers(said.info!);
        ConquestInviteJoin.Received += static said => Instance.ShowMembers(said.info!);
        ConquestJoin.Received += static said => Instance.Handle(said);
        ConquestJoin.Refused += static () => Instance.EndSearch();
        ConquestExile.Received += static said => Instance.Handle(said);
        ConquestExit.Received += static said => Instance.Handle(said);
        ConquestMandate.Received += static said => Instance.Handle(said);
        ConquestReady.Received += static said => Instance.Handle(said);
        ConquestSecret.Received += static said => Instance.isSecret = said.secret;
        ConquestMacroChat.Received += static said => Instance.Handle(said);
        ConquestInvite.Received += static said => Instance.invitations.Receive(said);
        ConquestInviteDecline.Received += static said => TellDeclined(said.nickname);
    }

    internal static void ResetStatics()
    {
        OnChangeUserData = delegate { };
        OnChangeState = delegate { };
        OnReviceChat = delegate { };
    }
}
