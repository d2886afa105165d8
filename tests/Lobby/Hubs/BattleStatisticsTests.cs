/*
 * Plays battles in the running game and checks that the stored account holds the same numbers as
 * the game. Both tests write fixed strengths into the account with Prepare and sign in afresh
 * before Set starts a battle. Until then polls, first for the open battle and later for its
 * result. CheckAccount compares the whole account, while Counted picks the fights and victories of
 * one kind of battle. The first test adds up what it expects over four ends, and the second moves
 * the clock past midnight.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// For each kind of battle and each way to end it, game and server count the same, and a new login doesn't change it.
/// </summary>
public sealed class BattleStatisticsTests : AccountBed
{
    static GameMaster Master => GameMaster.Instance;

    /// <summary>The numbers of battles fought and won, as the server counts them.</summary>
    static (int Fought, int Won) Counted(Account kept, GameMaster.SceneType type) =>
        kept.Records is var records ? type switch
        {
            GameMaster.SceneType.STAGE =>
                (records.TotalWorld + records.TotalWorldChallenge,
                    records.TotalWorldWin + records.TotalWorldChallengeWin),
            GameMaster.SceneType.LEAGUE => (records.TotalLeague, records.TotalLeagueWin),
            GameMaster.SceneType.WARISLAND_DEFENCE => (records.TotalDefence, records.DailyDefence > 0 ? 1 : 0),
            GameMaster.SceneType.WARISLAND_SUMMON => (records.TotalSummon, records.TotalSummonWin),
            GameMaster.SceneType.FRIENDLY => Played(),
            GameMaster.SceneType.TOMBSTONE =>
                (kept.Tombstone.DailyTombstone, kept.WeeklyRewards.Heroes.Count > 0 ? 1 : 0),
            _ => default,
        } : default;

    /// <summary>The player's friendly matches. Bots play there, too, so only the player's own are counted.</summary>
    static (int, int) Played()
    {
        using var store = new AccountStore(Accounts);
        // ToList runs the lazy query while the transaction is open. Without it, the matches would
        // only be read by the counts below, after the transaction has ended.
        var matches = store.RunTransaction(() =>
            store.Clans.Read(clan => clan.FriendlyMatches.Matches).SelectMany(matches => matches)
               .Where(match => match.Asks == "Ada").ToList());
        return (matches.Count, matches.Count(match => match.IsWon));
    }

    /// <param name="left">Number of defeats that are counted for leaving the battle: 1 for a defeat, 0 for
    /// nothing.</param>
    [TestCase(GameMaster.SceneType.STAGE, 0)]
    [TestCase(GameMaster.SceneType.LEAGUE, 1)]
    [TestCase(GameMaster.SceneType.WARISLAND_DEFENCE, 0)]
    [TestCase(GameMaster.SceneType.WARISLAND_SUMMON, 0)]
    [TestCase(GameMaster.SceneType.FRIENDLY, 0)]
    [TestCase(GameMaster.SceneType.TOMBSTONE, 1)]
    public async Task Game_and_server_count_each_kind_of_battle_equally(GameMaster.SceneType type, int left)
    {
        await Begin();
        // The opponent is chosen once, before the loop, and the four friendly battles rely on it,
        // as Set doesn't choose one.
        if (type == GameMaster.SceneType.FRIENDLY) FindFriend();
        // Grows over the four ends, because the totals in the account aren't reset between them. A
        // LEAGUE battle gives (1, 0), (2, 1), (3, 1) and (4, 1), a STAGE battle (1, 0), (2, 1),
        // (2, 1) and (2, 1).
        var expected = (Fought: 0, Won: 0);
        foreach (string end in (string[])["lost", "won", "left by the menu", "left by a closed window"])
        {
            // Battles that are left are fought with strong heroes, too, so a victory that is
            // counted by mistake would show.
            Prepare(isStrong: end != "lost");
            DiscardDataAndSignIn();
            Come();
            Set(type);
            Until(() => BattleContext.IsOpen && Master.isLoadingComplete && !IsResultShown, $"{end}: the battle", 120,
                step: 0.5f);
            if (end is "lost" or "won")
            {
                // Answers returns false, so it never ends this wait. It is called at each poll for
                // its effect, which is to stop a defence that would otherwise go on.
                Until(() => IsResultShown || Answers(), $"{end}: the result", 300, step: 0.5f);
                expected = (expected.Fought + 1, expected.Won + (end == "won" ? 1 : 0));
                if (type == GameMaster.SceneType.FRIENDLY && end == "lost")
                    Assert.That(Loop.Scenes.Get<ResultUIDazoAdvice>()!.DefeatHelpDesc.Text,
                        Does.Contain("ranks above you"), "the reason for the defeat");
            }
            else
            {
                // The battle runs for a moment first, so that it is left while it is being fought.
                Seconds(2);
                if (end == "left by the menu")
                {
                    Master.GoBack();
                    Seconds(0.5f);
                    Tap("Answers/Yes");
                    Until(() => Master.LoadedScene == GameMaster.SceneType.UIFLOW && Master.isLoadingComplete,
                        "the lobby", step: 0.1f);
                    Seconds(1);
                    // The account is compared below, so the requests that the lobby sends on its
                    // return must be answered before.
                    WaitForReplies();
                    Seconds(0.5f);
                }
                else
                {
                    DiscardDataAndSignIn(); // The player has opened the game again.
                    Come();
                }
                // Only the fights grow here. Leaving never adds a victory.
                expected.Fought += left;
            }
            // For WARISLAND_DEFENCE and TOMBSTONE, the victories are only 0 or 1 in Counted. That
            // is enough, because just one of the four ends is a victory.
            Assert.That(Counted(ReadAccount(), type), Is.EqualTo(expected), end);
            CheckAccount(end);
            // The checks above compare what the running game has counted itself. After this, the
            // same checks compare what it learns at a login.
            DiscardDataAndSignIn();
            Come();
            Assert.That(Counted(ReadAccount(), type), Is.EqualTo(expected), $"{end}, after a new login");
            CheckAccount($"{end}, after a new login");
        }
    }

    /// <summary>
    /// The player starts a series of battles before midnight and returns to the lobby after it. Another midnight passes
    /// while the screen is open from which he starts the battles. The first evening is an ordinary one, the second ends
    /// a week and a month.
    /// </summary>
    [TestCase(GameMaster.SceneType.STAGE, View.world)]
    [TestCase(GameMaster.SceneType.LEAGUE, View.league)]
    [TestCase(GameMaster.SceneType.WARISLAND_DEFENCE, View.WarIsland, "defence")]
    [TestCase(GameMaster.SceneType.WARISLAND_SUMMON, View.WarIsland, "summon")]
    [TestCase(GameMaster.SceneType.FRIENDLY, View.clan)]
    [TestCase(GameMaster.SceneType.TOMBSTONE, View.world)]
    public async Task Game_and_server_count_equally_after_midnight(GameMaster.SceneType type, View view,
        string? page = null)
    {
        // Set starts the first battle and the series holds the remaining one, so Marches - 1 is 1.
        const int Marches = 2;
        await Begin();
        if (type == GameMaster.SceneType.FRIENDLY) FindFriend();
        Prepare(isStrong: true);
        DiscardDataAndSignIn();
        // 30 May 2026 is a Saturday, so its midnight only changes the day. 31 May is a Sunday, and
        // the Monday after it begins a week and a month.
        foreach (int day in (int[])[30, 31])
        {
            GoOnAt(new(2026, 5, day, 23, 50, 0));
            EnterView(View.main);
            Until(UserData.Instance.ValidStandardTime, "the day");
            CheckAccount($"the evening of May {day}");
            var mode = BattleMode.Get(type);
            Master.Series.Set(mode, Marches - 1);
            Set(type);
            Until(() => BattleContext.IsOpen && Master.isLoadingComplete && !IsResultShown, "the battle", 120,
                step: 0.5f);
            // The first battle is open now. Two seconds before midnight, the clock goes on from
            // here, so the series ends on the next day.
            GoOnAt(new(2026, 5, day, 23, 59, 58));
            // Waits for the last battle itself, not its result: nothing is left in the series, and
            // a loaded battle shows no result yet. The negated Answers is true at each poll and
            // only stops a defence.
            Until(() => !Answers() && Master.Series.Left(mode) == 0 && !IsResultShown && Master.isLoadingComplete,
                "the last battle", 300, step: 0.5f);
            Until(() => IsResultShown || Answers(), "its result", 300, step: 0.5f);
            CheckAccount($"the result in the night after May {day}");
            EnterView(View.main);
            Until(UserData.Instance.ValidStandardTime, "the new day");
            CheckAccount($"the lobby in the night after May {day}");
        }
        EnterView(view, page);
        // The game stands at 1 June after the loop. This midnight passes while the view is open,
        // and the lobby is entered five seconds after it.
        GoOnAt(new(2026, 6, 2, 0, 0, 5));
        EnterView(View.main);
        Until(UserData.Instance.ValidStandardTime, "the new day");
        CheckAccount("a night in the lobby");
    }

    /// <summary>
    /// SpecifyKind marks the time as UTC without shifting its hours. Time.Reach gets the same
    /// moment, so that it agrees with the game's clock.
    /// </summary>
    void GoOnAt(DateTime time)
    {
        Loop.Clock.Utc = DateTime.SpecifyKind(time, DateTimeKind.Utc);
        Time.Reach(Loop.Clock.Utc);
    }

    /// <summary>Joins an open clan and selects its leader as the opponent.</summary>
    void FindFriend()
    {
        // Filled by the inner reply, so a name means that the clan has been joined as well. The
        // list must hold a visible clan, otherwise First throws.
        string friend = "";
        ClanList.Request(0,
            list =>
                ClanJoin.Request(list.list.First(clan => clan.visible).seq,
                    _ => friend = list.list.First(clan => clan.visible).master_nickname));
        Until(() => friend != "", "an open clan");
        Master.SelectedBattle.Opponent = new(friend);
    }

    /// <summary>Ends a defence after its first round, so that a result appears. Returns false in any case.</summary>
    static bool Answers()
    {
        // Does nothing in other scenes, or before a round has a result. It may abort again at the
        // next poll, as long as both conditions hold.
        if (Master.LoadedScene != GameMaster.SceneType.WARISLAND_DEFENCE || DefenceManager.Instance.Results.Count == 0)
            return false;
        DefenceManager.Instance.defenceAbort();
        return false;
    }

    void CheckAccount(string when)
    {
        WaitForReplies();
        // One more frame after the last reply, before the game's data is compared.
        Seconds(FrameTime);
        Assert.That(AccountComparison.Differences(ReadAccount()), Is.Empty, when);
    }

    /// <summary>Makes the player's five heroes win every battle, or lose every battle.</summary>
    static void Prepare(bool isStrong) => Change(account =>
    {
        (account.Exp, account.Gold) = (5000, 500_000);
        foreach (var hero in account.Heroes) (hero.r, hero.t) = isStrong ? (300, 90) : (1, 1);
        // The last stage keeps its value.
        foreach (var stage in account.Stages.SkipLast(1)) stage.stage_now = 20;
        // From here on, the values run against the heroes' strength: strong heroes meet 0 rounds,
        // 100 points and 500 at the start of SummonHP, weak ones 40, 1000 and 9000000.
        account.Records.TotalDefenceRound = isStrong ? 0 : 40;
        account.Points[LeagueRanking.TableOf(account.League.Season)] = isStrong ? 100 : 1000;
        (account.Records.SummonRank, account.Records.SummonHP) = isStrong
            ? (1, "500,1,1,1,1,1")
            : (6, "9000000,1,1,1,1,1");
    });

    /// <summary>Requests the day as the lobby does when it opens.</summary>
    void Come()
    {
        // The flag is static, so it could still be true from an earlier login.
        TimeUpdate.isLoginUpdateComplete = false;
        TimeUpdate? today = null;
        TimeUpdate.Request(reply => today = reply);
        Until(() => today != null, "the day");
    }

    void Set(GameMaster.SceneType type)
    {
        HttpAgent.TIME_CHECK_CLEAR();
        if (type == GameMaster.SceneType.STAGE) Master.SetSelectedStage(StageDataScript.GET_LIST()[^1].ID);
        // Assigned for the other kinds, too, which clears a flag that an earlier tombstone battle
        // has left.
        Master.IsTombstone = type == GameMaster.SceneType.TOMBSTONE;
        if (Master.IsTombstone)
        {
            TombstoneUser? march = null;
            TombstoneUserList.Request(0, 0, reply => march = reply.list[0]);
            // The lineup below is built from the first entry of the reply, so it has to wait for
            // it.
            Until(() => march != null, "the tombstone battle");
            LineupManager.Instance.SetTombstoneEnemyLineup(march!.nickname, march.hero_info,
                UIDefine.CONVERT_STRING_TO_INT_ARR(march.formation), march.chain_attack, march.stage_id, 0, 0);
        }
        // Comes last, because the stage or the enemy lineup must be chosen before the battle is
        // requested.
        Master.RequestBattle(type, isStart: true);
    }
}
