/*
 * Builds one line for each daily activity whenever the popup is shown, from the player's record
 * and the game's script tables. OnShow works out a condition and a progress text for each line and
 * hands them to Show, which also sets what a tap does. Treasure ship prizes arrive later: one
 * request has to succeed before the next is sent, and ShowNet then fills in that line.
 * Explorations are redrawn by a timer instead, because their remaining times run down. Taps lead
 * through Go, which opens the page and closes this popup.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;
using static Fablemarch.Lobby.WorldView.View;

namespace Fablemarch.Lobby;

/// <summary>
/// Popup with an overview of the day: the player's progress in all daily activities, with a button to each of them.
/// </summary>
public sealed class CurrentStatePopup : Screen
{
    /// <summary>
    /// Each "Faces" object needs at least this many children, because ShowExplorations accesses
    /// them by index.
    /// </summary>
    const int ShownExplorersOfRace = 3; // Number of places for heroes of each race who are on an exploration.
    const int Hour = 3600; // In seconds.

    /// <summary>
    /// Its children are found by the names that OnShow passes to Show, so renaming one in the scene
    /// breaks its line.
    /// </summary>
    public required SceneObject Lines { get; set; }
    /// <summary>
    /// Holds one child for each race, in the order of the race numbers.
    /// </summary>
    public required SceneObject Rambling { get; set; }

    /// <summary>Parent of the prizes that the treasure ship currently offers.</summary>
    public required SceneObject Treasures { get; set; }

    static UserRecord Record => UserRecord.Instance;

    static UserData Player => UserData.Instance;

    protected override void OnCreate() => Object.Get<Popup>()!.CloseAction = Close;

    protected override void OnShow()
    {
        bool isWarIslandOpen = TutorialManager.IsComplete(TutorialScript.SORT.FIRST_WARISLAND);
        // Missions are checked by index from 0 to MISSION_MAX - 1, while world missions are
        // counted from the list itself.
        int missions = Enumerable.Range(0, UserRecord.MISSION_MAX).Count(Record.IsCompletedMission),
            worldMissions = Record.WorldMissionList.Count(IsDone);
        Show("DayMission", "",
            Part("COMPLETE_COUNT", missions, UserRecord.MISSION_MAX, missions == UserRecord.MISSION_MAX), View.mission);
        // The line counts as unlocked only if the first world mission has a positive ID; otherwise
        // the condition is shown instead of the count.
        Show("WeekMission", Record.GetWorldMission(0) is { i: > 0 } ? "" : "CONDITION_WEEK_MISSION",
            Part("COMPLETE_COUNT", worldMissions, Record.WorldMissionList.Count,
                worldMissions == Record.WorldMissionList.Count), View.world, To(weekMission));
        // The state stays empty until ShowNet writes the number of prizes left.
        Show("JoeTreasureShip", isWarIslandOpen ? "" : "CONDITION_DEFENCE", "", View.world, To(treasureShip));
        Show("TombStone", Player.GetSyncRate(Player.Exp) >= SyncLevels.TombstonePercent ? "" : "CONDITION_TOMB_SOTNE",
            Left("CHALLENGE_COUNT", Record.GetRemainTombStoneChallengeCount(), Record.DailyTombStoneTotalMAX),
            View.world, To(tombsone));
        Show("Defence", isWarIslandOpen ? "" : "CONDITION_DEFENCE",
            Left("CHALLENGE_COUNT", Record.GetRemainDefenceChallengeCount(), Record.DailyDefenceWinMAX), View.WarIsland,
            "defence");
        Show("Summon", Player.IsCompletedStage(SummonRanks.UnlockStage) ? "" : "CONDITION_SUMMON",
            Left("CHALLENGE_COUNT", Record.GetRemainSummonChallengeCount(), Record.DailySummonTotalMAX), View.WarIsland,
            "summon");
        var lessons = ClickSchoolScript.GET_LIST();
        // Adds up the rewards not yet collected. With lessons worth 3 and 5 of which the first is
        // rewarded, the line shows 5 of 8.
        int ballsOfLessons = lessons.Where(lesson => !Record.IsAlreadyRewardSchool(lesson.id))
            .Sum(lesson => lesson.rewardBallSuper);
        Show("ClickSchool", "",
            Left("BALL_SUPER_REWARD", ballsOfLessons, lessons.Sum(lesson => lesson.rewardBallSuper)),
            View.click_school, ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.STATISTICS, 0));
        // Pairs each stage with each challenge level from 1 up. A level is worth as many balls as
        // its number, so a stage with only levels 2 and 3 open adds 5 to what is left.
        var levels =
            (from stage in StageDataScript.GET_LIST() from level in Enumerable.Range(1, ChallengeLevels.Levels)
                select (stage.ID, level)).ToList();
        int ballsOfChallenges = levels.Where(one => !Player.IsCompleteChallenge(one.ID, one.level))
            .Sum(one => one.level);
        Show("World", "", Left("BALL_SUPER_REWARD", ballsOfChallenges, levels.Sum(one => one.level)), View.world,
            To(challengeInfo));
        // Hides what an earlier showing left behind; if a request fails, the prizes stay hidden.
        foreach (var prize in Treasures.Children) prize.Active = false;
        // The server creates the first prizes when it gets this request.
        if (isWarIslandOpen) TreasureShipMain.Request(WhileAlive((TreasureShipMain ship) =>
        {
            if (ship.IsSucceed()) TreasureShipDrawList.Request(WhileAlive<TreasureShipDrawList>(ShowNet));
        }));
        // Runs at once and then every second, so the times count down and finished explorations
        // change while the popup is open.
        Every(1, ShowExplorations, first: 0);
    }

    /// <summary>
    /// An empty entry or a mission without a script counts as not done, though it still counts
    /// towards the total.
    /// </summary>
    static bool IsDone(WorldMission? worldMission) =>
        worldMission != null && WorldMissionScript.GET(worldMission.i) is { } mission
        && worldMission.c >= mission.count;

    /// <summary>Creates the parameter that opens a page of the world map.</summary>
    static string To(WorldView.View place) => WorldView.BuildInitData(place, -1);

    /// <summary>
    /// Only the count is coloured, not the total. The caller decides what green means: for missions
    /// that all are done, for Left that something remains.
    /// </summary>
    static string Part(string key, int count, int all, bool isDone) =>
        Lang.Format(key, $"<color={(isDone ? "greenD" : "redD")}>{count}</color>", all);

    /// <summary>Describes how much is left of something.</summary>
    static string Left(string key, int left, int all) => Part(key, Math.Max(0, left), all, left > 0);

    /// <summary>Shows the state of one place, and what a tap on it opens.</summary>
    /// <param name="condition">Key of the text that tells when this place is unlocked; empty if it is.</param>
    void Show(string name, string condition, string state, View view, string? data = null)
    {
        var line = Lines.Find(name)!;
        bool isOpen = condition == "";
        // A locked line tells its condition and drops the state, so callers may compute the state
        // without checking for the lock.
        line.Part<Label>("State").Text = isOpen ? state : Lang.MSG(condition);
        (line.Part("Arrow").Active, line.Part("Lock").Active) = (isOpen, !isOpen);
        // Line and arrow share one handler. It remembers whether the line was open when it was
        // drawn, so something unlocked later needs another OnShow before a tap works.
        line.Get<Button>()!.Tapped = line.Part<Button>("Arrow").Tapped = () =>
        {
            if (isOpen) Go(view, data);
        };
    }

    /// <summary>Opens a page. When the player goes back from it, this overview is shown again.</summary>
    void Go(View view, string? data)
    {
        // The callback looks the popup up again when the player comes back and does nothing if
        // there is none.
        UIViewManager.Instance.GoPage(view, data,
            static () => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.CURRENT_STATE)?.Active = true);
        Close();
    }

    void ShowNet(TreasureShipDrawList reply)
    {
        if (!reply.IsSucceed()) return;
        Lines.Part<Label>("JoeTreasureShip/State").Text =
            Lang.Format("SHIP_LEFT", reply.list.Sum(prize => prize.c), reply.list.Sum(prize => prize.m_c));
        // Places beyond the end of the list get the default value, so a shorter list also updates
        // the places left over. Prizes beyond the last place aren't displayed but still count in
        // the sums above.
        for (int i = 0; i < Treasures.Children.Count; i++)
            TreasureShipPrizeDisplay.Lay(Treasures.Children[i], reply.list.ElementAtOrDefault(i));
    }

    void ShowExplorations()
    {
        for (int race = 1; race <= Rambling.Children.Count; race++)
        {
            // Race numbers start at 1 and children at 0, hence the race - 1 below.
            var whose = (Unit.RACE)race;
            // Collects the exploration places, not the heroes, because the remaining time is asked
            // for by place. Places without a hero match no race.
            var places = Enumerable.Range(0, HeroData.EXPLORATION_MAX)
                .Where(place => HeroData.GET(HeroData.GET_EXPLORATION_HERO(place))?.UNIT_SCRIPT.race == whose).ToList();
            for (int i = 0; i < ShownExplorersOfRace; i++)
            {
                var walker = Rambling.Children[race - 1].Part("Faces").Children[i];
                // With two explorers of a race, the third position gets null and is drawn as free.
                // Explorers beyond the last position aren't shown.
                var hero = i < places.Count ? HeroData.GET(HeroData.GET_EXPLORATION_HERO(places[i])) : null;
                walker.Part<Image>("HeroFace").Sprite =
                    Resources.Load<Sprite>(hero == null ? "cell/empty" : $"cell/portrait_{race}");
                walker.Part("HeroFace/Face").Active = hero != null;
                walker.Part("HeroFace/Free").Active = hero == null;
                walker.Part<Image>("HeroFace/Face").Sprite = HeroFace.GET_FACE_SPRITE(hero?.GetFace());
                // A hero is only found if i is within the list, so places[i] can't fail here.
                walker.Part<Label>("Time").Text = hero == null
                    ? ""
                    : TimeText((long)HeroData.GET_EXPLORATION_REMAIN_TIME(places[i]));
                // Free positions can be tapped too; they open the exploration page for the same
                // race.
                walker.Part<Button>("HeroFace").Tapped = () =>
                    Go(View.world, WorldView.BuildInitData(exploration, (int)whose));
            }
        }
    }

    /// <summary>
    /// Seconds are cut off, not rounded: 3725 gives 01:02, and the last 59 seconds show 00:00. The
    /// text for a finished exploration appears at 0 or below.
    /// </summary>
    static string TimeText(long seconds) =>
        seconds <= 0 ? Lang.MSG("HERO_WORK_EXPLORATION_COMPLETE") : $"{seconds / Hour:00}:{seconds % Hour / 60:00}";
}
