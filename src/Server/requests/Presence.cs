/*
 * Signs a session in, keeps the client's clock and daily data up to date, and takes push settings
 * and device logs. Login binds the session to an account and then runs ComeIn, which stamps the
 * visit, leaves any open battle and builds the login reply. The remaining requests work on their
 * own, and ClientLogWrite doesn't touch the account.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The login itself, and what keeps a session going.</summary>
[Answers("Game")]
static class Presence
{
    [Packed]
    public static object Login(Call call)
    {
        var said = call.Parameters<Ticket>();
        // Must come first: ComeIn finds the account through call.Session.Account.
        call.Sessions.SignIn(call.Session, said.otp, said.machine_id);
        var reply = ComeIn(call);
        // Any number not listed here falls back to "eng".
        call.Account.Language = call.Int("lang") switch { 0 => "kor", 2 => "spa", 3 => "chi", 7 => "jpn", _ => "eng" };
        return reply;
    }

    /// <summary>By whatever door. Where he has been since he was heard last, nobody knows.</summary>
    internal static object ComeIn(Call call)
    {
        call.Accounts.Get(call.Session.Account).LastLogin = call.Now;
        Battles.Leave(call);
        ColossalBattles.Come(call.Account, call.World, call.Now);
        return LoginReply.Of(call.Account);
    }

    public static object SessionCheck(Call call) => new { connect = call.Account.Id > 0 };

    public static object TimeUpdate(Call call)
    {
        var today = call.Account.Today;
        // The reply has four fixed places. If today has fewer missions, the rest are filled with 0
        // instead of failing.
        int Mission(int slot) => today.Missions.ElementAtOrDefault(slot);
        int Paid(int slot) => today.MissionsPaid.ElementAtOrDefault(slot);
        return new
        {
            sec_std = Day.Seconds(today.End),
            sec_sp = Day.Seconds(call.Account.PassEnd),
            t_h_id = today.Hero,
            t_h_price = call.World.Economy.today_hero.price,
            t_h_date = Day.Text(today.End),
            m_l_id_1 = Mission(0), m_l_id_2 = Mission(1), m_l_id_3 = Mission(2), m_l_id_4 = Mission(3),
            m_c_1 = Paid(0), m_c_2 = Paid(1), m_c_3 = Paid(2), m_c_4 = Paid(3),
            exp_info = call.Account.Wins,
        };
    }

    public static object PushChange(Call call)
    {
        var push = call.Account.Options.push;
        // Checked before the switch, so a bad value changes no setting.
        string wish = call.Text("agree") is "on" or "off" ? call.Text("agree") : throw new Refusal(ErrorCode.Unclear);
        switch (call.Text("kind"))
        {
            case "advertising": push.advertising = wish; break;
            case "notice": push.notice = wish; break;
            case "mission_complete": push.mission_complete = wish; break;
            // The kind called customer is kept in the field warisland; whoever renames one must
            // keep this pairing.
            case "customer": push.warisland = wish; break;
            default: throw new Refusal(ErrorCode.Unclear);
        }
        return push;
    }

    /// <summary>Faults on the player's device, also before he has signed in.</summary>
    public static object ClientLogWrite(Call call)
    {
        call.Report(call.Text("log", 100_000));
        return new { };
    }

    sealed record Ticket(string otp, string machine_id);
}
