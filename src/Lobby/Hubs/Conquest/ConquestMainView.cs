using Fablemarch.Game.Net.WebSocket;
using static Fablemarch.Battle.ConquestGameManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Screen of a conquest (players: Conquest March), a battle mode for a party of players. It shows the campfire where
/// the party meets, and the map after the start. The conquest continues when the screen is closed.
/// </summary>
public sealed class ConquestMainView : Screen
{
    ConquestStage[] stages = [];
    SignalKind selectSignal;
    bool isMap, isEndShown;

    public required ConquestCamp Camp { get; set; }
    public required SceneObject Mask { get; set; }
    public required SceneObject SecretPanel { get; set; }
    public required Toggle Secret { get; set; }
    public required SceneObject stagePanel { get; set; }
    public required SceneObject battleSignalPanel { get; set; }
    public required SceneObject Strength { get; set; }
    public required SceneObject Tally { get; set; }
    public required SceneObject Divisions { get; set; }
    public required SceneObject LimitTimeText { get; set; }
    public required Label ActionPointText { get; set; }
    public required Label SkeletonKingFuryText { get; set; }
    public required SceneObject Members { get; set; }
    public required ConquestMemberInfo MemberInfoPanel { get; set; }
    public required ConquestRightPanel RightPanel { get; set; }
    public required ConquestStageDetail StageDetail { get; set; }
    public required SceneObject StartCountingPanel { get; set; }
    public required Label StartCountingText { get; set; }
    public required Label Title { get; set; }

    static ConquestPartyManager Party => ConquestPartyManager.Instance;

    static ConquestGameManager Conquest => ConquestGameManager.Instance;

    /// <summary>Whether the player can say that he is ready. The leader always is.</summary>
    static bool CanChangeReady =>
        Party.NowState != ConquestPartyManager.State.Game && !Party.IsPartyMaster();

    public void OnClickBattleSignal()
    {
        if (IsConnected()) Arm(SignalKind.Battle);
    }

    public void OnClickHelpSignal()
    {
        if (IsConnected()) Arm(SignalKind.Help);
    }

    /// <summary>
    /// Offers to restore the player's action points for gold. Each defeat in a conquest costs one of them.
    /// </summary>
    public void OnClickActionPointPlus()
    {
        if (!IsConnected()) return;
        if (Conquest.ActionPoint == MaxActionPoints)
            PopupMessage.MSG_WARNING(null, Lang.MSG("ACTION_POINT_FULL"), modal: true, null);
        else Conquest.AskToRestoreActionPoints();
    }

    /// <summary>
    /// Opens the details of a member. For the player himself, changes whether he is ready. For an empty place, opens
    /// the list of players to invite.
    /// </summary>
    public void OnClickMember(int index)
    {
        if (Party.UserList.ElementAtOrDefault(index) is not { } one)
            RightPanel.Open(ConquestRightPanel.PanelDivision.Invite);
        else if (one.nickname != UserData.Instance.Nickname) MemberInfoPanel.SetData(one);
        else if (CanChangeReady) Party.OnClickReady();
    }

    /// <summary>
    /// Leaves the party. Asks the player first, unless the conquest is over. Before the start he gets his gold back,
    /// later he doesn't.
    /// </summary>
    public void onClickBack()
    {
        TopPanel.SetBackActionForOnce(onClickBack);
        bool hasStarted = Party.NowState == ConquestPartyManager.State.Game;
        if (hasStarted && Conquest.IsOver) Party.ExitParty();
        else
            PopupMessage.QUESTION(null, "", Lang.MSG(hasStarted ? "CONQUEST_EXIT_QUESTION" : "CONQUEST_EXIT_EARLY"),
                hasStarted ? ClassWarning() : "", modal: true, () => Leave(hasStarted), null);
    }

    /// <summary>
    /// Leaves the party. If the conquest has begun since the player was asked, asks again, because he wouldn't get his
    /// gold back any more.
    /// </summary>
    void Leave(bool hadStarted)
    {
        if (!hadStarted && Party.NowState == ConquestPartyManager.State.Game) onClickBack();
        else Party.ExitParty();
    }

    /// <summary>Warns that the class doesn't count yet. Empty if the player has finished this class before.</summary>
    static string ClassWarning() => ConquestPartyManager.HasFinished(Conquest.rank) ? ""
        : Lang.Format("CONQUEST_EXIT_CLASS", SubViewConquest.RANK_STR[Conquest.rank], ConquestRanks.WinsForClass);

    protected override void OnCreate()
    {
        for (int i = 0; i < Members.Children.Count; i++)
        {
            int index = i;
            Members.Children[i].Get<Button>()!.Tapped = () => OnClickMember(index);
        }
        stages = [.. Enumerable.Range(1, ConquestScript.CONQUEST_STAGE_MAX())
            .Select(id => stagePanel.Part($"Stage{id}").GetOrAdd<ConquestStage>())];
        for (int i = 0; i < stages.Length; i++)
        {
            int id = i + 1;
            stages[i].Object.Get<Button>()!.Tapped = () => OnClickStage(id);
        }
        Secret.Changed = on =>
        {
            if (on != Party.isSecret) Party.ChangeSecret();
        };
        for (int i = 0; i < Divisions.Children.Count; i++)
        {
            var division = (ConquestRightPanel.PanelDivision)i;
            Divisions.Children[i].Get<Button>()!.Tapped = () => RightPanel.OnClickDivisionButton(division);
        }
    }

    protected override void OnShow()
    {
        TopPanel.SetBackActionForOnce(onClickBack);
        ConquestPartyManager.OnChangeUserData += ShowMembers;
        ConquestPartyManager.OnChangeState += ShowState;
        ConquestPartyManager.OnReviceChat += ShowPhrase;
        ConquestSignal.Received += ShowNews;
        OnChangeStage += OnchangeStage;
        OnChangeGameData += ShowGameData;
        OnAddRecordData += ShowNews;
        RecordsRestored += ShowPlayers;
        Arm(SignalKind.None);
        isEndShown = StageDetail.Object.Active = MemberInfoPanel.Object.Active = RightPanel.Object.Active = false;
        Show(isMap: Party.NowState == ConquestPartyManager.State.Game, unrolls: false);
        ShowMembers();
        ShowGameData();
        ShowWaiting();
    }

    protected override void OnHide()
    {
        TopPanel.SetBackActionForOnce(null);
        ConquestPartyManager.OnChangeUserData -= ShowMembers;
        ConquestPartyManager.OnChangeState -= ShowState;
        ConquestPartyManager.OnReviceChat -= ShowPhrase;
        ConquestSignal.Received -= ShowNews;
        OnChangeStage -= OnchangeStage;
        OnChangeGameData -= ShowGameData;
        OnAddRecordData -= ShowNews;
        RecordsRestored -= ShowPlayers;
    }

    protected override void OnFrame()
    {
        StartCountingPanel.Active = Party.Readiness.SecondsUntilStart != null;
        ShowWaiting();
        ShowUnsent();
        Divisions.Active = !StageDetail.Object.Active;
        stagePanel.Active = isMap && !Camp.IsUnrolling;
        // The message that the connection is lost takes the place of these controls, which don't work without it.
        battleSignalPanel.Active =
            Strength.Active = Tally.Active = stagePanel.Active && Divisions.Active && !Mask.Active;
        if (Party.Readiness.SecondsUntilStart is { } left) StartCountingText.Show(left);
        (Secret.On, Secret.Enabled) = (Party.isSecret, Party.IsPartyMaster());
        if (!Party.HasParty)
        {
            if (!UIViewManager.Instance.IsChangingView()) GameMaster.Instance.ToWarIsland("conquest");
        }
        else if (isMap && Conquest.IsOver && !isEndShown) TellEnd();
    }

    /// <summary>
    /// Shows a message while the party waits for the start, or while the connection to the server is lost.
    /// </summary>
    void ShowWaiting()
    {
        bool isCut = Party.HasParty && !Nets.IsOpenConquest;
        Mask.Active = isCut || (!isMap && Party.Readiness.SecondsUntilStart == null);
        if (isMap && isCut) StageDetail.Shut();
        var words = Mask.GetBelow<Label>(hiddenToo: true)!;
        if (isCut) words.Key = "CONQUEST_CUT";
        else if (!Party.isAllReady()) words.Key = "CONQUEST_WAIT_START";
        else if (Party.Asked is [var guest, ..]) words.Text = Lang.Format("CONQUEST_WAIT_GUEST", Lang.Escape(guest));
        else if (Party.IsWaitingForFriends) words.Key = "CONQUEST_WAIT_FRIENDS";
        else words.Key = Party.UserList.Count > 1 ? "CONQUEST_WAIT_START" : "CONQUEST_WAIT_MEMBERS";
    }

    /// <summary>
    /// Whether the connection to the conquest server is open. If not, a message tells the player, and the game tries to
    /// connect at once.
    /// </summary>
    static bool IsConnected()
    {
        if (Nets.IsOpenConquest) return true;
        Nets.CONQUEST.Retry();
        Party.Notices.ShowCut();
        return false;
    }

    /// <summary>
    /// Shows a message that the conquest's time is over. When the player closes it, he leaves the party and gets his
    /// reward.
    /// </summary>
    void TellEnd()
    {
        isEndShown = true;
        StageDetail.Object.Active = false;
        PopupMessage.MSG(null, Lang.MSG("CONQUEST"), Lang.MSG("CONQUEST_END"), modal: true, Party.ExitParty);
    }

    void ShowState(ConquestPartyManager.State state)
    {
        bool isGame = state == ConquestPartyManager.State.Game;
        if (isGame != isMap && Party.HasParty)
        {
            MemberInfoPanel.Object.Active = RightPanel.Object.Active = false; // They would cover the map.
            Show(isGame, unrolls: isGame);
        }
        ShowMembers();
    }

    void Show(bool isMap, bool unrolls)
    {
        this.isMap = isMap;
        SecretPanel.Active = !isMap;
        Camp.Show(isMap, unrolls);
        if (!isMap) return;
        foreach (var stage in stages) stage.init(stage.id == 0 ? Array.IndexOf(stages, stage) + 1 : stage.id);
    }

    void ShowMembers()
    {
        var faces = ConquestCamp.ChooseFaces(Party.UserList);
        for (int i = 0; i < Members.Children.Count; i++)
        {
            var (card, member) = (Members.Children[i], Party.UserList.ElementAtOrDefault(i));
            card.GetOrAdd<ConquestGameUser>().SetData(member, _isPlus: i == Party.UserList.Count && !isMap,
                faces.ElementAtOrDefault(i));
            card.Get<Button>()!.Usable = member?.nickname != UserData.Instance.Nickname || CanChangeReady;
        }
        Camp.ShowMembers(Party.UserList, faces);
        Title.Text = $"{Lang.MSG("CONQUEST")} {SubViewConquest.RANK_STR[Conquest.rank]}";
    }

    void ShowGameData()
    {
        LimitTimeText.Part<Label>("Label").Text = ConquestPartySearchPopup.Minutes(Conquest.LimitTime);
        SkeletonKingFuryText.Text = Lang.Format("CONQUEST_FURY", (int)(Conquest.SkeletonKingFury * 100));
        ActionPointText.Text = Lang.Format("CONQUEST_ACTION_POINT", Conquest.ActionPoint);
        ShowTally();
        Camp.ShowTimeLeft(Conquest.LimitTime / ConquestRanks.Length);
    }

    /// <summary>
    /// Shows how many fights the player has won, and how many finish the class and earn the full reward. After the last
    /// boss, also says that the party must go on until the time is over.
    /// </summary>
    void ShowTally()
    {
        bool isLastBeaten = Array.Exists(Conquest.StageData,
            static place =>
                place.IsComplete && ConquestScript.GET(place.id)?.stage_kind == ConquestScript.StageKind.BOSS);
        Tally.GetBelow<Label>(hiddenToo: true)!.Text = isLastBeaten && Conquest.Won < ConquestRanks.WinsForFullReward
            ? Lang.Format("CONQUEST_TALLY_LAST", Conquest.Won, ConquestRanks.WinsForClass)
            : Lang.Format("CONQUEST_TALLY", Conquest.Won, ConquestRanks.WinsForClass, ConquestRanks.WinsForFullReward);
    }

    /// <summary>Shows the player's last phrase or signal that the server hasn't confirmed yet.</summary>
    void ShowUnsent()
    {
        UserOf(UserData.Instance.Nickname ?? "")?.ShowUnsent(
            Nets.CONQUEST.GetDelayed().Select(Describe).LastOrDefault(static text => text != null));

        static string? Describe(object? payload) => payload switch
        {
            ChosenPhrase phrase => MacroScript.GET(phrase.msg)?.desc,
            ConquestSignal.ChosenSignal call => Lang.MSG($"CONQUEST_SIGNAL_{call.signal}"),
            _ => null,
        };
    }

    void ShowPhrase(MacroChatData said) => UserOf(said.nickname)?.OnReciveMacro(said.macroId);

    /// <summary>
    /// Shows a party member's signal (a call to attack a stage, or for help there) at the stage on the map, with the
    /// sender's portrait, and in the sender's speech bubble.
    /// </summary>
    void ShowNews(ConquestSignal said)
    {
        SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
        UserOf(said.nickname)?.Say(Lang.MSG($"CONQUEST_SIGNAL_{said.signal}"));
        int caller = Party.UserList.FindIndex(one => one.nickname == said.nickname);
        var stage = Array.Find(stages, stage => stage.id == said.place);
        stage.OrNull()?.ShowCaller(ConquestCamp.ChooseFaces(Party.UserList).ElementAtOrDefault(caller));
    }

    /// <summary>Shows the result of another member's fight in his speech bubble.</summary>
    void ShowNews(ConquestGameManager.Record fought)
    {
        ShowPlayers();
        if (fought.nickname != UserData.Instance.Nickname)
            UserOf(fought.nickname)?.Say(
                Lang.Format("LABEL_AND_NAME", ConquestScript.GET(fought.id)?.name,
                    Lang.MSG(fought.result ? "WIN" : "DEFEAT")));
    }

    void ShowPlayers() => Array.ForEach(stages, static stage => stage.ShowPlayers());

    /// <summary>Returns the card of a member.</summary>
    ConquestGameUser? UserOf(string nickname) =>
        Party.UserList.FindIndex(one => one.nickname == nickname) is >= 0 and var place
            ? Members.Children[place].Get<ConquestGameUser>()
            : null;

    /// <summary>
    /// Selects the signal to send to the party: a call to attack, or for help. The next tap on a stage sends it for
    /// this stage; selecting the same signal again cancels it.
    /// </summary>
    void Arm(SignalKind signal)
    {
        selectSignal = signal == selectSignal ? SignalKind.None : signal;
        foreach (var (name, kind) in (ReadOnlySpan<(string, SignalKind)>)[("Battle", SignalKind.Battle),
            ("Help", SignalKind.Help)])
            battleSignalPanel.Part<Image>(name).Sprite =
                Resources.Load<Sprite>(selectSignal == kind ? "button/primary" : "button/plain");
    }

    void OnClickStage(int id)
    {
        if (!IsConnected()) return;
        if (selectSignal == SignalKind.None) StageDetail.init(id);
        else
        {
            Conquest.SendSignal(id, selectSignal);
            Arm(SignalKind.None);
        }
    }

    void OnchangeStage(int id)
    {
        Array.Find(stages, stage => stage.id == id)?.OnChangeStage();
        ShowTally();
    }
}
