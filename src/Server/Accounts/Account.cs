using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Everything that the server stores about one player. Values that the game also displays are kept in the records that
/// are sent to it.
/// </summary>
sealed class Account
{
    // Number of earlier days whose progress is kept, in case the server's clock is set back.
    const int MostStoredDays = 4;

    public const int LineupSlots = 5; // Number of lineups that a player can save for each mode.
    public const int ExplorationPlaces = 9; // Number of heroes who can be on explorations at the same time.

    public long Id { get; set; }
    public string Nickname { get; set; } = "";

    /// <summary>Language of the player's texts, such as "eng".</summary>
    public string Language { get; set; } = "eng";

    /// <summary>Secret ID of the guest login. The player's device stores it and sends it to sign in.</summary>
    public string Guest { get; set; } = "";

    /// <summary>
    /// The player's ID on each platform that signs players in. The keys are the names in <see cref="Platform"/>.
    /// </summary>
    public Dictionary<string, string> Platforms { get; set; } = [];

    /// <summary>
    /// Hash of the key that opens WebSocket connections since the last login. It is stored so that the game can connect
    /// again after the server was restarted.
    /// </summary>
    [JsonPropertyName("LineKey")] public string ConnectionKeyHash { get; set; } = "";

    /// <summary>
    /// Number of the last message that the server has handled on each channel since the login. A game repeats messages
    /// that weren't confirmed before its connection broke; they count only once.
    /// </summary>
    public Dictionary<ChannelKind, int> LastMessages { get; set; } = [];

    public DateTime Begun { get; set; }
    public DateTime LastLogin { get; set; }
    public int Exp { get; set; }
    public int Banner { get; set; } = 1;

    /// <summary>
    /// When the player last left or dissolved a clan. The player can't join another clan for a day. Being expelled
    /// doesn't count.
    /// </summary>
    [JsonPropertyName("LeftCompany")] public DateTime LeftClan { get; set; }

    /// <summary>When the player last wrote a review about a hero. One review a day is allowed.</summary>
    [JsonPropertyName("WroteOfHero")] public DateTime LastHeroReview { get; set; }

    [JsonPropertyName("WroteOfFive")] public DateTime LastLineupReview { get; set; }

    public int Gold { get; set => field = CheckAmount(value); }
    public int Chip { get; set => field = CheckAmount(value); }
    public int Ball { get; set => field = CheckAmount(value); }
    public int BallSuper { get; set => field = CheckAmount(value); }

    /// <summary>
    /// When the travel pass ends. Until then most battles are free. <see cref="DateTime.UnixEpoch"/> if the player
    /// never had one.
    /// </summary>
    public DateTime PassEnd { get; set; } = DateTime.UnixEpoch;

    /// <summary>Total number of travel pass days that the player has ever received.</summary>
    public int PassDays { get; set; }

    /// <summary>
    /// When the player can open the time box next. After each opening it stays closed for some hours. New players can
    /// open it at once.
    /// </summary>
    [JsonPropertyName("SnackRipe")] public DateTime NextTimeBox { get; set; } = DateTime.UnixEpoch;

    /// <summary>
    /// Super balls opened since the last guaranteed hero, from 1 to <see cref="GuaranteedHeroDraw.DrawsForHero"/>; 0
    /// before the first ball.
    /// </summary>
    [JsonPropertyName("Scraps")] public int GuaranteedHeroCount { get; set; }

    public List<StageInfo> Stages { get; set; } = [];
    public List<HeroInfo> Heroes { get; set; } = [];
    public List<int> Skins { get; set; } = [];
    public ItemCounts Items { get; set; } = [];
    public ItemCounts Mods { get; set; } = [];
    public ItemCounts Sprays { get; set; } = [];

    /// <summary>Lineups by kind of battle, see <see cref="LineupKind"/>.</summary>
    public LoginLineupInfo[] Lineups { get; set; } = [];

    /// <summary>
    /// Lineups that the player has changed himself, by <see cref="LineupNumber"/>. The others follow that of the world
    /// map.
    /// </summary>
    public HashSet<int> OwnLineups { get; set; } = [];

    public HeroWorkInfo Work { get; set; } = new()
    {
        exploration_hero = new int[ExplorationPlaces], exploration_hour = new int[ExplorationPlaces],
        exploration_time = [.. Enumerable.Repeat("0", ExplorationPlaces)]
    };
    public RecordInfo Records { get; set; } = new();

    /// <summary>
    /// Number of today's victories that raised <see cref="Exp"/>, by kind of battle. Each kind has a daily limit.
    /// </summary>
    public ExpInfo Wins { get; set; } = new();
    public SchoolInfo School { get; set; } = new();

    /// <summary>Victories over each SuperMonster by its ID, counted by rank from E to S.</summary>
    [JsonPropertyName("Giants")] public Dictionary<int, int[]> SuperMonsterWins { get; set; } = [];

    public CurrentBattle? Battle { get; set; }

    /// <summary>
    /// The Conquest that the player has paid for. It is kept until the player has received its result.
    /// </summary>
    [JsonPropertyName("March")] public PaidConquest? Conquest { get; set; }

    /// <summary>
    /// Points by ranking table. Tables above 0 hold best results, of stages in a challenge for example. Tables below 0
    /// belong to the League's seasons (<see cref="LeagueRanking.TableOf"/>) and to weekly rewards
    /// (<see cref="RankingPeriod.TableOf"/>).
    /// </summary>
    public Dictionary<int, int> Points { get; set; } = [];

    [JsonPropertyName("Green")] public LeagueProgress League { get; set; } = new();
    [JsonPropertyName("Contests")] public WeeklyRewardProgress WeeklyRewards { get; set; } = new();
    public TombstoneInfo Tombstone { get; set; } = new();

    /// <summary>The Tombstone opponents that the player saw last. Null before the first visit.</summary>
    [JsonPropertyName("Stones")] public ShownOpponents? TombstoneOpponents { get; set; }
    public List<int> Researches { get; set; } = [];
    [JsonPropertyName("Lessons")] public List<int> ClickSchool { get; set; } = [];

    /// <summary>ID of the next tutorial step; 0 when the tutorial is over.</summary>
    public int DueStep { get; set; }

    /// <summary>
    /// Groups of tutorial steps that the player has seen. Null for accounts that are older than the tutorial, which get
    /// no explanations.
    /// </summary>
    public List<int>? Explained { get; set; }

    /// <summary>
    /// How many of Dazo's missions were rewarded, see <see cref="DazoMissionRequests"/>. They are rewarded in order.
    /// </summary>
    [JsonPropertyName("ErrandsPaid")] public int MissionsPaid { get; set; }

    public Option Options { get; set; } =
        new() { push = new() { advertising = "on", notice = "on", mission_complete = "on", warisland = "on" } };

    /// <summary>
    /// Letters that were written since the account was read, oldest first. They are stored in
    /// <see cref="AccountStore.Letters"/>.
    /// </summary>
    [JsonIgnore] public List<MessageData> NewLetters { get; } = [];

    /// <summary>Number of the last letter in the mail. Numbers are never used again.</summary>
    public long LastLetter { get; set; }

    public DailyProgress Today { get; set; } = new();

    /// <summary>
    /// Progress of days that the server's clock has jumped away from, so that they can continue when the clock returns.
    /// The most recent one is last.
    /// </summary>
    public List<StoredDay> LeftDays { get; set; } = [];
    [JsonPropertyName("Calendar")] public AttendanceProgress Attendance { get; set; } = new();
    [JsonPropertyName("Fair")] public EventProgress Events { get; set; } = new();
    [JsonPropertyName("Ship")] public TreasureShipProgress TreasureShip { get; set; } = new();

    /// <summary>
    /// Highest challenge level at which the player has won in enough stages, see
    /// <see cref="IPlayerInventory.StagesForLevel"/>. Each level adds one daily try to other kinds of battle.
    /// </summary>
    public int ChallengeLevel => ChallengeLevels.LevelOf(level => Stages.Count(stage => stage.s_f[level - 1] > 0));

    /// <summary>Returns a hero of the player.</summary>
    /// <exception cref="RequestRefusedException">The player doesn't have the hero.</exception>
    public HeroInfo GetHero(int id) =>
        Heroes.Find(hero => hero.id == id) ?? throw new RequestRefusedException(ErrorCode.HeroNotHere);

    /// <summary>Number that identifies a lineup in <see cref="OwnLineups"/>.</summary>
    /// <param name="kind">See <see cref="LineupKind"/>.</param>
    /// <param name="slot">Slot of the lineup, from 0.</param>
    public static int LineupNumber(int kind, int slot) => kind * LineupSlots + slot;

    /// <summary>Hero IDs of the lineup in use, by slot; 0 for an empty one.</summary>
    public int[] GetLineupIds(int kind) =>
        RequestContext.Numbers(Lineups[kind].GetActiveLineup().Heroes, PlayerLimits.LineupSize);

    /// <summary>Skin IDs of the heroes in the lineup in use, by slot; 0 for an empty slot or no skin.</summary>
    public int[] GetLineupSkins(int kind) =>
        [.. GetLineupIds(kind).Select(id => Heroes.Find(hero => hero.id == id)?.skin ?? 0)];

    /// <summary>Heroes of the lineup in use, without the empty slots.</summary>
    public IEnumerable<HeroInfo> GetLineup(int kind) => GetLineupIds(kind).Where(id => id != 0).Select(GetHero);

    /// <summary>
    /// Adds gold, chips, Balls and BallSupers to the account, up to <see cref="int.MaxValue"/> of each.
    /// </summary>
    public void Earn(int gold = 0, int chip = 0, int ball = 0, int ballSuper = 0)
    {
        Gold = Sum(Gold, gold);
        Chip = Sum(Chip, chip);
        Ball = Sum(Ball, ball);
        BallSuper = Sum(BallSuper, ballSuper);

        static int Sum(int owned, int earned) => (int)Math.Min(int.MaxValue, (long)owned + CheckAmount(earned));
    }

    /// <summary>
    /// Takes gold, chips, Balls and BallSupers from the account. Refuses the request if the player has too few.
    /// </summary>
    /// <exception cref="RequestRefusedException">The player owns too little.</exception>
    public void Pay(int gold = 0, int chip = 0, int ballSuper = 0, int ball = 0)
    {
        if (gold > Gold) throw new RequestRefusedException(ErrorCode.TooLittleGold);
        if (chip > Chip) throw new RequestRefusedException(ErrorCode.TooFewChips);
        if (ballSuper > BallSuper) throw new RequestRefusedException(ErrorCode.TooFewBallSuper);
        if (ball > Ball) throw new RequestRefusedException(ErrorCode.TooFewBalls);
        Gold -= CheckAmount(gold);
        Chip -= CheckAmount(chip);
        BallSuper -= CheckAmount(ballSuper);
        Ball -= CheckAmount(ball);
        if (Events.Runs(EVENT_KIND.JOE_TRADE)) Events.JoeTrade.Spent += gold;
    }

    /// <summary>Returns gold that the player has paid. It then no longer counts as spent.</summary>
    public void Refund(int gold)
    {
        Earn(gold);
        // The gold may have been paid before the event began.
        if (Events.Runs(EVENT_KIND.JOE_TRADE))
            Events.JoeTrade.Spent = Math.Max(0, Events.JoeTrade.Spent - gold);
    }

    /// <summary>Returns the value if it is a valid amount.</summary>
    /// <exception cref="ArithmeticException">The amount is below 0: a price or a reward was calculated wrongly, which
    /// is the server's own fault.</exception>
    static int CheckAmount(int value) =>
        value >= 0 ? value : throw new ArithmeticException($"{value} is no amount that a player can own, earn or pay.");

    /// <summary>Takes the price of a battle. It is free for players with a travel pass.</summary>
    public void PayBattle(int gold, DateTime now)
    {
        if (PassEnd <= now) Pay(gold);
    }

    /// <summary>Adds a hero to the account, with rank 1, tech 1 and the default item.</summary>
    /// <returns>The new hero, or the one that the player already had.</returns>
    public HeroInfo AddHero(int id, GameContent content)
    {
        if (Heroes.Find(hero => hero.id == id) is { } known) return known;
        var hero = new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item };
        Heroes.Add(hero);
        return hero;
    }

    /// <summary>
    /// Removes a hero from the account and from all lineups. The chain attack of those lineups is cleared.
    /// </summary>
    public void RemoveHero(int id)
    {
        Heroes.RemoveAll(hero => hero.id == id);
        foreach (var lineup in Lineups)
            for (int slot = 0; slot < lineup.line_up.Length; slot++)
            {
                int[] heroes = RequestContext.Numbers(lineup.line_up[slot], PlayerLimits.LineupSize);
                if (!heroes.Contains(id)) continue;
                lineup.line_up[slot] = string.Join(',', heroes.Select(hero => hero == id ? 0 : hero));
                lineup.chain_attack[slot] = "0,0,0";
            }
    }

    /// <summary>Number of victories over a SuperMonster, at all ranks.</summary>
    public int CountWinsOver(int monster) => SuperMonsterWins.GetValueOrDefault(monster)?.Sum() ?? 0;

    /// <summary>Extends the travel pass, or starts a new one if it has ended.</summary>
    public void AddPass(int days, DateTime now)
    {
        PassDays += days;
        PassEnd = (PassEnd > now ? PassEnd : now).AddDays(days);
    }

    /// <summary>
    /// Resets the daily progress if the date has changed since the last request. If the stored day is more than a day
    /// ahead, the clock was wrong, and the account returns to today.
    /// </summary>
    public void BeginDay(DateTime now, GameContent content)
    {
        var date = DateOnly.FromDateTime(now);
        if (Today.Date == date || Today.Date == date.AddDays(1)) return;
        var returned = LeftDays.Find(stored => stored.Day.Date == date); // Set if the clock has returned to this day.
        DailyProgress[] known = [.. LeftDays.Select(stored => stored.Day), Today];
        if (Today.Date == DateOnly.FromDateTime(Begun) && !Today.IsAgain)
            this.AddAdminLetter("second", content, date.ToDateTime(default));
        Events.EndDay(Today);
        // After a longer jump the clock may be wrong.
        if (Today.Date.AddDays(1) != date) StoreLastDay(returned, now);

        int[] lateMissions = Today.Date.AddDays(1) == date ? Today.GetUnpaidMissions(this, content) : [];
        Records.BeginDay(returned?.Records ?? new());
        Tombstone.BeginDay(returned?.Tombstone ?? new());
        (Wins, League.Tries) = (returned?.Wins ?? new(), returned?.Matches ?? 0);
        Today = DailyProgress.BeginOrContinue(known, date, this, content);
        if (!Today.IsAgain) Today.LateMissions = lateMissions;
        Events.BeginDay(this, date, content);
    }

    /// <summary>
    /// Stores the day that ends in <see cref="LeftDays"/>. If the clock was set back, the travel pass of that time is
    /// restored.
    /// </summary>
    /// <param name="returned">The stored day to which the clock has returned; null for any other day.</param>
    void StoreLastDay(StoredDay? returned, DateTime now)
    {
        var date = DateOnly.FromDateTime(now);
        var earlier = returned;
        if (earlier == null && Today.Date > date)
            earlier = LeftDays.Where(stored => stored.Day.Date < date).MaxBy(stored => stored.Day.Date);
        var kept = LeftDays.Where(stored => stored != returned && stored.Day.Date != Today.Date);
        LeftDays = [.. kept.TakeLast(MostStoredDays - 1), StoredDay.Of(this)];
        if (earlier != null) RestorePass(earlier, now);
    }

    /// <summary>
    /// Restores the travel pass that was stored with an earlier day, and adds the days bought since. So a wrong clock
    /// doesn't use up the pass.
    /// </summary>
    void RestorePass(StoredDay earlier, DateTime now)
    {
        if (earlier.PassEnd is not { } end) return;
        int addedDays = PassDays - earlier.PassDays;
        (PassEnd, PassDays) = (end, earlier.PassDays);
        if (addedDays > 0) AddPass(addedDays, now);
    }
}
