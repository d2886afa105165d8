using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who of a company is there, and that something has happened in it.</summary>
[Hears(Circle.Company, first: nameof(Connect), Last = nameof(Gone))]
static class CompanyLine
{
    /// <summary>As the game numbers it: what is shown is no longer true, and there is nothing to read about it.</summary>
    const int Changed = 19;

    /// <summary>The same, and that somebody is no longer a mate: he is told.</summary>
    const int Dismissed = 18;

    public static object Connect(Call call)
    {
        var company = Companies.Mine(call);
        int hour = call.Time.GetLocalNow().Hour;
        var players = Listeners(call, company).ToHashSet();
        call.Lines.Tell(Circle.Company, nameof(Connect), new { nickname = call.Account.Nickname }, players.Except([call.Account.Id]));
        return new
        {
            c_w = company.Find(call.Account.Id)!.Grade < Grade.Mate ? 0 : company.Waiting.Count,
            c_h = CompanyTalk.Open(call, company),
            c_m_l = (string[])
            [
                .. players.Select(id => call.Accounts.Get(id).Nickname),
                .. company.Members.Select(one => call.World.People.Row(one.Id)).OfType<People.Person>().Where(one => one.Plays(hour))
                    .Select(one => one.nickname),
            ],
        };
    }

    /// <summary>Whoever looks at the company now looks again. Who has done it knows.</summary>
    /// <param name="former">Somebody who no longer belongs to it.</param>
    internal static void Renew(Call call, Company company, long former = 0) =>
        Send(call, call.Account.Nickname, About(Changed), Listeners(call, company).Append(former).Except([call.Account.Id]));

    internal static void Dismiss(Call call, Company company, string mate) =>
        Send(call, call.Account.Nickname, About(Dismissed, mate), Listeners(call, company).Except([call.Account.Id]));

    /// <summary>Everybody reads it in the talk, too. What is long over stands on the board alone.</summary>
    internal static void Tell(Call call, Company company, News news)
    {
        if (news.Time > call.Now - Saying.Lasts) Send(call, company.Name, About(news), Listeners(call, company));
    }

    internal static string About(News news) => About((int)news.Kind, news.First, news.Second);

    internal static void Send(Call call, string nickname, string about, IEnumerable<long> to) =>
        call.Lines.Tell(Circle.Company, "ClanEventChat", new { nickname, data = Convert.ToBase64String(Encoding.UTF8.GetBytes(about)) }, to);

    internal static IEnumerable<long> Listeners(Call call, Company company) => call.Lines.Listeners(Circle.Company).Where(id => company.Find(id) != null);

    static string About(int kind, string value1 = "", string value2 = "") => Wire.Write(new { kind = $"{kind}", value1, value2 });

    static void Gone(Call call)
    {
        if (Companies.Of(call, call.Account.Id) is { } company)
            call.Lines.Tell(Circle.Company, "ExitMember", new { nickname = call.Account.Nickname }, Listeners(call, company));
    }
}
