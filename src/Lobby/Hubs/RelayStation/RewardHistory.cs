namespace Fablemarch.Lobby;

/// <summary>
/// Summary of the rewards after a series of balls. The first page shows numbers by kind and rank, the second page lists
/// each reward.
/// </summary>
public sealed class RewardHistory : Screen
{
    public enum HistoryDetail { None = -1, Mod, Item, Etc }

    BallSeriesSummary summary = new();
    HistoryDetail selectedHistoryDetail = HistoryDetail.None;
    Action? closeFunc;

    public required SceneObject HistoryAllPanel { get; set; }
    public required SceneObject HistoryDetailPanel { get; set; }

    /// <summary>Title of the first page: the most valuable reward, or the name of the shop.</summary>
    public required Label House { get; set; }

    public required Image OpenImage { get; set; }
    public required Label OpenCount { get; set; }
    public required SceneObject ModCount { get; set; }
    public required SceneObject ItemCount { get; set; }
    public required SceneObject SprayCount { get; set; }
    public required Label HeroCount { get; set; }
    public required Label SkinCount { get; set; }
    public required Label GoldCount { get; set; }
    public required Label ChipCount { get; set; }
    public required SceneObject ModMarker { get; set; }
    public required SceneObject ItemMarker { get; set; }
    public required SceneObject EtcMarker { get; set; }
    public required Button Button { get; set; }
    public required Label ButtonLabel { get; set; }
    public required Label Head { get; set; }
    public required ScrollList List { get; set; }

    /// <summary>Number of balls that the series has opened so far.</summary>
    public int addCount => summary.Balls;

    /// <summary>
    /// Whether the selected list contains rewards. If none is selected, the second page lists all rewards.
    /// </summary>
    bool HasChosen => Lines(selectedHistoryDetail).Count > 0;

    public void AddResource(AddResourceData bundle, int balls) => summary.Add(bundle, balls);

    public void reset() => summary = new();

    public void Show(BallChoice.BallKind kind, Action closed)
    {
        closeFunc = closed;
        House.Text = UIColor.OnPaper(summary.BestName() ?? Lang.MSG("VIEW_relayStation"));
        OpenImage.Sprite =
            Resources.Load<Sprite>(kind == BallChoice.BallKind.Super ? "etc/ball_super" : "etc/ball_normal");
        OpenCount.Text = $"-{FormatCount(summary.Balls)}";
        var all = summary.All;
        ShowRanks(ModCount, all.mod, id => ModScript.GET(id)?.Rank);
        ShowRanks(ItemCount, all.item, id => ItemScript.GET(id)?.Rank);
        ShowRanks(SprayCount, all.spray, id => SprayScript.GET(id)?.Rank);
        HeroCount.Text = FormatCount(all.hero.Count + all.hero_upgrade.Count);
        SkinCount.Text = FormatCount(all.skin.Count);
        (GoldCount.Text, ChipCount.Text) = (FormatCount(all.gold), FormatCount(all.chip));
        Choose(HistoryDetail.None);
        SwitchPage(isBack: false);
        Object.Active = true;
    }

    public void OnClickMods() => OnClickHistoryPanel((int)HistoryDetail.Mod);

    public void OnClickItems() => OnClickHistoryPanel((int)HistoryDetail.Item);

    public void OnClickOthers() => OnClickHistoryPanel((int)HistoryDetail.Etc);

    public void OnClickHistoryPanel(int view)
    {
        if (view is >= 0 and <= (int)HistoryDetail.Etc) Choose((HistoryDetail)view);
    }

    /// <summary>Changes between the two pages.</summary>
    public void OnClickButton()
    {
        bool isBack = !HistoryDetailPanel.Active;
        if (isBack)
        {
            Head.Text = Lang.MSG(selectedHistoryDetail switch
            {
                HistoryDetail.Mod => "RESEARCH_TAB_MOD",
                HistoryDetail.Item => "RESEARCH_TAB_ITEM",
                HistoryDetail.Etc => "RESEARCH_TAB_HERO",
                _ => "RECORD",
            });
            List.Show(Lines(selectedHistoryDetail), (row, line) => row.Get<BallSummaryRow>()!.SetData(line));
        }
        SwitchPage(isBack);
    }

    public new void Close() => Object.Get<Popup>()!.Leave(closeFunc);

    /// <summary>
    /// Handles the back button: returns from the second page to the first, and from there closes the summary.
    /// </summary>
    void StepBack()
    {
        if (HistoryDetailPanel.Active) OnClickButton();
        else Close();
    }

    protected override void OnCreate()
    {
        Object.Add<Popup>().CloseAction = StepBack;
        Button.Refused = () =>
        {
            Choose(HistoryDetail.None);
            if (HasChosen) OnClickButton();
        };
    }

    static string FormatCount(int count) => count.ToString("#,##0", Lang.Notation);

    static void ShowRanks(SceneObject row, List<int> things, Func<int, UIDefine.RANK?> rankOf)
    {
        var cells = row.Part("Row").Children;
        for (int rank = 0; rank < cells.Count; rank++)
        {
            var cell = cells[rank];
            int count = BallSeriesSummary.CountOf(things, rankOf, rank);
            cell.Part<Label>("Label").Text = FormatCount(count);
            cell.GetOrAdd<Group>().Alpha = count > 0 ? 1 : 0.45f;
        }
    }

    /// <summary>
    /// Returns the rewards of one list. For <see cref="HistoryDetail.None"/>, returns those of all lists.
    /// </summary>
    List<BallSeriesSummary.Line> Lines(HistoryDetail list) => list switch
    {
        HistoryDetail.Mod => summary.Mods(),
        HistoryDetail.Item => summary.Items(),
        HistoryDetail.Etc => summary.Others(),
        _ => summary.Everything(),
    };

    void Choose(HistoryDetail list)
    {
        selectedHistoryDetail = list;
        ModMarker.Active = list == HistoryDetail.Mod;
        ItemMarker.Active = list == HistoryDetail.Item;
        EtcMarker.Active = list == HistoryDetail.Etc;
        Button.Usable = HasChosen;
    }

    void SwitchPage(bool isBack)
    {
        (HistoryAllPanel.Active, HistoryDetailPanel.Active) = (!isBack, isBack);
        ButtonLabel.Text = Lang.MSG(isBack ? "RESULT" : "RECORD");
        Button.Usable = isBack || HasChosen; // On the second page, this button leads back to the first one.
    }
}
