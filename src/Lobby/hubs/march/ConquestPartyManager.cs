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

    public bool HasParty => UserList.Count > 0;

    static ConquestGameManager March => ConquestGameManager.Instance;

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
        (masterNickname, isSecret, March.rank) = (info.master, info.secret, info.rank);
        UserList.Clear();
        for (int i = 0; i < info.nickname.Length; i++) UserList.Add(new(info, i));
        March.Companions = GetSameClanCount();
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
        March.ConquestStart(left);
        ChangeState(State.Game);
    }

    /// <summary>A room that is on the screen closes by itself.</summary>
    void OutParty()
    {
        UserList.Clear();
        (isRoomDue, March.Companions) = (false, 0);
        March.Leave();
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

    void Seat(PartyRoomData info)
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
            { won: > 0 and var won } => Lang.FILLED("CONQUEST_PAID", won, said.r_gold),
            { won: 0 } => Lang.MSG("CONQUEST_UNPAID"),
            { r_gold: > 0 } => Lang.FILLED("CONQUEST_REPAID", said.r_gold),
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

    [Attaches]
    static void Attach()
    {
        ConquestLogin.Came += static _ => Instance.GoOn();
        ConquestCreate.Came += static said => Instance.Seat(said.info!);
        ConquestInviteJoin.Came += static said => Instance.Seat(said.info!);
        ConquestJoin.Came += static said => Instance.Hear(said);
        ConquestJoin.Refused += static () => Instance.searchCancel();
        ConquestExile.Came += static said => Instance.Hear(said);
        ConquestExit.Came += static said => Instance.Hear(said);
        ConquestMandate.Came += static said => Instance.Hear(said);
        ConquestReady.Came += static said => Instance.Hear(said);
        ConquestSecret.Came += static said => Instance.isSecret = said.secret;
        ConquestMacroChat.Came += static said => OnReviceChat(new(int.TryParse(said.msg, out int phrase) ? phrase : 0, said.nickname));
        ConquestInvite.Came += static said => Instance.Start(Instance.Invite(said));
        MainViews.Shown += static () => Instance.Listen();
    }
}
