using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests of the clan's main page: attendance, mission, news and notice.</summary>
static class ClanMainRequests
{
    /// <summary>Maximum number of players who can be in a clan one after the other and get a day's reward.</summary>
    const int MostPlayersADay = 10 * ClanLimits.MostMembers;

    const int AnswersForMate = 10; // A clan led by a bot promotes a member after this number of roll calls.

    public static object ClanInfo(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        var attendance = clan.Attendance;
        var mission = clan.Mission;
        long id = context.Account.Id;
        var my_clan = new
        {
            seq = clan.Id, name = clan.Name, master_nickname = Clans.NicknameOf(context, clan.Captain.Id),
            user_count = clan.Members.Count, visible = clan.IsOpen,
            u_a_c = attendance.Today.Contains(id), a_c = attendance.Answers, a_c_r = attendance.Paid.Contains(id),
            p_b_l = clan.Research.GetPermanent(context.Content), a_b_l = clan.Research.Active,
            r_c_l = clan.Research.Done,
            c_w = clan.CountApplicantsFor(id),
            mission_id = mission.Number, mission_count = (int)mission.Done, m_r = mission.Paid.Contains(id),
        };
        var user_list = clan.Members.Select(member => DescribeMember(Clans.FindAccount(context, member.Id)!, member));
        return new { my_clan, user_list };
    }

    public static object ClanFriendlyBattleHistoryList(RequestContext context) =>
        new
        {
            list = Clans.OwnClan(context).FriendlyMatches.Matches.Select(match => new
            {
                a_n = match.Asks, d_n = match.Asked, r = match.IsWon ? "W" : "L", t = MessageTime.Write(match.Time),
            }),
        };

    /// <summary>A member with the lineup for friendly matches, in the format of the protocol.</summary>
    static object DescribeMember(Account account, Member member)
    {
        var (l_friendly, l_formation, l_chain_attack) = account.Lineups[LineupKind.Friendly].GetActiveLineup();
        return new
        {
            nickname = account.Nickname, clan_grade = (int)member.Grade, clan_contribution = member.Contribution,
            l_friendly, l_formation, l_chain_attack, s_friendly = account.GetLineupSkins(LineupKind.Friendly),
        };
    }

    /// <summary>
    /// Records the player's attendance of today. In a clan whose captain is a bot, players become mates after ten
    /// attendances.
    /// </summary>
    public static object ClanAttendance(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        CheckNotDone(context, clan.Attendance.Today);
        var me = clan.Find(context.Account.Id)!;
        clan.Attendance.Today.Add(me.Id);
        clan.Attendance.CountCheckIn(context, clan, me, context.Now);
        if (me.Answers >= AnswersForMate && me.Grade == Grade.Member && clan.Captain.Id < 0) me.Grade = Grade.Mate;
        ClanChannel.NotifyChanged(context, clan);
        return new { };
    }

    public static object ClanAttendanceReward(RequestContext context)
    {
        var roll = Clans.OwnClan(context).Attendance;
        if (roll.Answers < ClanLimits.AttendancePage) throw new RequestRefusedException(ErrorCode.Missing);
        CheckNotDone(context, roll.Paid);
        roll.Paid.Add(context.Account.Id);
        int r_gold = context.Content.Economy.company.roll_call;
        context.Account.Earn(r_gold);
        return context.WithTotals(new { r_gold });
    }

    public static object ClanMissionReward(RequestContext context)
    {
        var mission = Clans.OwnClan(context).Mission;
        if (!mission.IsDone(context.Content)) throw new RequestRefusedException(ErrorCode.Missing);
        CheckNotDone(context, mission.Paid);
        mission.Paid.Add(context.Account.Id);
        int r_ball_super = mission.GetPayment(context.Content);
        context.Account.Earn(ballSuper: r_ball_super);
        return context.WithTotals(new { r_ball_super });
    }

    /// <summary>Refuses a request that a player can send once a day, or once for each mission.</summary>
    /// <param name="players">Account IDs of those who have sent it, also of players who have left since.</param>
    /// <exception cref="RequestRefusedException">The player has sent it already, or far more players than a clan
    /// has.</exception>
    static void CheckNotDone(RequestContext context, List<long> players)
    {
        if (players.Contains(context.Account.Id)) throw new RequestRefusedException(ErrorCode.Taken);
        if (players.Count == MostPlayersADay) throw new RequestRefusedException(ErrorCode.ClanFull);
    }

    public static object ClanHistoryList(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        var latest = clan.News.Concat(CreateBotNews(context, clan)).OrderBy(news => news.Time)
            .TakeLast(ClanNews.MostEntries);
        var list = latest.Select(news => new
        {
            kind = (int)news.Kind, v1 = news.First, v2 = news.Second, t = MessageTime.Write(news.Time),
        });
        return new { notice = clan.Notice, list };
    }

    /// <summary>
    /// Generated news about successes of the clan's bots, at most one for each of the last seven days.
    /// </summary>
    static IEnumerable<ClanNews> CreateBotNews(RequestContext context, Clan clan)
    {
        const int Prime = 7907; // Similar seeds would choose the same bot on several days.
        Bots.Bot[] all = [.. clan.GetBots(context.Content)];
        for (int ago = 6; ago >= 0; ago--)
        {
            int day = (context.Now - Bots.Opening).Days - ago;
            if (day < 0) continue;
            // The choice depends only on who was there on that day, so that the news stays the same when members join
            // or leave later.
            var members = all.Where(bot => clan.Find(-bot.id)!.Since <= Bots.Opening.AddDays(day));
            if (members.MinBy(bot => new Random(BotChat.HashCode(day * Prime, bot.id)).Next()) is not { } who) continue;
            var time = Bots.Opening.AddDays(day).AddHours(who.hours[0])
                - context.Time.LocalTimeZone.GetUtcOffset(context.Now);
            if (time < context.Now)
                yield return new(time, day % 2 == 0 ? ClanNewsKind.Defence : ClanNewsKind.Summon,
                    who.nickname);
        }
    }

    public static object ClanChangeNotice(RequestContext context)
    {
        var clan = ClanLeaderRequests.GetLedClan(context);
        clan.Notice =
            context.Content.PlayerTexts.Clean(context.Text("notice", ClanLimits.LongestNotice), hasLines: true);
        ClanChannel.NotifyChanged(context, clan);
        return new { notice = clan.Notice };
    }
}
