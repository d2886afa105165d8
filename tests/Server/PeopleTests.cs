/*
 * Checks the computer-run people of the world: their accounts, playing hours, banners and reserved
 * names, and the login by name that a development server offers. The first test compares
 * World.People directly, while the others go through requests.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class PeopleTests : KeptBed
{
    [Test]
    public void Everybody_is_an_account_that_could_march()
    {
        // One rank holds for the whole line-up, but items are matched to heroes by position.
        foreach (var person in World.People.All)
        {
            var account = World.People.Of(person);
            Assert.That(account.Lineup(LineupKind.World).Select(hero => (hero.id, hero.r, hero.i)),
                Is.EqualTo(person.lineup.Select((id, i) => (id, person.rank, person.items[i]))), person.nickname);
        }
        // Hours from 22 to 3 run over midnight and include both ends, so 22 and 3 count while 21
        // and 4 don't.
        Assert.That(World.People.All.Where(person => person.hours is [22, 3])
            .Select(person => (person.Plays(21), person.Plays(22), person.Plays(3), person.Plays(4))),
            Is.All.EqualTo((false, true, true, false)), "over midnight");
    }

    [Test]
    public void Their_banners_are_known_and_their_names_taken()
    {
        Assert.That((string?)Player.Ask("Game/BannerInfo", ("nickname", "ElZurdo"))["banner"], Is.EqualTo("17;CuentoLargo;ElZurdo;16"));
        // The name is taken even in small letters.
        Assert.That((Player.Error("Auth/GuestRegister", ("nickname", "elzurdo")), Player.Error("Game/BannerInfo", ("nickname", "Nobody"))),
            Is.EqualTo(("3", "5")));
    }

    [Test]
    public async Task Whoever_builds_the_game_comes_in_by_a_name_and_players_do_not()
    {
        // Gives the error number, or else the name, the experience and whether a request after the
        // login is answered.
        string Tale(Player player, string name)
        {
            player.ExchangeKeys();
            var answer = JsonNode.Parse(SmallText.Unpack((string)player.Ask("TestLogin", ("nickname", name))["zip"]!))!;
            return (string?)answer["E"] ?? $"{answer["nickname"]} {answer["exp"]} {player.Ask("Game/TimeUpdate")["a_c"] != null}";
        }
        Assert.That(Tale(Player, "ElZurdo"), Is.EqualTo("7"));
        // A server started for development lets in a known person with his experience, and an
        // unknown name with 0.
        await using var server = await GameServer.Start(development: true);
        using var maker = new Player(server);
        var person = World.People.All.First(one => one.nickname == "ElZurdo");
        Assert.That((Tale(maker, "ElZurdo"), Tale(maker, "Nobody")), Is.EqualTo(($"ElZurdo {person.exp} True", "Nobody 0 True")));
    }
}
