/*
 * Checks that bots pass for real players: their accounts, items, banners, playing hours and
 * records have to agree with the bot data in Content. Most tests compare a created account or hero
 * with its bot and need no request. The tests of names and logins go through Player, and the login
 * test starts a second server in development mode to compare it with the ordinary one.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class BotTests : ServerBed
{
    [Test]
    public void Every_bot_has_an_account_with_its_lineup()
    {
        foreach (var bot in Content.Bots.All)
        {
            var account = Content.Bots.CreateAccount(bot);
            // Items are matched by position: the hero at place i of the lineup wears item i.
            Assert.That(account.GetLineup(LineupKind.World).Select(hero => (hero.id, hero.r, hero.i)),
                Is.EqualTo(bot.lineup.Select((id, i) => (id, bot.rank, bot.items[i]))), bot.nickname);
        }
        // Heroes whose recommended mods already include the bot's own choice are left out, because
        // nothing is replaced there. For the others, the worn mods are taken away from the
        // recommended ones plus the choice: with 1 to 5 recommended and 9 chosen, a hero wearing
        // 9, 2, 3, 4 and 5 leaves just 1.
        foreach (var bot in Content.Bots.All.Where(bot => bot.tier >= 7))
            foreach (var hero in Content.Bots.CreateAccount(bot).Heroes.Where(hero =>
                !Content.Recommended[hero.id].Contains(bot.mods[0])))
                Assert.That(
                    Content.Recommended[hero.id].Append(bot.mods[0])
                        .Except([hero.m0, hero.m1, hero.m2, hero.m3, hero.m4]).Count(), Is.EqualTo(1),
                        "the best bots replace one recommended mod by their own choice");
        // Both ends of the range count as playing time: 22 and 3 are online, 21 and 4 are not.
        Assert.That(Content.Bots.All.Where(bot => bot.hours is [22, 3])
            .Select(bot => (bot.IsOnline(21), bot.IsOnline(22), bot.IsOnline(3), bot.IsOnline(4))),
            Is.All.EqualTo((false, true, true, false)), "the playing time spans midnight");
    }

    [Test]
    public void Bot_gives_a_hero_outside_its_lineup_an_item_like_those_of_the_lineup()
    {
        // The first bot of each tier stands for its tier, tried with all heroes that it does not
        // use.
        foreach (var bot in Content.Bots.All.DistinctBy(bot => bot.tier))
            foreach (int id in Content.Heroes.Keys.Except(bot.lineup))
            {
                var (item, like) = (Content.Items[Content.Bots.CreateHero(bot, id).i], Content.Items[bot.items[0]]);
                Assert.That(Content.ItemKinds[item.Kind], Does.Contain(id));
                Assert.That((item.Rank, item.Grade), Is.EqualTo((like.Rank, like.Grade)), $"{bot.nickname}, {id}");
            }
    }

    [Test]
    public void Bots_have_banners_and_their_names_are_taken()
    {
        Assert.That((string?)Player.Ask("Game/BannerInfo", ("nickname", "ElZurdo"))["banner"],
            Is.EqualTo("17;CuentoLargo;ElZurdo;16"));
        // The other spelling of the name is refused too, so upper and lower case do not make a
        // name free.
        Assert.That(
            (Player.Error("Auth/GuestRegister", ("nickname", "elzurdo")),
                Player.Error("Game/BannerInfo", ("nickname", "Nobody"))), Is.EqualTo(("3", "5")));
    }

    [Test]
    public async Task Login_by_name_alone_works_only_on_a_development_server()
    {
        // Returns the error code of a failed login, or the nickname, the experience and whether a
        // later request is answered with a_c. That request is made only after a login without an
        // error, since `??` skips it otherwise.
        string Tale(Player player, string name)
        {
            player.ExchangeKeys();
            var answer =
                JsonNode.Parse(
                    CompressedText.Unpack((string)player.Ask("TestLogin", ("nickname", name), ("lang", 7))["zip"]!))!;
            return (string?)answer["E"]
                ?? $"{answer["nickname"]} {answer["exp"]} {player.Ask("Game/TimeUpdate")["a_c"] != null}";
        }
        Assert.That(Tale(Player, "ElZurdo"), Is.EqualTo("7"));
        await using var server = await GameServer.Start(development: true);
        using var maker = new Player(server);
        var bot = Content.Bots.All.First(one => one.nickname == "ElZurdo");
        Assert.That(Tale(maker, "ElZurdo"), Is.EqualTo($"ElZurdo {bot.exp} True"));
        Assert.That(maker.Ask("Game/NoticeList")["titles"]!.AsArray().Select(title => (string?)title),
            Has.Member(Content.Text("NOTICE_SEASON_TITLE", "jpn")), "the notices are in the language of the login");
        var league = maker.Ask("Game/LeagueMain");
        Assert.That(((bool)league["first_season"]!, (int)league["last_season"]!["last_wp"]! > 0),
            Is.EqualTo((false, true)), "he has played before");
        int points = (int)league["l_wp"]!;
        // Names and points come as two parallel lists, paired here by position. Comparing with a
        // list of one also fails if he stands in the table twice.
        var table = maker.Ask("Game/LeagueRankList");
        var rows = table["nickname"]!.AsArray().Zip(table["wp"]!.AsArray())
            .Where(row => (string?)row.First == "ElZurdo")
            .Select(row => (int)row.Second!);
        Assert.That(rows, Is.EqualTo([points]),
            "his points are those of the invented player, who stands in the table once");
        const int FiveKindsOfMod = 3005;
        Assert.That(maker.Error("Game/ClickSchoolReward", ("click_school_id", FiveKindsOfMod)), Is.EqualTo("0"),
            "his shelves are filled");
        Assert.That(Tale(maker, "Nobody"), Is.EqualTo("Nobody 0 True"));
    }

    /// <summary>The estimates for a bot with 2,687 victories.</summary>
    [Test]
    public void Records_of_a_bot_follow_from_its_victories()
    {
        var bot = Content.Bots.CreateAccount(Content.Bots.All[0]);
        var records = bot.Records;
        // The expected numbers are shares of 2,687, rounded down: 6/5 gives 3,224, a half gives
        // 1,343, and four times the victories gives 10,748 kills.
        Assert.That(
            new[] { records.TotalWorld, records.TotalWorldWin, records.TotalLeague, records.TotalLeagueWin,
                records.TotalLeagueKill,
                records.TotalLeagueRank },
            Is.EqualTo(new[] { 3224, 2687, 2687, 1343, 10_748, 3 }));
        // Again rounded down: a tenth is 268, a fifteenth 179 and a twentieth 134.
        Assert.That(
            new[] { records.TotalDefence, records.TotalDefenceRound, records.TotalConquest, records.TotalConquestWin,
                records.ExtraTries,
                bot.School.LeagueBoxOpen },
            Is.EqualTo(new[] { 268, Content.Bots.All[0].defence_round, 179, 179, 3, 134 }));
        // Each value is half of the one before, rounded down, beginning with 134.
        Assert.That(bot.SuperMonsterWins.Values, Is.All.EqualTo(new[] { 134, 67, 33, 16, 8 }));
        // Integer division cuts towards zero, so -2687 / 10 puts the beginning 268 days before the
        // opening, not 269.
        Assert.That(
            (bot.Begun,
                bot.Stages.Count(stage =>
                    stage.s_f[2] == 1 && stage.s_f[3] == 0 && stage.stage_now == Content.Stages[stage.id].Pages + 4)),
                    Is.EqualTo((Bots.Opening.AddDays(-2687 / 10), 15)));
    }
}
