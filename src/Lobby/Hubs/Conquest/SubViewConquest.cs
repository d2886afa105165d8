namespace Fablemarch.Lobby;

/// <summary>Screen where the player chooses the rank of a conquest and searches for or creates a party.</summary>
public sealed class SubViewConquest : Screen
{
    public static IReadOnlyList<string> RANK_STR { get; } = ["E", "D", "C", "B", "A", "S"];

    /// <summary>
    /// Level that both the rank and the tech of every hero in the lineup must reach, for each conquest rank
    /// (difficulty).
    /// </summary>
    public static ReadOnlySpan<int> RANK_LIMIT => ConquestRanks.RequiredLevels;

    /// <summary>Whether conquests are unlocked. This happens at the same stage as for summon battles.</summary>
    public static bool IsOpen => UserData.Instance.IsCompletedStage(SummonRanks.UnlockStage);

    public required Label ConquestText { get; set; }
    public required Label Rank { get; set; }
    public required Label Tech { get; set; }
    public required SceneObject RankDown { get; set; }
    public required SceneObject RankUp { get; set; }
    public required HeroLineupController HeroLineupController { get; set; }

    static ConquestPartyManager Party => ConquestPartyManager.Instance;

    static int SelectedRank => Party.SelectedRank;

    static HeroData?[]? Lineup => LineupManager.Instance.GetLineup(LineupManager.KIND.CONQUEST, completed: true);

    /// <summary>
    /// Whether the player has unlocked the selected conquest rank (difficulty). The lowest one is open to everyone.
    /// </summary>
    static bool IsClassOpen => SelectedRank == 0 || UserRecord.Instance.IsClearConquestRank(RANK_STR[SelectedRank]);

    public void OnClickRankDown() => Choose(SelectedRank - 1);

    public void OnClickRankUp() => Choose(SelectedRank + 1);

    public void OnClickSearch()
    {
        if (CanJoin()) Party.OnClickSearch(SelectedRank);
    }

    /// <summary>Creates a party. The player can restrict it to his clan.</summary>
    public void OnClickCreate()
    {
        if (!CanJoin()) return;
        var box = Resources.Load<SceneObject>("lobby/places/march_create")!.Copy().Get<PopupMessage>()!;
        var rank = SelectedRank;
        box.addResource(PopupMessage.ResourceType.gold,
            GameMaster.Instance.GetBattleCost(GameMaster.SceneType.CONQUEST, 1))
            .makeResouce(null, ConquestPartyManager.Offer(rank), ConquestPartyManager.ClassRule(rank), modal: true,
                () => Party.OnClickCreate(rank, box.TodayWatch!.On));
    }

    /// <summary>
    /// Whether all heroes of the lineup have the rank and tech that the selected conquest rank (difficulty) requires.
    /// </summary>
    public bool rankTechCheck() => MeetsLimit(static hero => Math.Min(hero.Rank, hero.Tech));

    protected override void OnShow()
    {
        HeroLineupController.SetData(LineupManager.KIND.CONQUEST);
        Party.ConnectSocket();
        Choose(SelectedRank);
    }

    /// <summary>Opens the party's screen if the player is already in a party.</summary>
    protected override void OnFrame()
    {
        if (Party.HasParty) Party.ShowRoom();
    }

    void Choose(int rank)
    {
        if (rank < 0 || rank >= RANK_STR.Count) return;
        Party.SelectedRank = rank;
        if (!Party.HasParty) ConquestGameManager.Instance.rank = rank; // The price depends on this rank.
        (RankDown.Active, RankUp.Active) = (rank > 0, rank < RANK_STR.Count - 1);
        ConquestText.Text = RANK_STR[rank];
        ConquestText.Color = Interface.Palette[IsClassOpen ? "redD" : "ink3"];
        ShowLimit(Rank, static hero => hero.Rank);
        ShowLimit(Tech, static hero => hero.Tech);
    }

    void ShowLimit(Label asked, Func<HeroData, int> has)
    {
        asked.Show(RANK_LIMIT[SelectedRank]);
        asked.Color = Interface.Palette[MeetsLimit(has) ? "greenD" : "red"];
    }

    static bool MeetsLimit(Func<HeroData, int> has) =>
        Lineup is { } lineup && Array.TrueForAll(lineup, hero => hero != null && has(hero) >= RANK_LIMIT[SelectedRank]);

    /// <summary>Tells the player why he can't take part in the selected conquest. Returns whether he can.</summary>
    bool CanJoin()
    {
        string why = FindRefusal();
        if (why != "") PopupMessage.MSG_WARNING(null, why, modal: true, null);
        return why == "";
    }

    /// <summary>Returns the reason why the player can't join; empty if he can.</summary>
    string FindRefusal()
    {
        if (!IsClassOpen) return Lang.MSG("CONQUEST_JOIN_ERROR");
        if (Lineup is not { } lineup) return Lang.MSG("INVALID_LINEUP");
        return rankTechCheck()
            ? ""
            : Lang.Format("CONQUEST_JOIN_ERROR2", WeakOf(lineup), RANK_LIMIT[SelectedRank]);
    }

    /// <summary>Names of the heroes whose rank or tech is too low for the selected conquest.</summary>
    static string WeakOf(HeroData?[] lineup)
    {
        var weak = lineup.OfType<HeroData>().Where(static hero =>
            Math.Min(hero.Rank, hero.Tech) < RANK_LIMIT[SelectedRank]);
        return string.Join(Lang.GET_COMMA_WITH_SPACE(), weak.Select(static hero => hero.GetName()));
    }
}
