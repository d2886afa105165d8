/*
 * Plays one league match through the server's requests, reports its victory twice, and checks that
 * the reward and the box are granted a single time.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class GreenTests : KeptBed
{
    [Test]
    public void A_match_is_won_once_however_often_it_is_told_and_its_box_opened_once()
    {
        var begun = Player.AskSecretly("Game/LeagueStart", new { auto = 1, machine_id = "here" });
        Assert.That((begun["enemy_hero_info"]!.AsArray().Count, Known().Green.Tries), Is.EqualTo((5, 1)));
        string log = $"-2,0,Manager,25&{Text(Known().Lineup(2))}:-2,0,Manager,26&{Text(begun["enemy_hero_info"]!.AsArray().Select(one => System.Text.Json.JsonSerializer.Deserialize<HeroInfo>(one)!))}:0,900,run,13&1:";
        var won = Player.EndBattle("Game/LeagueEnd", log, counts: false);
        // The same log goes in again. The whole reply must match the first, and the later
        // league_point of 10 rather than 20 shows that nothing was added twice.
        var again = Player.EndBattle("Game/LeagueEnd", log);
        Assert.That((again.ToJsonString(), (int)won["l_wp"]!, (int)won["l_box"]!, (int)won["t_l_w"]!), Is.EqualTo((won.ToJsonString(), 10, 1, 1)));
        Assert.That(((int)Player.Ask("Game/LeagueReward", ("box", 1))["l_box"]!, Player.Error("Game/LeagueReward", ("box", 1))), Is.EqualTo((0, "14")));
        Assert.That((Player.Ask("Game/LeagueMain", ("t", 1))["nickname"]!.AsArray().Count, (int)Player.Return()["league_point"]!), Is.EqualTo((3, 10)));
    }

    /// <summary>
    /// Writes twelve values per hero, all joined by commas, so only their number and order show
    /// where one hero ends.
    /// </summary>
    internal static string Text(IEnumerable<HeroInfo> heroes) => string.Join(',', heroes.Select(hero => $"{hero.id},{hero.skin},{hero.spray},{hero.r},{hero.t},{hero.s},{hero.i},{hero.m0},{hero.m1},{hero.m2},{hero.m3},{hero.m4}"));
}
