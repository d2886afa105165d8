/*
 * Lets the player pick a conquest class and then search for a party or create one. Choose keeps
 * the class in selectedRank and repaints all that depends on it, and both ways into a party pass
 * MayMarch first. The lineup is measured against the limit of the chosen class, once for the
 * colours and again on the tap. OnShow connects the socket, and from then on each frame looks for
 * a party and hands over to its room.
 */
namespace Fablemarch.Lobby;

/// <summary>The milestone on the mountain path: which class one marches in, and what it asks of the five.</summary>
public sealed class SubViewConquest : Screen
{
    int selectedRank;

    public static IReadOnlyList<string> RANK_STR { get; } = ["E", "D", "C", "B", "A", "S"];

    /// <summary>
    /// Shares its index with RANK_STR, so it needs a limit for each letter there.
    /// </summary>
    public static ReadOnlySpan<int> RANK_LIMIT => ConquestRanks.RequiredLevels;

    /// <summary>Whoever has heard the fifth tale has friends enough.</summary>
    public static bool IsOpen => UserData.Instance.IsCompletedStage(SummonRanks.UnlockStage);

    public required Label ConquestText { get; set; }
    public required Label Rank { get; set; }
    public required Label Tech { get; set; }
    public required SceneObject RankDown { get; set; }
    public required SceneObject RankUp { get; set; }
    public required HeroLineupController HeroLineupController { get; set; }

    static ConquestPartyManager Party => ConquestPartyManager.Instance;

    /// <summary>The first is open to everybody.</summary>
    bool IsClassOpen => selectedRank == 0 || UserRecord.Instance.IsClearConquestRank(RANK_STR[selectedRank]);

    public void OnClickRankDown() => Choose(selectedRank - 1);

    public void OnClickRankUp() => Choose(selectedRank + 1);

    public void OnClickSearch()
    {
        if (MayMarch()) Party.OnClickSearch(selectedRank);
    }

    /// <summary>A fire of one's own, to which only one's company may come.</summary>
    public void OnClickCreate()
    {
        if (!MayMarch()) return;
        // The class is copied when the box opens, so the answer creates a party of the class that
        // was checked, whatever selectedRank holds by then.
        var (box, rank) = (Resources.Load<SceneObject>("lobby/places/march_create")!.Copy().Get<PopupMessage>()!, selectedRank);
        box.addResource(PopupMessage.ResourceType.gold, GameMaster.Instance.GetBattleCost(GameMaster.SceneType.CONQUEST, 1))
            .makeResouce(null, Lang.MSG("CONQUEST_PARTY_IN_QUESTION"), "", modal: true, () => Party.OnClickCreate(rank, box.TodayWatch!.On));
    }

    /// <summary>
    /// The lower of the two values decides: against a limit of 5, a hero with Rank 6 and Tech 4
    /// counts as 4 and fails. One such hero is enough to fail the five.
    /// </summary>
    public bool rankTechCheck() => IsUpToIt(static hero => Math.Min(hero.Rank, hero.Tech));

    protected override void OnShow()
    {
        HeroLineupController.SetData(LineupManager.KIND.CONQUEST);
        Party.ConnectSocket();
        Choose(0);
    }

    /// <summary>Whoever has a party finds it again here.</summary>
    protected override void OnFrame()
    {
        // Asked every frame, so a party that comes about while this screen is open also leads to
        // its room.
        if (Party.HasParty) Party.ShowRoom();
    }

    void Choose(int rank)
    {
        // The buttons pass one step down or up unchecked; a step past either end is dropped here
        // and changes nothing.
        if (rank < 0 || rank >= RANK_STR.Count) return;
        // Set before the rest, because IsClassOpen and Ask read the field.
        selectedRank = rank;
        // With a party the manager's rank is left alone, so leafing through the classes does not
        // alter it.
        if (!Party.HasParty) ConquestGameManager.Instance.rank = rank; // What it costs follows from it.
        (RankDown.Active, RankUp.Active) = (rank > 0, rank < RANK_STR.Count - 1);
        (ConquestText.Text, ConquestText.Color) = (RANK_STR[rank], Interface.Palette[IsClassOpen ? "redD" : "ink3"]);
        Ask(Rank, static hero => hero.Rank);
        Ask(Tech, static hero => hero.Tech);
    }

    void Ask(Label asked, Func<HeroData, int> has)
    {
        asked.Show(RANK_LIMIT[selectedRank]);
        asked.Color = Interface.Palette[IsUpToIt(has) ? "greenD" : "red"];
    }

    /// <summary>
    /// No completed lineup, or an empty place in it, counts as not up to it. The limit itself is
    /// enough, as the comparison includes it.
    /// </summary>
    bool IsUpToIt(Func<HeroData, int> has) =>
        LineupManager.Instance.GetLineup(LineupManager.KIND.CONQUEST, completed: true) is { } lineup
            && Array.TrueForAll(lineup, hero => hero != null && has(hero) >= RANK_LIMIT[selectedRank]);

    bool MayMarch()
    {
        // Only one reason is given, and a closed class goes before a weak lineup.
        string why = !IsClassOpen ? "CONQUEST_JOIN_ERROR" : !rankTechCheck() ? "CONQUEST_JOIN_ERROR2" : "";
        if (why != "") PopupMessage.MSG_WARNING(null, Lang.MSG(why), modal: true, null);
        return why == "";
    }
}
