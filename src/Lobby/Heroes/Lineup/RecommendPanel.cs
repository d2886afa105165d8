/*
 * Shows two lineups for one hero: one read at once from RecommendLineupScript, and one that
 * arrives later in a server reply. SetData fills the first, empties the second and sends the
 * request, whose answer goes to ShowPopular. Touching either lineup, or one of its heroes, leads
 * to SwitchTo, which sets isPopular. That field decides which lineup is highlighted, whether the
 * save button works and what Save stores.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Recommends two lineups with a hero: one suggested by the game, and one with which other players win. The player can
/// save either of them.
/// </summary>
public sealed class RecommendPanel : Screen
{
    LineupManager.KIND lineupKind;
    HeroData? heroData;
    /// <summary>
    /// Number of the latest request. Each reply callback keeps the number it was sent with and
    /// compares it with this one.
    /// </summary>
    int asked;
    bool isPopular;

    public required Portrait Hero { get; set; }
    public required Label HeroName { get; set; }
    public required Label RecommendContens { get; set; }
    public required Label HeroRank { get; set; }
    public required RecommendedLineup Recommended { get; set; }
    public required RecommendedLineup Popular { get; set; }
    public required LineupSlots FormationSlotList { get; set; }
    public required Button FormationSaveButton { get; set; }

    RecommendedLineup Front => isPopular ? Popular : Recommended;

    public void SetData(LineupManager.KIND kind, HeroData hero)
    {
        (lineupKind, heroData) = (kind, hero);
        Object.Active = true;
        Hero.Figure = hero.GetFace();
        HeroName.Text = UIColor.OnDark(hero.GetName());
        RecommendContens.Text = HeroRank.Text = "";
        FormationSlotList.SetData(kind, LineupManager.Instance.GetUseFormationSlot(kind));
        Recommended.SetData(Lang.Format("RECOMMEND_LINEUP", Lang.MSG(kind.ToString())),
            RecommendLineupScript.GET_RECOMMEND_LINEUP(hero.ID, kind) ?? []);
        Popular.SetData(Lang.MSG("POPULAR_LINEUP"), []);
        // Must come after SetData, which turns None on for an empty lineup.
        Popular.None.Active = false; // Only the server's answer tells whether there is a popular lineup.
        // Needs both lineups filled first, because SwitchTo checks whether the player owns the
        // front one.
        OnClickRecommendLineup();

        int question = ++asked; // A late answer may belong to another hero.
        AnalyticsPopularHeroLineUp.Request((int)kind, hero.ID, WhileAlive((AnalyticsPopularHeroLineUp reply) =>
        {
            // If a second hero raises asked from 1 to 2, the reply that holds 1 is dropped. After
            // a failed reply the popular lineup stays empty, with None hidden.
            if (question == asked && reply.IsSucceed()) ShowPopular(reply);
        }));
    }

    public void OnClickRecommendLineup() => SwitchTo(isPopular: false);

    public void OnClickPopularLineup() => SwitchTo(isPopular: true);

    public void OnClickSave()
    {
        int slot = FormationSlotList.Shown;
        string loss = RankGap.DescribeLoss(LineupManager.Instance.GetLineup(lineupKind, slot, completed: false) ?? [],
            Front.Heroes.Select(HeroData.GET));
        // Slots count from 0, but the player reads them from 1, so slot 0 is named 1.
        PopupMessage.QUESTION(null, "", Lang.Format("LINEUP_SAVE_QUESION", slot + 1, Lang.MSG(lineupKind.ToString())),
            loss, modal: true, Save, null);
    }

    protected override void OnCreate() =>
        (Recommended.Touched, Popular.Touched) = (OnClickRecommendLineup, OnClickPopularLineup);

    void SwitchTo(bool isPopular)
    {
        this.isPopular = isPopular;
        Recommended.SetFront(!isPopular);
        Popular.SetFront(isPopular);
        // While the popular lineup is still empty, it doesn't count as owned, so it can't be
        // saved.
        FormationSaveButton.Usable = Front.IsOwned;
    }

    void ShowPopular(AnalyticsPopularHeroLineUp reply)
    {
        // A rank of 0 or less means that there is no popular lineup; the labels then say so and
        // the list stays empty.
        bool isUsed = reply.use_rank > 0;
        RecommendContens.Text = isUsed
            ? Lang.Format("RECOMMEND_CONTENTS", Lang.MSG(((LineupManager.KIND)reply.recommend_kind).ToString()))
            : "";
        HeroRank.Text = isUsed
            ? Lang.Format("RECOMMEND_CONTENTS_RANK", reply.use_rank, reply.win_rate)
            : Lang.MSG("POPULAR_LINEUP_NONE");
        Popular.SetData(Lang.MSG("POPULAR_LINEUP"),
            isUsed && reply.line_up != "" ? UIDefine.CONVERT_STRING_TO_INT_ARR(reply.line_up) : []);
        // Keeps the player's choice, but checks the save button again, since the heroes in front
        // may just have changed.
        SwitchTo(isPopular);
    }

    void Save()
    {
        // SUMMON has a formation of its own; every other kind uses the plain one.
        int[] cells = UIDefine.CONVERT_STRING_TO_INT_ARR(lineupKind == LineupManager.KIND.SUMMON
            ? LoginLineupInfo.SummonFormation
            : LoginLineupInfo.PlainFormation);
        LineupManager.Instance.SetLineup(lineupKind, FormationSlotList.Shown, [.. Front.Heroes], cells,
            changeHero: true,
            WhileAlive(() => PopupMessage.MSG(null, "", Lang.MSG("LINEUP_SAVE_OK"), modal: true, null)));
    }
}
