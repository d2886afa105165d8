using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The invented players of content/world/people.json. Each can be had as an account, computed from his row and nowhere kept.</summary>
sealed class People(World world, People.Roll roll)
{
    const int Seasoned = 7;

    /// <summary>They were here before anybody else.</summary>
    internal static readonly DateTime Opening = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    public IReadOnlyList<Person> All => roll.people;

    public Tier TierOf(Person person) => roll.tiers[person.tier];

    public IReadOnlyList<Clan> Companies => roll.clans;

    /// <summary>By the number of his account.</summary>
    public Person? Row(long account) => Array.Find(roll.people, one => -one.id == account);

    public Account? Find(string nickname) =>
        Array.Find(roll.people, one => one.nickname.Equals(nickname, StringComparison.OrdinalIgnoreCase)) is { } person ? Of(person) : null;

    /// <summary>His number is below 0: no player has such a one.</summary>
    public Account Of(Person person)
    {
        var account = NewAccount.Of(person.nickname, "", Opening.AddDays(-person.exp / person.plays_a_day), world);
        (account.Id, account.Language, account.Banner, account.Exp) = (-person.id, person.lang, person.banner, person.exp);
        account.Heroes = [.. person.lineup.Select(hero => Hero(person, hero))];
        account.Lineups = NewAccount.Lineups(string.Join(',', person.lineup), string.Join(',', person.formation), string.Join(',', person.chain));
        var (told, challenge) = (TierOf(person).stage, TierOf(person).challenge);
        foreach (var progress in account.Stages.Where(one => one.id <= told))
        {
            progress.stage_now = world.Stages[progress.id].Pages + 1 + challenge;
            progress.s_f.AsSpan(0, challenge).Fill(1);
        }
        Record(account, person);
        return account;
    }

    /// <summary>A hero as he has raised and equipped him, also one who stays at home.</summary>
    public HeroInfo Hero(Person person, int id)
    {
        int place = Array.IndexOf(person.lineup, id);
        var hero = new HeroInfo { id = id, r = person.rank, t = person.tech, i = place < 0 ? Weapon(person, id) : person.items[place] };
        foreach (var (slot, mod) in Mods(person, id).Index()) Equipment.Put(hero, slot, (short)mod);
        return hero;
    }

    /// <summary>As good as those of his five.</summary>
    int Weapon(Person person, int hero)
    {
        var like = world.Items[person.items[0]];
        return world.Items.FirstOrDefault(one => (one.Value.Rank, one.Value.Grade) == (like.Rank, like.Grade) && world.ItemKinds[one.Value.Kind].Contains(hero),
            new(world.Heroes[hero].Item, like)).Key;
    }

    /// <summary>Whoever is that far gives each hero what suits him, but for one bookmark of his own choice.</summary>
    int[] Mods(Person person, int hero)
    {
        if (person.tier < Seasoned || !world.Recommended.TryGetValue(hero, out int[]? best) || best.Contains(person.mods[0])) return person.mods;
        int[] mods = [.. best];
        mods[person.id % mods.Length] = person.mods[0];
        return mods;
    }

    /// <summary>The bond grows with each tale won, and somebody who tells so many does the rest by the way.</summary>
    static void Record(Account account, Person person)
    {
        var (records, won) = (account.Records, person.exp);
        (records.TotalWorld, records.TotalWorldWin) = (won + won / 5, won);
        (records.TotalLeague, records.TotalLeagueWin, records.TotalLeagueKill) = (won, won / 2, won * 4);
        (records.TotalDefence, records.TotalDefenceRound) = (won / 10, person.defence_round);
        records.TotalConquest = records.TotalConquestWin = won / 15;
        account.School.LeagueBoxOpen = won / 20;
        account.Giants = Banners.Giants.ToDictionary(id => id, _ => Enumerable.Range(0, 5).Select(rank => won / (20 << rank)).ToArray());
    }

    /// <summary>By the names of the file. Whoever needs another entry adds it.</summary>
    public sealed record Roll(Tier[] tiers, Clan[] clans, Person[] people);

    /// <param name="stage">The last tale that is told.</param>
    /// <param name="challenge">How often all were told again.</param>
    /// <param name="points">What a good march at that level scores.</param>
    public sealed record Tier(int tier, int stage, int challenge, int points);

    public sealed record Clan(int id, string name, string lang, bool visible, string greeting, string notice, int[] research);

    /// <param name="chain">Who tells the three-part ending.</param>
    /// <param name="wp">His winning points at the end of a week.</param>
    /// <param name="hours">From when to when he plays, by the clock of the machine.</param>
    public sealed record Person(int id, string nickname, string lang, int clan, int grade, int banner, int tier, int exp, int wp, int defence_round,
        int[] lineup, int rank, int tech, int[] items, int[] mods, int[] formation, int[] chain, int[] hours, int plays_a_day, string voice, int lines_a_day)
    {
        /// <summary>In hours. The last one counts whole, and a night goes on after midnight.</summary>
        public int Length => (hours[1] - hours[0] + 24) % 24 + 1;

        public bool Plays(int hour) => (hour - hours[0] + 24) % 24 < Length;
    }
}
