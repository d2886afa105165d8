/*
 * Builds the buttons for one entry in the list of members, as pairs of a text key and an action,
 * from the member's grade and the player's own rights. Actions on others send the nickname and
 * call done after the reply, whether it succeeded or not, so a refused action refreshes the list
 * too. The player's own entry goes to OfPlayer instead, whose requests end in Leave and don't use
 * done.
 */
using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.ClanData;

namespace Fablemarch.Lobby;

/// <summary>
/// Creates the list of actions that the player can perform on a member of his clan. The server checks his rights again.
/// </summary>
static class ClanMemberActions
{
    /// <param name="done">Called when the list of members is out of date.</param>
    public static (string Label, Action Do)[] Of(ClanIntroduce.MemberData member, [Owned] Action done)
    {
        string name = member.nickname;
        var clan = ClanData.Instance;
        // Comes before the grades, so that a master gets the actions for his own membership and
        // none that are meant for others.
        if (name == UserData.Instance.Nickname) return OfPlayer();
        return (CLAN_GRADE)member.clan_grade switch
        {
            CLAN_GRADE.NONE when clan.IsClanStaff => [("ClanReject", Reject), ("Approve", Accept)],
            CLAN_GRADE.MEMBER when clan.IsClanMaster => [("BANISH", Banish), ("DELEGATE", Appoint)],
            CLAN_GRADE.MANAGER when clan.IsClanMaster => [("DISMISSAL", Dismiss), ("ASSIGNMENT", HandOver)],
            _ => [],
        };

        // Rejecting and accepting are sent at once; the actions below ask for confirmation first.
        void Reject() => ClanReject.Request(name, _ => done());
        void Accept() => ClanAccept.Request(name, _ => done());
        void Banish() => Confirm(Lang.Format("ClanDeportation", Coloured(name)),
            () => ClanExile.Request(name, Tell<ClanExile>("ClanDeportationDone")));
        void Appoint() => Confirm(Question("CLAN_DELEGATE_QUESTION"),
            () => ClanAppointment.Request(name, Tell<ClanAppointment>("CLAN_DELEGATE_MSG")));
        void Dismiss() => Confirm(Question("CLAN_DISMISSAL_QUESTION"),
            () => ClanDismissal.Request(name, Tell<ClanDismissal>("CLAN_DISMISSAL_MSG")));
        void HandOver() => Confirm(Question("CLAN_TRANSFER_QUESTION"),
            () => ClanMandate.Request(name, Tell<ClanMandate>("CLAN_TRANSFER_MSG")));

        string Question(string text) => Lang.Format(text, Coloured(name), Lang.Instance.ToHangleConsonant3(name));

        [return: Owned]
        Action<T> Tell<T>(string text) where T : HttpHandler => reply =>
        {
            if (reply.IsSucceed()) PopupMessage.MSG(null, "", Lang.Format(text, Lang.Escape(name)), modal: true, null);
            done();
        };
    }

    /// <summary>What the player can do with his own membership.</summary>
    static (string Label, Action Do)[] OfPlayer()
    {
        // There is no screen here to bind the handler to, so the current scene limits its life.
        // Leave takes the base type HttpHandler, which lets one handler serve all three requests.
        var left = Loop.Current.Scenes.Current.WhileAlive<HttpHandler>(Leave);
        if (ClanData.Instance.state == State.JoinWait)
            return [("JOIN_CANCEL", () => Confirm(Lang.MSG("CancelClanJoin"), () => ClanJoinCancel.Request(left)))];

        if (!ClanData.Instance.IsClanMaster)
            return [("Seceesion", () => Confirm(Lang.MSG("ClanSeceesion"), () => ClanSecession.Request(left)))];

        (string, Action) leave = ("Seceesion",
            static () => PopupMessage.MSG(null, "", Lang.ERROR_MSG(ErrorCode.CaptainStays), modal: true, null));
        (string, Action) destroy = ("ClanDestroy",
            () => Confirm(Lang.MSG("CLAN_DESTORY_QUESTION"), () => ClanDeconstruction.Request(left)));
        // The master sees the button for leaving too, but it only shows a message and sends
        // nothing; destroying the clan is his way out.
        return [leave, destroy];
    }

    static void Leave(HttpHandler reply)
    {
        if (reply.IsSucceed()) ClanData.Instance.setClanData("", "", false);
    }

    /// <summary>
    /// Escapes the name before adding the colour, so that markup within a nickname appears as plain
    /// text while the colour still works.
    /// </summary>
    static string Coloured(string name) => UIColor.SetColorHtml(UIColor.Color.YELLOW, Lang.Escape(name));

    static void Confirm(string question, Action yes) =>
        PopupMessage.QUESTION(null, "", question, "", modal: true, yes, null);
}
