using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The content that the server counts with: the very tables that the game shows.</summary>
sealed class World
{
    const int Hero = 1, Banner = 4, NoGift = -1;

    readonly string folder;

    public World(string folder)
    {
        this.folder = folder;
        Economy = Json<Economy>("economy");
        Goals = Json<Goals>("goals");
        People = new People(this, Json<People.Roll>("people"));
        Events = Json<Events>("events");
        Murmur = new Murmur(this, Json<Murmur.Roll>("talk"));
        Starters = [.. Json<FirstLesson>("tutorial").starter_pairs.Select(pair => pair.left)];
        UpgradeCosts = new UpgradeCosts(Table("hero_upgrade"));
        Heroes = Rows("unit", row => row.Int("kind") == Hero ? new HeroRow(row.Int("race"), row.Int("default_item"), row.Int("sex"), row.Int("feature"), row.Int("pattern_id")) : null);
        Items = Rows("item", row => new ItemRow(row.Int("kind_id"), row.Int("rank"), row.Int("grade")));
        ItemKinds = Rows("item_kind", row => row.Ints("linked_heroes").ToHashSet());
        ModRanks = Rows("mod", row => row.Int("rank"));
        SkinHeroes = Rows("hero_skin", row => row.Int("hero_id"));
        SkinRanks = Rows("hero_skin", row => row.Int("rank"));
        SprayRanks = Rows("spray", row => row.Int("rank"));
        Phrases = Rows("macro", row => row.Int("kind"));
        BannerValues = Rows("banner", row => row.Int("info"));
        Researches = Rows("research", row => new ResearchRow(row.Int("kind"), row.Int("reward"), Needs.OfResearch(row)));
        BannerResearches = Researches.Where(one => one.Value.Kind == Banner).ToDictionary(one => one.Value.Reward, one => one.Key);
        Lessons = Rows("click_school", row => new LessonRow(row.Int("sort"), Needs.OfLesson(row)));
        int[] grades = [0, .. Economy.world.item_grade_by_level[0]];
        Gifts = Rows("mod", row => ("mod", row.Int("parent_id") > 0 ? NoGift : row.Int("rank")))
            .Concat(Rows("item", row => ("item", grades.Contains(row.Int("grade")) ? row.Int("rank") : NoGift)))
            .Concat(Rows("spray", row => ("spray", row.Int("rank")))).ToLookup(one => one.Value, one => one.Key);
        var (mods, items, sprays) = (Finds("mod"), Finds("item"), Finds("spray"));
        Stages = Rows("stage_data", row => new StageRow(row.Id, row.Int("sub_stage_count"), In(mods, row.Id), In(items, row.Id), In(sprays, row.Id).FirstOrDefault()));
    }

    public Economy Economy { get; }
    public Goals Goals { get; }
    public Events Events { get; }
    public People People { get; }
    public Murmur Murmur { get; }

    /// <summary>Ready-made lines, by what they are for.</summary>
    public IReadOnlyDictionary<int, int> Phrases { get; }


    /// <summary>Who sets out with a new player. The first lesson lets him choose others.</summary>
    public IReadOnlyList<int> Starters { get; }

    public UpgradeCosts UpgradeCosts { get; }
    public IReadOnlyDictionary<int, HeroRow> Heroes { get; }
    public IReadOnlyDictionary<int, ItemRow> Items { get; }

    /// <summary>Who can carry each kind of item.</summary>
    public IReadOnlyDictionary<int, HashSet<int>> ItemKinds { get; }

    public IReadOnlyDictionary<int, int> ModRanks { get; }
    public IReadOnlyDictionary<int, int> SprayRanks { get; }

    /// <summary>What a present of a kind and rank may hold: neither what only the needle makes nor the finest weapons.</summary>
    public ILookup<(string Kind, int Rank), int> Gifts { get; }

    /// <summary>Whom each costume fits.</summary>
    public IReadOnlyDictionary<int, int> SkinHeroes { get; }
    public IReadOnlyDictionary<int, int> SkinRanks { get; }

    /// <summary>Which figure each banner boasts of.</summary>
    public IReadOnlyDictionary<int, int> BannerValues { get; }

    /// <summary>The research that gives a banner; those without one are everybody's.</summary>
    public IReadOnlyDictionary<int, int> BannerResearches { get; }

    public IReadOnlyDictionary<int, ResearchRow> Researches { get; }
    public IReadOnlyDictionary<int, LessonRow> Lessons { get; }
    public IReadOnlyDictionary<int, StageRow> Stages { get; }

    /// <summary>Who waits on that page: the ids of their units.</summary>
    public HashSet<int> Foes(StageRow stage, int page)
    {
        using var map = JsonDocument.Parse(File.ReadAllText(Path.Combine(folder, "built", "map", stage.MapOf(page) + ".json")));
        return [.. map.RootElement.GetProperty("P").EnumerateArray().Select(placed => placed.GetProperty("ID").GetInt32())];
    }

    /// <summary>The game's content beside the program or, while it is being built, beside one of the folders above.</summary>
    public static World Find()
    {
        for (string? at = AppContext.BaseDirectory; at != null; at = Path.GetDirectoryName(at))
            if (Directory.Exists(Path.Combine(at, "content", "world"))) return new World(Path.Combine(at, "content"));
        throw new DirectoryNotFoundException("There is no folder 'content' beside the program or above it.");
    }

    T Json<T>(string name) => JsonSerializer.Deserialize<T>(File.ReadAllText(Path.Combine(folder, "world", name + ".json"))) ?? throw new JsonException($"{name}.json is empty");

    TableReader Table(string name) => new(name, TableText(name), TableText("columns"));

    string TableText(string name) => File.ReadAllText(Path.Combine(folder, "built", "tables", name + ".csv"));

    Dictionary<int, T> Rows<T>(string table, Func<TableReader, T?> read)
    {
        var rows = new Dictionary<int, T>();
        for (var row = Table(table); row.Read();)
            if (read(row) is { } made) rows.Add(row.Id, made);
        return rows;
    }

    /// <summary>In which stages each thing of a table is found.</summary>
    Dictionary<int, int[]> Finds(string table) => Rows(table, row => row.Ints("drop_stages"));

    static int[] In(Dictionary<int, int[]> finds, int stage) => [.. finds.Where(one => one.Value.Contains(stage) || one.Value.Contains(DropCells.Everywhere)).Select(one => one.Key)];

    sealed record FirstLesson(Pair[] starter_pairs);

    sealed record Pair(int left, int right);
}
