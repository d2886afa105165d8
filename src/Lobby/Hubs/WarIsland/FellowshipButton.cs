/*
 * Shows progress towards the next fellowship reward and reacts to a tap according to that
 * progress. Now picks the level and experience for Kind from the shared UserRecord, and SetExp
 * turns them into text, bar and state. Touch reads the record again: a full bar requests the
 * reward, anything less opens a guide. Kind must be set before OnShow, as setting it doesn't
 * redraw the button.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Button with the player's fellowship level in a battle mode, which rises with battles in this mode. When the bar is
/// full, a tap takes the reward.
/// </summary>
public sealed class FellowshipButton : Component
{
    const int HighestLevel = 100; // Level at which the fellowship is complete. Then the button gives no more rewards.
    const float BarLength = 100; // Length of the full progress bar.

    public required Label TitleText { get; set; }
    public required Label LvText { get; set; }
    public required Image filledImage { get; set; }
    public required SceneObject borderImage { get; set; }
    public required SceneObject BoxImage { get; set; }
    public required SceneObject FellowshipImage { get; set; }

    /// <summary>Number of a <see cref="FellowshipKind"/>.</summary>
    public int Kind { get; set; }

    (int Level, int Exp) Now
    {
        get
        {
            var record = UserRecord.Instance;
            return (FellowshipKind)Kind switch
            {
                FellowshipKind.Summon => (record.FellowshipSummonLv, record.FellowshipSummonExp),
                FellowshipKind.Defence => (record.FellowshipDefenceLv, record.FellowshipDefenceExp),
                _ => (record.FellowshipConquestCompetitionLv, record.FellowshipConquestCompetitionExp),
            };
        }
    }

    public void SetExp(int level, int exp)
    {
        // The ratio is in percent of the current level. At the highest level it is set to 0, so
        // that the button can't look ready for a reward.
        int ratio = level >= HighestLevel ? 0 : FellowshipScript.GetExpRatio(level, exp);
        bool isReady = ratio >= 100;
        borderImage.Active = isReady;
        BoxImage.Active = isReady;
        LvText.Object.Active = !isReady;
        // The ratio forms the decimals: level 7 with ratio 45 gives 7.45. An untouched fellowship
        // shows a plain 0.
        string percent = (level, ratio) is (0, 0) ? "0" : (level + ratio / 100f).ToString("0.00", Lang.Notation);
        if (level >= HighestLevel) percent = "100";
        LvText.Text = percent + Lang.PERCENT;
        // The highest level needs its own case because its ratio is 0, which would empty the bar.
        // Otherwise ratio 45 gives length 45, and the clamp stops surplus experience from
        // stretching the bar.
        filledImage.Rect.Size =
            new(BarLength * (level >= HighestLevel ? 1 : Math.Clamp(ratio / 100f, 0, 1)), filledImage.Rect.Size.Y);
        FellowshipImage.Get<Image>()!.Grey = (level, ratio) is (0, 0);
        // Touch doesn't test for the highest level itself and relies on this.
        Object.Get<Button>()!.Usable = level < HighestLevel;
    }

    protected override void OnCreate() => Object.Get<Button>()!.Tapped = Touch;

    protected override void OnShow() => Refresh();

    void Refresh() => SetExp(Now.Level, Now.Exp);

    void Touch()
    {
        var (level, exp) = Now;
        if (FellowshipScript.GetExpRatio(level, exp) >= 100)
        {
            FellowshipReward.Request(Kind, WhileAlive((FellowshipReward reply) =>
            {
                // After a failed request the button stays as it is, so the player can tap again.
                if (!reply.IsSucceed()) return;
                Refresh();
                PopupReward.OPEN(null, PopupReward.OpenKind.fellowship, PopupReward.OpenType.NormalOpen, "",
                    PopupReward.ResourceType.mod, reply.mod_id, 1,
                    static () => RecordManager.Instance.SaveData(RecordData.Kind.New), null);
            }));
            return;
        }
        // Levels 0 to 4 give the first guide, 5 to 10 the second and higher ones the third. The
        // page is added to an enum value, so the three guides of a mode must stay consecutive in
        // TutorialScript.SORT.
        int page = level switch { < 5 => 0, <= 10 => 1, _ => 2 };
        TutorialManager.Instance.goGuideTutorialSort((FellowshipKind)Kind switch
        {
            FellowshipKind.Summon => TutorialScript.SORT.GUIDE_WARISLAND_FELLOWSHIP_SUMMON_1 + page,
            FellowshipKind.Defence => TutorialScript.SORT.GUIDE_WARISLAND_FELLOWSHIP_DEFENCE_1 + page,
            _ => TutorialScript.SORT.GUIDE_WARISLAND_FELLOWSHIP_CONQEST_COMPETITION_1 + page,
        }, []);
    }
}
