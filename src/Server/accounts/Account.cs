using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>All that the server knows of one player. What a battle or a screen counts is kept in the records in which it travels.</summary>
sealed class Account
{
    const int MostLeftDays = 4;

    public const int Slots = 5, ExplorationPlaces = 9;

    public long Id { get; set; }
    public string Nickname { get; set; } = "";

    /// <summary>In which he plays, as content/world names it.</summary>
    public string Language { get; set; } = "eng";

    /// <summary>What the device keeps to prove whose it is.</summary>
    public string Guest { get; set; } = "";

    /// <summary>By which other names he is known, one for each platform that signs players in.</summary>
    public Dictionary<string, string> Platforms { get; set; } = [];

    /// <summary>What opens his lines since the last login, unreadable: they are found again after the server was away.</summary>
    [JsonPropertyName("LineKey")] public string ConnectionKeyHash { get; set; } = "";

    public DateTime Begun { get; set; }
    public DateTime LastLogin { get; set; }
    public int Exp { get; set; }
    public int Banner { get; set; } = 1;

    /// <summary>When he last left a company of his own will: he pauses for a day.</summary>
    [JsonPropertyName("LeftCompany")] public DateTime LeftClan { get; set; }

    /// <summary>When he last wrote about a hero: once a day is enough.</summary>
    [JsonPropertyName("WroteOfHero")] public DateTime LastHeroReview { get; set; }

    [JsonPropertyName("WroteOfFive")] public DateTime LastLineupReview { get; set; }

    public int Gold { get; set => field = Amount(value); }
    public int Chip { get; set => field = Amount(value); }
    public int Ball { get; set => field = Amount(value); }
    public int BallSuper { get; set => field = Amount(value); }

    /// <summary>Until then most battles are free. The very beginning for whoever never had a travel pass.</summary>
    public DateTime PassEnd { get; set; } = DateTime.UnixEpoch;

    /// <summary>By so many it was ever lengthened.</summary>
    public int PassDays { get; set; }

    /// <summary>When the snack box can be opened next: for somebody new, at once.</summary>
    [JsonPropertyName("SnackRipe")] public DateTime NextTimeBox { get; set; } = DateTime.UnixEpoch;

    /// <summary>Of golden yarn, from 1 to 30: with the last a new hero comes along.</summary>
    [JsonPropertyName("Scraps")] public int GuaranteedHeroCount { get; set; }

    public List<StageInfo> Stages { get; set; } = [];
    public List<HeroInfo> Heroes { get; set; } = [];
    public List<int> Skins { get; set; } = [];
    public ItemCounts Items { get; set; } = [];
    public ItemCounts Mods { get; set; } = [];
    public ItemCounts Sprays { get; set; } = [];

    /// <summary>By kind of battle.</summary>
    public LoginLineupInfo[] Lineups { get; set; } = [];

    public HeroWorkInfo Work { get; set; } = new()
    {
        exploration_hero = new int[ExplorationPlaces], exploration_hour = new int[ExplorationPlaces],
        exploration_time = [.. Enumerable.Repeat("0", ExplorationPlaces)]
    };
    public RecordInfo Records { get; set; } = new();

    /// <summary>Today's, by kind of battle: only so many add to the bond.</summary>
    public ExpInfo Wins { get; set; } = new();
    public SchoolInfo School { get; set; } = new();

    /// <summary>How often each giant was beaten, by rank from D to S.</summary>
    [JsonPropertyName("Giants")] public Dictionary<int, int[]> SuperMonsterWins { get; set; } = [];

    public CurrentBattle? Battle { get; set; }

    /// <summary>The march together that he has paid for, until he has heard that it is over for him.</summary>
    [JsonPropertyName("March")] public PaidConquest? Conquest { get; set; }

    /// <summary>The best of each stage that was told again, and of whatever else has a table.</summary>
    public Dictionary<int, int> Points { get; set; } = [];

    [JsonPropertyName("Green")] public LeagueProgress League { get; set; } = new();
    [JsonPropertyName("Contests")] public WeeklyRewardProgress WeeklyRewards { get; set; } = new();
    public TombstoneInfo Tombstone { get; set; } = new();

    /// <summary>Null for whoever was never at the stones.</summary>
    [JsonPropertyName("Stones")] public ShownOpponents? TombstoneOpponents { get; set; }
    public List<int> Researches { get; set; } = [];
    [JsonPropertyName("Lessons")] public List<int> ClickSchool { get; set; } = [];

    /// <summary>The step of his first day that comes next; 0 when that day lies behind him.</summary>
    public int DueStep { get; set; }

    /// <summary>What was explained to him. Nothing is kept of whoever was here before anybody explained anything: he knows his way.</summary>
    public List<int>? Explained { get; set; }

    /// <summary>How many of Rubadub's errands were paid.</summary>
    [JsonPropertyName("ErrandsPaid")] public int MissionsPaid { get; set; }

    public Option Options { get; set; } = new() { push = new() { advertising = "on", notice = "on", mission_complete = "on", warisland = "on" } };

    /// <summary>The oldest first.</summary>
    public List<MessageData> Mail { get; set; } = [];

    /// <summary>No letter ever has the number of another.</summary>
    public long LastLetter { get; set; }

    /// <summary>What he has asked, the oldest first.</summary>
    public List<Question> Questions { get; set; } = [];

    public DailyProgress Today { get; set; } = new();

    /// <summary>The one that was left last comes last.</summary>
    public List<StoredDay> LeftDays { get; set; } = [];
    [JsonPropertyName("Calendar")] public AttendanceProgress Attendance { get; set; } = new();
    [JsonPropertyName("Fair")] public EventProgress Events { get; set; } = new();
    [JsonPropertyName("Ship")] public TreasureShipProgress TreasureShip { get; set; } = new();

    /// <summary>The highest level at which most tales were told again; each one allows another try a day elsewhere.</summary>
    public int ChallengeLevel => ChallengeLevels.LevelOf(level => Stages.Count(stage => stage.s_f[level - 1] > 0));

    /// <exception cref="RequestRefusedException">It has not joined yet.</exception>
    public HeroInfo Hero(int id) => Heroes.Find(hero => hero.id == id) ?? throw new RequestRefusedException(ErrorCode.HeroNotHere);

    /// <summary>Who is set out for a kind of battle, place by place; 0 where nobody stands.</summary>
    public int[] LineupOf(int kind) => RequestContext.Numbers(Lineups[kind].InUse().Heroes, Slots);

    /// <summary>What they wear.</summary>
    public int[] SkinsOf(int kind) => [.. LineupOf(kind).Select(id => Heroes.Find(hero => hero.id == id)?.skin ?? 0)];

    /// <summary>The same without the empty places.</summary>
    public IEnumerable<HeroInfo> Lineup(int kind) => LineupOf(kind).Where(id => id != 0).Select(Hero);

    /// <summary>Adds to what the player owns, up to <see cref="int.MaxValue"/> of each.</summary>
    public void Earn(int gold = 0, int chip = 0, int ball = 0, int ballSuper = 0)
    {
        (Gold, Chip, Ball, BallSuper) = (Sum(Gold, gold), Sum(Chip, chip), Sum(Ball, ball), Sum(BallSuper, ballSuper));

        static int Sum(int owned, int earned) => (int)Math.Min(int.MaxValue, (long)owned + Amount(earned));
    }

    /// <summary>Takes a price from what the player owns.</summary>
    /// <exception cref="RequestRefusedException">The player owns too little.</exception>
    public void Pay(int gold = 0, int chip = 0, int ballSuper = 0, int ball = 0)
    {
        if (gold > Gold) throw new RequestRefusedException(ErrorCode.TooLittleGold);
        if (chip > Chip) throw new RequestRefusedException(ErrorCode.TooFewChips);
        if (ballSuper > BallSuper) throw new RequestRefusedException(ErrorCode.TooFewBallSuper);
        if (ball > Ball) throw new RequestRefusedException(ErrorCode.TooFewBalls);
        Gold -= Amount(gold);
        Chip -= Amount(chip);
        BallSuper -= Amount(ballSuper);
        Ball -= Amount(ball);
        if (Events.Runs(EVENT_KIND.JOE_TRADE)) Events.JoeTrade.Spent += gold;
    }

    /// <exception cref="ArithmeticException">The amount is below 0: a price or a reward was calculated wrongly, which is the server's own fault.</exception>
    static int Amount(int value) => value >= 0 ? value : throw new ArithmeticException($"{value} is no amount that a player can own, earn or pay.");

    /// <summary>The same for a battle: nobody with a travel pass pays for one.</summary>
    public void PayBattle(int gold, DateTime now)
    {
        if (PassEnd <= now) Pay(gold);
    }

    /// <summary>However somebody comes along, he begins small and with his first weapon.</summary>
    /// <returns>Him, also when he was here before.</returns>
    public HeroInfo Join(int id, GameContent content)
    {
        if (Heroes.Find(hero => hero.id == id) is { } known) return known;
        var hero = new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item };
        Heroes.Add(hero);
        return hero;
    }

    /// <summary>Nobody keeps a place for him, nor an ending that he was part of.</summary>
    public void Leave(int id)
    {
        Heroes.RemoveAll(hero => hero.id == id);
        foreach (var lineup in Lineups)
            for (int slot = 0; slot < lineup.line_up.Length; slot++)
            {
                int[] five = RequestContext.Numbers(lineup.line_up[slot], Slots);
                if (!five.Contains(id)) continue;
                lineup.line_up[slot] = string.Join(',', five.Select(other => other == id ? 0 : other));
                lineup.chain_attack[slot] = "0,0,0";
            }
    }

    /// <summary>Lengthens what is left of the travel pass.</summary>
    public void AddPass(int days, DateTime now)
    {
        PassDays += days;
        PassEnd = (PassEnd > now ? PassEnd : now).AddDays(days);
    }

    /// <summary>What counts by the day starts anew with its first request. A day further ahead than
    /// tomorrow is none: the clock of this machine has been wrong.</summary>
    public void BeginDay(DateTime now, GameContent content)
    {
        var date = DateOnly.FromDateTime(now);
        if (Today.Date == date || Today.Date == date.AddDays(1)) return;
        var (last, again) = (Today, LeftDays.Find(one => one.Day.Date == date));
        DailyProgress[] known = [.. LeftDays.Select(one => one.Day), last];
        if (last.Date == DateOnly.FromDateTime(Begun) && !last.IsAgain) this.WriteAsAdmin("second", content, date.ToDateTime(default));
        Events.EndDay(last);
        // Nothing old goes on the word of one start: the clock may be wrong.
        if (last.Date.AddDays(1) == date) Mail.RemoveAll(letter => string.CompareOrdinal(letter.delete_date, DailyProgress.Text(date.ToDateTime(default))) <= 0);
        else
        {
            var before = again ?? (last.Date > date ? LeftDays.Where(one => one.Day.Date < date).MaxBy(one => one.Day.Date) : null);
            LeftDays = [.. LeftDays.Where(one => one != again && one.Day.Date != last.Date).TakeLast(MostLeftDays - 1), StoredDay.Of(this)];
            if (before != null) TakeUpPass(before, now);
        }

        Records.BeginDay(again?.Records ?? new());
        Tombstone.BeginDay(again?.Tombstone ?? new());
        (Wins, League.Tries) = (again?.Wins ?? new(), again?.Matches ?? 0);
        Today = DailyProgress.After(known, date, this, content);
        Events.BeginDay(this, date, content);
    }

    /// <summary>As long as it was then, and by what has lengthened it since: where the clock has been meanwhile does not count.</summary>
    void TakeUpPass(StoredDay before, DateTime now)
    {
        if (before.PassEnd is not { } end) return;
        int since = PassDays - before.PassDays;
        (PassEnd, PassDays) = (end, before.PassDays);
        if (since > 0) AddPass(since, now);
    }
}
