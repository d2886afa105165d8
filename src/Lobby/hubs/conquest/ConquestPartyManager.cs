using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>
/// Manages the player's party for a conquest, a battle mode in which several players cooperate. It works on all screens and during
/// battles.
/// </summary>
public sealed partial class ConquestPartyManager : Singleton<ConquestPartyManager>
{
    /// <summary>Whether the player is leaving the party. Until the server has processed this, its messages still contain the party.</summary>
    bool isLeaving;

    /// <summary>Whether to open the party's screen as soon as no scene is loading and no other screen is opening.</summary>
    bool isRoomDue;

    public enum State { None, Search, PartyIn, Game }

    /// <summary>Raised when the party has changed: its members, its master, or who is ready.</summary>
    public static event Action OnChangeUserData = delegate { };

    public static event Action<State> OnChangeState = delegate { };

    /// <summary>Raised when a member says a phrase.</summary>
    public static event Action<MacroChatData> OnReviceChat = delegate { };

    public State NowState { get; private set; }

    public string masterNickname { get; private set; } = "";

    /// <summary>Whether only clan members of the master, and players who were invited, can join.</summary>
    public bool isSecret { get; private set; }

    /// <summary>Members in the order in which they joined.</summary>
    public List<PartyUserData> UserList { get; } = [];

    /// <summary>Players who can be invited to the party now.</summary>
    public IReadOnlyList<string> Guests { get; private set; } = [];

    /// <summary>Players who have been invited and haven't answered yet.</summary>
    public IReadOnlyList<string> Asked { get; private set; } = [];

    public bool HasParty => UserList.Count > 0;

    static ConquestGameManager Conquest => ConquestGameManager.Instance;

    static string Own => UserData.Instance.Nickname ?? "";

    PartyUserData? Me => UserList.Find(one => one.nickname == Own);

    public bool IsPartyMaster() => Me != null && IsPartyMaster(Own);

    public bool IsPartyMaster(string nickname) => nickname == masterNickname;

    public bool isUserReady() => Me is { isReady: true };

    /// <summary>Whether all members except the master are ready.</summary>
    public bool isAllReady() => UserList.TrueForAll(one => one.isReady || IsPartyMaster(one.nickname));

    /// <summary>Number of members from the player's clan, including the player. 0 if he has no clan.</summary>
    public int GetSameClanCount() => ClanData.Instance.GetJoinedClanName() is not "" and var own ? UserList.Count(one => one.clanname == own) : 0;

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
        isLeaving = true;
        ConquestExit.REQ();
        OutParty();
    }

    /// <summary>Opens the party's screen from any other screen, as soon as no scene is loading.</summary>
    public void ShowRoom() => isRoomDue = true;

    /// <summary>Replaces the party's data with the state that the server has sent.</summary>
    public void ChangeRoomData(PartyRoomData info)
    {
        (masterNickname, isSecret, Conquest.rank, Guests, Asked) = (info.master, info.secret, info.rank, info.guests, info.asked);
        UserList.Clear();
        for (int i = 0; i < info.nickname.Length; i++) UserList.Add(new(info, i));
        Conquest.ClanMemberCount = GetSameClanCount();
        if (info.left is { } left && NowState != State.Game) Begin(left);
        CheckReady();
        OnChangeUserData();
    }

    void ChangeState(State newState)
    {
        NowState = newState;
        CheckReady();
        OnChangeState(newState);
    }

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
        (isRoomDue, Conquest.ClanMemberCount) = (false, 0);
        Conquest.Leave();
        ChangeState(State.None);
    }

    /// <summary>Clears the party and tells the player why he is no longer in it. During a battle, the message waits until he is back in the lobby.</summary>
    void Lose(string title, string text)
    {
        if (!HasParty) return;
        OutParty();
        WhenBack(() => PopupMessage.MSG(null, Lang.MSG(title), Lang.MSG(text), modal: true, null));
    }

    static void WhenBack(Action tell)
    {
        var master = GameMaster.Instance;
        if (master.LoadedScene == GameMaster.SceneType.UIFLOW && master.isLoadingComplete) tell();
        else master.SceneLoaded += Later;

        void Later(GameMaster.SceneType scene)
        {
            if (scene != GameMaster.SceneType.UIFLOW) return;
            master.SceneLoaded -= Later;
            tell();
        }
    }

    void ShowMembers(PartyRoomData info)
    {
        isLeaving = false;
        ShowRoom();
        ChangeRoomData(info);
        if (NowState != State.Game) ChangeState(State.PartyIn);
    }

    protected override void OnFrame()
    {
        TellNews();
        if (!isRoomDue || !GameMaster.Instance.isLoadingComplete || UIViewManager.IsOpen && UIViewManager.Instance.IsChangingView()) return;
        isRoomDue = false;
        if (!UIViewManager.IsOpen || UIViewManager.Instance.NowView() != View.conquest_main) GameMaster.Instance.ToConquestPartyRoom();
    }

    void Hear(ConquestExile said)
    {
        if (said.info is not { } info) Lose("BANISH", "CONQUEST_BANISH_OK");
        else if (HasParty) ChangeRoomData(info);
        else if (!isLeaving) // The game was closed and started again while the player was in the party.
        {
            ChangeRoomData(info);
            if (NowState == State.None) ChangeState(State.PartyIn);
        }
    }

    void Hear(ConquestExit said)
    {
        if (said.info is { } info)
        {
            ChangeRoomData(info);
            return;
        }
        isLeaving = false;
        Lose("CONQUEST", "CONQUEST_BANISH_OK");
        string result = said switch
        {
            { won: > 0 and var won } => Lang.FORMAT("CONQUEST_PAID", won, said.r_gold),
            { won: 0 } => Lang.MSG("CONQUEST_UNPAID"),
            { r_gold: > 0 } => Lang.FORMAT("CONQUEST_REPAID", said.r_gold),
            _ => "",
        };
        if (result != "") WhenBack(() => PopupMessage.MSG(null, Lang.MSG("CONQUEST"), result, modal: true, null));
    }

    void Hear(ConquestMandate said)
    {
        masterNickname = said.nickname;
        if (IsPartyMaster()) WhenBack(static () => PopupMessage.MSG(null, Lang.MSG("DELEGATE"), Lang.MSG("CONQUEST_MASTER_DELEGATE_OK"), modal: true, null));
        CheckReady();
        OnChangeUserData();
    }

    void Hear(ConquestReady said)
    {
        if (UserList.Find(one => one.nickname == said.nickname) is not { } one) return;
        one.isReady = said.ready;
        CheckReady();
        OnChangeUserData();
    }

    internal static void Register()
    {
        ConquestLogin.Received += static _ => Instance.GoOn();
        ConquestCreate.Received += static said => Instance.ShowMembers(said.info!);
        ConquestInviteJoin.Received += static said => Instance.ShowMembers(said.info!);
        ConquestJoin.Received += static said => Instance.Hear(said);
        ConquestJoin.Refused += static () => Instance.searchCancel();
        ConquestExile.Received += static said => Instance.Hear(said);
        ConquestExit.Received += static said => Instance.Hear(said);
        ConquestMandate.Received += static said => Instance.Hear(said);
        ConquestReady.Received += static said => Instance.Hear(said);
        ConquestSecret.Received += static said => Instance.isSecret = said.secret;
        ConquestMacroChat.Received += static said => OnReviceChat(new(int.TryParse(said.msg, out int phrase) ? phrase : 0, said.nickname));
        ConquestInvite.Received += static said => Instance.Start(Instance.Invite(said));
    }

    // Notices that a conquest has begun or ended, for players who are on another screen.
    PopupAlarm? notice;
    string known = "";

    /// <summary>Text key of the current notice: that the conquest has begun, or that its reward waits. Empty if no conquest is running.</summary>
    string News => NowState != State.Game ? "" : Conquest.IsOver ? "CONQUEST_SHARE_WAITS" : "CONQUEST_BEGINS";

    /// <summary>Shows each new notice about the conquest once on any screen. On the lobby's main screen, it stays until the player taps it.</summary>
    void TellNews()
    {
        if (!UIViewManager.IsOpen) return;
        string news = News;
        bool isThere = isRoomDue || UIViewManager.Instance.NowView() == View.conquest_main, isInSquare = UIViewManager.Instance.IsMain();
        bool isSilent = isThere || news == "" || (isInSquare ? !PopupAlarmManager.HasRoom || PopupAlarmManager.Instance.HasNews : news == known);
        if (isThere || news == "") known = news;
        if (notice != null)
        {
            if (notice.Stays ? isSilent || !isInSquare || news != known : isThere) notice.Leave();
        }
        else if (!isSilent && !PopupAlarm.IsAnyShown && GameMaster.Instance.isLoadingComplete && !UIViewManager.Instance.IsChangingView())
        {
            known = news;
            notice = PopupAlarm.SHOW(null, Lang.MSG("CONQUEST"), Lang.MSG(news), isOkButton: true, ShowRoom);
            if (!isInSquare) return;
            notice.Stays = true;
            notice.Rect.Offset += PopupAlarmManager.InStreet;
        }
    }

    // Which members are ready, the countdown to the start, and the removal of players who aren't ready for too long.
    const int NON_ACTION_TIME = 120;

    Coroutine? coNonActionReady, counting;

    /// <summary>Seconds until the conquest starts. Null while a member isn't ready, or an invited player hasn't answered.</summary>
    public int? StartCount { get; private set; }

    /// <summary>Seconds until the player is removed from the party because he isn't ready. Null if he is ready or the party's master.</summary>
    public int? PatienceLeft { get; private set; }

    [FixedName] public bool isGameStartCounting => counting != null;

    void CheckReady()
    {
        bool isWaiting = HasParty && NowState != State.Game;
        Run(ref counting, isWaiting && UserList.Count > 1 && isAllReady() && Asked.Count == 0, CountDown);
        Run(ref coNonActionReady, isWaiting && !IsPartyMaster() && !isUserReady(), nonActionWait);
        if (counting == null) StartCount = null;
        if (coNonActionReady == null) PatienceLeft = null;
    }

    /// <summary>Starts or stops a coroutine so that it runs exactly while it is wanted.</summary>
    void Run(ref Coroutine? one, bool isWanted, Func<IEnumerator<Wait>> steps)
    {
        if (isWanted == (one != null)) return;
        one?.Stop();
        one = isWanted ? Start(steps()) : null;
    }

    IEnumerator<Wait> CountDown()
    {
        for (int left = ConquestRanks.Countdown - 1; left >= 0; left--)
        {
            StartCount = left;
            yield return Wait.RealSeconds(1);
        }
        (counting, StartCount) = (null, null);
        Begin(ConquestRanks.Length);
    }

    IEnumerator<Wait> nonActionWait()
    {
        for (int left = NON_ACTION_TIME; left > 0; left--)
        {
            PatienceLeft = left;
            yield return Wait.RealSeconds(1);
        }
        coNonActionReady = null;
        isLeaving = true;
        ConquestExit.REQ();
        Lose("CONQUEST", "CONQUEST_NO_READY_EXIT");
    }

    internal static void ResetStatics()
    {
        OnChangeUserData = delegate { };
        OnChangeState = delegate { };
        OnReviceChat = delegate { };
    }
}
