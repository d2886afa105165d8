/*
 * Lets the player page through the challenge levels, starting at their own each time the screen is
 * shown. Both arrow buttons and the opening go through one method, which stores the clamped level
 * and then refills the texts, the remaining rewards and the stage cards from it. Browsing changes
 * only what is displayed, not the player's level. Levels appear as percentages, 100 plus the
 * level.
 */
namespace Fablemarch.Lobby;

/// <summary>Explains the challenge levels: what each one brings, and which rewards the player can still get.</summary>
public sealed class WorldChallengeInfo : Screen
{
    /// <summary>
    /// Number of tries per day in each of the defence, summon and tombstone modes, for a player without a challenge
    /// level.
    /// </summary>
    const int TriesWithoutLevel = 5;

    /// <summary>
    /// Level on display, from 0 to CHALLENGE_MAX; it may differ from the player's own level.
    /// </summary>
    int curChallengeNo;

    public required Label TitleText { get; set; }
    public required SceneObject UpgradeButton { get; set; }
    public required SceneObject DowngradeButton { get; set; }
    public required Label MissionRewardText { get; set; }
    public required Label ChallengeCountText { get; set; }
    public required Label NextGradeText { get; set; }
    public required Label RemainClearTitle { get; set; }
    public required SceneObject RemainClearRewardImage { get; set; }
    public required Label RemainClearRewardText { get; set; }
    public required Label CurrentChallengeText { get; set; }
    public required ScrollArea Scroll { get; set; }
    public required Layout Content { get; set; }

    public void OnClickUpgrade() => Browse(curChallengeNo + 1);

    public void OnClickDowngrade() => Browse(curChallengeNo - 1);

    protected override void OnShow()
    {
        int level = UserData.Instance.GetChallengeLevel();
        CurrentChallengeText.Text = Lang.Format("CURRENT_CHALLENGE_LEVEL", 100 + level);
        Browse(level);
    }

    static string Number(int value) => value.ToString("N0", Lang.Notation);

    static string ColourText(bool isGood, string text, string good) =>
        $"<color={(isGood ? good : "redL")}>{text}</color>";

    /// <summary>
    /// The level is stored first because everything below, including ShowRest, reads the field and
    /// not the parameter. Clamping makes a step past either end harmless, and the buttons are
    /// hidden there.
    /// </summary>
    void Browse(int level)
    {
        curChallengeNo = Math.Clamp(level, 0, StageDataScript.CHALLENGE_MAX);
        UpgradeButton.Active = curChallengeNo < StageDataScript.CHALLENGE_MAX;
        DowngradeButton.Active = curChallengeNo > 0;
        var user = UserData.Instance;
        // Amber marks a level up to the player's own, red a higher one.
        TitleText.Text = Lang.Format("CHALLENGE_LEVEL_TITLE",
            ColourText(curChallengeNo <= user.GetChallengeLevel(), $"{100 + curChallengeNo}{Lang.PERCENT}", "amberL"));
        ChallengeCountText.Text =
            Lang.Format("BATTLE_TRY_COUNT_BONUS", curChallengeNo, curChallengeNo + TriesWithoutLevel);

        // Counts the stages completed at the level after the displayed one. It turns green once it
        // reaches StagesForLevel; at the last level the text stays empty. With level 2 displayed,
        // the text names 103.
        int next = user.GetCompleteChallengeLevelCount(curChallengeNo + 1);
        NextGradeText.Text = curChallengeNo == StageDataScript.CHALLENGE_MAX
            ? ""
            : Lang.Format("NEXT_CHALLENGE_LEVEL", curChallengeNo + 101,
                ColourText(next >= IPlayerInventory.StagesForLevel, $"{next}", "greenL"));

        // The factor scales both gold and chips at level 0 too, where only the bonus text is left
        // out.
        int factor = ChallengeLevels.MissionFactor(curChallengeNo);
        string bonus = curChallengeNo == 0 ? "" : Lang.Format("WEEKLY_MISSION_REWARD_BONUS", factor);
        MissionRewardText.Text = Lang.Format("WEEKLY_MISSION_REWARD", bonus,
            Number(factor * ChallengeLevels.MissionGold), Number(factor * ChallengeLevels.MissionChip));

        ShowRest(user);
        var stages = StageDataScript.GET_LIST();
        Content.Show(stages, (card, stage) => card.Get<WorldChallengeInfoData>()!.SetData(stage, curChallengeNo));
        Scroll.RelativeOffset = Vector2.Zero;
    }

    /// <summary>
    /// Shows the rewards that the player can still get for first victories at the displayed challenge level.
    /// </summary>
    void ShowRest(UserData user)
    {
        var stages = StageDataScript.GET_LIST();
        // At level 0 this count decides nothing: there, rewards remain until the last stage in the
        // list is completed.
        int rest = stages.Length - user.GetCompleteChallengeLevelCount(curChallengeNo);
        bool isRest = curChallengeNo == 0 ? !user.IsCompletedStage(stages[^1].ID) : rest > 0,
            hasBallReward = isRest && curChallengeNo > 0;
        RemainClearTitle.Object.Active = isRest;
        RemainClearTitle.Text = Lang.MSG(curChallengeNo == 0 ? "STAGE_CLEAR_REWARD" : "REMAIN_FIRST_CLEAR_REWARD");
        RemainClearRewardImage.Active = RemainClearRewardText.Object.Active = hasBallReward;
        // Each open stage counts as many rewards as the level's number: 4 stages left at level 3
        // show 12.
        RemainClearRewardText.Show(rest * curChallengeNo, Notation.Times);
    }
}
