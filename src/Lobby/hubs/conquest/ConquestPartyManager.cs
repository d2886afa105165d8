using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>The party with which one marches together: who sits at the fire, who is ready, and when it
/// begins. It goes on whatever the player looks at, also in a battle.</summary>
public sealed partial class ConquestPartyManager : Singleton<ConquestPartyManager>
{
    /// <summary>Also on one's way out: until the server has heard of it, it tells of the party as before.</summary>
    bool isLeaving;

    /// <summary>The room is to be shown as soon as nothing else is on its way.</summary>
    bool isRoomDue;

    public enum State { None, Search, PartyIn, Game }

    /// <summary>Somebody has come or gone, or is ready.</summary>
    public static event Action OnChangeUserData = delegate { };

    public static event Action<State> OnChangeState = delegate { };

    public static event Action<MacroChatData> OnReviceChat = delegate { };

    public State NowState { get; private set; }

    public string masterNickname { get; private set; } = "";

    public bool isSecret { get; private set; }

    /// <summary>In the order in which they came.</summary>
    public List<PartyUserData> UserList { get; } = [];

    /// <summary>Players who can be invited to the party now.</summary>
    public IReadOnlyList<string> Guests { get; private set; } = [];

    public bool HasParty => UserList.Count > 0;

    static ConquestGameManager Conquest => ConquestGameManager.Instance;

    static string Own => UserData.Instance.Nickname ?? "";

    PartyUserData? Me => UserList.Find(one => one.nickname == Own);

    public bool IsPartyMaster() => Me != null && IsPartyMaster(Own);

    public bool IsPartyMaster(string nickname) => nickname == masterNickname;

    public bool isUserReady() => Me is { isReady: true };

    /// <summary>Nobody waits for the leader's word.</summary>
    public bool isAllReady() => UserList.TrueForAll(one => one.isReady || IsPartyMaster(one.nickname));

    /// <summary>How many are of one's own company, oneself included.</summary>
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

    /// <summary>Shows the room, wherever the player is.</summary>
    public void ShowRoom() => isRoomDue = true;

    /// <summary>The room as the server knows it now.</summary>
    public void ChangeRoomData(PartyRoomData info)
    {
        (masterNickname, isSecret, Conquest.rank, Guests) = (info.master, info.secret, info.rank, info.guests);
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

    /// <param name="left">Of the march, in seconds.</param>
    void Begin(float left)
    {
        Conquest.ConquestStart(left);
        ChangeState(State.Game);
    }

    /// <summary>A room that is on the screen closes by itself.</summary>
    void OutParty()
    {
        UserList.Clear();
        (isRoomDue, Conquest.ClanMemberCount) = (false, 0);
        Conquest.Leave();
        ChangeState(State.None);
    }

    /// <summary>By the server's will. Nobody is disturbed in a fight: he reads it when he is back.</summary>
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
        else if (!isLeaving) // He was here before the game was closed.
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
        string told = said switch
        {
            { won: > 0 and var won } => Lang.FORMAT("CONQUEST_PAID", won, said.r_gold),
            { won: 0 } => Lang.MSG("CONQUEST_UNPAID"),
            { r_gold: > 0 } => Lang.FORMAT("CONQUEST_REPAID", said.r_gold),
            _ => "",
        };
        if (told != "") WhenBack(() => PopupMessage.MSG(null, Lang.MSG("CONQUEST"), told, modal: true, null));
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

    // What whoever looks at something else hears of his march: that it has begun, and that it is over.
    /// <summary>What stays has no messenger beside it: else it would hide what the event board says.</summary>
    static readonly Vector2 WithoutBobbin = new(-122, 0);

    PopupAlarm? notice;
    string known = "";

    /// <summary>None as long as there is no march.</summary>
    string News => NowState != State.Game ? "" : Conquest.IsOver ? "CONQUEST_SHARE_WAITS" : "CONQUEST_BEGINS";

    /// <summary>It runs in wherever he is. In the square it stays until it is touched, and makes room for whatever else there is to tell.</summary>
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
            notice.Rect.Offset += PopupAlarmManager.InStreet + WithoutBobbin;
        }
    }

    // Who is ready, and what happens when all are, or one is not for too long.
    const int NON_ACTION_TIME = 120;

    Coroutine? coNonActionReady, counting;

    /// <summary>Seconds until the map unrolls; none while somebody is not ready.</summary>
    public int? StartCount { get; private set; }

    /// <summary>Seconds until the others go without him who is not ready; none for whoever is, and for the leader.</summary>
    public int? PatienceLeft { get; private set; }

    [FixedName] public bool isGameStartCounting => counting != null;

    void CheckReady()
    {
        bool isWaiting = HasParty && NowState != State.Game;
        Run(ref counting, isWaiting && UserList.Count > 1 && isAllReady(), CountDown);
        Run(ref coNonActionReady, isWaiting && !IsPartyMaster() && !isUserReady(), nonActionWait);
        if (counting == null) StartCount = null;
        if (coNonActionReady == null) PatienceLeft = null;
    }

    /// <summary>One at a time, and none that nobody needs any more.</summary>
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
