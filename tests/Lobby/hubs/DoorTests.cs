using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>Each view of the lobby by each of its doors: one goes on from there, comes back, finds it as it was left, and leaves it a step at a time.</summary>
public sealed partial class DoorTests : OnlineBed
{
    static UIViewManager Lobby => UIViewManager.Instance;

    /// <param name="Data">What the door hands over.</param>
    /// <param name="Taps">What is touched there before one goes on.</param>
    /// <param name="Steps">So many times Escape, and one stands in the square.</param>
    sealed record Door(View View, string? Data, string Taps, int Steps)
    {
        public override string ToString() => $"{View} {Data} {Taps}";
    }

    /// <summary>Those of the square first, then those of jumps, of the talk and of other views.</summary>
    static IEnumerable<Door> Doors =>
    [
        new(View.book, null, "", 1),
        new(View.book, null, "Ribbons/World", 1),
        new(View.book, null, "History/View/Content/joan", 2),
        new(View.book, BookView.BuildInitData(18, showCommentView: false, 0), "", 1),
        new(View.book, BookView.BuildInitData((int)BookAnalyticsView.Kind.Heroes + 1, 0, 1, 1), "", 1),
        new(View.league, null, "", 1),
        new(View.message, null, "Row/Record", 1),
        new(View.message, "message", "Row/Notice", 1),
        new(View.world, null, "", 1),
        new(View.world, null, "WorldStages/14", 2),
        new(View.world, WorldView.BuildInitData(WorldView.View.exploration, 1), "", 2),
        new(View.world, WorldView.BuildInitData(WorldView.View.challengeInfo, -1), "", 2),
        new(View.world, WorldView.BuildInitData(WorldView.View.weekMission, -1), "", 2),
        new(View.world, WorldView.BuildInitData(WorldView.View.tombsone, -1), "", 2),
        new(View.hero, null, "", 1),
        new(View.hero, null, "MenusPanel/Upgrade", 2),
        new(View.hero, null, "MenusPanel/Skin", 2),
        new(View.hero, null, "MenusPanel/Spray", 2),
        new(View.item, null, "Tabs/Tab2", 1),
        new(View.item, "18", "", 1),
        new(View.mod, null, "Tabs/Tab3", 1),
        new(View.mod, "18,0", "", 1),
        new(View.relayStation, null, "SuperBall/Basket", 1),
        new(View.relayStation, RelayStationView.BuildInitData(true, false), "", 2),
        new(View.research, "ITEM", "BottomButtons/Tab2", 1),
        new(View.mission, null, "", 1),
        new(View.WarIsland, "defence", "", 2),
        new(View.WarIsland, "summon", "", 2),
        new(View.WarIsland, "conquest", "", 2),
        new(View.lineup, LineupView.BuildInitData(LineupManager.KIND.DEFENCE), "", 1),
        new(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD), "Signs/Formation", 2),
        new(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD), "Signs/RecommendInfo", 2),
        new(View.question, null, "Buttons/SkillTip", 2),
        new(View.weekly_reward, null, "Sorts/Monthly", 1),
        new(View.weekly_reward, WeeklyRewardView.BuildInitData((int)WeeklyRewardView.REWARD_SORT.MONTHLY, (int)WeeklyRewardScript.CONTENT_KIND.LEAGUE, 0), "Sorts/Weekly Kinds/Next", 1),
        new(View.clan, null, "Tabs/Row/Friendly", 1),
        new(View.clan, ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.FRIENDLY), "Tabs/Row/Member", 1),
        new(View.click_school, null, "Tabs/Sort3", 1),
    ];

    [Test]
    public void Whoever_comes_back_finds_a_view_as_he_left_it_and_leaves_it_step_by_step()
    {
        SignInAs("OwlAtNoon");
        Gallery.Open("square");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the square", step: 0.1f);
        CloseGreetings();
        Until(() => !PopupAlarm.IsAnyShown, "all news are told", step: 0.5f);
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK, (int)TimeUtil.GetUnixTimestamp()); // Nor does anybody greet him with the new season.
        var wrong = new List<string>();
        foreach (var door in Doors)
        {
            Lobby.PushView(door.View, door.Data);
            Settle();
            foreach (string button in door.Taps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                if (new Eye(Loop).Find(button) is { } control) Ui.Click(Control.PathOf(control.Object));
                else wrong.Add($"{door}: no {button} among {string.Join(' ', new Eye(Loop).Controls())}");
                Settle();
            }
            int steps = 0;
            for (; steps < 5 && !Lobby.IsMain(); steps++)
            {
                string left = Read();
                Lobby.PushView(door.View == View.mission ? View.research : View.mission);
                Settle();
                GameMaster.Instance.GoBack();
                Settle();
                string found = Read();
                if (found != left) wrong.Add($"{door}: after {steps} steps back not as it was left:\n{Difference(left, found)}");
                Ui.Press(Key.Back);
                Settle();
            }
            if (steps != door.Steps) wrong.Add($"{door}: {steps} steps back, not {door.Steps}");
            if (Lobby.IsMain()) continue;
            Lobby.GoMain();
            Settle();
        }
        Assert.That(wrong, Is.Empty, string.Join('\n', wrong));

        Lobby.PushView(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD));
        Settle();
        Ui.Click("LineupView/Left/ToUpgrade");
        Settle();
        Ui.Press(Key.Back);
        Settle();
        Assert.That(Lobby.NowView(), Is.EqualTo(View.lineup), "from the camp to whom one raises and back is one step");
        Lobby.GoMain();
        Settle();
        Lobby.PushView(View.hero, GameMaster.Instance.HandOff(nameof(View.hero), "", 0));
        Settle();
        var heroes = Loop.Scenes.Get<HeroBookView>()!;
        Assert.That((heroes.SubPanel, heroes.HeroList.ShownLineup), Is.EqualTo((HeroTheatre.Scene.Rest, (LineupManager.KIND?)null)), "who comes from the square sees all his heroes");
    }

    void Settle()
    {
        for (int i = 0; i < 8; i++)
        {
            TakeAnswers();
            Seconds(0.15f);
        }
        Until(() => !Lobby.IsChangingView() && !IgnoreClicks.isOn, "the view stands", step: 0.1f);
    }

    /// <summary>All that can be read, but for what a clock counts.</summary>
    string Read() => Clocks().Replace(new Eye(Loop).Read(), "#:#");

    static string Difference(string left, string found)
    {
        string[] before = left.Split('\n'), after = found.Split('\n');
        return $"  gone: {string.Join(" | ", before.Except(after).Take(6))}\n  new: {string.Join(" | ", after.Except(before).Take(6))}";
    }

    [GeneratedRegex(@"\d+(:\d+)+")]
    private static partial Regex Clocks();
}
