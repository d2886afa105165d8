/*
 * Each public Set method collects the chances for one kind of battle or for super balls and passes
 * them to Show, which resets the title and extra texts, fills the rows, scrolls back and opens the
 * popup. The methods for tombstones and super balls switch on their own texts afterwards, because
 * Show hides them. OnFrame reads the same flags to decide how much room the list leaves.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// Popup that lists what a battle or a super ball can drop, and the chances. The chances come from the same rules as on
/// the server.
/// </summary>
public sealed class DropItemPopupManager : Screen
{
    public required Rect List { get; set; }
    public required ScrollArea View { get; set; }
    public required Layout Content { get; set; }
    public required SceneObject Title { get; set; }
    public required SceneObject TitleSuperUP { get; set; }
    public required SceneObject NoDropItem { get; set; }
    public required SceneObject TombstoneDesc { get; set; }
    public required SceneObject SuperballPanel { get; set; }
    public required Layout Pieces { get; set; }
    public required Label PieceDesc { get; set; }
    public required Image PieceGauge { get; set; }
    public required Label PieceGaugeText { get; set; }

    /// <summary>
    /// Built anew from all scripts on each read, so read it once per popup. Every mod, item and
    /// spray needs its Drop data, or the read fails. Mods and sprays have no grade here and pass 0.
    /// </summary>
    static DropRates Odds
    {
        get
        {
            var mods = ModScript.GET_LIST()
                .Select(mod => new DropCandidate(mod.ID, (int)mod.Rank, 0, mod.Drop!.Cells));
            var items = ItemScript.GET_LIST()
                .Select(item => new DropCandidate(item.ID, (int)item.Rank, item.Grade, item.Drop!.Cells));
            var sprays = SprayScript.GET_LIST()
                .Select(spray => new DropCandidate(spray.ID, (int)spray.Rank, 0, spray.Drop!.Cells));
            return new([.. mods], [.. items], [.. sprays]);
        }
    }

    /// <summary>The popup of the lobby. Null outside the lobby.</summary>
    public static DropItemPopupManager? GET() =>
        UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.DROP)?.Get<DropItemPopupManager>();

    /// <summary>
    /// The second argument counts how far the player is beyond the first round of substages, and is
    /// never below 0. With 10 substages, a current stage of 13 gives 2, and 11 or less gives 0.
    /// </summary>
    public void SetWorldDropPopup(StageDataScript stage) =>
        Show(Odds.World(stage.ID, Math.Max(0, UserData.Instance.GetStageNow(stage.ID) - stage.SubStageCount - 1)));

    public void SetLeagueDropPopup() => Show(Odds.League());

    public void SetSummonDropPopup()
    {
        var record = UserRecord.Instance;
        // The flag is needed twice: the rules use it for the chances, and Show for the choice of
        // title.
        Show(Odds.Summon(record.SummonID, record.SummonRank, record.SummonSuperUP), record.SummonSuperUP);
    }

    public void SetConquestDropPopup() => SetSummonDropPopup();

    public void SetDefenceDropPopup()
    {
        var record = UserRecord.Instance;
        Show(Odds.Defence(record.TotalDefenceRound, record.DefenceSuperUP), record.DefenceSuperUP);
    }

    public void SetTombstoneDropPopup()
    {
        var lineups = LineupManager.Instance;
        // The drops depend on the mods that the enemy heroes wear. OfType leaves out empty places
        // in the lineup and ids without a mod. The best ranks come first, and equal ranks are
        // sorted by name.
        var worn = from hero in lineups.tombstoneEnemyLineup.OfType<HeroData>()
                   from mod in hero.ModID.Select(ModScript.GET).OfType<ModScript>()
                   orderby mod.Rank descending, mod.name
                   select (mod.ID, (int)mod.Rank);
        DropChance[] chances = [.. DropRates.Tombstone([.. worn], Math.Max(0, lineups.tombstoneGrade),
            SettingManager.Instance.GetTombstoneLevel(), UserRecord.Instance.TombstoneSuperUP)];
        Show(chances, chances.Any(chance => chance.IsLucky));
        // Must follow Show, which hides both texts.
        NoDropItem.Active = chances.Length == 0;
        // Looks up each id as a mod, which holds because the candidates above are all mods.
        TombstoneDesc.Active = chances.Any(chance => ModScript.GET(chance.Id)!.Rank == UIDefine.RANK.SUPER);
    }

    /// <summary>
    /// True sorts after false, hence the descending order to put legendary items and mods first;
    /// the others keep their order. The default entry at the end becomes the closing message.
    /// </summary>
    public void SetBallSuperDropPopup()
    {
        // Drops that are in nearly every ball come first.
        Show(
            [.. Odds.BallSuper()
                .OrderByDescending(chance => chance.Kind is DropKind.LegendaryItem or DropKind.LegendaryMod), default],
                title: "BALL_SUPER");
        // Step is the number of thresholds already reached. If they were 10, 20 and 30, then 25
        // opened balls would give 2. It also selects the description below, so a text is needed
        // for each number from 0 to the count of steps.
        int opened = UIDataManager.Instance.SuperBallOpenCount,
            step = GuaranteedHeroDraw.Steps.Count(from => from <= opened);
        // The cast prevents an integer division, which would give 0 until the last draw. The cap
        // keeps the gauge at 100% if more balls were opened.
        float share = Math.Min(1, (float)opened / GuaranteedHeroDraw.DrawsForHero);
        SuperballPanel.Active = true;
        // Pieces whose threshold is reached are opaque, the others faint.
        Pieces.Show(GuaranteedHeroDraw.Steps,
            (piece, from) => piece.Get<Image>()!.Color = Color.White.Fade(from <= opened ? 1 : 0.3f));
        PieceDesc.Text = Lang.MSG($"SUPERBALL_PIECE_DESC{step}");
        PieceGauge.Amount = share;
        PieceGaugeText.Text = share.ToString("0%", Lang.Notation);
    }

    public void OnClose() => Object.Active = false;

    /// <summary>Reserves space at the end of the list for the texts below it.</summary>
    protected override void OnFrame()
    {
        // Checked in each frame, as the flags change after Show. The super ball panel needs the
        // most room and overrides the other values.
        float room = TombstoneDesc.Active ? 122 : 98;
        if (SuperballPanel.Active) room = 162;
        List.Extra = List.Extra with { Y = -room };
    }

    /// <summary>Opens the popup with rewards and their probabilities.</summary>
    /// <param name="chances">A default entry shows the message that ends the list.</param>
    /// <param name="title">Text key of the title.</param>
    void Show(IEnumerable<DropChance> chances, bool isLucky = false, string title = "STAGE_DROP")
    {
        // The title may still be hidden from an earlier lucky list, so the search has to include
        // hidden objects.
        Title.GetBelow<Label>(hiddenToo: true)!.Text = Lang.MSG(title);
        (Title.Active, TitleSuperUP.Active) = (!isLucky, isLucky);
        NoDropItem.Active = TombstoneDesc.Active = SuperballPanel.Active = false;
        Content.Show([.. chances], (row, chance) =>
        {
            var item = row.Get<DropItem>()!;
            if (chance == default) item.SetText(Lang.MSG("SUPER_DROP_POPUP_END"));
            else item.SetData(chance);
        });
        View.RelativeOffset = Vector2.Zero;
        Object.Active = true;
    }
}
