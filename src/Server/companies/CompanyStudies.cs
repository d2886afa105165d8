using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What a company has studied, what of it works, and what lies in the baskets for the rest.</summary>
sealed class CompanyStudies
{
    /// <summary>An invented member brings a plain piece for so many battles.</summary>
    const int BattlesForPiece = 10;

    /// <summary>What a piece counts, by its rank.</summary>
    static readonly int[] worths = [1, 3, 10, 30];

    /// <summary>All that were ever begun.</summary>
    public List<int> Done { get; set; } = [];

    /// <summary>Those with an end, as long as it is to come.</summary>
    public List<Timed> Working { get; set; } = [];

    /// <summary>By study: three bookmarks, then two weapons.</summary>
    public Dictionary<int, int[]> Baskets { get; set; } = [];

    /// <summary>To which a player has given last: the invented members follow him.</summary>
    public int Wanted { get; set; }

    /// <summary>Up to here it is counted what they bring.</summary>
    public DateTime Until { get; set; }

    public IEnumerable<int> Lasting(World world) => Done.Where(id => world.CompanyStudies[id].Grade == 0);

    /// <summary>As the game reads them.</summary>
    public ClanActiveBuff[] Active => [.. Working.OrderBy(one => one.Ends)
        .Select(one => new ClanActiveBuff { id = one.Id, e_t = $"{new DateTimeOffset(one.Ends, TimeSpan.Zero).ToUnixTimeSeconds()}" })];

    public StudyEffects Effects(World world, DateTime now) =>
        new([.. Lasting(world).Select(id => world.CompanyStudies[id].Effect(DateTime.MaxValue)),
            .. Working.Select(one => world.CompanyStudies[one.Id].Effect(one.Ends))],
            now);

    public int[] Basket(int study) => Baskets.GetValueOrDefault(study) ?? new int[CompanyStudy.Bookmarks + CompanyStudy.Weapons];

    /// <summary>Whatever was studied once for good needs nothing more.</summary>
    public bool Collects(CompanyStudy study) => study.IsOpen(Done) && !(study.Grade == 0 && Done.Contains(study.Id));

    /// <summary>Puts pieces into a basket, no more than it lacks.</summary>
    /// <returns>How many of them.</returns>
    public int Give(Call call, Company company, Member giver, CompanyStudy study, int place, int pieces, DateTime time)
    {
        int[] basket = Baskets[study.Id] = Basket(study.Id);
        int taken = Math.Min(pieces, study.Missing(place, basket));
        basket[place] += taken;
        giver.Gifts += taken * Worth(call.World, study, place);
        if (taken > 0 && study.IsWhole(basket)) company.Tell(call, time, News.Of.StudyReady, $"{study.Id}");
        return taken;
    }

    /// <exception cref="Refusal">Something is missing, or the desk is full of what has just begun.</exception>
    public void Begin(Call call, Company company, CompanyStudy study, DateTime time)
    {
        if (!Collects(study)) throw new Refusal(Done.Contains(study.Id) ? ErrorCode.Taken : ErrorCode.Locked);
        if (!study.IsWhole(Basket(study.Id))) throw new Refusal(ErrorCode.Missing);
        var desk = Desk(call.World, study, time);
        if (!desk.IsAllowed) throw new Refusal(ErrorCode.TooFast);
        Working.RemoveAll(one => one.Id == desk.About?.Id);
        Baskets.Remove(study.Id);
        if (study.Grade > 0) Working.Add(new(study.Id, time, time + study.Lasts));
        if (!Done.Contains(study.Id)) Done.Add(study.Id);
        company.Tell(call, time, News.Of.StudyBegun, $"{study.Id}");
    }

    /// <summary>Lets time pass: gifts come, whoever may begins what is ready, and what is over ends.</summary>
    public void Reach(Call call, Company company)
    {
        while (Until < call.Now && call.World.CompanyStudies.TryGetValue(Wanted, out var study) && Collects(study))
        {
            var midnight = Until.Date.AddDays(1);
            var next = midnight < call.Now ? midnight : call.Now;
            foreach (var member in company.Members)
                if (call.World.People.Row(member.Id) is { } person) Bring(call, company, member, study, person.plays_a_day * (next - Until).TotalDays, next);
            Until = next;
            End(call, company, next);
            if (IsLed(company) && study.IsWhole(Basket(study.Id)) && Desk(call.World, study, next).Answer == StudyDesk.Answer.Free)
                Begin(call, company, study, next);
        }
        End(call, company, call.Now);
    }

    /// <summary>Invented staff do not wait for a player.</summary>
    static bool IsLed(Company company) => company.Members.Exists(one => one.Id < 0 && one.Grade >= Grade.Mate);

    void Bring(Call call, Company company, Member member, CompanyStudy study, double battles, DateTime time)
    {
        member.Battles += battles;
        for (int place = 0; place < study.Needs.Length; place++)
        {
            int price = BattlesForPiece * Worth(call.World, study, place);
            while (study.Missing(place, Basket(study.Id)) > 0 && member.Battles >= price)
            {
                member.Battles -= price;
                Give(call, company, member, study, place, 1, time);
            }
        }
        if (study.IsWhole(Basket(study.Id))) member.Battles = 0;
    }

    void End(Call call, Company company, DateTime now)
    {
        foreach (var over in Working.Where(one => one.Ends <= now).ToArray())
        {
            Working.Remove(over);
            company.Tell(call, over.Ends, News.Of.StudyOver, $"{over.Id}");
        }
    }

    StudyDesk.Verdict Desk(World world, CompanyStudy study, DateTime now) =>
        StudyDesk.Judge([.. Working.Select(one => new StudyDesk.Study(one.Id, world.CompanyStudies[one.Id].Grade, one.Begun))], study.Id, study.Grade, now);

    static int Worth(World world, CompanyStudy study, int place) => study.Needs[place].Id is 0
        ? 0
        : worths[place < CompanyStudy.Bookmarks ? world.ModRanks[study.Needs[place].Id] : world.Items[study.Needs[place].Id].Rank];

    public sealed record Timed(int Id, DateTime Begun, DateTime Ends);
}
