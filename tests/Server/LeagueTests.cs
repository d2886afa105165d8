/*
 * Covers the league: matches, choice of opponents, points, boxes and the change of seasons. A
 * match begins with the encrypted LeagueStart, whose reply lists the opposing heroes, and ends
 * with LeagueEnd, which takes a battle log written from that reply. Points lie in the account
 * under a table number that LeagueRanking.TableOf derives from the season, so tests set
 * League.Season and that table together. A season changes for the account when a request arrives
 * after Time.Reach has moved the clock.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class LeagueTests : ServerBed
{
    [Test]
    public void League_match_counts_once_and_its_box_opens_once()
    {
        var begun = Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" });
        Assert.That((begun["enemy_hero_info"]!.AsArray().Count, ReadAccount().League.Tries), Is.EqualTo((5, 1)));
        // Needs the reply of LeagueStart, since the log must name the opponents of this very
        // match.
        string log = BattleLogText.WriteVictory(ReadAccount().GetLineup(2), begun["enemy_hero_info"]!);
        // Only four of the five opponents are beaten here. The refusal leaves the match open, as
        // the complete log is accepted next.
        Assert.That(
            (string?)Player.EndBattle("Game/LeagueEnd",
                BattleLogText.WriteVictory(ReadAccount().GetLineup(2), begun["enemy_hero_info"]!, beaten: 4))["E"],
                Is.EqualTo("1"), "one opponent is still alive");
        var won = Player.EndBattle("Game/LeagueEnd", log, counts: false);
        // The same log again must bring the first answer word for word, with 10 points, one box
        // and one victory counted once.
        var again = Player.EndBattle("Game/LeagueEnd", log);
        Assert.That((again.ToJsonString(), (int)won["l_wp"]!, (int)won["l_box"]!, (int)won["t_l_w"]!),
            Is.EqualTo((won.ToJsonString(), 10, 1, 1)));
        // The first opening leaves no box, so the second is refused with "14".
        Assert.That(
            ((int)Player.Ask("Game/LeagueReward", ("box", 1))["l_box"]!, Player.Error("Game/LeagueReward", ("box", 1))),
            Is.EqualTo((0, "14")));
        Assert.That(
            (Player.Ask("Game/LeagueMain", ("t", 1))["nickname"]!.AsArray().Count,
                (int)Player.SignIn()["league_point"]!), Is.EqualTo((3, 10)));
    }

    [TestCase(true)]
    [TestCase(false, TestName = "Account of an earlier version, which didn't store the season of the first match")]
    public void Season_of_the_first_match_is_the_players_first_season(bool isStored)
    {
        Assert.That(IsFirst(), "before the match");
        var foes = Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" })["enemy_hero_info"]!;
        Player.EndBattle("Game/LeagueEnd", BattleLogText.WriteVictory(ReadAccount().GetLineup(2), foes));
        // Simulates the missing season with 0; the player must still count as being in the first
        // season.
        if (!isStored) Change(account => account.League.FirstSeason = 0);
        Assert.That(IsFirst(), "after the match");
        // Moves the clock to the very first moment of the next season.
        Time.Reach(LeagueRanking.BeginOf(LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime) + 1));
        Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" });
        Assert.That(IsFirst(), Is.False, "in the next season");

        bool IsFirst() => (bool)Player.Ask("Game/LeagueMain", ("t", 1))["first_season"]!;
    }

    /// <summary>
    /// The last number limits the r of each opposing hero: 12 for a team at 8 over twelve matches,
    /// 3 for a beginner at 1 over three.
    /// </summary>
    [TestCase(8, 4, 12, 12)]
    [TestCase(1, 1, 3, 3, TestName = "Beginner who has upgraded nobody meets the three weakest opponents first")]
    public void No_opponent_after_the_first_victory_is_twice_as_strong(int rank, int tech, int matches, int highest)
    {
        // Comes before Change, so that the points are stored in the table of the season in which
        // the matches are played.
        Time.Reach(LeagueRanking.BeginOf(LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime) + 1));
        Change(account =>
        {
            account.Gold = 900_000;
            // Ten points are what one victory pays, so the player is past the first one.
            account.Points[LeagueRanking.TableOf(LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime))] = 10;
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (rank, tech);
        });
        var met = new List<string>();
        for (int match = 0; match < matches; match++)
        {
            var begun = Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" });
            Assert.That(begun["enemy_hero_info"]!.AsArray().Select(hero => (int)hero!["r"]!), Is.All.AtMost(highest));
            // The check comes before the name is added, and the first match compares with an empty
            // list.
            Assert.That(met.TakeLast(3), Has.None.EqualTo((string)begun["enemy_nickname"]!),
                "none of the last three opponents comes again");
            met.Add((string)begun["enemy_nickname"]!);
        }
    }

    [TestCase(5, true)]
    [TestCase(4, false)]
    public void Nobody_meets_a_player_whose_lineup_is_incomplete(int heroes, bool isMet)
    {
        using var other = new Player(Server, "there");
        other.Register("Sindbad");
        int season = LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime);
        using (var store = new AccountStore(Path))
            store.RunTransaction(() =>
            {
                // Both players get 500 points in the current season, so Sindbad is at distance 0
                // from Aladdin and would be the nearest opponent.
                foreach (string name in (string[])["aladdin", "sindbad"])
                {
                    store.ByNickname(name)!.League.Season = season;
                    store.ByNickname(name)!.Points[LeagueRanking.TableOf(season)] = 500;
                }
                // Replaces the ids from position heroes onward by 0: with 4, the fifth place is
                // empty, while 5 leaves the lineup complete.
                var five = store.ByNickname("sindbad")!.GetLineupIds(LineupKind.League);
                return store.ByNickname("sindbad")!.Lineups[LineupKind.League].line_up[0] =
                    string.Join(',', five.Select((id, i) => i < heroes ? id : 0));
            });
        Dice.FixedResult = 0; // Selects the opponent whose points are nearest.
        string met = (string)Player.AskEncrypted("Game/LeagueStart", new { auto = 1 })["enemy_nickname"]!;
        Assert.That(met == "Sindbad", Is.EqualTo(isMet), met);
        // A player who can't be met can't be looked up for analysis either.
        Assert.That(Player.Refusal("Game/LeagueLineupAnalysis", ("nickname", "Sindbad")),
            Is.EqualTo(isMet ? (ErrorCode)0 : ErrorCode.NobodyFound));
    }

    [Test]
    public async Task League_season_ends_once_and_keeps_half_the_points_and_the_boxes()
    {
        int season = LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime);
        // The clock was wrong before, so that the account is in a later season.
        Change(account =>
            (account.League.Season, account.Points[LeagueRanking.TableOf(season + 9)]) = (season + 9, 450));
        // One second before the season ends the points are still whole, although the account's
        // stored season lies nine ahead.
        Time.Reach(LeagueRanking.BeginOf(season + 1).AddSeconds(-1));
        Assert.That((int)Player.Ask("Game/LeagueMain", ("t", 1))["l_wp"]!, Is.EqualTo(450));
        Time.Reach(LeagueRanking.BeginOf(season + 1));
        // The second round must show the same numbers: 450 is halved to 225 once, not again to
        // 112.
        for (int i = 0; i < 2; i++)
        {
            var main = Player.Ask("Game/LeagueMain", ("t", 1));
            Assert.That(
                ((int)main["l_wp"]!, (int)main["l_box"]!, (int)main["last_season"]!["last_wp"]!,
                    (int)main["last_season"]!["last_reward"]!), Is.EqualTo((225, 4, 450, 4)));
        }

        string table = Player.Ask("Game/LeagueLastWeekRankList", ("t", 1)).ToJsonString();
        // Read before the server is disposed, so that the new one can listen on the same port.
        int port = Server.Address.Port;
        Player.Dispose();
        await Server.DisposeAsync();
        await StartServer(port);
        // A newly registered player asks this time, so the list depends neither on the server's
        // memory nor on who asks.
        Player.Register("Sindbad");
        Assert.That(Player.Ask("Game/LeagueLastWeekRankList", ("t", 1)).ToJsonString(), Is.EqualTo(table),
            "the same after a restart");
    }

    [Test]
    public void Victory_pays_more_gold_in_each_higher_grade()
    {
        int season = LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime);
        // The gold rises at 30, 90, 150, 300 and 1000 points; 29 and 999 check that the lower
        // grade lasts to its final point.
        foreach (var (points, gold) in new[] { (0, 600), (29, 600), (30, 780), (90, 1020), (150, 1320), (300, 1680),
            (999, 1680), (1000, 2100) })
        {
            // Resets everything that the previous match changed, so each row starts alike and
            // r_gold belongs to its points alone.
            Change(account =>
            {
                account.Gold = 0;
                account.League.Season = season;
                account.League.Tries = 0;
                account.Points[LeagueRanking.TableOf(season)] = points;
            });
            var foes =
                Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" })["enemy_hero_info"]!;
            var end = Player.EndBattle("Game/LeagueEnd", BattleLogText.WriteVictory(ReadAccount().GetLineup(2), foes));
            // The total less the points won must be the points set before the match.
            Assert.That(((int)end["r_gold"]!, (int)end["l_wp"]! - (int)end["l_r_wp"]!), Is.EqualTo((gold, points)),
                $"{points} points");
        }
    }

    [Test]
    public void Points_halve_with_each_season_and_boxes_need_300_points()
    {
        int season = LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime);
        // Halves are rounded down, as 299 gives 149 and 399 gives 199. Over three seasons 400
        // becomes 200, 100 and then 50, and no box is left to show for it.
        foreach (var (points, later, left, boxes) in new[] { (299, 1, 149, 0), (300, 1, 150, 3), (399, 1, 199, 3),
            (400, 3, 50, 0) })
        {
            Change(account =>
            {
                account.League = new() { Season = season };
                account.Points = new() { [LeagueRanking.TableOf(season)] = points };
            });
            // The season is carried on to the next row, so the clock only ever moves forward.
            Time.Reach(LeagueRanking.BeginOf(season += later));
            var main = Player.Ask("Game/LeagueMain", ("t", 1));
            Assert.That(((int)main["l_wp"]!, (int)main["l_box"]!), Is.EqualTo((left, boxes)),
                $"{points} points, {later} seasons later");
        }
    }

    [Test]
    public void Old_seasons_are_deleted_only_when_a_season_follows_the_last_one()
    {
        int season = LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime);
        Change(account =>
        {
            account.League = new() { Season = season };
            // Fills the tables of the current season and of the three before it with 100 points
            // each.
            account.Points = Enumerable.Range(0, 4)
                .ToDictionary(back => LeagueRanking.TableOf(season - back), _ => 100);
        });
        // The order of the calls matters. The jump of two seasons adds a fifth table and deletes
        // none; the step to the season right after it cuts them down to 2.
        Assert.That((KnownAt(season + 2), KnownAt(season + 3)), Is.EqualTo((5, 2)),
            "after a jump of two weeks the clock may be wrong");

        int KnownAt(int later)
        {
            Time.Reach(LeagueRanking.BeginOf(later));
            Player.Ask("Game/LeagueMain", ("t", 1));
            return ReadAccount().Points.Count;
        }
    }

    [Test]
    public void Absent_player_gains_three_points_for_each_won_defence()
    {
        Change(account => account.Records.TotalLeague = 1);
        Player.Ask("Game/LeagueMain", ("t", 1));
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(5));
        int points = (int)Player.Ask("Game/LeagueMain", ("t", 1))["l_wp"]!;
        var matches = Player.Ask("Game/LeagueBattleLogList")["info"]!.AsArray();
        // The player is the defender in each match and gains 3 points, and the attacker gains
        // none.
        Assert.That(matches.Select(match => ((string?)match!["d_n"], (int)match["a_w"]!, (int)match["d_w"]!)),
            Is.All.EqualTo(("Aladdin", 0, 3)));
        // The points come from the defences alone, so they are exactly three times the number of
        // matches.
        Assert.That((matches.Count, points), Is.EqualTo((points / 3, 3 * matches.Count)));
        // Five days bring 25 attacks, of which 12 or 13 fail on average; the range leaves room for
        // luck on both sides.
        Assert.That(matches.Count, Is.InRange(6, 19), "five attacks a day, of which about half fail");
    }

    [Test]
    public void Lineup_of_the_last_season_is_shown_until_the_next_one_ends()
    {
        int season = LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime);
        // The record of the last season holds five hero ids and their skins, different from the
        // current lineup so that the two can't be confused.
        Change(account =>
            account.League = new() { Season = season, Last = new(700, 2, 9, [7, 8, 9, 10, 11], [0, 0, 0, 0, 1]) });
        Assert.That(Shown("LeagueLastWeekRankInfo"), Is.EqualTo((new[] { 7, 8, 9, 10, 11 }, new[] { 0, 0, 0, 0, 1 })));
        // Puts the account one season back, so the next request ends that season and the current
        // lineup takes the place of the recorded one.
        Change(account => account.League.Season--);
        var current = (ReadAccount().GetLineupIds(LineupKind.League), new int[5]);
        Assert.That((Shown("LeagueLastWeekRankInfo"), Shown("LeagueLineup")), Is.EqualTo((current, current)));

        (int[], int[]) Shown(string page)
        {
            var lineup = Player.Ask($"Game/{page}", ("nickname", "Aladdin"));
            return ([.. lineup["hero_id"]!.AsArray().Select(id => (int)id!)],
                [.. lineup["hero_skin"]!.AsArray().Select(id => (int)id!)]);
        }
    }

    [Test]
    public void Only_recent_opponents_matches_and_boxes_are_kept()
    {
        // Uses the class directly, without a server. The boxes are set above their limit of 99.
        var league = new LeagueProgress { Boxes = 100 };
        // One more than the 30 matches that are kept, so match "0" is dropped and "1" is the
        // oldest. Rivals are listed newest first, and only three stay.
        for (int i = 0; i < 31; i++)
        {
            league.AddRival($"{i}");
            league.AddMatch(new($"{i}", "", 0, 0));
        }
        Assert.That((league.Boxes, league.Rivals, league.Matches.Count, league.Matches[0].a_n),
            Is.EqualTo((99, (string[])["30", "29", "28"], 30, "1")));
    }

    [Test]
    public void Five_popular_heroes_are_weakened_but_none_of_a_new_player()
    {
        var weak = Enumerable.Range(0, 50)
            .Select(season => RequestContext.Numbers(LeagueRanking.WeakenedHeroes(Content, season), 5)).ToList();
        // Applies to each season's list by itself: no hero may occur twice among its five.
        Assert.That(weak, Is.All.Unique);
        // The weakened heroes come from the bots' lineups, never from a newcomer's first heroes,
        // and 50 seasons bring up exactly 19 different ones.
        Assert.That(weak.SelectMany(five => five).Distinct(),
            Is.SubsetOf(Content.Bots.All.SelectMany(bot => bot.lineup).Except(Content.FirstHeroes)).And.Exactly(
                19).Items);
    }
}
