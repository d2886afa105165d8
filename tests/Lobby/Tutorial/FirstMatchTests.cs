/*
 * Fights the first match of the tutorial as a newly registered guest on a test server. Enter
 * writes the chosen heroes and the due step into the account, signs in again and clicks through
 * the tutorial until the battle has started. The tests of the pause and the back key then act on
 * that battle and compare its own clock with the time that they let pass. Fight repeats the way
 * from Enter to the result for each lineup and clears the points in between, because it recognizes
 * a victory by them.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>The first match of the tutorial, with each choice of heroes.</summary>
public sealed class FirstMatchTests : TutorialBed
{
    /// <summary>
    /// Five choices between two heroes give 1 &lt;&lt; 5 = 32 lineups. The number must match the
    /// pairs in the tutorial's table: Enter would give a sixth pair its left hero in each of the
    /// 32. LongestFight is in seconds.
    /// </summary>
    const int Pairs = 5, LongestFight = 100;

    /// <summary>
    /// Team 0 takes the left hero of each pair, and team 31, binary 11111, the right one.
    /// </summary>
    [Test]
    public Task Two_opposite_first_lineups_win_their_first_match() => Fight([0, (1 << Pairs) - 1]);

    /// <summary>Run it after changing the values of any hero: <c>--filter All_32</c></summary>
    [Test, Explicit("it fights 32 matches")]
    public Task All_32_first_lineups_win_their_first_match() => Fight(Enumerable.Range(0, 1 << Pairs));

    /// <summary>
    /// The battle must stand still until the click, and must run to its end afterwards.
    /// </summary>
    [Test]
    public async Task First_chain_attack_waits_until_the_player_presses_its_button()
    {
        const string Button = "Chain/Button";
        await StartServer(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Enter(GameContent.Find(), team: 0);
        Until(() => Ui.Reaches(Button), "the button", step: 0.1f);
        Seconds(0.5f); // Wait for the animation of the button.
        float held = BattleContext.Clock.GetTime();
        Seconds(3);
        var endings = BattleContext.Field.chainAttackManager;
        // Three seconds have passed, but the clock of the battle has moved by less than 0.1, and
        // no attacker has been chosen.
        Assert.That((BattleContext.Clock.GetTime() - held < 0.1f, endings.currentChainAttackerFirst),
            Is.EqualTo((true, default(SceneObject))));
        Assert.That(BattleContext.Field.HeroHPUI.Get<Group>()!.Alpha, Is.Zero, "health bars of hidden units");
        Ui.Click(Button);
        Seconds(0.5f);
        Assert.That(endings.currentChainAttackerFirst, Is.Not.Null);
        Until(() => BattleContext.IsOver, "the end of the match", step: 0.1f);
    }

    /// <summary>
    /// The first step back opens the question and stops the clock of the battle. The second one
    /// withdraws the question and lets the clock run again.
    /// </summary>
    [Test]
    public async Task First_match_is_paused_while_the_player_is_asked_about_leaving()
    {
        await StartServer(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Enter(GameContent.Find(), team: 0);
        float asked = BattleContext.Clock.GetTime();
        GameMaster.Instance.GoBack();
        Seconds(2);
        Assert.That((GameEnd.IsAsked, BattleContext.Clock.GetTime() - asked < 0.1f), Is.EqualTo((true, true)));
        GameMaster.Instance.GoBack();
        Seconds(2);
        // The clock must have gained more than one of the last two seconds, which leaves room for
        // closing the question.
        Assert.That((GameEnd.IsAsked, BattleContext.Clock.GetTime() - asked > 1), Is.EqualTo((false, true)));
    }

    /// <summary>
    /// While the settings are open, a step back only closes them. The next one asks about leaving.
    /// </summary>
    [Test]
    public async Task Back_key_closes_the_settings_of_the_first_match()
    {
        await StartServer(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Enter(GameContent.Find(), team: 0);
        Until(() => Ui.Reaches("Setup"), "the button of the settings", step: 0.1f);
        Ui.Click("Setup");
        Seconds(1);
        var settings = Loop.Scenes.Get<SettingPanel>()!;
        Assert.That(settings.Object.ActiveInScene);
        GameMaster.Instance.GoBack();
        Seconds(1);
        Assert.That((GameEnd.IsAsked, settings.Object.ActiveInScene), Is.EqualTo((false, false)));
        GameMaster.Instance.GoBack();
        Assert.That(GameEnd.IsAsked);
    }

    /// <summary>
    /// The two cases differ in the time between the pause button and the step back: after 0.1
    /// seconds the pause has not begun, after one second it has. Cancelling the window must let the
    /// battle go on in both.
    /// </summary>
    [TestCase(0.1f, TestName = "Pause_window_ends_a_pause_that_has_not_begun_yet")]
    [TestCase(1, TestName = "Pause_window_ends_the_pause_of_the_pause_button")]
    public async Task Pause_window_ends_a_pause(float secondsBetween)
    {
        await StartServer(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Enter(GameContent.Find(), team: 0);
        Until(() => Ui.Reaches("Menu/Pause"), "the pause button", step: 0.1f);
        Ui.Click("Menu/Pause");
        Seconds(secondsBetween);
        GameMaster.Instance.GoBack();
        Seconds(1);
        Ui.Click("Panel/Cancel");
        float continued = BattleContext.Clock.GetTime();
        Seconds(2);
        Assert.That((Loop.Scenes.Get<BattleMenu>()!.PausedSign!.Active, BattleContext.Clock.GetTime() > continued + 1),
            Is.EqualTo((false, true)));
    }

    /// <summary>
    /// Fights once for each team number on the same server. Failures are collected instead of
    /// thrown, so that the message at the end lists each lineup with its result.
    /// </summary>
    async Task Fight(IEnumerable<int> teams)
    {
        await StartServer(Accounts, firstDay: true, dice: new(1));
        SignIn(() => new GuestLoginHandler().register("Ada"));
        var content = GameContent.Find();
        var events = new List<string>();
        bool isGood = true;
        foreach (int team in teams)
        {
            int[] lineup = Enter(content, team);
            // Taken after Enter, so the way to the match doesn't count. This is the clock of the
            // game loop, not that of the battle.
            double begun = Loop.Clock.Now;
            bool hasEnding = false;
            Until(() =>
            {
                // The attacker is looked up every 0.1 seconds and kept in mind, because he may be
                // gone again when the match is over.
                hasEnding |= BattleContext.Field.chainAttackManager.currentChainAttackerFirst != null;
                return BattleContext.IsOver;
            }, "the end of the match", step: 0.1f);
            double length = Loop.Clock.Now - begun;
            Until(() => IsResultShown, "the result", step: 0.2f);
            bool isWon = ReadAccount().Points.Values.Any(points => points > 0);
            // The survivors only appear in the report and don't decide whether the test passes.
            int left =
                BattleContext.Heroes.heros.Count(hero => hero != null && hero.Get<StageUnitStatus>()?.isDie() == false);
            isGood &= isWon && hasEnding && length <= LongestFight;
            events.Add(
                $"{string.Join(' ', lineup.Select(id => StageUnitScript.GET(id)!.template))}: {(isWon ? "won" : "lost")} in {length:0} s, {left} stand{(hasEnding ? "" : ", no ending")}");
            // Points left over from this match would make the next one look won.
            Change(account => account.Points.Clear());
        }
        // The message of the assertion appears only on failure, so the list is also written for a
        // run that succeeds.
        TestContext.Out.WriteLine(string.Join('\n', events));
        Assert.That(isGood, string.Join('\n', events));
    }

    /// <summary>Prepares the account for the match and plays up to its start.</summary>
    /// <param name="team">One bit for each pair of heroes: 0 for the left one, 1 for the right one.</param>
    int[] Enter(GameContent content, int team)
    {
        // Bit i decides pair i. Team 5, binary 00101, takes the right hero in pairs 0 and 2 and
        // the left one in the others.
        int[] lineup = [.. content.TutorialSteps.Day.Where(step => step.IsPair)
            .Select((pair, i) => (team >> i & 1) == 0 ? pair.Left : pair.Right)];
        // The account is changed before the new sign-in below, which makes the game start from the
        // changed data. The count of league matches goes back to zero because an earlier round of
        // Fight may have raised it.
        Change(account =>
        {
            account.DueStep = content.TutorialSteps.Day.First(step => step.IsMatch).Id;
            account.Records.TotalLeague = 0;
            account.Heroes = [.. lineup.Select(id =>
                new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item })];
            account.Lineups = AccountFactory.Lineups(string.Join(',', lineup), LoginLineupInfo.FirstFormation, "0,0,0");
        });
        DiscardDataAndSignIn();
        GameMaster.Instance.SceneToUIFlow(View.main);
        // IsFighting comes first, so the controller is only read once a battle is open.
        PlayUntil(() => IsFighting && BattleContext.Controller!.isStart, "to the match");
        return lineup;
    }
}
