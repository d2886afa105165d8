/*
 * Fills the attendance calendar from UserRecord and UserData and reports to the caller when it
 * closes. SHOW keeps the caller's callback in a static field and activates the popup; OnShow then
 * draws the day slots, the row of weekly doors and the super pass part. If the day's stamp is
 * still due, OnShow also starts Step, which adds the stamp and its sound after a short delay.
 * Leave and Follow both hand over CloseAtOnce, which hides the calendar and calls the callback.
 * The attendance count must be 1 to 7 here, because it selects a slot by name.
 */
using static Fablemarch.Game.SoundManager;

namespace Fablemarch.Lobby;

/// <summary>
/// The attendance calendar (players: Footprints). Shows the rewards for seven days of attendance and for each week, and
/// stamps the current day at its first opening.
/// </summary>
public sealed class PopupAttendance : Screen
{
    const int ATTENDANCE_COUNT_MAX = 7; // Number of days on the calendar.

    /// <summary>Seconds from the opening of the calendar until the current day is stamped.</summary>
    const float StampDelay = 0.7f;

    /// <summary>Rightmost position of the walking figure, so that it stays in front of the door.</summary>
    const float RightmostFigureX = 110;

    /// <summary>
    /// Background scene, footprint picture and walking figure of the calendar. They change each week.
    /// </summary>
    static readonly IReadOnlyList<(string Scene, string Print, string Walker)> ways =
        [("scene/path_grass", "calendar/print_warm", "yeti_7"), ("scene/path_sand", "calendar/print_warm", "yeti_7"),
            ("scene/path_snow", "calendar/print", "yeti")];

    /// <summary>
    /// Static because SHOW sets it without an instance. CloseAtOnce takes it out again.
    /// </summary>
    static Action? whenClosed;

    public required Image Scene { get; set; }
    public required Row Doors { get; set; }
    public required Image BarGuage { get; set; }
    public required SceneObject Days { get; set; }
    public required Portrait Walker { get; set; }
    public required SceneObject Day7Effect { get; set; }
    public required Image RewardImage7 { get; set; }
    public required Label RewardCount7 { get; set; }
    public required SceneObject SuperPassDays { get; set; }
    public required Label RemainDay { get; set; }
    public required SceneObject SuperPassBuy { get; set; }

    static UserRecord Record => UserRecord.Instance;

    /// <summary>
    /// Zero-based week within the cycle, from a count that starts at 1: count 1 gives 0, and
    /// WeeksOfCycle + 1 gives 0 again. Adding WeeksOfCycle before subtracting 1 keeps the result
    /// from being negative at count 0, which gives the last week.
    /// </summary>
    static int Week => (Record.AttendanceWeekCount + UserRecord.WeeksOfCycle - 1) % UserRecord.WeeksOfCycle;

    /// <summary>Opens the calendar of attendance rewards.</summary>
    /// <param name="closed">Called when the calendar is closed. Called at once if there is no calendar yet.</param>
    public static void SHOW(Action? closed)
    {
        // A count of 0 has to stop here, since OnShow would look for a slot "0Day".
        if (Record.AttendanceCount == 0
            || Record.AttendanceWeekReward.Length == 0
            || UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.ATTENDANCE) is not { } popup)
        {
            closed?.Invoke();
            return;
        }
        whenClosed = closed;
        popup.Active = true;
    }

    public void Leave() => Object.Get<Popup>()!.Leave(CloseAtOnce);

    public void ClickSuperPassBuy() => Follow(RelayStationView.ShowPass);

    /// <summary>Opens the letters, one of which contains the present of the current day.</summary>
    public void OnClickToday() => Follow(static () => UIViewManager.Instance.PushView(View.message, "message"));

    /// <summary>
    /// Leave and Follow need this Popup on the same object, so it is added before either can be
    /// used.
    /// </summary>
    protected override void OnCreate() => Object.Add<Popup>().CloseAction = Leave;

    protected override void OnShow()
    {
        // Read before Step starts, because Step updates the attendance record.
        bool isFirst = !Record.AttendanceReward, hasPass = UserData.Instance.ValidSuperPassTime();
        int count = Record.AttendanceCount;
        // Week counts 1, 2 and 3 give grass, sand and snow, and 4 gives grass again. Max keeps the
        // index at 0 for a count of 0.
        var way = ways[Math.Max(0, Record.AttendanceWeekCount - 1) % ways.Count];
        Scene.Sprite = Resources.Load<Sprite>(way.Scene);
        Walker.Figure = way.Walker;
        // The figure stands 126 to the right of the current day's slot. From a slot offset of -16
        // upwards, the limit of 110 applies.
        Walker.Rect.Offset =
            Walker.Rect.Offset with { X =
                Math.Min(RightmostFigureX, GetSlot(Days, count).Get<Rect>()!.Offset.X + 126) };
        for (int day = 1; day <= ATTENDANCE_COUNT_MAX; day++)
        {
            GetSlot(Days, day).Part<Image>("Print").Sprite = Resources.Load<Sprite>(way.Print);
            ShowSlot(GetSlot(Days, day), day, count, isFirst);
            // Without a pass, a count of 0 matches no day, so this row has no grey, marked or
            // stamped slot.
            ShowSlot(GetSlot(SuperPassDays, day), day, hasPass ? count : 0, isFirst);
        }
        // Goes out only when day 7 has already been stamped at an earlier opening.
        Day7Effect.Active = count != ATTENDANCE_COUNT_MAX || isFirst;
        SetWeekReward(count);
        SetSuperPass(hasPass);
        if (isFirst) Start(Step(count, hasPass));
    }

    static SceneObject GetSlot(SceneObject row, int day) => row.Part($"{day}Day");

    /// <summary>
    /// With a count of 3, days 1 and 2 are grey and only day 3 is marked and can be clicked. The
    /// stamp stays hidden at the first opening, so that Step can play it.
    /// </summary>
    static void ShowSlot(SceneObject slot, int day, int count, bool isFirst)
    {
        slot.Part<Image>("Reward").Grey = day < count;
        slot.Get<Button>()!.Usable = slot.Part("TodayMask").Active = day == count;
        slot.Part("Stamp").Active = day == count && !isFirst;
    }

    /// <summary>
    /// Day 7 takes its sound from the weekly reward. Null means that the stamp is silent.
    /// </summary>
    static UISound? SoundOf(int day) => day switch
    {
        1 or 4 => UISound.reward_gold,
        2 or 5 => UISound.reward_chip,
        3 or 6 => UISound.reward_ball,
        _ => SoundOfWeek(Record.GetWeekReward().kind),
    };

    static UISound? SoundOfWeek(string reward) => reward switch
    {
        "super_ball" => UISound.reward_ball,
        "hero" => UISound.reward_hero,
        "skin" => UISound.reward_hero_cri,
        "super_mod" => UISound.reward_item_cri,
        _ => null,
    };

    /// <summary>
    /// The reward's value is a key for heroes, skins and mods, but an amount for balls. A key that
    /// isn't found gives an empty name instead of an exception.
    /// </summary>
    static (string Picture, string Name, bool IsPerson) GetDisplay(AttendaceWeekReward reward)
    {
        switch (reward.kind)
        {
            case "hero":
                var hero = StageUnitScript.GET(reward.value);
                return ($"hero/{hero?.template}", hero?.name ?? "", true);
            case "skin":
                var skin = SkinScript.GET(reward.value);
                return ($"hero/{skin?.GetFace()}", skin?.GetNameWithColor() ?? "", true);
            case "super_mod":
                var mod = ModScript.GET(reward.value);
                return ($"mod/mod_{mod?.ImageID}", mod?.GetNameWithColor() ?? "", false);
            default:
                return ("etc/ball_super", UIDefine.TEXT_WITH_COUNT(Lang.MSG("BALL_SUPER"), reward.value), false);
        }
    }

    /// <summary>
    /// Plays the animation that stamps the current day, and also the additional reward for owners of the super pass.
    /// The day's reward is already in the player's mail.
    /// </summary>
    IEnumerator<Wait> Step(int count, bool hasPass)
    {
        // Comes before the first wait, so the record is updated even if the calendar is closed
        // during the delay.
        Record.UpdateAttendance(count, true);
        yield return Wait.RealSeconds(StampDelay);
        PlayStamp(GetSlot(Days, count));
        if (hasPass) PlayStamp(GetSlot(SuperPassDays, count));
        if (SoundOf(count) is { } sound) SoundManager.instance.PlayUISound(sound);
    }

    static void PlayStamp(SceneObject slot)
    {
        slot.Part("Stamp").Active = true;
        slot.Part<TweenPlayer>("Stamp").Play("step");
    }

    void SetWeekReward(int count)
    {
        // Days since the start of the cycle. Day 3 of the second week gives 3 + 7 * 1 = 10.
        int days = count + ATTENDANCE_COUNT_MAX * Week;
        BarGuage.Amount = days / (float)(ATTENDANCE_COUNT_MAX * UserRecord.WeeksOfCycle);
        // Counts the doors as they are filled, so the rewards must arrive in the order of the
        // weeks.
        int door = 0;
        Doors.Show(Record.AttendanceWeekReward, (week, reward) =>
        {
            // Whole division counts finished weeks: 10 / 7 = 1, so only door 0 is done and door 1
            // is the current one. On day 7 the sum is 14, and door 1 is done too.
            bool isReached = door < days / ATTENDANCE_COUNT_MAX;
            string closed = door == Week ? "calendar/door" : "calendar/door_next";
            var (picture, name, isPerson) = GetDisplay(reward);
            week.Part<Image>("Door").Sprite = Resources.Load<Sprite>(isReached ? "calendar/door_done" : closed);
            (week.Part("Person").Active, week.Part("WeekRewardItemImage").Active) = (isPerson, !isPerson);
            var image = week.Get<Image>(isPerson ? "Person" : "WeekRewardItemImage")!;
            (image.Sprite, image.Grey) = (Resources.Load<Sprite>(picture), isReached);
            week.Part("WeekRewardOn").Active = isReached;
            week.Part<Label>("Name/WeekRewardName").Text = UIColor.OnDark(name);
            door++;
        });
        var prize = Record.GetWeekReward();
        RewardImage7.Sprite = Resources.Load<Sprite>(GetDisplay(prize).Picture);
        RewardImage7.Transform.LocalScale = GetDisplay(prize).IsPerson ? Vector3.One : new(0.68f, 0.68f, 1);
        // For other kinds the value isn't an amount, so 1 is shown.
        RewardCount7.Show(prize.kind == "super_ball" ? prize.value : 1, Notation.Times);
    }

    void SetSuperPass(bool hasPass)
    {
        RemainDay.Text = hasPass
            ? Lang.Format("SUPER_PASS_REMAIN_DAY",
                UIDefine.COUNTDOWN_STRING((UserData.Instance.SuperPassTime - ServerTime.Now).TotalSeconds,
                    addText: false, onlyDay: true))
            : "";
        SuperPassBuy.Active = !hasPass;
    }

    void Follow(Action link) => UIViewManager.Instance.Follow(Object.Get<Popup>()!, link, CloseAtOnce);

    void CloseAtOnce()
    {
        Object.Active = false;
        // The field is cleared before the call, so that the callback can open the calendar again
        // with a new callback without losing it.
        var closed = whenClosed;
        whenClosed = null;
        closed?.Invoke();
    }

    /// <summary>
    /// Drops a waiting callback without calling it.
    /// </summary>
    internal static void ResetStatics() => whenClosed = null;
}
