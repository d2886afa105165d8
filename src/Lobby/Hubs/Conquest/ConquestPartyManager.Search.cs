using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

// How a player joins a party: by searching for one, by creating one, or by accepting an invitation.
public sealed partial class ConquestPartyManager
{
    const float SEARCH_DELAY = 1; // Real seconds between two requests while the game searches for a party.
    // Longest wait for a connection to the conquest server, in real seconds. Then an error message appears.
    const float ConnectionTimeout = 4;
    // Real seconds after which a silent connection is closed at the latest.
    const float LongestSilence = 15;

    WebSocketAgent? connection;
    Coroutine? PartySearchRoutine, connecting;

    static ConquestPartySearchPopup? partySearchPopup =>
        UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.CONQUEST_PARTY_SEARCH)?.Get<ConquestPartySearchPopup>();

    /// <summary>Opens the connection to the conquest server. If the connection is lost, it is opened again.</summary>
    public void ConnectSocket()
    {
        if (connection == Nets.CONQUEST) return;
        connection = Nets.CONQUEST;
        Start(connection.StayOpen());
    }

    /// <summary>Asks whether to pay, and then searches for a party.</summary>
    /// <param name="rank">Rank of the conquest, from 0 for E to 5 for S.</param>
    public void OnClickSearch(int rank) =>
        PopupMessage.RESOURCE_GOLD(GameMaster.Instance.GetBattleCost(GameMaster.SceneType.CONQUEST, 1), null,
            Offer(rank), ClassRule(rank), modal: true, () => WhenOpen(() => StartSearch(rank)));

    public void OnClickCreate(int rank, bool sceret) => WhenOpen(() => ConquestCreate.REQ(rank, sceret));

    /// <summary>
    /// Cancels the search. The server may have found a party and taken the price already; it then gives the gold back.
    /// </summary>
    public void searchCancel()
    {
        bool wasSearching = NowState == State.Search;
        EndSearch();
        if (wasSearching) SendExit();
    }

    void EndSearch()
    {
        PartySearchRoutine?.Stop();
        PartySearchRoutine = null;
        partySearchPopup.OrNull()?.Close();
        if (NowState == State.Search) ChangeState(State.None);
    }

    public void InviteUser(string nickname) =>
        PopupMessage.QUESTION(null, Lang.MSG("INVITE"), Lang.Format("CONQUEST_PARTY_INVITE", Lang.Escape(nickname)),
            "", modal: true, () => ConquestInvite.REQ(nickname), null);

    /// <summary>
    /// Connects to the conquest server if conquests are unlocked, so that the player receives invitations.
    /// </summary>
    internal void Listen()
    {
        if (SubViewConquest.IsOpen) ConnectSocket();
    }

    /// <summary>
    /// Question whether to take part in a conquest of the given rank. It names the duration; the message box shows the
    /// price.
    /// </summary>
    internal static string Offer(int rank) =>
        Lang.Format("CONQUEST_PARTY_IN_QUESTION", SubViewConquest.RANK_STR[rank], ConquestRanks.Length / 60);

    /// <summary>
    /// Returns the text that tells how many battles the player must win to complete a conquest of the given rank. Empty
    /// if he has completed one before.
    /// </summary>
    internal static string ClassRule(int rank) =>
        HasFinished(rank) ? "" : Lang.Format("CONQUEST_CLASS_RULE", ConquestRanks.WinsForClass);

    /// <summary>Whether the player has finished a class before.</summary>
    internal static bool HasFinished(int rank) => UserRecord.Instance.TotalConquestRank > rank;

    /// <summary>
    /// Runs an action once the connection is open. Shows an error if this takes too long, or if the connection breaks
    /// before the server has answered. Does nothing if another action is already waiting.
    /// </summary>
    internal void WhenOpen(Action go)
    {
        if (connecting is { Ended: false }) return;
        ConnectSocket();
        Nets.CONQUEST.Retry();
        connecting = Start(Connecting());

        IEnumerator<Wait> Connecting()
        {
            double end = Clock.RealNow + ConnectionTimeout;
            bool IsWaiting() => !Nets.CONQUEST.IsOpen && Clock.RealNow < end;
            if (IsWaiting()) HttpWating.ADD(() => !IsWaiting());
            while (IsWaiting()) yield return Wait.Frame;
            yield return Wait.Frame; // The login message must be sent first.
            if (Nets.CONQUEST.IsOpen)
            {
                go();
                Start(AwaitReply());
            }
            else PopupMessage.MSG_WARNING(null, Lang.MSG("CONQUEST_NOBODY_THERE"), modal: true, null);
        }

        IEnumerator<Wait> AwaitReply()
        {
            double end = Clock.RealNow + LongestSilence;
            bool IsAwaited() => !HasParty && Nets.CONQUEST.IsOpen && Clock.RealNow <= end;
            bool IsLate() => IsAwaited() && Nets.CONQUEST.GetDelayed().Any();
            yield return Wait.Until(() => IsLate() || !IsAwaited());
            if (IsLate()) HttpWating.ADD(() => !IsLate());
            yield return Wait.Until(() => !IsAwaited());
            // The popup of a search shows it by itself.
            if (!HasParty && !Nets.CONQUEST.IsOpen && NowState != State.Search) Notices.ShowCut();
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

    void Handle(ConquestJoin said)
    {
        if (said.info is { } info)
        {
            if (isLeaving) return; // The player has cancelled the search.
            EndSearch();
            ShowMembers(info);
        }
        else if (NowState == State.Search) // Otherwise the player has cancelled the search.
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
}
