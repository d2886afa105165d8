/*
 * Lets players look up a clan by name and lets its captain and mates manage members and
 * applicants. The management handlers first check the player's rank, through GetNamedApplicant,
 * GetNamedMember or GetLedClan, so a refused request changes nothing. Then they change the clan in
 * place, notify connected members through ClanChannel and return a small reply. Bots are members
 * like players but have negative account IDs, which is why rejection and exile treat them
 * separately.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests about the members of a clan: the list, which every member can read, and the management by captain and
/// mates.
/// </summary>
static class ClanLeaderRequests
{
    /// <summary>
    /// The player needn't belong to the clan. Both lists are lazy queries, so members are described
    /// only when the reply is enumerated.
    /// </summary>
    public static object ClanIntroduce(RequestContext context)
    {
        string name = context.Text("name");
        var clan = Clans.Find(context, one => one.Name == name)
            ?? throw new RequestRefusedException(ErrorCode.NotThere);
        return new
        {
            clan = new { seq = clan.Id, name, master_nickname = Clans.NicknameOf(context, clan.Captain.Id),
                user_count = clan.Members.Count,
                visible = clan.IsOpen, p_b_l = clan.Research.GetPermanent(context.Content),
                a_b_l = clan.Research.Active },
            user_list = clan.Members.Select(member => DescribeMember(context, member, member.Grade)),
            wait_user_list = clan.Waiting.Select(member => DescribeMember(context, member, Grade.Waiting)),
        };
    }

    public static object ClanAccept(RequestContext context)
    {
        var (clan, guest) = GetNamedApplicant(context);
        // Checked before Admit, so an applicant stays on the waiting list when the clan is full.
        if (!clan.HasRoom) throw new RequestRefusedException(ErrorCode.ClanFull);
        // Since starts at the admission, not at the application. Friendly matches are simulated
        // only with members who joined by midnight, so a newcomer takes part from the next day at
        // the earliest.
        clan.Admit(context, new() { Id = guest.Id, Since = context.Now },
            context.Find(context.Text("nickname"))!.Nickname);
        ClanChannel.NotifyChanged(context, clan);
        return new { nickname = context.Text("nickname"), accept_time = MessageTime.Write(context.Now) };
    }

    public static object ClanReject(RequestContext context)
    {
        var (clan, guest) = GetNamedApplicant(context);
        clan.Waiting.Remove(guest);
        ClanChannel.NotifyApplicant(context, clan, guest.Id, joined: false);
        // Only bots are remembered here; a rejected player leaves no such entry.
        if (guest.Id < 0) clan.DismissedBots.Add(guest.Id);
        ClanChannel.NotifyChanged(context, clan);
        return new { nickname = context.Text("nickname"), reject_time = MessageTime.Write(context.Now) };
    }

    public static object ClanAppointment(RequestContext context)
    {
        // Requiring Grade.Member means that naming a mate or the captain ends in NobodyFound.
        var (clan, member) = GetNamedMember(context, Grade.Member);
        member.Grade = Grade.Mate;
        ClanChannel.NotifyMate(context, clan, context.Find(context.Text("nickname"))!.Nickname, isAppointed: true);
        return new { nickname = context.Text("nickname"), appointment_time = MessageTime.Write(context.Now) };
    }

    public static object ClanDismissal(RequestContext context)
    {
        var (clan, mate) = GetNamedMember(context, Grade.Mate);
        mate.Grade = Grade.Member;
        ClanChannel.NotifyMate(context, clan, context.Find(context.Text("nickname"))!.Nickname, isAppointed: false);
        return new { nickname = context.Text("nickname"), deconstruction_time = MessageTime.Write(context.Now) };
    }

    public static object ClanMandate(RequestContext context)
    {
        // Only a mate can take over. The swap below resolves both targets before it writes either
        // grade, so clan.Captain still means the present captain there, who becomes a mate.
        var (clan, mate) = GetNamedMember(context, Grade.Mate);
        (clan.Captain.Grade, mate.Grade) = (Grade.Mate, Grade.Captain);
        clan.AddNews(context, context.Now, ClanNewsKind.Captain, context.Account.Nickname,
            context.Find(context.Text("nickname"))!.Nickname);
        ClanChannel.NotifyChanged(context, clan);
        return new { nickname = context.Text("nickname"), accept_time = MessageTime.Write(context.Now) };
    }

    public static object ClanExile(RequestContext context)
    {
        // A mate must lose that rank before he can be sent off, and the captain can't name
        // himself.
        var (clan, member) = GetNamedMember(context, Grade.Member);
        clan.Members.Remove(member);
        clan.AddNews(context, context.Now, ClanNewsKind.SentOff,
            context.Find(context.Text("nickname"))!.Nickname, context.Account.Nickname);
        if (member.Id < 0) clan.DismissedBots.Add(member.Id);
        // The exiled member is no longer in clan.Members, so his ID is passed separately for him
        // to be told.
        ClanChannel.NotifyChanged(context, clan, member.Id);
        return new { deconstruction_time = MessageTime.Write(context.Now) };
    }

    public static object ClanChangeType(RequestContext context)
    {
        var clan = GetLedClan(context);
        clan.IsOpen = context.Flag("visible");
        ClanChannel.NotifyChanged(context, clan);
        return new { visible = clan.IsOpen };
    }

    /// <summary>
    /// Also guards the change of the notice in ClanMainRequests. Mates are refused, unlike in
    /// GetNamedApplicant.
    /// </summary>
    internal static Clan GetLedClan(RequestContext context) =>
        Clans.OwnClan(context) is var clan && clan.Captain.Id == context.Account.Id
            ? clan
            : throw new RequestRefusedException(ErrorCode.NotYourOffice);

    /// <summary>
    /// Returns the member whom the request names. Refuses the request unless the player is the captain and the member
    /// has the given grade.
    /// </summary>
    static (Clan Company, Member Who) GetNamedMember(RequestContext context, Grade grade)
    {
        // The rank is checked before the name, so other members get NotYourOffice whether or not
        // the named player exists.
        var clan = GetLedClan(context);
        return (clan,
            clan.Members.Find(member => member.Grade == grade && member.Id == FindNamed(context))
                ?? throw new RequestRefusedException(ErrorCode.NobodyFound));
    }

    /// <summary>
    /// Returns the applicant whom the request names. Refuses the request unless the player is captain or mate.
    /// </summary>
    static (Clan Company, Member Who) GetNamedApplicant(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        // Relies on the order of the enum: Member must stay below Mate, and Captain must not.
        if (clan.Find(context.Account.Id)!.Grade < Grade.Mate)
            throw new RequestRefusedException(ErrorCode.NotYourOffice);
        return (clan,
            clan.Waiting.Find(member => member.Id == FindNamed(context))
                ?? throw new RequestRefusedException(ErrorCode.NobodyFound));
    }

    /// <summary>
    /// Null for an unknown nickname. It equals no member's ID, so the callers answer NobodyFound.
    /// </summary>
    static long? FindNamed(RequestContext context) => context.Find(context.Text("nickname"))?.Id;

    /// <summary>
    /// The grade is a parameter because applicants are listed as Waiting.
    /// </summary>
    static object DescribeMember(RequestContext context, Member member, Grade grade)
    {
        var account = Clans.FindAccount(context, member.Id)!;
        // The highest r + t wins, and the lower id breaks ties: of ids 5 and 12 with a sum of 7
        // each, (7, -5) beats (7, -12). The account must have at least one hero.
        var best = account.Heroes.MaxBy(hero => (hero.r + hero.t, -hero.id))!;
        return new
        {
            nickname = account.Nickname,
            exp = account.Exp,
            join_date = MessageTime.Write(member.Since),
            last_login = MessageTime.Write(LastSeen(context, account)),
            clan_grade = (int)grade,
            clan_contribution = member.Contribution,
            l_world = Lineup(account, 1), l_league = Lineup(account, 2), l_defence = Lineup(account, 3),
            l_summon = Lineup(account, 4), l_conquest = Lineup(account, 5), l_competition = Lineup(account, 6),
            s_world = account.GetLineupSkins(1), s_league = account.GetLineupSkins(2),
            s_defence = account.GetLineupSkins(3), s_summon = account.GetLineupSkins(4),
            s_conquest = account.GetLineupSkins(5), s_competition = account.GetLineupSkins(6),
            hero_info = new { best.id, rank = best.r, tech = best.t },
        };
    }

    /// <summary>Time of the last login. For bots, it's the last time when their playing hours began.</summary>
    static DateTime LastSeen(RequestContext context, Account account)
    {
        if (context.Content.Bots.FindById(account.Id) is not { } bot) return account.LastLogin;
        var here = TimeZoneInfo.ConvertTimeFromUtc(context.Now, context.Time.LocalTimeZone);
        // The bot's hours are local time. At 14:30, a start at 9 was 5.5 hours ago; a start at 18
        // is still ahead, so yesterday's counts, 20.5 hours ago. Subtracting this span from
        // context.Now gives the result in UTC, like the clock it came from.
        var came = here.Date.AddHours(bot.hours[0]);
        return context.Now - (here - (came <= here ? came : came.AddDays(-1)));
    }

    static object Lineup(Account account, int kind)
    {
        // These local names become the property names of the reply, so renaming them changes the
        // protocol.
        var (line_up, formation, chain_attack) = account.Lineups[kind].GetActiveLineup();
        return new { line_up, chain_attack, formation };
    }
}
