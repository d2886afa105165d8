/*
 * Lets one game play a battle as host, then starts a second one on the same server that watches it
 * through the host's nickname. Both results must agree on who won and on each hero's id, fall,
 * life and kills.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class WatchTests : OnlineBed
{
    [Test]
    public void Whoever_watches_a_battle_sees_its_end()
    {
        var settings = new Settings();
        settings.Add("host=yes");
        settings.Add("seed=5");
        var battle = new BattleExhibit();
        battle.Open(Loop, settings);
        Until(() => battle.Result != null, "the end of the battle", step: 0.2f);
        // Taken before Start(), because afterwards UserData.Instance must hold a different
        // nickname, as the check further down demands.
        string host = UserData.Instance.Nickname!;

        Start(); // Another game: the first still stands, but nobody plays it.
        ContentManager.SET_GAME_SERVER_URL(Server.Address.AbsoluteUri);
        settings = new Settings();
        settings.Add($"host={host}");
        settings.Add("seed=5");
        var watch = new WatchExhibit();
        watch.Open(Loop, settings);
        Until(() => watch.Result != null, "the same end", step: 0.2f);
        Assert.That(UserData.Instance.Nickname, Is.Not.EqualTo(host));
        Assert.That((watch.Result!.IsWon, Survivors(watch.Result)), Is.EqualTo((battle.Result!.IsWon, Survivors(battle.Result))));

        static string Survivors(BattleResult result) => string.Join(", ", result.Heroes.Select(hero => $"{hero.Id} {hero.HasFallen} {hero.Life} {hero.Kills}"));
    }
}
