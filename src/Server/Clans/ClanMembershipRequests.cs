/*
 * Handles the requests with which a player browses clans, founds or joins one, withdraws an
 * application, leaves, dissolves the clan or edits its greeting. Clans are looked up through
 * Clans, which first simulates bots up to now, so a lookup can itself turn an application into a
 * membership. Founding and joining both start with CheckFree, which reads the LeftClan time that
 * leaving and dissolving set. Refusals are thrown as RequestRefusedException.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests to list clans, and to found, join and leave one.</summary>
static class ClanMembershipRequests
{
    static readonly TimeSpan rejoinDelay = TimeSpan.FromDays(1); // Time between leaving a clan and joining another.

    /// <summary>
    /// A page of clans. Those that players have founded come first, and among them those in the player's language, then
    /// the newest.
    /// </summary>
    public static object ClanList(RequestContext context)
    {
        // "num" is the ID of the last clan on the previous page, or 0 for the first page. If that
        // clan has gone, the list is empty.
        var page = Clans.GetPage(context, context.Account.Language, after: context.Int("num"));
        // A player who is only an applicant also gets a my_clan; its "wait" field then tells the
        // two cases apart.
        var mine = Clans.FindByMember(context, context.Account.Id)
            ?? Clans.FindByApplicant(context, context.Account.Id);
        return new
        {
            my_clan = mine == null ? null : DescribeClan(context, mine),
            list = page.Select(clan => DescribeClan(context, clan)),
        };
    }

    public static object ClanCreate(RequestContext context)
    {
        CheckFree(context);
        string name = context.Text("name");
        Clans.CheckName(context, name);
        // Paying comes after both checks, so a player who isn't free or whose name is refused
        // loses no gold.
        context.Account.Pay(gold: ClanLimits.FoundingPrice);
        var clan = new Clan
        {
            Name = name, Language = context.Account.Language, IsOpen = context.Flag("visible"), Founded = context.Now,
            Members = [new() { Id = context.Account.Id, Grade = Grade.Captain, Since = context.Now }]
        };
        context.Accounts.Clans.Add(clan);
        return context.WithTotals(new { name, visible = clan.IsOpen, create_date = MessageTime.Write(context.Now) });
    }

    public static object ClanJoin(RequestContext context)
    {
        CheckFree(context);
        int wanted = context.Int("seq");
        var clan = Clans.Find(context, one => one.Id == wanted)
            ?? throw new RequestRefusedException(ErrorCode.NotThere);
        var newcomer = new Member { Id = context.Account.Id, Since = context.Now };
        // An open clan admits the player at once; a closed one puts the same Member into Waiting.
        // A full clan throws ClanFull here, before anyone is notified.
        Clans.AddNewcomer(context, clan, newcomer, context.Account.Nickname);
        ClanChannel.NotifyChanged(context, clan);
        return new { name = clan.Name, visible = clan.IsOpen, join_time = MessageTime.Write(context.Now) };
    }

    public static object ClanJoinCancel(RequestContext context)
    {
        // The lookup may let a bot captain accept the application just before it is withdrawn. It
        // then finds no applicant, and the reply is HasClan instead of NoClan.
        var clan = Clans.FindByApplicant(context, context.Account.Id)
            ?? throw new RequestRefusedException(
                Clans.FindByMember(context, context.Account.Id) == null ? ErrorCode.NoClan : ErrorCode.HasClan);
        clan.Waiting.RemoveAll(member => member.Id == context.Account.Id);
        ClanChannel.NotifyChanged(context, clan);
        return new { join_cancel_time = MessageTime.Write(context.Now) };
    }

    public static object ClanSecession(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        // A captain can't leave, only dissolve the clan, so leaving never empties a clan or takes
        // its captain away.
        if (clan.Captain.Id == context.Account.Id) throw new RequestRefusedException(ErrorCode.CaptainStays);
        clan.Members.RemoveAll(member => member.Id == context.Account.Id);
        clan.AddNews(context, context.Now, ClanNewsKind.Left, context.Account.Nickname);
        context.Account.LeftClan = context.Now;
        ClanChannel.NotifyChanged(context, clan);
        return new { };
    }

    public static object ClanDeconstruction(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        if (clan.Captain.Id != context.Account.Id) throw new RequestRefusedException(ErrorCode.NotYourOffice);
        context.Accounts.Clans.Remove(clan);
        // The clan object stays usable after its removal, and its Waiting list still names the
        // applicants to be told that they weren't admitted.
        foreach (var guest in clan.Waiting) ClanChannel.NotifyApplicant(context, clan, guest.Id, joined: false);
        // Only the captain has to wait before joining again; LeftClan of the other members isn't
        // changed here.
        context.Account.LeftClan = context.Now;
        ClanChannel.NotifyChanged(context, clan);
        return new { deconstruction_time = MessageTime.Write(context.Now) };
    }

    public static object ClanChangeMsg(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        // Find can't return null here, because OwnClan picked the clan by this very member. Grades
        // are ordered, so mates and those above them pass.
        if (clan.Find(context.Account.Id)!.Grade < Grade.Mate)
            throw new RequestRefusedException(ErrorCode.NotYourOffice);
        clan.Greeting = context.Content.PlayerTexts.Clean(context.Text("msg", ClanLimits.LongestGreeting));
        ClanChannel.NotifyChanged(context, clan);
        return new { msg = clan.Greeting };
    }

    static void CheckFree(RequestContext context)
    {
        // A pending application blocks as much as a membership, so a player can't apply to two
        // clans at once.
        if (Clans.FindByMember(context, context.Account.Id) != null
            || Clans.FindByApplicant(context, context.Account.Id) != null)
        {
            throw new RequestRefusedException(ErrorCode.HasClan);
        }
        // Someone who left on Monday at 10:00 is refused until Tuesday at 10:00, and accepted from
        // that moment on.
        if (context.Now < context.Account.LeftClan + rejoinDelay) throw new RequestRefusedException(ErrorCode.JustLeft);
    }

    static object DescribeClan(RequestContext context, Clan clan) => new
    {
        seq = clan.Id,
        name = clan.Name,
        master_nickname = Clans.NicknameOf(context, clan.Captain.Id),
        msg = clan.Greeting,
        user_count = clan.Members.Count,
        visible = clan.IsOpen,
        wait = clan.HasApplicant(context.Account.Id),
        p_b_l = clan.Research.GetPermanent(context.Content),
        a_b_l = clan.Research.Active,
    };
}
