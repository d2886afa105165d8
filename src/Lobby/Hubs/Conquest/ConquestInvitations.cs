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
        if (!call.isOver) open.Add((call, Now + ConquestRanks.InvitationTime.TotalSeconds));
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
        Show(open[0].Call, open[0].End);
    }

    void Show(ConquestInvite call, double end)
    {
        shown = call.sender;
        notice = PopupAlarm.SHOW_TOP_PARENT(
            Lang.Format("CONQEUST_INVITE_POPUP_TITLE", SubViewConquest.RANK_STR[call.rank], Lang.Escape(call.sender)),
            Lang.MSG("CONQEUST_INVITE_POPUP_DESC"), isOkButton: true, () => Ask(call));
        notice.WaitTime = (float)(end - Now);
        notice.CanClose(() => Decline(call));
    }

    /// <summary>
    /// Asks whether the player wants to accept an invitation. This costs gold and ends his current battle.
    /// </summary>
    void Ask(ConquestInvite call)
    {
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
            warning, modal: true, () => Accept(call), () => Decline(call));
    }

    void Accept(ConquestInvite call)
    {
        Close(call);
        party.WhenOpen(() => ConquestInviteJoin.REQ(call.sender));
    }

    void Decline(ConquestInvite call)
    {
        Close(call);
        ConquestInviteDecline.REQ(call.sender);
    }

    void Close(ConquestInvite call)
    {
        open.RemoveAll(one => one.Call == call);
        nextFrom = Now + Pause;
    }
}
