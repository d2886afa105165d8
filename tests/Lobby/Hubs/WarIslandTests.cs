/*
 * Fights defence and summon battles against a real server and checks the gold, the remaining tries
 * and the stored health. Enter prepares each test: it has Grow edit the saved account directly in
 * the database, then restarts the server on it and signs in again. March starts a battle from the
 * open view, and the tests then wait on Run, BattleContext and Record for its course. A second
 * call of Enter within a test keeps the account file, so a wounded summon carries over into the
 * next battle.
 */
using System.Text.Json.Nodes;
using Fablemarch.Game.Net.Http;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>Defence and summon battles on a real server, by clicks from their common view.</summary>
public sealed class WarIslandTests : OnlineBed
{
    /// <summary>
    /// Number of stages, counted from the first, that Grow marks as completed.
    /// </summary>
    const int Told = 5;

    /// <summary>
    /// Used in turn by the server and by Grow, which opens it directly.
    /// </summary>
    static string Accounts => Path.Combine(FileInOutput.Folder, "accounts.db");

    static UserRecord Record => UserRecord.Instance;

    static DefenceManager Run => DefenceManager.Instance;

    [Test]
    public async Task Defence_with_cards_continues_until_the_player_gives_up_and_is_paid()
    {
        await Enter(fighters: 5, rank: 4);
        Ui.Click("Entrances/Defence");
        Seconds(1);
        March(isFree: false);
        for (int round = 1; round <= 2; round++)
        {
            // The pattern also fails on null, so the wait covers the time before the card
            // selection exists.
            Until(() => Run.warDefenceBuffSelect is { Destroyed: false, isShow: true } && Run.isMonsterLoadingComplete,
                $"the cards after round {round}", step: 0.5f);
            Seconds(1.5f);
            Assert.That(Record.TotalDefenceRound, Is.EqualTo(round));
            var cards = Run.warDefenceBuffSelect!.BuffList;
            // Takes the first visible card that the points at hand can pay for. A card without a
            // buff counts as costing 0.
            int card = Array.FindIndex(cards, card => card.Object.Active && (card.buff?.point ?? 0) <= Run.buffPoint);
            Ui.Click($"Cards/Card{card}");
            Until(() => !Run.warDefenceBuffSelect!.isShow && !Run.isStop, $"round {round + 1}", step: 0.2f);
        }
        // Read before giving up and compared afterwards: giving up must neither add gold nor take
        // any. The two completed rounds stay recorded, and one of the five tries is used.
        int gold = UserData.Instance.Gold;
        Assert.That(gold, Is.GreaterThan(0));
        GiveUp();
        Assert.That((UserData.Instance.Gold, Record.TotalDefenceRound, Record.GetRemainDefenceChallengeCount()),
            Is.EqualTo((gold, 2, 4)));
        Seconds(8);
        Ui.Click("Exit");
        AwaitDrumrock();
        Assert.That(Loop.Scenes.Get<SubViewDefence>(), Is.Not.Null, "the defence view is open again");
    }

    /// <summary>
    /// With true the player leaves at the cards between two rounds, with false in the middle of a
    /// fight.
    /// </summary>
    [TestCase(true)]
    [TestCase(false)]
    public async Task Defence_that_the_player_leaves_ends_its_series_and_the_next_one_is_within_the_tries(
        bool isChoosing)
    {
        await Enter(fighters: 5, rank: 4);
        Ui.Click("Entrances/Defence");
        Seconds(1);
        // One try is selected at first, so four clicks make a series of five.
        for (int i = 1; i < 5; i++) Ui.Click("BattlePlusButton");
        March(isFree: false);
        // One round must be completed in both cases. The two flags then tell the choice of cards
        // from the fight that follows.
        Until(() => Run.Results.Count == 1 && Run.IsChoosing == isChoosing && Run.IsBetweenRounds == isChoosing,
            "a moment to leave", step: 0.1f);
        if (isChoosing)
        {
            Until(() => Ui.Reaches("AbortButton"), "the cards", step: 0.1f);
            Ui.Click("AbortButton");
        }
        else GameMaster.Instance.GoBack();
        Seconds(0.5f);
        Ui.Click("Answers/Yes");
        Until(() => IsResultShown, "the result");
        // Gives the rest of the series time to start. The result must still be shown and four of
        // the five tries must be left, so only one was used.
        SecondsOnline(12);
        Assert.That((IsResultShown, Record.GetRemainDefenceChallengeCount()), Is.EqualTo((true, 4)),
            "no other defence has begun");

        int gold = UserData.Instance.Gold;
        // The prices must follow the tries that are left. With one of five used, the first button
        // asks for 4 times the price of one defence and the second for a single one. Both
        // questions are answered with no, so the gold stays as it was.
        foreach (var (button, marches) in ((string, int)[])[("Buttons/Occupy", 4), ("Buttons/Start", 1)])
        {
            Ui.Click(button);
            Seconds(1.5f);
            Assert.That(Loop.Scenes.Get<PopupMessage>()!.ResourcePrice[0].Text,
                Is.EqualTo($"{marches * BattlePrices.Defence(1, 1, 1)}"), button);
            Ui.Click("Answers/No");
            Seconds(1.5f);
        }
        Assert.That(UserData.Instance.Gold, Is.EqualTo(gold));

        // Both the clock and the game's time move on by a day while the page stays open, so its
        // tries are out of date. The first click may only bring the message, and the five new
        // tries come after it is confirmed.
        Loop.Clock.Utc = Loop.Clock.Utc.AddDays(1);
        Time.Reach(Loop.Clock.Utc);
        Ui.Click("Buttons/Start");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.DisplayedText, Is.EqualTo(Lang.MSG("TIME_UPDATE")),
            "the page is from yesterday");
        Seconds(1);
        Ui.Click("Answers/Ok");
        Until(() => Record.GetRemainDefenceChallengeCount() == 5, "the tries of the new day", step: 0.2f);
    }

    [Test]
    public async Task Death_by_poison_between_two_defence_rounds_keeps_the_completed_rounds()
    {
        await Enter(fighters: 5, rank: 10);
        Ui.Click("Entrances/Defence");
        Seconds(1);
        March(isFree: false);
        Until(() => Run.IsBetweenRounds && Run.Results.Count == 1, "the end of the first round", step: 0.2f);
        // Sets the health of the whole team to zero and then has each death checked, while no
        // round is running. The battle must end with a result that still counts the round
        // completed before.
        var heroes = new List<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, heroes);
        foreach (var hero in heroes)
        {
            hero.Get<StageUnitStatus>()!.SetHP(0);
            hero.Get<StageAnimationHandler>()!.checkDie(null);
        }
        Until(() => IsResultShown, "the result", step: 0.2f);
        Seconds(3);
        Assert.That((Loop.Scenes.Get<PopupMessage>() == null, Record.TotalDefenceRound), Is.EqualTo((true, 1)));
    }

    [Test]
    public async Task Defence_whose_start_reply_was_lost_is_paid_once()
    {
        await Enter(fighters: 5, rank: 4);
        int gold = UserData.Instance.Gold, starts = 0;
        // Passes requests on to the real server but drops the reply to the first start of a
        // defence. The server has handled that request, while the game has to ask again. The
        // counter rises only for this path: it is 0 at the first reply, which is lost, and 1 at
        // the second, which passes. Two starts must therefore cost one price and one try.
        await using var server = new FakeServer
        {
            ForwardTo = Server.Address,
            ChangeReply = (path, answer) => path == "/Game/DefenceStart" && starts++ == 0 ? null : answer
        };
        Ui.Click("Entrances/Defence");
        Seconds(1);
        int price = BattlePrices.Defence(1, 1, 1);
        Ui.Click("BattleButton");
        Seconds(1.5f);
        Ui.Click("Answers/Yes");
        Until(() => BattleContext.IsOpen, "the battle", step: 0.1f);
        Assert.That((starts, gold - UserData.Instance.Gold, Record.GetRemainDefenceChallengeCount()),
            Is.EqualTo((2, price, 4)));
    }

    [Test]
    public async Task Summon_keeps_its_wounds_until_it_is_defeated_and_the_next_rank_opens()
    {
        await Enter(fighters: 5, rank: 1);
        Ui.Click("Entrances/Summon");
        Seconds(1);
        Wake(1);
        // Health of the core and the parts as text separated by commas, kept to see that the
        // battle changes it.
        string whole = Record.SummonHP;
        March(isFree: true);
        Until(() => IsResultShown, "the first result", 120, step: 0.5f);
        string health = Record.SummonHP;
        // The weak team must wound the summon without defeating it, or there would be no wounds to
        // carry over.
        Assert.That(Record.GetSummonCoreHP(), Is.GreaterThan(0));
        Assert.That(health, Is.Not.EqualTo(whole));

        // The same account returns with far stronger heroes, while the summon keeps the health
        // stored after the first battle.
        await Enter(fighters: 5, rank: 40);
        Ui.Click("Entrances/Summon");
        Seconds(3);
        // Part 2 has index 2 in the stored health, since the core comes first at index 0.
        Ui.Click("Parts/Part2");
        Seconds(0.2f);
        Assert.That(Loop.Scenes.Find("SuperMonsterPartPanel/InfoDesc1")!.Get<Label>()!.Text,
            Is.EqualTo($"- {PartText(2)}"), "the part, before the first battle since the login");
        March(isFree: false);
        // Standing gives an empty text as long as no enemy unit exists.
        Until(() => Standing() != "", "the summon appears");
        string coming = Standing();
        Until(() => BattleContext.Controller!.isPlay, "the first hit");
        // Checked when the summon appears and again when play starts, since either moment could
        // show full health instead of the stored one.
        Assert.That((coming, Standing()), Is.EqualTo((health, health)));
        Until(() => IsResultShown, "the result", 120, step: 0.5f);
        Assert.That(Record.GetSummonCoreHP(), Is.Zero);

        Seconds(8);
        Ui.Click("Exit");
        AwaitDrumrock();
        Assert.That(Loop.Scenes.Get<BattleManager>(hiddenToo: true), Is.Null, "all battle objects are destroyed");
        // Rank 0 means that no summon is awake. Only then can the next rank be chosen and woken.
        Until(() => Record.SummonRank == 0, "the summon ends by itself");
        Seconds(1);
        Ui.Click("Name/RankUp");
        Wake(2);
    }

    [Test]
    public async Task Several_summon_tries_follow_each_other_automatically()
    {
        await Enter(fighters: 5, rank: 1);
        Ui.Click("Entrances/Summon");
        Seconds(1);
        Wake(1);
        // One click raises the selection from one try to two.
        Ui.Click("BattlePlusButton");
        March(isFree: false);
        Until(() => IsResultShown, "the first result", 120, step: 0.5f);
        string health = Record.SummonHP;
        // The first battle can still be open with its result, so the wait asks for one that isn't
        // over.
        Until(() => BattleContext.IsOpen && !BattleContext.IsOver && GameMaster.Instance.isLoadingComplete,
            "the second try", step: 0.5f);
        Until(() => IsResultShown, "the second result", 120, step: 0.5f);
        // Leaves time for a third try to start by mistake. Three of five tries must remain, with
        // the result still on the screen.
        Seconds(20);
        Assert.That(Record.SummonHP, Is.Not.EqualTo(health));
        Assert.That((Record.GetRemainSummonChallengeCount(), IsResultShown), Is.EqualTo((3, true)),
            "two tries were selected");
    }

    [TestCase("ContentPlayChargeButton")]
    [TestCase("BattleButton")]
    public async Task Player_without_tries_is_told_of_a_new_day_and_pays_nothing(string button)
    {
        await Enter(fighters: 5, rank: 1, tried: 5);
        Ui.Click("Entrances/Defence");
        Seconds(1);
        Assert.That(Record.GetRemainDefenceChallengeCount(), Is.Zero);
        Loop.Clock.Utc = Loop.Clock.Utc.AddDays(1);
        Time.Reach(Loop.Clock.Utc);
        Ui.Click(button);
        // Asserted without any wait, so the message must be there as soon as the button is
        // clicked.
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.DisplayedText, Is.EqualTo(Lang.MSG("TIME_UPDATE")));
        Until(() => Record.GetRemainDefenceChallengeCount() == 5, "the tries of the new day");
    }

    [TestCase("Defence")]
    [TestCase("Summon")]
    public async Task Lineup_with_an_empty_place_costs_neither_gold_nor_a_try(string mode)
    {
        await Enter(fighters: 4, rank: 4);
        Ui.Click($"Entrances/{mode}");
        Seconds(1);
        // A summon has to be awake before it can be fought.
        if (mode == "Summon") Wake(1);
        int gold = UserData.Instance.Gold;
        Ui.Click("BattleButton");
        Seconds(1.5f);
        // Only the defence asks for its price here, because the first battle against a summon is
        // free.
        if (mode == "Defence") Ui.Click("Answers/Yes");
        Until(() => Loop.Scenes.Get<PopupMessage>()?.Desc.OrNull()?.Text == Lang.MSG("INVALID_LINEUP"),
            "the message about the lineup", 20);
        // A late answer from the server could still change gold or tries, so time passes before
        // they are compared.
        SecondsOnline(2);
        Assert.That(
            (UserData.Instance.Gold, Record.GetRemainDefenceChallengeCount(), Record.GetRemainSummonChallengeCount(),
                BattleContext.IsOpen), Is.EqualTo((gold, 5, 5, false)));
    }

    /// <summary>
    /// Leaves a running defence through the question that going back brings up, and waits for the
    /// result.
    /// </summary>
    void GiveUp()
    {
        GameMaster.Instance.GoBack();
        Seconds(1);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Does.EndWith(Lang.Format("DEFENCE_NEXT_START", 1)));
        Ui.Click("Answers/Yes");
        Until(() => IsResultShown, "the result");
    }

    /// <summary>
    /// The rank isn't chosen here. It is the one that the server's answer must bring, so a wrong
    /// rank ends in a failed wait.
    /// </summary>
    void Wake(int rank)
    {
        Ui.Click("Wake/Button");
        Until(() => Record.SummonRank == rank, $"the summon has rank {rank}");
        Seconds(1);
    }

    /// <summary>
    /// The health of core and parts before the first hit, in the order in which the server stores it.
    /// </summary>
    static string Standing()
    {
        var red = new List<SceneObject>();
        BattleContext.Units.GetRedTeam(true, red);
        // Names that begin with "Part" sort by themselves and all others as an empty text, which
        // puts the core first. A core with 900 and two parts with 50 and 0 give "900,50,0".
        return string.Join(',',
            red.OrderBy(unit => unit.Name.StartsWith("Part", StringComparison.Ordinal) ? unit.Name : "")
                .Select(unit => unit.Get<StageUnitStatus>()!.GetCurrentHP()));
    }

    /// <summary>The text about a part of the player's colossal, from the stored health.</summary>
    static string PartText(int part) => int.Parse(Record.SummonHP.Split(',')[part]) is > 0 and var health
        ? Lang.Format("SUMMON_PART_HP", health,
            (int)StageUnitScript.GET(Record.SummonID + part)!.GetSuperMonsterHP(Record.SummonRank))
        : Lang.MSG("SUMMON_DESTROY");

    /// <summary>
    /// Pass true only when no price is asked, since the click on the answer needs the question to
    /// be open. Returns once the battle has loaded.
    /// </summary>
    void March(bool isFree)
    {
        Ui.Click("BattleButton");
        Seconds(1.5f);
        if (!isFree) Ui.Click("Answers/Yes");
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the battle", step: 0.2f);
    }

    /// <summary>
    /// Restarts the server with an account that has completed the required stages and has heroes of the given rank.
    /// Opens the war island.
    /// </summary>
    async Task Enter(int fighters, int rank, int tried = 0)
    {
        // The account is registered only if the file doesn't exist yet, so later calls build on
        // its progress.
        if (!File.Exists(Accounts))
        {
            await StartServer(Accounts);
            SignIn(() => new GuestLoginHandler().register("Scribe"));
        }
        // Takes the server off the account file, so that Grow can edit it alone. The sign-in
        // further down must come after the edit, or the game would go on with the old data.
        await StartServer(null);
        Grow(fighters, rank, tried);
        await StartServer(Accounts, dice: new(1)); // With other random numbers, five strong heroes sometimes lose.
        TimeUpdate.isLoginUpdateComplete = false; // The first update after a login doesn't start a new day.
        DiscardDataAndSignIn();
        GameMaster.Instance.SceneToUIFlow(View.WarIsland);
        AwaitDrumrock();
        CloseDailyPopups();
    }

    void AwaitDrumrock()
    {
        Until(() =>
            UIViewManager.IsOpen
                && UIViewManager.Instance.NowView() == View.WarIsland
                && !UIViewManager.Instance.IsChangingView()
                && GameMaster.Instance.isLoadingComplete,
            "the war island view", step: 0.2f);
        Seconds(1);
    }

    /// <summary>
    /// Rewrites the saved state of the account as JSON. The query reads one row and the update has
    /// no condition, so the file is expected to hold a single account.
    /// </summary>
    static void Grow(int fighters, int rank, int tried)
    {
        // Without pooling the file is released when the connection is disposed, before the server
        // opens it again.
        using var file = new SqliteConnection($"Data Source={Accounts};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        command.CommandText = "SELECT state FROM account";
        var state = JsonNode.Parse((string)command.ExecuteScalar()!)!;
        // Stage numbers start at 1 and the array at 0. The progress is set one past the last part:
        // a stage with 10 parts gets 11.
        for (int stage = 0; stage < Told; stage++)
            state["Stages"]![stage]!["stage_now"] = StageDataScript.GET(stage + 1)!.SubStageCount + 1;
        // With 0 the stored count stays as it is.
        if (tried > 0) state["Records"]!["d_d_p"] = tried;
        var heroes = state["Heroes"]!.AsArray();
        foreach (var hero in heroes) hero!["r"] = rank;
        // The line-up is text with five ids, where 0 is an empty place. Four fighters give
        // something like "7,9,12,15,0". The account must own at least as many heroes as there are
        // fighters.
        foreach (var lineup in state["Lineups"]!.AsArray())
            lineup!["line_up"]![0] =
                string.Join(',', Enumerable.Range(0, 5).Select(i => i < fighters ? (int)heroes[i]!["id"]! : 0));
        command.CommandText = "UPDATE account SET state = $state, mark = ''";
        command.Parameters.AddWithValue("$state", state.ToJsonString());
        command.ExecuteNonQuery();
    }
}
