namespace Fablemarch.Lobby;

/// <summary>Panel with the player's ranks, the rewards that he can take, or the rules.</summary>
public sealed class WeeklyRewardInfoPanel : Screen
{
    /// <summary>
    /// Lowest position in a ranking that is shown as a number. For players below it, the panel only says that they are
    /// not among the first 100.
    /// </summary>
    const int LastPlace = 100;

    const int JokeMonth = 4; // In April, the page contains a joke.

    /// <summary>
    /// Closing time of the rankings on an example Monday, in UTC. It is converted to the player's time zone, where it
    /// may be on a Sunday.
    /// </summary>
    static readonly DateTime closing = new(2026, 1, 5, 1, 0, 0, DateTimeKind.Utc);

    public required Label Head { get; set; }
    public required Label Text { get; set; }
    public required Column Standings { get; set; }
    public required Label Notes { get; set; }
    public required ScrollArea View { get; set; }

    public bool IsHelp { get; private set; }

    public bool IsStanding { get; private set; }

    public static string Place(int rank) => rank switch
    {
        1 => "<color=#FFD002FF>TOP.1</color>",
        2 => "<color=#F5F6F7FF>TOP.2</color>",
        3 => "<color=#E0952BFF>TOP.3</color>",
        > LastPlace => Lang.MSG("REWARD_RANK_OVER_100"),
        _ => Lang.Format("LEAGUE_RANK", rank),
    };

    /// <summary>Shows the reward that the player can take, and the ranks for which he gets it.</summary>
    public void ShowPrize(int gold, int chip, RewardData[]? places) => Write(Lang.MSG("REWARD_GET_RESOURCES_LIST"),
        $"- {Lang.MSG("GOLD")}: {Number(gold)}\n- {Lang.MSG("CHIP")}: {Number(chip)}\n\n{Lang.MSG("REWARD_GET_LIST")}",
        places, "");

    /// <summary>Shows the player's current ranks.</summary>
    public void ShowStanding(RewardData[]? places, bool isMonth)
    {
        string joke = isMonth && Clock.Utc.Month == JokeMonth ? Lang.MSG("REWARD_HELP_14") : "",
            none = places is { Length: > 0 } ? "" : Lang.MSG("REWARD_CURRENT_MY_RANK_ERROR");
        Write(Lang.MSG("REWARD_CURRENT_MY_RANK"), string.Join('\n', new[] { joke, none }.Where(text => text != "")),
            places, JoinTexts("REWARD_HELP_5", "REWARD_HELP_4"));
        IsStanding = true;
    }

    /// <summary>Shows what each rank of a weekly reward pays, and when.</summary>
    public void ShowHelp(WeeklyRewardScript weeklyReward, bool isMonth)
    {
        var lines = WeeklyRewardPayout.Places.Select(place => DescribeReward(weeklyReward, place, isMonth));
        var close = TimeZoneInfo.ConvertTime(closing, TimeProvider.System.LocalTimeZone);
        string closes = Lang.Format(close.DayOfWeek == DayOfWeek.Monday ? "REWARD_HELP_8" : "REWARD_HELP_8_SUNDAY",
            close.ToString("HH:mm", Lang.Notation));
        Write(Lang.MSG("REWARD_HELP_TITLE_0"), string.Join('\n', lines), [],
            $"""
            {JoinTexts("REWARD_HELP_3", "REWARD_HELP_5", "REWARD_HELP_4")}

            {JoinTexts("REWARD_HELP_6", "REWARD_HELP_15", "REWARD_HELP_7")}
            {closes}

            {JoinTexts("REWARD_HELP_TITLE_1", "REWARD_HELP_11", "REWARD_HELP_12", "REWARD_HELP_13")}
            """);
        IsHelp = true;
    }

    static string DescribeReward(WeeklyRewardScript weeklyReward, (int From, int To) places, bool isMonth)
    {
        string gold = Number(WeeklyRewardPayout.Of(weeklyReward.gold, places.From, isMonth)),
            chip = Number(WeeklyRewardPayout.Of(weeklyReward.chip, places.From, isMonth));
        if (places.To == int.MaxValue) return Lang.Format("REWARD_HELP_2", places.From, gold, chip);
        return places.From == places.To
            ? Lang.Format("REWARD_HELP_0", places.From, gold, chip)
            : Lang.Format("REWARD_HELP_1", places.From, places.To, gold, chip);
    }

    static string JoinTexts(params string[] keys) => string.Join('\n', keys.Select(key => Lang.MSG(key)));

    static string Number(int number) => number.ToString("N0", Lang.Notation);

    void Write(string head, string text, RewardData[]? places, string notes)
    {
        IsHelp = IsStanding = false;
        View.Offset = Vector2.Zero;
        Head.Text = head;
        Text.Text = text;
        Notes.Text = notes;
        (Text.Object.Active, Notes.Object.Active) = (text != "", notes != "");
        RewardData[] sorted =
            [.. from reward in places ?? []
                where WeeklyRewardScript.GET(reward.id) != null
                orderby reward.rank, reward.id
                select reward];
        Standings.Object.Active = sorted.Length > 0;
        Standings.Show(sorted, static (line, reward) =>
        {
            line.Part<Label>("Name").Text = WeeklyRewardScript.GET(reward.id)!.name;
            var place = line.Part<Label>("Place");
            // The colours for the first three ranks can't be read on paper.
            place.Text = reward.rank <= 3 ? $"TOP.{Digits.Text(reward.rank)}" : Place(reward.rank);
        });
    }
}
