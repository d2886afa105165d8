/*
 * Plays the league through its buttons and compares what the client holds, in UserRecord and
 * UserData, with the server's account as Kept or ReadAccount reads it. A click often only sends a
 * request, so the tests wait with Until before they compare anything. Where a test changes the
 * account on the server or wants to see only stored values, it signs in again, so that the client
 * has to load them. Green and Kept are evaluated at each use and hold no state between steps.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>League matches, by clicks.</summary>
public sealed class LeagueTests : AccountBed
{
    static UserRecord Record => UserRecord.Instance;

    static LeagueView Green => UIViewManager.Instance.GetUIView(View.league)!.Object.Get<LeagueView>()!;

    [Test]
    public async Task Three_league_matches_follow_each_other_and_fill_a_box()
    {
        await Begin();
        EnterView(View.league);
        int bond = 0;
        // Other replies turn into null in the cast and leave bond as it is, so it keeps the value
        // of the latest match that started.
        HttpHandler.Applied += reply => bond = (reply as LeagueStart)?.enemy_exp ?? bond;
        // One match is the default, so two clicks on the plus make three.
        for (int more = 0; more < 2; more++) Ui.Click("BattlePanel/BattlePlusButton");
        Ui.Click("BattlePanel/BattleButton");
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the price of three matches", step: 0.1f);
        Tap("Answers/Yes");
        for (int match = 1; match <= 3; match++) // The second and third match start by themselves.
        {
            // The number of matches has to be part of the condition. The result of the previous
            // match could otherwise still be visible and end the wait too early.
            Until(() => Record.TotalLeague == match && IsResultShown, $"result {match}", 120, step: 0.5f);
            Assert.That((Record.LeagueTry, UserData.Instance.Gold, Record.LeagueWP, Record.LeagueBox),
                Is.EqualTo((match, Kept().Gold, Kept().Points, Kept().Boxes)));
            // The opponent's sync rate must follow from the experience in the start reply of this
            // very match, not of the one before.
            Assert.That(GameMaster.Instance.enemySync, Is.EqualTo(UserData.Instance.GetSyncRate(bond)));
        }
        LeaveBattleTo(View.league);
        // Noted before the client's data is discarded, because afterwards only the server can
        // supply the number.
        int points = Record.LeagueWP;
        DiscardDataAndSignIn();
        Assert.That((Record.LeagueWP, Record.TotalLeague, UserData.Instance.Gold), Is.EqualTo((points, 3, Kept().Gold)),
            "unchanged after a new login");
        LeagueMain.Request(null); // The price depends on today's number of matches, which this reply contains.
        GameMaster.Instance.AskToBegin(GameMaster.SceneType.LEAGUE);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the price of the fourth match", step: 0.1f);
        Tap("Answers/No");

        // Two boxes are set on the server, so that after one is opened both sides must count 1.
        ChangeAndSignIn("'$.Green.Boxes', 2");
        EnterView(View.league);
        Ui.Click("Signs/PointRecord");
        Until(() => Ui.Reaches("List/Match"), "the matches of the day", step: 0.1f);
        Ui.Click("Own/Reward");
        Until(() => Loop.Scenes.Get<PopupReward>() is { Again.Active: true }, "the time box is open", step: 0.1f);
        Assert.That((Record.LeagueBox, Kept().Boxes, Kept().Gold), Is.EqualTo((1, 1, UserData.Instance.Gold)));
    }

    [Test]
    public async Task Price_is_named_if_the_travel_pass_ends_during_the_question()
    {
        await Begin();
        EnterView(View.league);
        // The pass outlasts the click on the battle button but not the answer: it ends after 5
        // seconds, and the test waits 6 before it says yes.
        UserData.Instance.SuperPassTime = Loop.Clock.Utc.AddSeconds(5);
        Ui.Click("BattlePanel/BattlePlusButton");
        Ui.Click("BattlePanel/BattleButton");
        Until(() => Ui.Reaches("Answers/Yes"), "the question without a price", step: 0.1f);
        Seconds(6);
        Tap("Answers/Yes");
        // The late yes must not start a match at a price that was never shown, so a second
        // question has to follow.
        Until(() => Ui.Reaches("PopupPanelResource/Box/Answers/Yes"), "the question with the price", 20, step: 0.1f);
    }

    [Test]
    public void Rank_is_shown_as_soon_as_it_is_known()
    {
        SignInAs("OwlAtNoon");
        EnterView(View.main);
        Ui.Click("League");
        var seen = new List<string>();
        Until(() =>
        {
            // Notes a text only when it differs from the last one. LastOrDefault gives null for
            // the empty list, so even an empty first text is noted.
            if (Loop.Scenes.Get<LeagueView>() is { } green && seen.LastOrDefault() != green.MyRankText.Text)
                seen.Add(green.MyRankText.Text);
            return seen.Count == 2;
        }, "the rank");
        // Exactly two texts may appear: nothing, then the rank. A placeholder or an outdated rank
        // in between would take the second place and fail here.
        Assert.That(seen, Is.EqualTo(new[] { "", Lang.Format("LEAGUE_RANK", Record.LeagueRank) }));
    }

    [Test]
    public async Task Points_for_won_defences_are_shown_as_soon_as_they_are_known()
    {
        // A fixed result takes chance out of what the server decides, so the test gives the same
        // outcome at each run.
        await StartServer(Accounts, dice: new AdjustableDice { FixedResult = 0.5 });
        SignIn(static () => new GuestLoginHandler().register("Ada"));
        EnterView(View.league);
        // The account is changed only when no request is open. The points can then reach the
        // client only through a later reply, such as the one to the click on the ranking.
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "all replies");
        Change(account =>
        {
            account.Records.TotalLeague = 1;
            account.League.Visited = Time.GetUtcNow().UtcDateTime.AddDays(-1); // There were attacks since.
        });
        Ui.Click("Signs/RankList");
        Until(() => Record.LeagueWP > 0, "the points");
        Assert.That(Green.Points.Text, Is.EqualTo(Lang.Format("BATTLE_RESULT_POINT", Record.LeagueWP)));
    }

    [Test]
    public async Task Resting_heroes_are_shown_on_the_first_page_and_explained()
    {
        await Begin();
        EnterView(View.league);
        Until(() => Ui.Reaches("EnemyLineupButton/RestHeroButton"), "the resting heroes", step: 0.1f);
        var resting = Green.HeroLineupController.RestHeroes;
        // No name may be empty, because Contains is true for an empty text and the search below
        // would then accept a label without that name.
        Assert.That(resting, Has.Count.EqualTo(5).And.None.Empty);
        Ui.Click("EnemyLineupButton/RestHeroButton");
        var labels = new List<Label>();
        Until(() =>
        {
            // CollectBelow fills the same list at each poll, so labels from earlier polls have to
            // go first.
            labels.Clear();
            Loop.Scenes.Root.CollectBelow(labels);
            return labels.Exists(label => resting.All(name => label.DisplayedText.Contains(name)));
        }, "a text with their names", 20, step: 0.2f);
        // The explanation may have several steps, so the test taps the same point once a second
        // until the tutorial is over.
        Until(() =>
        {
            Ui.Pointer.Down(new(640, 300));
            Ui.Pointer.Up(new(640, 300));
            return !TutorialManager.Instance.isPlayTutorial();
        }, "the end of the explanation", 20, step: 1);
        Ui.Click("Signs/Rules");
        Assert.That(Ui.Reaches("EnemyLineupButton/RestHeroButton"), Is.False);

        // The hero must be one that rests now. The account receives it on the server, and the new
        // sign-in brings it to the client, where it can then join the line-up.
        var hero = HeroData.HEROES_LIST.First(static hero => LineupManager.Instance.IsLeagueRest(hero.ID));
        Change(account => account.AddHero(hero.ID, GameContent.Find()));
        DiscardDataAndSignIn();
        bool isChanged = false;
        LineupManager.Instance.SetLineup(LineupManager.KIND.LEAGUE, 0, 0, hero.ID, () => isChanged = true);
        // The view opens only after the change is confirmed; otherwise it could still show the old
        // line-up without a warning.
        Until(() => isChanged, "a resting hero in the line-up");
        EnterView(View.league);
        // While the label is missing, the null from the lookup differs from the expected text, so
        // the wait goes on.
        Until(() =>
            Loop.Scenes.Find("LineupButton/Behind/Words")?.Get<Label>()!.DisplayedText == Lang.Format("LINEUP_RESTING",
                hero.GetName()), "the warning");
    }

    [Test]
    public async Task League_ranking_leads_to_lineups_and_for_gold_to_their_equipment()
    {
        await Begin();
        EnterView(View.league);
        Ui.Click("Signs/Analysis");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Not.Null, "the button needs a selected player");
        Ui.Click("Answers/Ok");
        Seconds(0.5f);
        Ui.Click("Signs/RankList");
        Until(() => Green.RankList.Active, "the ranking", step: 0.1f);
        Seconds(0.5f);
        // All rows have the same name, so the test presses this one directly.
        Ui.Click(Green.Table.Content.Object.Children[0]);
        Until(() => Green.Platform.Active, "the line-up of the first player", step: 0.1f);
        // Read before the purchase, so that client and server can both be checked for the same
        // deduction of C_GOLD.
        int gold = UserData.Instance.Gold;
        Ui.Click("Signs/Analysis");
        Seconds(0.5f);
        Tap("Answers/Yes");
        Until(() => Green.Analysis.Active, "the equipment of the line-up", step: 0.1f);
        Assert.That((UserData.Instance.Gold, Kept().Gold),
            Is.EqualTo((gold - LeagueLineupAnalysis.C_GOLD, gold - LeagueLineupAnalysis.C_GOLD)));
        // Leads back from the equipment to the line-up, which must be visible again by itself.
        Tap("ToFive");
        Assert.That((Green.Platform.Active, Green.Analysis.Active), Is.EqualTo((true, false)));
        // Visits the other pages in turn. Rules comes last, because the assertion below looks for
        // it.
        foreach (string sign in (string[])["LastWeek", "PointRecord", "Rules"])
        {
            Ui.Click($"Signs/{sign}");
            Seconds(1);
        }
        Assert.That(Green.Rules.Active);
    }

    [Test]
    public async Task Friendly_match_costs_nothing_and_leads_back_to_the_clan()
    {
        await Begin();
        string friend = "";
        // Two requests are nested: the list of clans, then the joining of the first visible one.
        // The name is set only in the second reply, so waiting for it covers both.
        ClanList.Request(0,
            list =>
                ClanJoin.Request(list.list.First(one => one.visible).seq,
                    _ => friend = list.list.First(one => one.visible).master_nickname));
        Until(() => friend != "", "an open clan");
        // The membership came about through direct requests, so a new sign-in lets the client load
        // it before the match.
        DiscardDataAndSignIn();
        int gold = ReadAccount().Gold;
        EnterView(View.league);
        // The opponent must be chosen before BattleStart, which isn't told whom to fight.
        GameMaster.Instance.SelectedBattle.Opponent = new(friend);
        GameMaster.Instance.BattleStart(LineupManager.KIND.FRIENDLY);
        Until(() => IsResultShown, "the result", 120, step: 0.5f);
        Assert.That((ReadAccount().Battle!.Rival, ReadAccount().Gold, UserData.Instance.Gold),
            Is.EqualTo((friend, gold, gold)));
        LeaveBattleTo(View.clan);
    }

    [Test]
    public async Task New_league_season_is_announced_once_in_any_time_zone()
    {
        // Tokyo is nine hours ahead of UTC, so code that mixed local time with UTC would misjudge
        // the season's first hours.
        using var tokyo = new TimeZoneOverride("Asia/Tokyo");
        await Begin();
        // The clock moves to one hour after the start of the next season, and only then does the
        // player sign in again.
        Loop.Clock.Utc = LeagueRanking.BeginOf(LeagueRanking.SeasonAt(Loop.Clock.Utc) + 1).AddHours(1);
        DiscardDataAndSignIn();
        EnterView(View.league);
        Until(() => Told > 0, "the last season");
        int told = Told;
        // Still the same season, two hours after its start. A second visit must leave the stored
        // value alone.
        Loop.Clock.Utc += TimeSpan.FromHours(1);
        UIViewManager.Instance.GoMain();
        Until(() => UIViewManager.Instance.IsMain() && !UIViewManager.Instance.IsChangingView(), "the main view",
            step: 0.1f);
        EnterView(View.league);
        Seconds(2);
        Assert.That(Told, Is.EqualTo(told));
    }

    /// <summary>
    /// The client's own record of the announcement. It is above 0 once the last season was
    /// announced, and a repeated announcement would show as a changed value.
    /// </summary>
    static int Told => RecordManager.Instance.GetPlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK);

    /// <summary>
    /// Reads the account anew at each call, so calls before and after a step can differ.
    /// </summary>
    static (int Gold, int Boxes, int Points) Kept()
    {
        var kept = ReadAccount();
        return (kept.Gold, kept.League.Boxes, LeagueSeason.Points(kept));
    }
}
