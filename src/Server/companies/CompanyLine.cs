using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who of a company is there, and that something has changed in it.</summary>
[Hears(Circle.Company, first: nameof(Connect), Last = nameof(Gone))]
static class CompanyLine
{
    /// <summary>As the game numbers it: the list of members is no longer true, and there is nothing to read about it.</summary>
    const string Changed = "19";

    public static object Connect(Call call)
    {
        var company = Companies.Mine(call);
        int hour = call.Time.GetLocalNow().Hour;
        var players = Listeners(call, company).ToHashSet();
        call.Lines.Tell(Circle.Company, nameof(Connect), new { nickname = call.Account.Nickname }, players.Except([call.Account.Id]));
        return new
        {
            c_w = company.Find(call.Account.Id)!.Grade < Grade.Mate ? 0 : company.Waiting.Count,
            c_m_l = (string[])
            [
                .. players.Select(id => call.Accounts.Get(id).Nickname),
                .. company.Members.Select(one => call.World.People.Row(one.Id)).OfType<People.Person>().Where(one => one.Plays(hour)).Select(one => one.nickname),
            ],
        };
    }

    /// <summary>Whoever looks at the company now looks again. Who has done it knows.</summary>
    /// <param name="former">Somebody who no longer belongs to it.</param>
    internal static void Renew(Call call, Company company, long former = 0)
    {
        string data = Convert.ToBase64String(Encoding.UTF8.GetBytes(Wire.Write(new { kind = Changed, value1 = "", value2 = "" })));
        call.Lines.Tell(Circle.Company, "ClanEventChat", new { nickname = call.Account.Nickname, data }, Listeners(call, company).Append(former).Except([call.Account.Id]));
    }

    static void Gone(Call call)
    {
        if (Companies.Of(call, call.Account.Id) is { } company) call.Lines.Tell(Circle.Company, "ExitMember", new { nickname = call.Account.Nickname }, Listeners(call, company));
    }

    static IEnumerable<long> Listeners(Call call, Company company) => call.Lines.Listeners(Circle.Company).Where(id => company.Find(id) != null);
}
