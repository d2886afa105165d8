using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests for the login and for keeping a session alive.</summary>
static class SessionRequests
{
    public static object Login(RequestContext context)
    {
        var credentials = context.Parameters<LoginCredentials>();
        context.Sessions.SignIn(context.Session, credentials.otp, credentials.machine_id);
        return CompleteLogin(context);
    }

    /// <summary>Completes any kind of login. An open League or Tombstone battle is counted as lost.</summary>
    internal static object CompleteLogin(RequestContext context)
    {
        context.Accounts.Get(context.Session.Account).LastLogin = context.Now;
        // The game sends the number of its language.
        context.Account.Language = context.Int("lang") switch
        {
            0 => "kor",
            2 => "spa",
            3 => "chi",
            7 => "jpn",
            _ => "eng",
        };
        BattleLifecycle.TakeBackUnseen(context);
        BattleLifecycle.GiveUpDuel(context);
        BattleLifecycle.ForgetReply(context.Account);
        SummonRequests.ReplaceSleepingMonster(context.Account, context.Content, context.Now);
        return LoginReply.Of(context.Account);
    }

    public static object SessionCheck(RequestContext context) => new { connect = context.Account.Id > 0 };

    public static object TimeUpdate(RequestContext context)
    {
        var today = context.Account.Today;
        int[] missions = FourOf(today.Missions), paid = FourOf(today.MissionsPaid);
        // An earlier request or message may have begun the day. The game resets some values when it hears of a new day.
        context.TellAll(withTotals: false);
        return new
        {
            sec_std = MessageTime.ToSeconds(today.End),
            sec_sp = MessageTime.ToSeconds(context.Account.PassEnd),
            t_h_id = today.Hero,
            t_h_price = context.Content.Economy.today_hero.price,
            t_h_date = MessageTime.Write(today.End),
            m_l_id_1 = missions[0], m_l_id_2 = missions[1], m_l_id_3 = missions[2], m_l_id_4 = missions[3],
            m_c_1 = paid[0], m_c_2 = paid[1], m_c_3 = paid[2], m_c_4 = paid[3],
            l_try = context.Account.League.Tries,
        };

        // The reply has four slots for missions. Zeros stand for missing ones.
        static int[] FourOf(int[] slots) => [.. slots.Concat(new int[4]).Take(4)];
    }

    public static object PushChange(RequestContext context)
    {
        var push = context.Account.Options.push;
        string wish = context.Text("agree") is "on" or "off"
            ? context.Text("agree")
            : throw new RequestRefusedException(ErrorCode.Unclear);
        switch (context.Text("kind"))
        {
            case "advertising": push.advertising = wish; break;
            case "notice": push.notice = wish; break;
            case "mission_complete": push.mission_complete = wish; break;
            case "customer": push.warisland = wish; break;
            default: throw new RequestRefusedException(ErrorCode.Unclear);
        }
        return push;
    }

    /// <summary>
    /// Writes an error report from a game to the server's log. Only signed-in players can send one, so that strangers
    /// can't fill the log.
    /// </summary>
    public static object ClientLogWrite(RequestContext context)
    {
        context.Sessions.CheckPlays(context.Session);
        context.Report($"reports an error: {context.Text("log", 100_000)}");
        return new { };
    }

    sealed record LoginCredentials(string otp, string machine_id);
}
