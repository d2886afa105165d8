using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Finds companies as they are now: what happens by itself, such as an invented captain's answer, has happened by the time somebody looks.</summary>
static class Companies
{
    static readonly TimeSpan thinking = TimeSpan.FromMinutes(15);

    public static IReadOnlyList<Company> All(Call call)
    {
        var shelf = call.Accounts.Companies;
        Begin(call, shelf);
        foreach (var company in shelf.All.ToArray()) Settle(call, company);
        return [.. shelf.All];
    }

    /// <summary>With whom somebody marches.</summary>
    public static Company? Of(Call call, long account) => All(call).FirstOrDefault(one => one.Find(account) != null);

    /// <summary>What his company has studied for him.</summary>
    public static StudyEffects Effects(Call call) => Of(call, call.Account.Id)?.Studies.Effects(call.World, call.Now) ?? new([], call.Now);

    /// <summary>At whose door he waits.</summary>
    public static Company? Awaited(Call call, long account) => All(call).FirstOrDefault(one => one.Waiting.Exists(guest => guest.Id == account));

    public static Company Mine(Call call) => Of(call, call.Account.Id) ?? throw new Refusal(ErrorCode.NoCompany);

    public static Account? Person(Call call, long id) =>
        id > 0 ? call.Accounts.Find(id) : call.World.People.Row(id) is { } person ? call.World.People.Of(person) : null;

    /// <summary>The invented ones are always there: one whose file was spoilt begins anew.</summary>
    static void Begin(Call call, Shelf<Company> shelf)
    {
        foreach (var row in call.World.People.Companies)
        {
            if (shelf.All.Any(one => one.Name == row.name)) continue;
            shelf.Add(new()
            {
                Name = row.name, Language = row.lang, Greeting = row.greeting, Notice = row.notice, IsOpen = row.visible, Founded = People.Opening,
                Members = [.. call.World.People.All.Where(one => one.clan == row.id)
                    .Select(one => new Member { Id = -one.id, Grade = (Grade)one.grade, Gifts = one.exp, Since = People.Opening })],
            });
        }
    }

    static void Settle(Call call, Company company)
    {
        if (company.Seen > call.Now) company.TurnBack(call.Now);
        company.Members.RemoveAll(one => IsGone(call, one));
        company.Waiting.RemoveAll(one => IsGone(call, one));
        if (company.Members.Count == 0)
        {
            call.Accounts.Companies.Remove(company);
            return;
        }
        if (!company.Members.Exists(one => one.Grade == Grade.Captain))
            company.Members.OrderByDescending(one => one.Grade).ThenBy(one => one.Since).First().Grade = Grade.Captain;
        if (call.World.People.Row(company.Captain.Id) is { } captain) Answer(call, company, captain);
        else if (company.Founded != People.Opening) ComeBy(call, company);
        if (company.Founded == People.Opening && company.Studies.Done.Count == 0)
            company.Studies.Done.AddRange(call.World.People.Companies.First(one => one.name == company.Name).research);
        var minute = call.Now.Date.AddMinutes((int)call.Now.TimeOfDay.TotalMinutes);
        if (company.Seen == minute) return; // Most requests ask for all companies: they need not change by each.
        company.Seen = minute;
        company.RollCall.Reach(call, company);
        company.Errand.Reach(call, company);
        company.Studies.Reach(call, company);
        company.Garden.Reach(call, company);
    }

    static bool IsGone(Call call, Member member) => member.Id > 0 && call.Accounts.Find(member.Id) == null;

    /// <summary>An invented captain says yes while he is awake, but not at once.</summary>
    static void Answer(Call call, Company company, People.Person captain)
    {
        foreach (var guest in company.Waiting.ToArray())
        {
            var said = guest.Since + thinking;
            while (!captain.Plays(TimeZoneInfo.ConvertTimeFromUtc(said, call.Time.LocalTimeZone).Hour)) said = said.Date.AddHours(said.Hour + 1);
            if (said <= call.Now && company.HasRoom) company.Admit(call, new() { Id = guest.Id, Since = said }, Person(call, guest.Id)!.Nickname);
        }
    }

    /// <summary>A player's company does not stay lonely: from its second day on somebody comes by each day.</summary>
    static void ComeBy(Call call, Company company)
    {
        for (int days = (int)(call.Now - company.Founded).TotalDays; company.DaysSeen < days; company.DaysSeen++)
        {
            var newcomer = call.World.People.All.Where(one => !company.SentOff.Contains(-one.id) && !IsTaken(call, -one.id))
                .OrderByDescending(one => one.lang == company.Language).FirstOrDefault();
            if (newcomer == null || !company.HasRoom) continue;
            Come(call, company, new() { Id = -newcomer.id, Since = company.Founded.AddDays(company.DaysSeen + 1) }, newcomer.nickname);
        }
    }

    /// <summary>In at once, or to the door.</summary>
    public static void Come(Call call, Company company, Member newcomer, string nickname)
    {
        if (company.IsOpen) company.Admit(call, newcomer, nickname);
        else company.Waiting.Add(newcomer);
    }

    static bool IsTaken(Call call, long id) => call.Accounts.Companies.All.Any(one => one.Find(id) != null || one.Waiting.Exists(guest => guest.Id == id));

    /// <summary>Between 2 and 12 letters; what joins the parts of a banner or begins a tag is none.</summary>
    public static void CheckName(Call call, string name)
    {
        int letters = new StringInfo(name).LengthInTextElements;
        if (letters is < 2 or > CompanyLimits.Name
            || name.Length > 48
            || !Signs.AreSeen(name)
            || name.Any(sign => char.IsWhiteSpace(sign) || char.IsControl(sign) || ";,<>{}".Contains(sign)))
            throw new Refusal(ErrorCode.BadCompanyName);
        if (All(call).Any(one => one.Name.Equals(name, StringComparison.OrdinalIgnoreCase))) throw new Refusal(ErrorCode.CompanyNameTaken);
    }

    [AddsTo("Login")]
    static object Membership(Call call)
    {
        var (mine, awaited) = (Of(call, call.Account.Id), Awaited(call, call.Account.Id));
        return new { clan_name = (mine ?? awaited)?.Name ?? "",
            clan_master_nickname = (mine ?? awaited) is { } one ? Person(call, one.Captain.Id)!.Nickname : "", clan_wait = awaited != null };
    }
}
