/*
 * Fills the in-memory reward history with one record for each RewardPlace except None, adds three
 * richer records that cover further kinds of rewards, and then opens the history screen. Details
 * supplies the text that goes with each source. The screen is copied last, when the records are
 * already there.
 */
using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Tools;

public sealed class HistoryExhibit : Exhibit
{
    public override string About => "the history of received rewards, with each source and each kind";

    public override float Moment => 1;

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        var records = RecordManager.Instance;
        records.isLoginComplete = true; // Only in memory, because there is no account here.
        // Reversed, so the place with the highest enum value is recorded first.
        foreach (var place in Enum.GetValues<RewardPlace>().Where(place => place != RewardPlace.None).Reverse())
            records.ItemGet(place, new AddResourceData().AddChip(50), Details(place), false);
        records.ItemGet(RewardPlace.Ball,
            new AddResourceData().AddHero(3).AddBanner(3).AddHeroUpgrade(new() { id = 2 }), "1000", false);
        records.ItemGet(RewardPlace.Exploration,
            new AddResourceData().AddMod(ModScript.GET_SUPERS(false)[0], 2).AddSkin(SkinScript.GET_LIST()[0].ID)
                .AddSpray(1, 12), "1,8", false);
        // Last throws if no item has the rank SUPER, so the item table has to be loaded by Init
        // before.
        int superItem = ItemScript.GET_LIST().Last(item => item.Rank == UIDefine.RANK.SUPER).ID;
        records.ItemGet(RewardPlace.World,
            new AddResourceData().AddGold(12_500).AddItem(1001).AddItem(superItem, 3).AddBallSuper(5), "1,4", false);
        Resources.Load<SceneObject>("state/History")!.Copy().Active = true;
    }

    /// <summary>
    /// The form of the text depends on the place: a word, a number, a pair, or title and body
    /// separated by a line break. A new RewardPlace gets "1,3" unless it has its own case.
    /// </summary>
    static string Details(RewardPlace place) => place switch
    {
        RewardPlace.ToChips or RewardPlace.Combination => "mod",
        RewardPlace.TimeBox => "normal",
        RewardPlace.Fellowship => "SUMMON,2",
        RewardPlace.Attendance => "3",
        RewardPlace.MessageAdmin => $"{Lang.MSG("LETTER_first_TITLE")}\n{Lang.MSG("LETTER_first_TEXT")}",
        _ => "1,3",
    };
}
