/*
 * Shows a company with its members and those at its door, and lets its captain and mates decide
 * about them. The handlers that act on a person take the nickname from the call: Guest finds
 * somebody waiting, for captain and mates, and Wanted finds a member of one exact grade, for the
 * captain alone. Both refuse before anything is changed. Afterwards CompanyLine tells the members
 * who are listening.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who marches with a company, and what its captain and mates may do with whom.</summary>
[Answers("Game")]
static class CompanyMembers
{
    public static object ClanIntroduce(Call call)
    {
        string name = call.Text("name");
        var company = Companies.All(call).FirstOrDefault(one => one.Name == name) ?? throw new Refusal(ErrorCode.NotThere);
        // Those at the door still have the default grade Member in their own record, so Waiting is
        // handed to Entry separately.
        return new
        {
            clan = new { seq = company.Id, name, master_nickname = Companies.Person(call, company.Captain.Id)!.Nickname, user_count = company.Members.Count,
                visible = company.IsOpen, p_b_l = company.Studies.Lasting(call.World), a_b_l = company.Studies.Active },
            user_list = company.Members.Select(one => Entry(call, one, one.Grade)),
            wait_user_list = company.Waiting.Select(one => Entry(call, one, Grade.Waiting)),
        };
    }

    public static object ClanAccept(Call call)
    {
        var (company, guest) = Guest(call);
        if (!company.HasRoom) throw new Refusal(ErrorCode.CompanyFull);
        // A new Member takes the guest's place, so that Since is the time of acceptance and not of
        // the knock. Admit strikes the old entry from the waiting list by its ID.
        company.Admit(call, new() { Id = guest.Id, Since = call.Now }, call.Find(call.Text("nickname"))!.Nickname);
        CompanyLine.Renew(call, company);
        return new { nickname = call.Text("nickname"), accept_time = Day.Text(call.Now) };
    }

    public static object ClanReject(Call call)
    {
        var (company, guest) = Guest(call);
        company.Waiting.Remove(guest);
        // ComeBy passes over the IDs in SentOff, so an invented person does not knock here again;
        // a player may.
        if (guest.Id < 0) company.SentOff.Add(guest.Id);
        CompanyLine.Renew(call, company);
        return new { nickname = call.Text("nickname"), reject_time = Day.Text(call.Now) };
    }

    public static object ClanAppointment(Call call)
    {
        var (company, member) = Wanted(call, Grade.Member);
        member.Grade = Grade.Mate;
        CompanyLine.Renew(call, company);
        return new { nickname = call.Text("nickname"), appointment_time = Day.Text(call.Now) };
    }

    public static object ClanDismissal(Call call)
    {
        var (company, mate) = Wanted(call, Grade.Mate);
        mate.Grade = Grade.Member;
        // Dismiss instead of Renew, as its message also carries the nickname of the one who is no
        // longer a mate.
        CompanyLine.Dismiss(call, company, call.Find(call.Text("nickname"))!.Nickname);
        return new { nickname = call.Text("nickname"), deconstruction_time = Day.Text(call.Now) };
    }

    public static object ClanMandate(Call call)
    {
        // Only a mate can follow. Captain is searched for by grade, so the old captain must be
        // found before the mate gets that grade: the tuple below evaluates both targets first and
        // assigns then. With two statements, the mate's first, the search could hit the wrong one.
        var (company, mate) = Wanted(call, Grade.Mate);
        (company.Captain.Grade, mate.Grade) = (Grade.Mate, Grade.Captain);
        company.Tell(call, call.Now, News.Of.Captain, call.Account.Nickname, call.Find(call.Text("nickname"))!.Nickname);
        CompanyLine.Renew(call, company);
        return new { nickname = call.Text("nickname"), accept_time = Day.Text(call.Now) };
    }

    public static object ClanExile(Call call)
    {
        // Asks for grade Member, so a mate has to be dismissed before he can be sent off.
        var (company, member) = Wanted(call, Grade.Member);
        company.Members.Remove(member);
        company.Tell(call, call.Now, News.Of.SentOff, call.Find(call.Text("nickname"))!.Nickname, call.Account.Nickname);
        if (member.Id < 0) company.SentOff.Add(member.Id);
        // He is no longer among the members whom Renew reaches, so his ID is passed along for him
        // to hear of it.
        CompanyLine.Renew(call, company, member.Id);
        return new { deconstruction_time = Day.Text(call.Now) };
    }

    public static object ClanChangeType(Call call)
    {
        var company = Captained(call);
        // Counts for newcomers only: whoever is waiting already goes on waiting when the company
        // opens.
        company.IsOpen = call.Flag("visible");
        CompanyLine.Renew(call, company);
        return new { visible = company.IsOpen };
    }

    internal static Company Captained(Call call) =>
        Companies.Mine(call) is var company && company.Captain.Id == call.Account.Id ? company : throw new Refusal(ErrorCode.NotYourOffice);

    /// <summary>Somebody of that grade, for his captain.</summary>
    static (Company Company, Member Who) Wanted(Call call, Grade grade)
    {
        var company = Captained(call);
        return (company, company.Members.Find(one => one.Grade == grade && one.Id == Named(call)) ?? throw new Refusal(ErrorCode.NobodyFound));
    }

    /// <summary>Somebody at the door, for captain and mates.</summary>
    static (Company Company, Member Who) Guest(Call call)
    {
        var company = Companies.Mine(call);
        if (company.Find(call.Account.Id)!.Grade < Grade.Mate) throw new Refusal(ErrorCode.NotYourOffice);
        return (company, company.Waiting.Find(one => one.Id == Named(call)) ?? throw new Refusal(ErrorCode.NobodyFound));
    }

    /// <summary>
    /// Null for an unknown nickname. No member's ID equals null, so Wanted and Guest then end in
    /// NobodyFound.
    /// </summary>
    static long? Named(Call call) => call.Find(call.Text("nickname"))?.Id;

    static object Entry(Call call, Member member, Grade grade)
    {
        var account = Companies.Person(call, member.Id)!;
        // The highest r + t wins, and on a tie the lower id: of 5 + 2 with id 30 and 4 + 3 with id
        // 12, both 7, it is 12, since -12 is above -30. The account needs at least one hero, as
        // best is read below.
        var best = account.Heroes.MaxBy(one => (one.r + one.t, -one.id))!;
        return new
        {
            nickname = account.Nickname,
            exp = account.Exp,
            join_date = Day.Text(member.Since),
            last_login = Day.Text(LastSeen(call, account)),
            clan_grade = (int)grade,
            clan_contribution = member.Contribution,
            l_world = Lineup(account, 1), l_league = Lineup(account, 2), l_defence = Lineup(account, 3),
            l_summon = Lineup(account, 4), l_conquest = Lineup(account, 5), l_competition = Lineup(account, 6),
            s_world = account.Worn(1), s_league = account.Worn(2), s_defence = account.Worn(3),
            s_summon = account.Worn(4), s_conquest = account.Worn(5), s_competition = account.Worn(6),
            hero_info = new { best.id, rank = best.r, tech = best.t },
        };
    }

    /// <summary>Invented people come when their hours begin.</summary>
    static DateTime LastSeen(Call call, Account account)
    {
        if (call.World.People.Row(account.Id) is not { } person) return account.LastLogin;
        var here = TimeZoneInfo.ConvertTimeFromUtc(call.Now, call.Time.LocalTimeZone);
        var came = here.Date.AddHours(person.hours[0]);
        // If today's hour is still to come, yesterday's counts. With hours[0] = 20 and 9:30 local
        // time he came 13.5 hours ago; taken from call.Now, that gives a UTC time without
        // converting back.
        return call.Now - (here - (came <= here ? came : came.AddDays(-1)));
    }

    /// <summary>
    /// The same kind number has to go to Worn for the matching s_ field.
    /// </summary>
    static object Lineup(Account account, int kind)
    {
        var (line_up, formation, chain_attack) = account.Lineups[kind].InUse();
        return new { line_up, chain_attack, formation };
    }
}
