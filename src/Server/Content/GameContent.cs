using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>All content tables that the server needs, read from the same files as the game's.</summary>
sealed class GameContent
{
    const int UnitKindHero = 1; // Value of the column "kind" for heroes, in the unit table.
    const int NoGift = -1; // Stands for the rank of things that can't be given as a gift.

    /// <summary>
    /// Values of the column "kind" for units that are objects, such as boxes and hedges: <see cref="FirstObject"/> to
    /// <see cref="LastObject"/>, and <see cref="SentTo"/>.
    /// </summary>
    const int FirstObject = 5, LastObject = 6, SentTo = 11;

    /// <summary>
    /// The lowest grade of weapons. Only weapons of this grade can be given as a gift; better ones must be found in
    /// battles.
    /// </summary>
    const int FirstGrade = 1;

    /// <summary>Settings that treat a missing number in a JSON file as an error instead of reading 0.</summary>
    static readonly JsonSerializerOptions strictJson = new() { RespectRequiredConstructorParameters = true };

    readonly string folder;
    readonly Dictionary<string, Dictionary<string, string>> texts = [];
    readonly Dictionary<int, UnitHealth> units;

    // PERF: read only when a player writes something or registers, not at each start of the game.
    readonly Lazy<PlayerTexts> playerTexts;
    readonly Lazy<ReservedNames> reservedNames;

    public GameContent(string folder)
    {
        this.folder = folder;
        foreach (string file in (string[])["events", "letters"])
            foreach (var (key, text) in ReadJson<Dictionary<string, Dictionary<string, string>>>($"texts/{file}"))
                texts.Add(key, text);
        playerTexts = new(() => new(new(ReadFile("built", "signs.txt"))));
        reservedNames = new(() => new(file => ReadJson<Dictionary<string, Dictionary<string, string>>>($"texts/{file}")));
        Economy = ReadJson<Economy>("economy");
        Goals = ReadJson<Goals>("goals");
        Bots = new Bots(this, ReadJson<Bots.PeopleFile>("people"));
        BotBattleTotals = new(Bots);
        BotReviews = new BotReviews(this, ReadJson<BotReviews.ReviewsFile>("reviews"));
        Events = ReadJson<EventSchedule>("events");
        BotChat = new BotChat(this, ReadJson<BotChat.TalkFile>("talk"));
        TutorialSteps = new(ReadTable("tutorial", TutorialSteps.Step.Read));
        var pairs = ReadJson<TutorialFile>("tutorial").starter_pairs;
        Starters = [.. pairs.Select(pair => pair.left)];
        UpgradeCosts = new UpgradeCosts(OpenTable("hero_upgrade"));
        Heroes = ReadTable("unit", row => row.Int("kind") == UnitKindHero ? HeroRow.Read(row) : null);
        var unitKinds = ReadTable("unit", row => row.Int("kind"));
        MapObjects =
            unitKinds.Keys.Where(id => unitKinds[id] is >= FirstObject and <= LastObject or SentTo).ToHashSet();
        Items = ReadTable("item", row => new ItemRow(row.Int("kind_id"), row.Int("rank"), row.Int("grade")));
        ItemKinds = ReadTable("item_kind", row => row.Ints("linked_heroes").ToHashSet());
        ModRanks = ReadTable("mod", row => row.Int("rank"));
        Damage = ReadJson<HeroDamage[]>("heroes").ToDictionary(hero => hero.id, hero => hero.damage);
        WeeklyRewards =
            ReadTable("weekly_reward", row => new WeeklyRewardRow(row.Int("kind"), row.Int("gold"), row.Int("chip")));
        var parentMods = ReadTable("mod", row => row.Int("parent_id"));
        BetterMods = parentMods.Where(mod => mod.Value > 0).ToDictionary(mod => mod.Value, mod => mod.Key);
        Recommended = ReadTable("recommend_mod",
            row => new[] { row.Int("mod0"), row.Int("mod1"), row.Int("mod2"), row.Int("mod3"), row.Int("mod4") });
        Skins = ReadTable("hero_skin", row => new SkinRow(row.Int("hero_id"), row.Int("rank"), row.Int("special_drop") > 0));
        SprayRanks = ReadTable("spray", row => row.Int("rank"));
        Phrases = ReadTable("macro", row => row.Int("kind"));
        BannerValues = ReadTable("banner", row => row.Int("info"));
        Researches = ReadTable("research", ResearchRow.Read);
        FirstHeroes = [.. pairs.SelectMany(pair => (int[])[pair.left, pair.right]),
            Researches.Values.First(one => one.Kind == ResearchKind.Hero).Reward];
        ResearchedHeroes = [.. Researches.Values.Where(one => one.Kind == ResearchKind.Hero).Select(one => one.Reward)];
        ClanResearches = ReadTable("clan_research", ClanResearch.Of);
        BannerResearches = Researches.Where(one => one.Value.Kind == ResearchKind.Banner)
            .ToDictionary(one => one.Value.Reward, one => one.Key);
        ClickSchool = ReadTable("click_school", ClickSchoolRow.Read);
        var modGifts = ReadTable("mod", row => ("mod", row.Int("parent_id") > 0 ? NoGift : row.Int("rank")));
        var itemGifts = ReadTable("item", row => ("item", row.Int("grade") <= FirstGrade ? row.Int("rank") : NoGift));
        var sprayGifts = ReadTable("spray", row => ("spray", row.Int("rank")));
        Gifts = modGifts.Concat(itemGifts).Concat(sprayGifts).ToLookup(one => one.Value, one => one.Key);
        Rewards = ReadTable("event_reward", EventReward.Read).Values.ToLookup(reward => (reward.Event, reward.Place));
        BingoCards = ReadJson<TablesFile>("tables").bingo_cards;
        BingoRows = ReadTable("bingo", row => (row.Int("reward"), row.Int("value")));
        var mods = ReadCandidates("mod");
        var items = ReadCandidates("item");
        var sprays = ReadCandidates("spray");
        DropRates = new(mods, items, sprays);
        Mods = mods;
        Weapons = [.. ReadTable("item", ReadWeapon).Values];
        BallDrops = new(Economy, DropRates, mods, items, sprays);
        Stages = ReadTable("stage_data", row => new StageRow(row.Id, row.Int("sub_stage_count"), SprayOf(row.Id)));
        units = ReadTable("unit",
            row => new UnitHealth(row.Float("hero_hp"), row.Float("hero_hp_value"), row.Int("hero_level")));
        WarIsland = new WarIslandContent(OpenTable, units);
        HighestScores = new(this);
        BotPoints = new(this);
        ConquestRows =
            ReadTable("conquest", row => new ConquestRow(row.Int("stage_kind"), row.Int("map_name"), row.Ints("map_face")));
    }

    /// <summary>Checks texts that players write.</summary>
    public PlayerTexts PlayerTexts => playerTexts.Value;

    /// <summary>Names that no player can have.</summary>
    public ReservedNames ReservedNames => reservedNames.Value;

    public Economy Economy { get; }
    public Goals Goals { get; }
    public EventSchedule Events { get; }
    public Bots Bots { get; }

    public BotBattleTotals BotBattleTotals { get; }
    public BotReviews BotReviews { get; }
    public BotChat BotChat { get; }

    /// <summary>Kind of each predefined chat phrase, by ID. The kind says in which chats it can be used.</summary>
    public IReadOnlyDictionary<int, int> Phrases { get; }

    public TutorialSteps TutorialSteps { get; }

    /// <summary>The lineup of a new player who has not chosen heroes yet.</summary>
    public IReadOnlyList<int> Starters { get; }

    /// <summary>The heroes from whom a new player chooses, and the one who joins after the first stage.</summary>
    public IReadOnlyList<int> FirstHeroes { get; }

    public UpgradeCosts UpgradeCosts { get; }
    public IReadOnlyDictionary<int, HeroRow> Heroes { get; }

    /// <summary>Unit IDs of the objects on maps. They needn't be defeated.</summary>
    public IReadOnlySet<int> MapObjects { get; }
    public IReadOnlyDictionary<int, ItemRow> Items { get; }

    /// <summary>IDs of the heroes who can use an item, by kind of item.</summary>
    public IReadOnlyDictionary<int, HashSet<int>> ItemKinds { get; }

    public IReadOnlyDictionary<int, int> ModRanks { get; }

    /// <summary>
    /// Average damage in a battle by hero ID, as measured: first what the hero deals, then what the hero takes.
    /// </summary>
    public IReadOnlyDictionary<int, int[]> Damage { get; }

    public IReadOnlyDictionary<int, WeeklyRewardRow> WeeklyRewards { get; }

    /// <summary>For some mods, the ID of the better mod that decrypting can reveal instead.</summary>
    public IReadOnlyDictionary<int, int> BetterMods { get; }

    /// <summary>IDs of the five mods that suit each hero best.</summary>
    public IReadOnlyDictionary<int, int[]> Recommended { get; }

    public IReadOnlyDictionary<int, int> SprayRanks { get; }

    /// <summary>
    /// Items that can be given as a gift, by kind and rank. Mods made from others and weapons of higher grades are
    /// excluded.
    /// </summary>
    public ILookup<(string Kind, int Rank), int> Gifts { get; }

    /// <summary>Rewards of the events, by event and by box, milestone or offer.</summary>
    public ILookup<(EVENT_KIND Event, int Place), EventReward> Rewards { get; }

    /// <summary>Rewards for the lines of each bingo card: first the columns, then the rows.</summary>
    public int[][] BingoCards { get; }

    /// <summary>Kind and value of each bingo reward, by ID.</summary>
    public IReadOnlyDictionary<int, (int Reward, int Value)> BingoRows { get; }

    public IReadOnlyDictionary<int, SkinRow> Skins { get; }

    /// <summary>For each banner the number of the player's record that it shows.</summary>
    public IReadOnlyDictionary<int, int> BannerValues { get; }

    /// <summary>
    /// IDs of the research that unlocks a banner, by banner ID. A banner that isn't listed can be used by every player.
    /// </summary>
    public IReadOnlyDictionary<int, int> BannerResearches { get; }

    public IReadOnlyDictionary<int, ResearchRow> Researches { get; }

    /// <summary>IDs of the heroes that research brings.</summary>
    public IReadOnlyList<int> ResearchedHeroes { get; }

    /// <summary>Research of clans, by ID.</summary>
    public IReadOnlyDictionary<int, ClanResearch> ClanResearches { get; }

    public IReadOnlyDictionary<int, ClickSchoolRow> ClickSchool { get; }
    public IReadOnlyDictionary<int, StageRow> Stages { get; }
    public WarIslandContent WarIsland { get; }

    /// <summary>Places of a conquest, by ID.</summary>
    public IReadOnlyDictionary<int, ConquestRow> ConquestRows { get; }

    /// <summary>Mods and where they can be found, in the order of their table.</summary>
    public IReadOnlyList<DropCandidate> Mods { get; }

    /// <summary>Data of weapons that are needed for mixing, in the order of their table.</summary>
    public IReadOnlyList<MixRules.Weapon> Weapons { get; }

    /// <summary>Drop rates as the game displays them.</summary>
    public DropRates DropRates { get; }

    public BallDrops BallDrops { get; }

    public HighestScores HighestScores { get; }

    public BotPoints BotPoints { get; }

    /// <summary>Text of a mail or notice.</summary>
    public string Text(string key, string language) =>
        texts[key][language].Replace("<br>", "\n", StringComparison.Ordinal);

    /// <summary>Unit IDs of all enemies in a battle: a sub-stage or a challenge of the stage.</summary>
    public HashSet<int> EnemiesOf(StageRow stage, int page) => [.. ReadPlacedUnits(stage, page, _ => true)];

    /// <summary>Total hit points of all units in a battle: a sub-stage or a challenge of the stage.</summary>
    public double HealthOf(StageRow stage, int page)
    {
        int level = stage.LevelOf(page);
        return ReadPlacedUnits(stage, page, _ => true)
            .Sum(id => (double)units[id].At(level > 0 ? EnemyRanks.Challenges[level] : null));
    }

    /// <summary>Total hit points of all units in a battle if all of them have the same rank.</summary>
    public double HealthOf(StageRow stage, int page, int rank) =>
        ReadPlacedUnits(stage, page, _ => true).Sum(id => HealthOf(id, rank));

    /// <summary>
    /// Total hit points of the heroes in a text of <see cref="BattleLog.TeamOf"/>, without their equipment.
    /// </summary>
    public double HealthOf(string team) => BattleLog.RanksOf(team).Sum(hero => HealthOf(hero.Id, hero.Rank));

    public double HealthOf(int unit, int rank) => units[unit].At(rank);

    /// <summary>Unit IDs that may be left when a battle is won: objects, and units that can't be attacked.</summary>
    public HashSet<int> Bystanders(StageRow stage, int page) =>
        [.. MapObjects, .. ReadPlacedUnits(stage, page, placed => placed.GetProperty("LO").GetBoolean())];

    List<int> ReadPlacedUnits(StageRow stage, int page, Func<JsonElement, bool> isMeant)
    {
        using var map = JsonDocument.Parse(ReadFile("built", "map", stage.MapOf(page) + ".json"));
        return [.. map.RootElement.GetProperty("P").EnumerateArray().Where(isMeant)
            .Select(placed => placed.GetProperty("ID").GetInt32())];
    }

    /// <summary>Loads the content from the folder beside the program or beside one of the folders above it.</summary>
    public static GameContent Find()
    {
        for (string? at = AppContext.BaseDirectory; at != null; at = Path.GetDirectoryName(at))
            if (Path.Combine(at, "content") is var content && Directory.Exists(Path.Combine(content, "world")))
                return new GameContent(content);
        throw new ContentMissingException("There is no folder 'content' beside the program or above it.");
    }

    /// <summary>ID of the spray that can be found in a stage; 0 for none.</summary>
    int SprayOf(int stage) =>
        DropRates.World(stage, 0).FirstOrDefault(static chance => chance.Kind == DropKind.Spray).Id;

    T ReadJson<T>(string name) =>
        JsonSerializer.Deserialize<T>(ReadFile("world", name + ".json"), strictJson)
        ?? throw new JsonException($"{name}.json is empty");

    TableReader OpenTable(string name) => new(name, TableText(name), TableText("columns"));

    string TableText(string name) => ReadFile("built", "tables", name + ".csv");

    string ReadFile(params string[] path)
    {
        try
        {
            return File.ReadAllText(Path.Combine([folder, .. path]));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            throw new ContentMissingException(fault.Message, fault);
        }
    }

    Dictionary<int, T> ReadTable<T>(string table, Func<TableReader, T?> read)
    {
        var rows = new Dictionary<int, T>();
        for (var row = OpenTable(table); row.Read();)
            if (read(row) is { } made) rows.Add(row.Id, made);
        return rows;
    }

    static MixRules.Weapon ReadWeapon(TableReader row) =>
        new(row.Id, row.Int("image_id"), row.Int("rank"), row.Int("grade"), new(row));

    DropCandidate[] ReadCandidates(string table)
    {
        return [.. ReadTable(table, Read).Values];

        static DropCandidate Read(TableReader row) =>
            new(row.Id, row.Int("rank"), row.Has("grade") ? row.Int("grade") : 0, new(row));
    }

    sealed record TutorialFile(StarterPair[] starter_pairs);

    sealed record StarterPair(int left, int right);

    sealed record TablesFile(int[][] bingo_cards);

    /// <summary>Damage of a hero, for the statistics of bots.</summary>
    /// <param name="damage">Damage dealt and taken, as <c>tools/simulate challenges --heroes</c> reports it.</param>
    sealed record HeroDamage(int id, int[] damage);
}
