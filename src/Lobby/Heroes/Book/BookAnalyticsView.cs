using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Statistics page of the hero book: how often heroes and lineups are used and win in each battle mode. Some modes are
/// divided further, for example by difficulty.
/// </summary>
public sealed class BookAnalyticsView : BookAnalyticsPanel
{
    const int RoundsOfPage = 10; // Number of defence rounds on each page of the statistics.
    const int Levels = 10; // Number of challenge levels of a stage, including the normal one.

    static readonly IReadOnlyList<string> grades = ["E", "D", "C", "B", "A", "S"];

    int nowKind, category1Index, category2Index;

    /// <summary>
    /// Sections of the hero book: the album, the statistics of each battle mode, and the player's own reviews.
    /// </summary>
    public enum Kind { Heroes, World, League, Defence, Summon, Conquest, Competition, MyComment }

    public required SceneObject Category1Panel { get; set; }
    public required SceneObject Category2Panel { get; set; }

    protected override (int Heroes, int Fives) Orders => (5, 3);

    /// <summary>
    /// Returns the column by which a list is sorted at first. For lineups this is their use, because few of them have
    /// votes.
    /// </summary>
    protected override int FirstOrder(Category category) => category == Category.Lineup ? 1 : 0;

    int category1Max => (Kind)nowKind switch
    {
        Kind.World => StageDataScript.GET_LIST().Length,
        Kind.Defence => DefenceWaveScript.ROUND_MAX / RoundsOfPage,
        Kind.Summon => SummonScript.KEY_LIST.Count,
        _ => grades.Count,
    };

    int category2Max => (Kind)nowKind switch { Kind.World => Levels, Kind.Summon => grades.Count, _ => 1 };

    /// <summary>
    /// Filter of the request for statistics: for example a stage and a difficulty, or the first and last round of a
    /// defence.
    /// </summary>
    (int V1, int V2) Range => (Kind)nowKind switch
    {
        Kind.World => (category1Index + 1, category2Index),
        Kind.Defence => (category1Index * RoundsOfPage + 1, category1Index * RoundsOfPage + RoundsOfPage),
        Kind.Summon => (SummonScript.KEY_LIST[category1Index], category2Index + 1),
        _ => (category1Index, 0),
    };

    public void SetData(Kind kind, int category, int category1, int category2)
    {
        nowKind = (int)kind;
        category1Index = Math.Clamp(category1, 0, category1Max - 1);
        category2Index = Math.Clamp(category2, 0, category2Max - 1);
        setCategoryText();
        Open(category == (int)Category.Lineup ? Category.Lineup : Category.Hero);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Step("Prev", -1);
        Step("Next", 1);
    }

    protected override void RequestRanking(Func<bool> isWanted)
    {
        var (v1, v2) = Range;
        if (nowCategory == Category.Hero)
            AnalyticsHeroRankList.Request(nowSort, v1, v2, nowKind, WhileAlive((AnalyticsHeroRankList reply) =>
            {
                if (reply.IsSucceed() && isWanted())
                    ShowHeroes([.. reply.list.Where(row => StageUnitScript.GET(row.hero_id) != null)]);
            }));
        else
            AnalyticsHeroLineUpRankList.Request(nowSort, v1, v2, nowKind,
                WhileAlive((AnalyticsHeroLineUpRankList reply) =>
                {
                    if (reply.IsSucceed() && isWanted())
                        ShowFives([.. reply.list.Where(row => ParseLineup(row.line_up) != null)]);
                }));
    }

    /// <summary>
    /// Ranks values that are sorted already. Equal values share a rank, and the next lower value gets its position in
    /// the list.
    /// </summary>
    /// <returns>Ranks from 1 on; 0 for a value of 0.</returns>
    internal static int[] Ranks(IReadOnlyList<int> measures)
    {
        int[] ranks = new int[measures.Count];
        for (int i = 0; i < ranks.Length; i++)
        {
            if (measures[i] == 0) continue;
            bool isTied = i > 0 && measures[i] == measures[i - 1];
            ranks[i] = isTied ? ranks[i - 1] : i + 1;
        }
        return ranks;
    }

    void ShowHeroes(AnalyticsHeroRankList.Row[] rows)
    {
        int sort = nowSort;
        int[] ranks = Ranks([.. rows.Select(row =>
            nowSort switch
            {
                0 => row.vote,
                1 => row.use_rate,
                2 => row.win_rate,
                3 => row.give_damage,
                _ => row.get_damage,
            })]);
        Show(HeroScrollRect, [.. rows.Zip(ranks)],
            (line, row) =>
                line.Get<BookAnalyticsHero>()!.SetData(row.First, row.Second, sort, () => Chosen([row.First.hero_id])));
    }

    void ShowFives(AnalyticsHeroLineUpRankList.Row[] rows)
    {
        int sort = nowSort;
        int[] ranks =
            Ranks([.. rows.Select(row => nowSort switch { 0 => row.vote, 1 => row.use_rate, _ => row.win_rate })]);
        Show(LineupScrollRect, [.. rows.Zip(ranks)], (line, row) =>
        {
            int[] lineup = ParseLineup(row.First.line_up)!;
            line.Get<BookAnalyticsLineup>()!.SetData(row.First, lineup, row.Second, sort, () => Chosen(lineup));
        });
    }

    /// <summary>
    /// Connects the buttons for the previous or the next entry in both filters, such as the difficulty. At either end
    /// they do nothing.
    /// </summary>
    void Step(string button, int by)
    {
        Category1Panel.Get<Button>(button)!.Tapped = () => ChangeChoice(ref category1Index, by, category1Max);
        Category2Panel.Get<Button>(button)!.Tapped = () => ChangeChoice(ref category2Index, by, category2Max);
    }

    /// <summary>Selects the next or the previous entry.</summary>
    void ChangeChoice(ref int index, int by, int max)
    {
        int next = Math.Clamp(index + by, 0, max - 1);
        if (next == index) return;
        index = next;
        setCategoryText();
        Request();
    }

    void setCategoryText()
    {
        Category2Panel.Active = category2Max > 1;
        (string first, string second) = (Kind)nowKind switch
        {
            Kind.World =>
                (StageDataScript.GET_LIST()[category1Index].Name,
                    $"{Lang.MSG(category2Index == 0 ? "Normal" : "CHALLENGE")} {100 + category2Index}{Lang.PERCENT}"),
            Kind.Defence => ($"{Range.V1} ~ {Range.V2}", ""),
            Kind.Summon => (StageUnitScript.GET(Range.V1)!.name, Lang.Format("Grade", grades[category2Index])),
            _ => (Lang.Format("Grade", grades[category1Index]), ""),
        };
        Category1Panel.Part<Label>("Category1").Text = first;
        Category2Panel.Part<Label>("Category2").Text = second;
    }
}
