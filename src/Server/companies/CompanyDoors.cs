/*
 * Lets a player look through the companies, found one, ask to join, leave or dissolve it. The
 * handlers find companies through Companies, which first brings them all up to date, then check
 * the caller's right, change the Company object and answer with the fields of the game. CheckFree
 * stands before founding and joining; it reads the LeftCompany time that leaving and dissolving
 * set. Changes to an existing company end with CompanyLine.Renew, so that members who are
 * listening look again.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>How one finds a company, and how one gets in and out.</summary>
[Answers("Game")]
static class CompanyDoors
{
    const int Page = 10;

    /// <summary>
    /// How long CheckFree keeps somebody out after LeftCompany: who left at 10:00 is refused until
    /// 10:00 the next day, and let in from that moment on.
    /// </summary>
    static readonly TimeSpan pause = TimeSpan.FromDays(1);

    /// <summary>Those who speak the player's language come first.</summary>
    public static object ClanList(Call call)
    {
        int last = call.Int("num");
        var all = Companies.All(call).OrderByDescending(one => one.Language == call.Account.Language).ThenBy(one => one.Id).ToList();
        // The page begins behind the company whose ID is in num: if that one stands at index 9,
        // from is 10 and the eleventh to twentieth follow. An ID that is not found gives -1 + 1 =
        // 0, and with last != 0 that means an empty list, not the first page again.
        int from = last == 0 ? 0 : all.FindIndex(one => one.Id == last) + 1;
        var mine = Companies.Of(call, call.Account.Id) ?? Companies.Awaited(call, call.Account.Id);
        return new
        {
            my_clan = mine == null ? null : Card(call, mine),
            list = last != 0 && from == 0 ? [] : all.Skip(from).Take(Page).Select(one => Card(call, one)),
        };
    }

    public static object ClanCreate(Call call)
    {
        CheckFree(call);
        string name = call.Text("name");
        // Name first, gold second: a refused name costs nothing.
        Companies.CheckName(call, name);
        call.Account.Pay(gold: CompanyLimits.Price);
        var company = new Company
        {
            Name = name, Language = call.Account.Language, IsOpen = call.Flag("visible"), Founded = call.Now,
            Members = [new() { Id = call.Account.Id, Grade = Grade.Captain, Since = call.Now }]
        };
        call.Accounts.Companies.Add(company);
        return call.WithTotals(new { name, visible = company.IsOpen, create_date = Day.Text(call.Now) });
    }

    public static object ClanJoin(Call call)
    {
        CheckFree(call);
        int wanted = call.Int("seq");
        var company = Companies.All(call).FirstOrDefault(one => one.Id == wanted) ?? throw new Refusal(ErrorCode.NotThere);
        if (!company.HasRoom) throw new Refusal(ErrorCode.CompanyFull);
        // If he has to wait, Since is also when an invented captain begins to think: who knocks at
        // 12:00 gets in at 12:15 at the earliest.
        Companies.Come(call, company, new() { Id = call.Account.Id, Since = call.Now }, call.Account.Nickname);
        CompanyLine.Renew(call, company);
        return new { name = company.Name, visible = company.IsOpen, join_time = Day.Text(call.Now) };
    }

    public static object ClanJoinCancel(Call call)
    {
        var company = Companies.Awaited(call, call.Account.Id) ?? throw new Refusal(ErrorCode.NoCompany);
        company.Waiting.RemoveAll(one => one.Id == call.Account.Id);
        CompanyLine.Renew(call, company);
        return new { join_cancel_time = Day.Text(call.Now) };
    }

    public static object ClanSecession(Call call)
    {
        var company = Companies.Mine(call);
        if (company.Captain.Id == call.Account.Id) throw new Refusal(ErrorCode.CaptainStays);
        // Taken out before Tell, which reaches present members only: he gets no news of his own
        // leaving.
        company.Members.RemoveAll(one => one.Id == call.Account.Id);
        company.Tell(call, call.Now, News.Of.Left, call.Account.Nickname);
        call.Account.LeftCompany = call.Now;
        CompanyLine.Renew(call, company);
        return new { };
    }

    public static object ClanDeconstruction(Call call)
    {
        var company = Companies.Mine(call);
        if (company.Captain.Id != call.Account.Id) throw new Refusal(ErrorCode.NotYourOffice);
        call.Accounts.Companies.Remove(company);
        call.Account.LeftCompany = call.Now;
        // Renew still finds its listeners, as the removed company object keeps its member list.
        CompanyLine.Renew(call, company);
        return new { deconstruction_time = Day.Text(call.Now) };
    }

    public static object ClanChangeMsg(Call call)
    {
        var company = Companies.Mine(call);
        if (company.Find(call.Account.Id)!.Grade < Grade.Mate) throw new Refusal(ErrorCode.NotYourOffice);
        company.Greeting = Signs.Seen(call.Text("msg", CompanyLimits.Greeting));
        CompanyLine.Renew(call, company);
        return new { msg = company.Greeting };
    }

    static void CheckFree(Call call)
    {
        if (Companies.Of(call, call.Account.Id) != null || Companies.Awaited(call, call.Account.Id) != null) throw new Refusal(ErrorCode.HasCompany);
        if (call.Now < call.Account.LeftCompany + pause) throw new Refusal(ErrorCode.JustLeft);
    }

    static object Card(Call call, Company company) => new
    {
        seq = company.Id,
        name = company.Name,
        master_nickname = Companies.Person(call, company.Captain.Id)!.Nickname,
        msg = company.Greeting,
        user_count = company.Members.Count,
        visible = company.IsOpen,
        wait = company.Waiting.Exists(one => one.Id == call.Account.Id),
        p_b_l = company.Studies.Lasting(call.World),
        a_b_l = company.Studies.Active,
    };
}
