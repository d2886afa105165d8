/*
 * Plays the league view by clicks and compares what the client shows in UserData and UserRecord
 * with the account the server keeps, read through Kept and Known. Each test calls Begin first and
 * then Enter, which opens the view and clears the greetings. The three cover paid matches and
 * their boxes, the tables with a bought analysis, and a friendly battle that must leave the gold
 * alone.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>A noon on the Long Green, by clicks.</summary>
public sealed class GreenTests : KeptBed
{
    static UserRecord Record => UserRecord.Instance;

    /// <summary>
    /// Looked up afresh at each use and dereferenced without a check, so Enter must have opened the
    /// league view before.
    /// </summary>
    static LeagueView Green => UIViewManager.Instance.GetUIView(View.league)!.Object.Get<LeagueView>()!;

    [Test]
    public async Task A_match_is_fought_and_told_and_its_box_is_opened()
    {
        await Begin();
        Enter();
        for (int match = 1; match <= 2; match++)
        {
            int gold = UserData.Instance.Gold;
            Ui.Click("BattlePanel/BattleButton");
            // Either may come: the free match runs straight to its result, while the second stops
            // at a message asking its price. Waiting for the result alone would get stuck there.
            Until(() => IsResultShown || Loop.Scenes.Get<PopupMessage>() != null, "the match or its price", step: 0.5f);
            if (match > 1) Tap("Answers/Yes"); // The first of a day is free.
            Until(() => IsResultShown, "the result", 120, step: 0.5f);
            Assert.That((Record.LeagueTry, UserData.Instance.Gold), Is.EqualTo((match, Kept().Gold)));
            LeaveFor(View.league);
            Seconds(1);
        }
        Assert.That((Record.LeagueWP, Record.LeagueBox, Record.TotalLeague), Is.EqualTo((Kept().Points, Kept().Boxes, 2)));

        // Two boxes are written into the kept account; opening one must leave 1 both there and in
        // the client's record.
        Give("'$.Green.Boxes', 2");
        Enter();
        Ui.Click("Own/Reward");
        Until(() => Loop.Scenes.Get<PopupReward>() is { Again.Active: true }, "the box is open", step: 0.1f);
        Assert.That((Record.LeagueBox, Kept().Boxes, Kept().Gold), Is.EqualTo((1, 1, UserData.Instance.Gold)));
    }

    [Test]
    public async Task Tables_lead_to_anybodys_five_and_for_gold_to_all_they_carry()
    {
        await Begin();
        Enter();
        Ui.Click("Signs/Analysis");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Not.Null, "nobody is chosen yet");
        Ui.Click("Answers/Ok");
        Seconds(0.5f);
        Ui.Click("Signs/RankList");
        Until(() => Green.RankList.Active, "the table", step: 0.1f);
        Seconds(0.5f);
        Green.Table.Content.Object.Children[0].Get<Button>()!.Tap(); // All rows have one name.
        Until(() => Green.Platform.Active, "the first one's five", step: 0.1f);
        int gold = UserData.Instance.Gold;
        Ui.Click("Signs/Analysis");
        Seconds(0.5f);
        Tap("Answers/Yes");
        Until(() => Green.Analysis.Active, "what they carry", step: 0.1f);
        Assert.That((UserData.Instance.Gold, Kept().Gold), Is.EqualTo((gold - LeagueLineupAnalysis.C_GOLD, gold - LeagueLineupAnalysis.C_GOLD)));
        // Rules stands last in the list, so the check after the loop looks at the sign that was
        // clicked last.
        foreach (string sign in (string[])["LastWeek", "PointRecord", "Rules"])
        {
            Ui.Click($"Signs/{sign}");
            Seconds(1);
        }
        Assert.That(Green.Rules.Active);
    }

    [Test]
    public async Task In_the_back_garden_one_meets_a_friend_for_nothing_but_points()
    {
        await Begin();
        // The name is set in the answer to the join, which is itself sent from the answer to the
        // list, so the one wait below covers both requests. First throws if no company is visible.
        string friend = "";
        ClanList.Request(0, list => ClanJoin.Request(list.list.First(one => one.visible).seq, _ => friend = list.list.First(one => one.visible).master_nickname));
        Until(() => friend != "", "an open company");
        SignInAnew();
        int gold = Known().Gold;
        Enter();
        GameMaster.Instance.friendlyEnemyName = friend;
        GameMaster.Instance.BattleStart(LineupManager.KIND.FRIENDLY);
        Until(() => IsResultShown, "the result", 120, step: 0.5f);
        Assert.That((Known().Battle!.Rival, Known().Gold, UserData.Instance.Gold), Is.EqualTo((friend, gold, gold)));
        LeaveFor(View.clan);
    }

    void Enter()
    {
        GameMaster.Instance.SceneToUIFlow("league");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && UIViewManager.Instance.NowView() == View.league, "the green", step: 0.1f);
        CloseGreetings();
    }

    /// <summary>
    /// Known is asked anew at each call, so the figures are those of that moment and not of the
    /// time when Enter ran.
    /// </summary>
    static (int Gold, int Boxes, int Points) Kept()
    {
        var kept = Known();
        return (kept.Gold, kept.Green.Boxes, GreenSeason.Points(kept));
    }
}
