/*
 * Fills one panel with the explanation of whichever reward the player taps. ShowDetail first
 * resets the panel to a neutral state, then a method for the kind of reward adds picture, words,
 * heroes and a button that leads to a fitting screen. Items and mods that improve a hero of this
 * battle go through Offer instead, where a tap on the hero equips him and the reward then leaves
 * the result. Rewards grouped by rank of mod are shown as pages over modList. While isAsked is
 * set, closing, turning pages and choosing another hero are all ignored.
 */
using static Fablemarch.Battle.ResultUIManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Panel over the battle result that explains what a reward is for. New equipment can be given to a hero at once.
/// </summary>
public sealed class ResultUIRewardDetail : RewardEquipPanel
{
    // Seconds for which a hero is shown with the equipment that he has just got.
    const float ShowEquippedSeconds = 1.6f;
    /// <summary>
    /// It also limits the rows of the ranking in ShowTop.
    /// </summary>
    const int MostRows = 5; // Highest number of heroes in the list of those who can use the reward.

    /// <summary>
    /// Space at the sides of the description: without a button (MarginWithoutButton), and with one (BesideWay).
    /// </summary>
    const float MarginWithoutButton = 176, BesideWay = 526;

    const string Title = "BATTLE_RESULT_DEFEAT_TITLE";

    /// <summary>
    /// Results whose mods are shown as pages. Empty for all rewards except those that the default
    /// case of ShowDetail handles.
    /// </summary>
    List<ResultUIData> modList = [];
    /// <summary>
    /// Page shown now, from 0 to modList.Count - 1.
    /// </summary>
    int ModIndex;
    /// <summary>
    /// True from the tap on a hero until his request is refused or given up, or, if it succeeds,
    /// until his new look has been shown for ShowEquippedSeconds.
    /// </summary>
    bool isAsked;

    /// <summary>The player's heroes in this battle.</summary>
    [NotCopied]
    public IReadOnlyList<HeroData> Heroes { get; set; } = [];

    /// <summary>Picture of a place where the reward is used, with the guide who is there.</summary>
    public required SceneObject Picture { get; set; }

    public required Image Scene { get; set; }
    public required Portrait Who { get; set; }
    public required Layout Ranking { get; set; }
    public required SceneObject Prev { get; set; }
    public required SceneObject Next { get; set; }

    /// <summary>
    /// Needs at least one result, because the last one is read for every reward. The defaults are
    /// set before the switch, so each case changes only what differs from them.
    /// </summary>
    public void ShowDetail(Reward reward, List<ResultUIData> results)
    {
        Object.Active = true;
        // ShowMod reads the length of this list. With the pages of an earlier reward still in it,
        // a single mod would get a page number such as (1/3).
        modList = [];
        ModIndex = 0;
        isAsked = false;
        Prev.Active = Next.Active = Ranking.Object.Active = false;
        ShowPlace("meadow", "");
        ShowHeroes([], null);
        Talk(Title, "");
        // A series of battles shows the last result, except gold and balls, which are added up.
        var result = results[^1];
        switch (reward)
        {
            case Reward.Sync: ShowSync(); break;
            case Reward.Gold:
                Explain("etc/gold_big", "GOLD", results.Sum(one => one.gold).ToString("#,##0", Lang.Notation),
                    "RESULT_DETAIL_GOLD");
                LinkToHeroes(Heroes);
                break;
            case Reward.Chip:
                Explain("etc/chip_big", "CHIP", result.GetChipString(), "RESULT_DETAIL_CHIP");
                LinkToHeroes(Heroes);
                break;
            case Reward.Ball: ShowBalls("etc/ball_normal", "BALL", results.Sum(one => one.ball), "RESULT_DETAIL_BALL");
                break;
            case Reward.BallSuper:
                ShowBalls("etc/ball_super", "BALL_SUPER", result.ball_super, "RESULT_DETAIL_BALL_SUPER");
                break;
            case Reward.Spray: ShowSpray(result.spray_id); break;
            case Reward.BoxPoint:
                Explain("etc/box_gold", "LEAGUE_TAB_BOX", result.GetBoxPointString(), "RESULT_DETAIL_BOX");
                ShowPlace("meadow", "saffron");
                break;
            case Reward.Item: ShowItem(ItemScript.GET(result.item_id)!); break;
            case Reward.Mod: ShowMod(ModScript.GET(result.mod_id)!); break;
            case Reward.Point:
                ShowTop("mark/trophy", "RESULT_SCORE", result.top_point_ranking_list,
                    $"{result.GetPointString()}\n{result.GetMyRankingString()}");
                break;
            case Reward.Rank:
                ShowTop("nav/league", "LEAGUE", result.top_league_ranking_list, result.GetMyLeagueRankingString());
                break;
            default:
                // The distance from ModNormal is compared with the rank as a number: ModNormal
                // itself gives 0, and a reward one higher gives 1. Results without a mod have a
                // null rank, which equals no number, so they are left out.
                modList = results.FindAll(one => (int?)ModScript.GET(one.mod_id)?.Rank == reward - Reward.ModNormal);
                ShowPage();
                break;
        }
    }

    public void OnClickNext() => TurnPage(1);

    public void OnClickPrev() => TurnPage(-1);

    /// <summary>
    /// Result does the closing. Offer calls it directly once the equipped hero has been shown.
    /// </summary>
    public void OnClickClose()
    {
        if (!isAsked) Result.OnClickRewardDetail();
    }

    /// <summary>
    /// The description makes room for the button: its width shrinks by 526 if there is one, and by
    /// only 176 if not. All buttons are set through here, so the two can't get out of step.
    /// </summary>
    protected override void ShowWay(string key, Action? go)
    {
        base.ShowWay(key, go);
        EquipDetailDesc.Rect.Extra =
            EquipDetailDesc.Rect.Extra with { X = go == null ? -MarginWithoutButton : -BesideWay };
    }

    /// <summary>Shows a reward with an explanation.</summary>
    void Explain(string icon, string name, string count, string words)
    {
        ShowThing(Resources.Load<Sprite>(icon), Lang.MSG(name), count);
        Talk(Title, words);
        // Hides the button of the reward shown before. Callers who want one must set it after
        // Explain, or it would vanish again.
        ShowWay("", null);
    }

    void ShowBalls(string icon, string name, int count, string words)
    {
        Explain(icon, name, count.ToString(Notation.Times, Lang.Notation), words);
        ShowPlace("yarnhouse", "saffron");
        SetLink("RELAY_STATION", "etc/icon_relaystation", View.relayStation);
    }

    /// <summary>
    /// An empty name for who shows the place without a guide.
    /// </summary>
    void ShowPlace(string scene, string who)
    {
        Picture.Active = true;
        Scene.Sprite = Resources.Load<Sprite>($"scene/{scene}");
        (Who.Figure, Who.Object.Active) = (who, who != "");
    }

    /// <summary>
    /// Sets the icon of the shared button Go and makes it open a view. The optional data tells that
    /// view what to show first.
    /// </summary>
    void SetLink(string name, string icon, View view, string? data = null)
    {
        Go.Object.Part<Image>("Line/Icon").Sprite = Resources.Load<Sprite>(icon);
        ShowWay(name, () => GameMaster.Instance.SceneToUIFlow(view, data));
    }

    /// <summary>Shows heroes and a button that leads to the hero screen.</summary>
    /// <param name="heroes">Heroes for whom the reward is.</param>
    /// <param name="opened">Hero whom the screen shows first. Null for the one whom the player has looked at
    /// last.</param>
    void LinkToHeroes(IReadOnlyList<HeroData> heroes, HeroData? opened = null)
    {
        ShowHeroes(heroes, null);
        SetLink("HERO", "etc/icon_hero", View.hero,
            opened == null ? null : HeroBookView.BuildInitData(opened.ID, LineupManager.KIND.MAX, main_to_hero: false));
    }

    void ShowSync()
    {
        var user = UserData.Instance;
        Explain("nav/heart", "SYNC", UIColor.OnPaper(user.GetSync()), "");
        // Explain got no words and so has hidden the speech bubble. It is shown again here and
        // filled directly, because this text contains the player's numbers and Talk takes only a
        // key.
        Talks.Active = true;
        EquipDazoDesc.Text = user.IsSyncMax()
            ? Lang.MSG("TOOL_TIP_SYNC_EXP_MAX")
            : Lang.Format("RESULT_DETAIL_SYNC", user.Exp, user.GetNextSyncExp());
        ShowPlace("study", "colophon");
        SetLink("GOGGLE", "etc/icon_goggle", View.main, MainViews.SmartGogglesPage);
    }

    void ShowSpray(int id)
    {
        var spray = SprayScript.GET(id)!;
        ShowThing(Resources.Load<Sprite>("etc/spray_color"), spray.GetColorNameWithRankColor(), Lang.MSG("SPRAY"));
        Talk(Title, "RESULT_DETAIL_SPRAY");
        // Must follow ShowThing, which sets the icon back to white. For the same reason the tint
        // doesn't stay for the next reward.
        EquipDetailIcon.Color = spray.NewColor;
        LinkToHeroes(Heroes);
    }

    void ShowItem(ItemScript item)
    {
        ShowThing(item.GetImage(), item.GetNameWithColor(), item.GetAbilityText(separation: false),
            item.Rank > UIDefine.RANK.NONE);
        // Only heroes of this battle are offered the item. If none of them gains, the panel just
        // tells who could wear it.
        HeroData[] gaining = [.. Heroes.Where(hero => EquipmentAdvice.WouldImprove(hero, item))];
        if (gaining.Length > 0)
            Offer("ITEM", gaining, (hero, answered) => hero.RequestEquipItem(item.ID, WhileAlive(answered)), item.ID,
                0);
        else
        {
            var best = EquipmentAdvice.BestHeroFor(item);
            var suited = HeroData.GET_HERO_DATAS().Where(hero => hero.IsOwn && item.Suits(hero.ID));
            // True sorts above false, so the best hero comes first and the others keep their
            // order. If he is seventh of eight, the list has him and then the first four of the
            // others. Without the sorting, the limit of five could cut him off.
            HeroData[] wearers = [.. suited.OrderByDescending(hero => hero == best).Take(MostRows)];
            Talk(Title, wearers.Length > 0 ? "RESULT_DETAIL_ITEM" : "RESULT_DETAIL_ITEM_NOBODY");
            LinkToHeroes(wearers.Length > 0 ? wearers : Heroes, best);
        }
    }

    void ShowMod(ModScript mod)
    {
        string about = mod.GetBuffStrings();
        // The page number counts from 1: index 1 of three mods gives (2/3). A single mod gets
        // none.
        if (modList.Count > 1) about += $"\n<color=ink3>({ModIndex + 1}/{modList.Count})</color>";
        ShowThing(mod.GetImage(), mod.GetNameWithColor(), about, mod.Rank > UIDefine.RANK.NONE);
        // A negative place means that the mod has no use for this hero. Equip relies on this check
        // when it uses the place as an index.
        HeroData[] gaining = [.. Heroes.Where(hero => EquipmentAdvice.PlaceFor(hero, mod) >= 0)];
        if (gaining.Length > 0) Offer("MOD", gaining, (hero, answered) => Equip(hero, mod, answered), 0, mod.ID);
        else
        {
            Talk(Title, "RESULT_DETAIL_MOD");
            LinkToHeroes(Heroes);
        }
    }

    /// <summary>
    /// Equips a hero with a mod. If this costs the player something, such as the mod that is replaced, he is asked
    /// first.
    /// </summary>
    void Equip(HeroData hero, ModScript mod, Action<bool> answered)
    {
        // Every way through this method must end in one call of answered. If a refusal by the
        // player weren't passed on as false, isAsked would stay set and the panel would be stuck.
        int place = EquipmentAdvice.PlaceFor(hero, mod);
        if (ModScript.GET(hero.ModID[place]) is not { } lost) Pay();
        else
            PopupMessage.QUESTION(null, Lang.MSG("MOD_EQUIP_TITLE"),
                Lang.Format("MOD_EQUIP_DESC1", mod.GetNameWithColor()), Lang.Format("MOD_RECOMMEND_LOST", lost.name),
                modal: true, Pay, () => answered(false));

        // Reached at once if the place is empty, otherwise after the player has agreed to lose the
        // old mod. The request goes out only from the first callback of AskPrice.
        void Pay() =>
            EquipmentCopyRules.AskPrice([mod.ID], () => hero.RequestEquipMod(place, mod.ID, WhileAlive(answered)),
                () => answered(false));
    }

    /// <summary>Lets the player choose a hero for the new equipment. If the server refuses, nothing changes.</summary>
    void Offer(string kind, HeroData[] heroes, Action<HeroData, Action<bool>> equip, int itemId, int modId)
    {
        // The kind, ITEM or MOD, becomes part of the key, as in DAZO_ADVICE_TO_NEW_MOD_EQUIP_1.
        Talk("DAZO_ADIVICE_TITLE_0", $"DAZO_ADVICE_TO_NEW_{kind}_EQUIP_1");
        ShowWay("", null);
        ShowHeroes(heroes, (hero, cell) =>
        {
            // A second tap, on this hero or another, would send a second request for the same
            // reward.
            if (isAsked) return;
            isAsked = true;
            equip(hero, isWorn =>
            {
                // Released before the answer is looked at, so that after a refusal the player can
                // choose again.
                isAsked = false;
                if (!isWorn) return;
                // Locked once more while the new look is shown, since the panel is about to close
                // by itself.
                isAsked = cell.Part("EquipEffect").Active = true;
                ShowLook(cell, hero);
                Talk("DAZO_ADIVICE_TITLE_2", "DAZO_ADVICE_TO_MOD_ITEM_EQUIP_2");
                After(ShowEquippedSeconds, () =>
                {
                    isAsked = false;
                    // One of the two IDs is 0, as a reward is either an item or a mod.
                    Result.RemoveRewardAfterEquip(itemId, modId);
                    Result.OnClickRewardDetail();
                });
            });
        });
    }

    void ShowTop(string icon, string name, TopRanking[]? rows, string own)
    {
        ShowThing(Resources.Load<Sprite>(icon), Lang.MSG(name), own);
        ShowWay("", null);
        // Matches null as well as an empty list. Then the picture of the place stays, and heroes
        // fill the space instead of a ranking.
        if (rows is not [_, ..])
        {
            ShowHeroes(Heroes, null); // The heroes who achieved the score.
            return;
        }
        (Picture.Active, Ranking.Object.Active) = (false, true);
        Talk(Title, "RESULT_DETAIL_TOP");
        // Index counts from 0, so the first row gets rank 1.
        Ranking.Show([.. rows.Take(MostRows).Index()], (row, one) =>
        {
            row.Part<Label>("Rank").Text = Lang.Format("LEAGUE_RANK", one.Index + 1);
            row.Part<Label>("Nickname").ShowVerbatim(one.Item.nickname);
            row.Part<Label>("Point").Text = Lang.Format("BATTLE_RESULT_POINT", UIDefine.POINT_WITH_K(one.Item.s));
        });
    }

    void TurnPage(int by)
    {
        // Steps beyond either end are ignored: with three mods, a step of 1 from index 2 would
        // give 3 and does nothing. An empty list allows no step at all.
        if (isAsked || ModIndex + by < 0 || ModIndex + by >= modList.Count) return;
        ModIndex += by;
        ShowPage();
    }

    /// <summary>
    /// Shows the mod at ModIndex with the arrows that lead somewhere: on the first page only Next,
    /// on the last only Prev, and neither for a single mod. ShowMod then decides anew who can use
    /// this mod.
    /// </summary>
    void ShowPage()
    {
        if (modList.Count == 0) return;
        (Prev.Active, Next.Active) = (ModIndex > 0, ModIndex < modList.Count - 1);
        ShowHeroes([], null);
        ShowMod(ModScript.GET(modList[ModIndex].mod_id)!);
    }
}
