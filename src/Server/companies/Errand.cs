namespace Fablemarch.Server;

/// <summary>What a company does together: so many battles of one kind. A finished one pays everybody and makes room for the next at midnight.</summary>
sealed class Errand
{
    const int FirstLong = 5;

    /// <summary>Of what invented people fight: tales, the Green, the bridge, colossals.</summary>
    static readonly double[] shares = [0.6, 0.2, 0.08, 0.08];

    public int Number { get; set; } = 1;

    /// <summary>Battles. Invented people are told to have fought a part of one.</summary>
    public double Done { get; set; }

    /// <summary>Up to here their battles are counted.</summary>
    public DateTime Until { get; set; }

    /// <summary>Players who have fetched their yarn.</summary>
    public List<long> Paid { get; set; } = [];

    public int Pay(World world) => Number < FirstLong ? world.Economy.company.errand : world.Economy.company.long_errand;

    public bool IsDone(World world) => Done >= Goal(world).Count;

    public static void Count(Call call, Fought one)
    {
        if (one.End != End.Left && Companies.Of(call, call.Account.Id) is { Errand: var errand } company && (int)one.Kind == errand.Goal(call.World).Kind)
            errand.Add(call, company, 1, call.Now);
    }

    public void Reach(Call call, Company company)
    {
        if (Until < company.Founded) Until = company.Founded;
        while (Until < call.Now)
        {
            var midnight = Until.Date.AddDays(1);
            var next = midnight < call.Now ? midnight : call.Now;
            double battles = company.Members.Sum(one => call.World.People.Row(one.Id)?.plays_a_day ?? 0) * (next - Until).TotalDays;
            Add(call, company, battles * shares[Goal(call.World).Kind], next);
            Until = next;
            if (next == midnight && IsDone(call.World)) Turn(call, company);
        }
    }

    /// <summary>The kind of battle, from 0, and how many.</summary>
    (int Kind, int Count) Goal(World world)
    {
        var row = world.Goals.clan_missions[Number - 1];
        int[] counts = [row.total_world, row.total_league, row.total_defence, row.total_summon];
        int kind = Array.FindIndex(counts, count => count > 0);
        return (kind, counts[kind]);
    }

    void Add(Call call, Company company, double battles, DateTime time)
    {
        if (IsDone(call.World)) return;
        Done += battles;
        if (IsDone(call.World)) company.Tell(call, time, News.Of.ErrandDone, $"{Number}");
    }

    void Turn(Call call, Company company)
    {
        foreach (var member in company.Members)
            if (member.Id > 0 && !Paid.Contains(member.Id) && Until > company.Lived)
                call.Accounts.Get(member.Id).Write(new(Origin.Place.ClanMission, $"{Number}"), call.Now).ball_super = Pay(call.World);
        Number = Number % call.World.Goals.clan_missions.Length + 1;
        Done = 0;
        Paid.Clear();
        company.Tell(call, Until, News.Of.NewErrand, $"{Number}");
    }
}
