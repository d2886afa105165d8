using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>
/// Shows invitations to parties on all screens and during battles. If several players invite at the same time, each
/// invitation waits until the one before it is answered.
/// </summary>
sealed class ConquestInvitations(ConquestPartyManager party)
{
    /// <summary>
    /// Real seconds from an answer until the next invitation appears. Otherwise a double click would answer both, and
    /// the next one would appear while the player joins the party that he has chosen.
    /// </summary>
    const float Pause = 2;

    /// <summary>Invitations without an answer, oldest first, with the real time at which each ends.</summary>
    readonly List<(ConquestInvite Call, double End)> open = [];

    /// <summary>
    /// Real time at which the last invitation of a player would have ended that was answered. The server may not know
    /// the answer yet.
    /// </summary>
    readonly Dictionary<string, double> answered = [];

    PopupAlarm? notice;
    PopupMessage? question;

    /// <summary>Nickname of the player whose invitation is shown.</summary>
    string shown = "";

    double nextFrom;

    double Now => party.Clock.RealNow;

    /// <summary>Takes an invitation, or withdraws one. A new one replaces an earlier one of the same player.</summary>
    public void Receive(ConquestInvite call)
    {
        if (call.receiver != UserData.Instance.Nickname) return;
        open.RemoveAll(one => one.Call.sender == call.sender);
        if (notice != null && shown == call.sender) notice.Object.Destroy();
        if (!call.isOver) Add(call);
    }

    /// <summary>
    /// Takes all open invitations after a reconnect. Some may have been sent or withdrawn without a connection.
    /// </summary>
    public void Replace(IReadOnlyList<ConquestInvite> calls)
    {
        bool isShownOver = notice != null && calls.All(call => call.sender != shown);
        if (isShownOver) notice!.Object.Destroy();
        open.RemoveAll(one => calls.All(call => call.sender != one.Call.sender));
        foreach (var call in calls)
            if (open.TrueForAll(one => one.Call.sender != call.sender)) Add(call);
    }

    void Add(ConquestInvite call)
    {
        const double Tolerance = 2; // Seconds that a message may need.
        double end = Now + (call.left ?? ConquestRanks.InvitationTime.TotalSeconds);
        if (end > answered.GetValueOrDefault(call.sender) + Tolerance) open.Add((call, end));
    }

    /// <summary>Shows the next invitation when there is room for it. Call this every frame.</summary>
    public void Update()
    {
        if (open.Count == 0) return;
        open.RemoveAll(one => party.HasParty || one.End <= Now);
        if (open.Count == 0 || notice != null || question != null || Now < nextFrom
            || !GameMaster.Instance.isLoadingComplete)
        {
            return;
        }
        Show(open[0]);
    }

    void Show((ConquestInvite Call, double End) one)
    {
        var (call, end) = one;
        shown = call.sender;
        notice = PopupAlarm.SHOW_TOP_PARENT(
            Lang.Format("CONQEUST_INVITE_POPUP_TITLE", SubViewConquest.RANK_STR[call.rank], Lang.Escape(call.sender)),
            Lang.MSG("CONQEUST_INVITE_POPUP_DESC"), isOkButton: true, () => Ask(one));
        notice.WaitTime = (float)(end - Now);
        notice.ShowCloseButton(() => Decline(one));
    }

    /// <summary>
    /// Asks whether the player wants to accept an invitation. This costs gold and ends his current battle.
    /// </summary>
    void Ask((ConquestInvite Call, double End) one)
    {
        var call = one.Call;
        Close(call);
        party.searchCancel(); // Otherwise the search could end in another party while the player reads the question.
        bool isFree = GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW
            || GameMaster.Instance.IsWatching
            || BattleContext.IsOpen && BattleContext.IsOver;
        int price = UserData.Instance.ValidSuperPassTime() ? 0 : BattlePrices.Conquest(call.rank);
        string warning = isFree
            ? ConquestPartyManager.ClassRule(call.rank)
            : Lang.MSG(BattleMode.Current.WhatLeavingCosts);
        question = PopupMessage.RESOURCE_GOLD(price, MessageBox.GET_TOP_PARENT(), ConquestPartyManager.Offer(call.rank),
            warning, modal: true, () => Accept(one), () => Decline(one));
    }

    void Accept((ConquestInvite Call, double End) one)
    {
        Close(one.Call);
        party.WhenOpen(() =>
        {
            answered[one.Call.sender] = one.End;
            ConquestInviteJoin.REQ(one.Call.sender);
        });
    }

    void Decline((ConquestInvite Call, double End) one)
    {
        Close(one.Call);
        answered[one.Call.sender] = one.End;
        ConquestInviteDecline.REQ(one.Call.sender);
    }

    void Close(ConquestInvite call)
    {
        open.RemoveAll(one => one.Call.sender == call.sender);
        nextFrom = Now + Pause;
    }
}
