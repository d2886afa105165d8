/*
 * Shows a member his own company, takes his answer at the roll-call and pays him for what the
 * company has done together. The handlers start from Companies.Mine, directly or through
 * CompanyMembers.Captained, so a player without a company is refused. RollCall and Errand hold
 * progress shared by the company, and each has a Paid list that keeps a member from collecting
 * twice. The board joins the stored News with deeds that are worked out afresh for each request.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The roll-call and the board of one's own company.</summary>
[Answers("Game")]
static class CompanyHall
{
    const int MateAfter = 10;

    public static object ClanInfo(Call call)
    {
        var company = Companies.Mine(call);
        var roll = company.RollCall;
        return new
        {
            my_clan = new
            {
                seq = company.Id, name = company.Name, master_nickname = Companies.Person(call, company.Captain.Id)!.Nickname,
                user_count = company.Members.Count, visible = company.IsOpen,
                u_a_c = roll.Today.Contains(call.Account.Id), a_c = roll.Answers, a_c_r = roll.Paid.Contains(call.Account.Id),
                p_b_l = company.Studies.Lasting(call.World), a_b_l = company.Studies.Active, r_c_l = company.Studies.Done,
                mission_id = company.Errand.Number, mission_count = (int)company.Errand.Done, m_r = company.Errand.Paid.Contains(call.Account.Id),
            },
            user_list = company.Members.Select(one => Guest(Companies.Person(call, one.Id)!, one)),
        };
    }

    public static object ClanFriendlyBattleHistoryList(Call call) =>
        new { list = Companies.Mine(call).Garden.Matches.Select(one =>
            new { a_n = one.Asks, d_n = one.Asked, r = one.IsWon ? "W" : "L", t = Day.Text(one.Time) }) };

    /// <summary>With the five that one may play against.</summary>
    static object Guest(Account account, Member member)
    {
        var (l_friendly, l_formation, l_chain_attack) = account.Lineups[LineupKind.Friendly].InUse();
        return new
        {
            nickname = account.Nickname, clan_grade = (int)member.Grade, clan_contribution = member.Contribution,
            l_friendly, l_formation, l_chain_attack, s_friendly = account.Worn(LineupKind.Friendly),
        };
    }

    /// <summary>Whoever has answered ten times in a company of invented people has become one of its mates.</summary>
    public static object ClanAttendance(Call call)
    {
        var company = Companies.Mine(call);
        if (company.RollCall.Today.Contains(call.Account.Id)) throw new Refusal(ErrorCode.Taken);
        var me = company.Find(call.Account.Id)!;
        company.RollCall.Today.Add(me.Id);
        company.RollCall.Answer(call, company, me, call.Now);
        // Stands after RollCall.Answer, so that an answer counted there can already bring the
        // grade. Under a captain who is a player nothing happens here: he appoints mates through
        // ClanAppointment.
        if (me.Answers >= MateAfter && me.Grade == Grade.Member && company.Captain.Id < 0) me.Grade = Grade.Mate;
        CompanyLine.Renew(call, company);
        return new { };
    }

    public static object ClanAttendanceReward(Call call)
    {
        var roll = Companies.Mine(call).RollCall;
        // The count of the whole company decides; whether the caller himself has answered is not
        // asked.
        if (roll.Answers < CompanyLimits.RollCall) throw new Refusal(ErrorCode.Missing);
        if (roll.Paid.Contains(call.Account.Id)) throw new Refusal(ErrorCode.Taken);
        roll.Paid.Add(call.Account.Id);
        int r_gold = call.World.Economy.company.roll_call;
        call.Account.Gold += r_gold;
        return call.WithTotals(new { r_gold });
    }

    public static object ClanMissionReward(Call call)
    {
        var errand = Companies.Mine(call).Errand;
        if (!errand.IsDone(call.World)) throw new Refusal(ErrorCode.Missing);
        if (errand.Paid.Contains(call.Account.Id)) throw new Refusal(ErrorCode.Taken);
        errand.Paid.Add(call.Account.Id);
        int r_ball_super = errand.Pay(call.World);
        call.Account.BallSuper += r_ball_super;
        return call.WithTotals(new { r_ball_super });
    }

    public static object ClanHistoryList(Call call)
    {
        var company = Companies.Mine(call);
        return new { notice = company.Notice,
            list = company.News.Concat(Deeds(call, company)).OrderBy(one => one.Time).TakeLast(News.Most)
                .Select(one => new { kind = (int)one.Kind, v1 = one.First, v2 = one.Second, t = Day.Text(one.Time) }) };
    }

    /// <summary>One invented member a day has done something worth telling.</summary>
    static IEnumerable<News> Deeds(Call call, Company company)
    {
        People.Person[] all = [.. company.Members.Select(one => call.World.People.Row(one.Id)).OfType<People.Person>()];
        // Players have no row and were dropped above. If nobody is left, % all.Length below would
        // divide by zero.
        if (all.Length == 0) yield break;
        for (int ago = 6; ago >= 0; ago--)
        {
            // Seven days, the oldest first: 20 days after the opening, day runs from 14 to 20.
            // Soon after the opening it starts below 0, and those days are skipped.
            int day = (call.Now - People.Opening).Days - ago;
            if (day < 0) continue;
            // Day and company ID choose, so repeated requests name the same person while the
            // members stay the same: company 4 with five invented members takes index (20 + 4) % 5
            // = 4 on day 20 and index 0 on day 21.
            var who = all[(int)((day + company.Id) % all.Length)];
            // The hour is local; taking off the offset makes it UTC, like call.Now: 18 at +2
            // becomes 16.
            var time = People.Opening.AddDays(day).AddHours(who.hours[0]) - call.Time.LocalTimeZone.GetUtcOffset(call.Now);
            // Leaves out what is still to come today and what lies before his joining. Invented
            // members carry the negative of their row's id, hence the minus.
            if (time < call.Now && time > company.Find(-who.id)!.Since) yield return new(time, day % 2 == 0 ? News.Of.Bridge : News.Of.Colossal, who.nickname);
        }
    }

    public static object ClanChangeNotice(Call call)
    {
        // For the captain alone, while ClanChangeMsg lets mates change the greeting, too.
        var company = CompanyMembers.Captained(call);
        company.Notice = Signs.Seen(call.Text("notice", CompanyLimits.Notice));
        CompanyLine.Renew(call, company);
        return new { notice = company.Notice };
    }
}
