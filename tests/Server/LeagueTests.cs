namespace Fablemarch.Server.Tests;

public sealed class LeagueTests : AccountBed
{
    [Test]
    public void League_match_counts_once_and_its_box_opens_once()
    {
        var begun = Player.AskSecretly("Game/LeagueStart", new { auto = 1, machine_id = "here" });
        Assert.That((begun["enemy_hero_info"]!.AsArray().Count, Known().League.Tries), Is.EqualTo((5, 1)));
        string log = BattleText.Won(Known().Lineup(2), begun["enemy_hero_info"]!);
        Assert.That((string?)Player.EndBattle("Game/LeagueEnd", BattleText.Won(Known().Lineup(2), begun["enemy_hero_info"]!, beaten: 4))["E"],
            Is.EqualTo("1"), "one opponent is still alive");
        var won = Player.EndBattle("Game/LeagueEnd", log, counts: false);
        var again = Player.EndBattle("Game/LeagueEnd", log);
        Assert.That((again.ToJsonString(), (int)won["l_wp"]!, (int)won["l_box"]!, (int)won["t_l_w"]!), Is.EqualTo((won.ToJsonString(), 10, 1, 1)));
        Assert.That(((int)Player.Ask("Game/LeagueReward", ("box", 1))["l_box"]!, Player.Error("Game/LeagueReward", ("box", 1))), Is.EqualTo((0, "14")));
        Assert.That((Player.Ask("Game/LeagueMain", ("t", 1))["nickname"]!.AsArray().Count, (int)Player.Return()["league_point"]!), Is.EqualTo((3, 10)));
    }

    [Test]
    public void No_opponent_after_the_first_victory_is_twice_as_strong()
    {
        Time.Reach(LeagueRanking.BeginOf(LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime) + 1));
        Change(account =>
        {
            (account.Gold, account.Points[LeagueRanking.TableOf(LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime))]) = (900_000, 10);
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (8, 4);
        });
        for (int match = 0; match < 12; match++)
        {
            var foes = Player.AskSecretly("Game/LeagueStart", new { auto = 1, machine_id = "here" })["enemy_hero_info"]!.AsArray();
            Assert.That(foes.Select(hero => (int)hero!["r"]!), Is.All.LessThan(12));
        }
    }

    [Test]
    public async Task League_season_ends_once_and_keeps_half_the_points_and_the_boxes()
    {
        int season = LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime);
        // The clock was wrong before, so that the account is in a later season.
        Change(account => (account.League.Season, account.Points[LeagueRanking.TableOf(season + 9)]) = (season + 9, 450));
        Time.Reach(LeagueRanking.BeginOf(season + 1).AddSeconds(-1));
        Assert.That((int)Player.Ask("Game/LeagueMain", ("t", 1))["l_wp"]!, Is.EqualTo(450));
        Time.Reach(LeagueRanking.BeginOf(season + 1));
        for (int i = 0; i < 2; i++)
        {
            var main = Player.Ask("Game/LeagueMain", ("t", 1));
            Assert.That(((int)main["l_wp"]!, (int)main["l_box"]!, (int)main["last_season"]!["last_wp"]!, (int)main["last_season"]!["last_reward"]!),
                Is.EqualTo((225, 4, 450, 4)));
        }

        string table = Player.Ask("Game/LeagueLastWeekRankList", ("t", 1)).ToJsonString();
        int port = Server.Address.Port;
        Player.Dispose();
        await Server.DisposeAsync();
        await Serve(port);
        Player.Begin("Sindbad");
        Assert.That(Player.Ask("Game/LeagueLastWeekRankList", ("t", 1)).ToJsonString(), Is.EqualTo(table), "the same after a restart");
    }
}
