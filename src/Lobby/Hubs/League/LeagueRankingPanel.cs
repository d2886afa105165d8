namespace Fablemarch.Lobby;

/// <summary>League ranking of a week. Tapping a row opens the player's lineup.</summary>
public sealed class LeagueRankingPanel : Screen
{
    const int MedalRanks = 3; // Players up to this rank get a medal instead of a number.

    public required Layout Content { get; set; }
    public required SceneObject RankListView { get; set; }
    public required SceneObject NoRankText { get; set; }

    internal IReadOnlyList<Row> ThisWeek { get; set; } = [];

    internal IReadOnlyList<Row> LastWeek { get; set; } = [];

    /// <summary>A player in the ranking.</summary>
    /// <param name="Banner">ID of the player's banner, or 0 for none.</param>
    internal sealed record Row(int Rank, string Nickname, string Clan, int Points, int Banner);

    /// <summary>
    /// Creates the rows of the ranking from the lists in a reply. Players without points are left out.
    /// </summary>
    internal static IReadOnlyList<Row> RowsOf(int[] ranks, string[] names, string[] clans, int[] points,
        int[]? banners)
    {
        return [.. ranks.Select(RowAt).Where(row => row.Points > 0)];

        Row RowAt(int rank, int i) =>
            new(rank, TextAt(names, i), TextAt(clans, i), points.ElementAtOrDefault(i),
                banners?.ElementAtOrDefault(i) ?? 0);
    }

    static string TextAt(string[] texts, int i) => texts.ElementAtOrDefault(i) ?? "";

    internal void Show(IReadOnlyList<Row> rows, Action<Row> open)
    {
        (RankListView.Active, NoRankText.Active) = (rows.Count > 0, rows.Count == 0);
        Content.Show(rows, (line, row) =>
        {
            line.Part("Medal").Active = row.Rank <= MedalRanks;
            if (row.Rank <= MedalRanks)
                line.Part<Image>("Medal").Sprite =
                    Resources.Load<Sprite>(Loop.StringCache.Get($"green/medal_{row.Rank}"));
            line.Part("Rank").Active = row.Rank > MedalRanks;
            line.Part<Label>("Rank").Text = Lang.Format("LEAGUE_RANK", row.Rank);
            var emblem = UserBanner.GetSymbol(BannerScript.GET(row.Banner));
            line.Part("Banner").Active = emblem != null;
            line.Part<Image>("Banner/Emblem").Sprite = emblem;
            line.Part<Label>("Nickname").ShowVerbatim(row.Nickname);
            line.Part<Label>("Clanname").ShowVerbatim(row.Clan);
            line.Part<Label>("Point").Text = Lang.Format("BATTLE_RESULT_POINT", row.Points);
            line.Get<Button>()!.Tapped = () => open(row);
            line.Get<Toggle>()!.On = false; // The row may still be selected from the ranking of the other week.
        });
        Content.Object.Parent!.Get<ScrollArea>()!.RelativeOffset = default;
    }
}
