using System.Globalization;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>How and when a random player begins.</summary>
/// <param name="Seed">Decides the other values, the player's steps and the server's random numbers.</param>
/// <param name="HasFriends">Whether he meets other players, see <see cref="PlayerFriends"/>.</param>
sealed record PlayerStart(int Seed, PlayerKind Kind, DateTime Time, bool HasFriends)
{
    const string WithFriends = ", with friends";

    static readonly Lang.Language[] languages =
        [Lang.Language.jpn, Lang.Language.spa, Lang.Language.kor, Lang.Language.chi];

    /// <summary>A Sunday.</summary>
    static readonly DateTime sunday = new(2026, 5, 10, 0, 0, 0, DateTimeKind.Utc);

    /// <summary>Weeks after which the events begin again.</summary>
    const int Weeks = 8;

    /// <summary>Gold that players have spent during the event that gives points for it.</summary>
    const int SpentGold = 100_000;

    /// <summary>Points of the last week, for which a reward is waiting.</summary>
    const int LeadingPoints = 200_000;

    /// <summary>Hour at which the league's seasons, and the weeks of rankings, end on Mondays.</summary>
    const int SeasonHour = 1;

    /// <summary>
    /// Days whose midnight isn't that of a Sunday: an ordinary one, and the ends of a month and of a year.
    /// </summary>
    static readonly DateTime[] others = [sunday.AddDays(-4), sunday.AddDays(51), sunday.AddDays(235)];

    /// <param name="hasFriends">
    /// Whether the player meets friends. The account has then ended the tutorial, which doesn't allow it.
    /// </param>
    public static PlayerStart From(int seed, bool hasFriends)
    {
        var dice = new Random(seed);
        var kinds = Enum.GetValues<PlayerKind>();
        var day = dice.Next(3) == 0 ? others[dice.Next(others.Length)] : sunday.AddDays(7 * dice.Next(Weeks));
        var kind = kinds[seed % kinds.Length];
        if (hasFriends && kind == PlayerKind.Beginner) kind = PlayerKind.New;
        var end = day.AddDays(1).AddHours(dice.Next(4) == 0 ? SeasonHour : 0);
        return new(seed, kind, end.AddSeconds(-dice.Next(20, 500)), hasFriends);
    }

    /// <summary>Reads the seed from the first line of a report, such as "seed 7: Poor, Sun 10 May 23:58:47".</summary>
    /// <summary>Language of the game. Half of all players read English.</summary>
    public Lang.Language Language => Seed / 2 % 2 == 0 ? Lang.Language.eng : languages[Seed / 4 % languages.Length];

    public static PlayerStart Parse(string text) =>
        From(int.Parse(text.Split(' ', ':')[1], CultureInfo.InvariantCulture),
            text.Contains(WithFriends, StringComparison.Ordinal));

    /// <summary>Gives a new account what this player owns.</summary>
    public void Prepare(AccountStore store, Account account)
    {
        if (Kind is PlayerKind.Beginner or PlayerKind.New) return;
        var (missions, paid) = (account.Today.Missions, account.Today.MissionsPaid);
        InventoryBed.FillInventory(account);
        (account.Today.Missions, account.Today.MissionsPaid) = (missions, paid);
        var dice = new Random(Seed);
        foreach (var hero in account.Heroes.Skip(1))
            // The next level of these isn't certain.
            (hero.r, hero.t) = dice.Next(2) == 0
                ? (dice.Next(20, 51), dice.Next(20, 51))
                : (dice.Next(50, 60), dice.Next(50, 60));
        account.Skins = [.. SkinScript.GET_LIST().Where(_ => dice.Next(2) == 0).Select(static skin => skin.ID)];
        var lastWeek = RankingPeriod.At(Time, isMonth: false).Last;
        account.Points[lastWeek.TableOf(WeeklyRewardKind.StagePoints)] = LeadingPoints;
        // Decides which events run, and whether one ends at midnight.
        account.Begun = Time.AddDays(-7 * dice.Next(Weeks) - (dice.Next(2) == 0 ? 0 : 6));
        account.Events.BeginDay(account, account.Today.Date, GameContent.Find());
        account.Events.JoeTrade.Spent = SpentGold;
        switch (Kind)
        {
            case PlayerKind.Middle:
                foreach (var stage in account.Stages.Skip(6)) stage.stage_now = 1;
                account.Heroes.ForEach(hero => (hero.r, hero.t) = (dice.Next(10, 40), dice.Next(10, 40)));
                account.Gold = 60_000;
                account.Chip = 3000;
                account.Ball = 150;
                account.BallSuper = 12;
                break;
            case PlayerKind.Poor:
                account.Gold = dice.Next(3000);
                account.Chip = dice.Next(200);
                account.Ball = dice.Next(5);
                account.BallSuper = dice.Next(3);
                break;
            case PlayerKind.Tired:
                var records = account.Records;
                records.DailyDefence = dice.Next(4);
                records.DailySummon = dice.Next(4);
                records.DailyLeague = dice.Next(6);
                break;
            case PlayerKind.Captain:
                var captain = new Member { Id = account.Id, Grade = Grade.Captain, Since = Time };
                store.Clans.Add(
                    new() { Name = "OddSocks", Language = account.Language, Founded = Time, Members = [captain] });
                break;
            case PlayerKind.Traveller: account.AddPass(dice.Next(1, 30), Time); break;
            case PlayerKind.Collector:
                foreach (var shelf in (ItemCounts[])[account.Items, account.Mods, account.Sprays])
                    foreach (int id in shelf.Keys.ToList()) shelf[id] = UIDefine.ITEM_HAVE_MAX;
                account.AddLetter(new(RewardPlace.MessageAdmin, "first"), Time).Attach("mod", 0, account.Mods.Keys.First());
                break;
        }
    }

    public override string ToString() =>
        $"seed {Seed}: {Kind}, {Time:ddd d MMM HH:mm:ss}{(HasFriends ? WithFriends : "")}";
}

enum PlayerKind
{
    /// <summary>Plays the tutorial.</summary>
    Beginner,

    /// <summary>Has just ended the tutorial.</summary>
    New,
    Middle,
    Far,
    Poor,

    /// <summary>Has used some of the day's tries.</summary>
    Tired,

    /// <summary>Captain of a clan.</summary>
    Captain,

    /// <summary>Has a travel pass.</summary>
    Traveller,

    /// <summary>Owns as much equipment as fits into the bag.</summary>
    Collector,
}
