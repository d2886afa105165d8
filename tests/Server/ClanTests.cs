using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Companies of players and of invented people, with the clock moved on.</summary>
public sealed class ClanTests : KeptBed
{
    const string Name = "OddSocks";

    readonly List<Player> others = [];

    [TearDown]
    public void Leave()
    {
        others.ForEach(one => one.Dispose());
        others.Clear();
    }

    [Test]
    public void Everybody_may_do_what_his_grade_allows_and_nothing_else()
    {
        Assert.That(Do(Player, "ClanCreate", ("name", Name), ("visible", "True")), Is.EqualTo("0"));
        var (mate, member, guest) = (Join("Mate"), Join("Member"), Join("Other"));
        Assert.That(Do(Player, "ClanAppointment", ("nickname", "Mate")), Is.EqualTo("0"));
        Assert.That(Do(Player, "ClanChangeType", ("visible", "false")), Is.EqualTo("0"));
        Join("Guest");

        var allowed = new List<string>();
        foreach (var (grade, who) in new[] { ("member", member), ("mate", mate), ("captain", Player) })
            foreach (string row in new[] { "Aladdin", "Mate", "Other", "Guest" })
                foreach (string deed in new[] { "Reject", "Accept", "Exile", "Appointment", "Dismissal", "Mandate" })
                {
                    string before = Shelf();
                    if (Do(who, $"Clan{deed}", ("nickname", row)) != "0") Assert.That(Shelf(), Is.EqualTo(before), "refused, it changes nothing");
                    else allowed.Add($"{grade} {deed} {row}");
                    Sql($"UPDATE company SET state = '{before}', mark = '' WHERE json_extract(state, '$.Name') = '{Name}'");
                }
        Assert.That(allowed, Is.EquivalentTo(new[]
        {
            "mate Reject Guest", "mate Accept Guest", "captain Reject Guest", "captain Accept Guest",
            "captain Exile Other", "captain Appointment Other", "captain Dismissal Mate", "captain Mandate Mate",
        }));

        Assert.That(Do(Player, "ClanSecession"), Is.EqualTo("43"), "a captain hands over first");
        Assert.That((Do(Player, "ClanMandate", ("nickname", "Mate")), Do(Player, "ClanSecession"),
            Do(Player, "ClanCreate", ("name", "Again"), ("visible", "True"))),
            Is.EqualTo(("0", "0", "44")));
        Assert.That((Do(mate, "ClanExile", ("nickname", "Other")), Do(guest, "ClanCreate", ("name", "Again"), ("visible", "True"))), Is.EqualTo(("0", "0")),
            "who was sent off need not wait");
    }

    [Test]
    public async Task Members_see_each_other_come_and_hear_what_the_captain_does()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        var member = Join("Member");
        using var captains = await Ear.Open(Player.Return(), "Connect");
        Assert.That(await captains.Hear(), Does.Contain("Aladdin"));
        using var ear = await Ear.Open(member.Return(), "Connect");
        Assert.That(await ear.Hear(), Does.Contain("Aladdin"));
        Assert.That(await captains.Hear(), Does.Contain("Member"));
        Do(Player, "ClanExile", ("nickname", "Member"));
        Assert.That(await ear.Hear(), Does.Contain("ClanEventChat"));
    }

    [TestCase("", "38")]
    [TestCase("A", "38")]
    [TestCase("Odd Socks", "38")]
    [TestCase("Odd;Socks", "38")]
    [TestCase("Odd\u202ESocks", "38")]
    [TestCase("ThirteenSigns", "38")]
    [TestCase("teaandmaps", "37")]
    public void A_name_fits_on_the_flag_and_is_nobody_elses(string name, string error)
    {
        Assert.That((Do(Player, "ClanCreate", ("name", name), ("visible", "True")), Known().Gold), Is.EqualTo((error, 3000)));
    }

    [Test]
    public void A_closed_door_opens_when_its_captain_is_awake_and_a_new_company_is_soon_joined()
    {
        var closed = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(one => !(bool)one!["visible"]!)!;
        Assert.That(Do(Player, "ClanJoin", ("seq", closed["seq"]!)), Is.EqualTo("0"));
        Assert.That((bool)Player.Return()["clan_wait"]!, Is.True);
        Pass(TimeSpan.FromDays(1));
        var back = Player.Return();
        Assert.That(((string?)back["clan_name"], (bool)back["clan_wait"]!), Is.EqualTo(((string?)closed["name"], false)));

        Assert.That(Do(Player, "ClanSecession"), Is.EqualTo("0"));
        Pass(TimeSpan.FromDays(1));
        Player.Return();
        Assert.That(Do(Player, "ClanCreate", ("name", Name), ("visible", "False")), Is.EqualTo("0"));
        Pass(TimeSpan.FromDays(3));
        Player.Return();
        Assert.That(Player.Ask("Game/ClanIntroduce", ("name", Name))["wait_user_list"]!.AsArray(), Has.Count.EqualTo(3));
        string[] everybody = [.. Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray()
            .Select(one => Player.Ask("Game/ClanIntroduce", ("name", one!["name"]!)))
            .SelectMany(one => one["user_list"]!.AsArray().Concat(one["wait_user_list"]!.AsArray())).Select(one => (string)one!["nickname"]!)];
        Assert.That(everybody, Is.Unique);
    }

    [Test]
    public void A_page_of_fifty_answers_pays_everybody_once_also_who_was_away()
    {
        var open = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(one => (bool)one!["visible"]!)!;
        Assert.That(Do(Player, "ClanJoin", ("seq", open["seq"]!)), Is.EqualTo("0"));
        Assert.That((Do(Player, "ClanAttendance"), Do(Player, "ClanAttendance"), Do(Player, "ClanAttendanceReward")), Is.EqualTo(("0", "13", "14")));
        int fetched = 0;
        for (int day = 0; day < 30; day++)
        {
            Pass(TimeSpan.FromDays(1) - Time.GetUtcNow().TimeOfDay + TimeSpan.FromHours(23.5));
            Player.Return();
            if (day > 15 || (int)Player.Ask("Game/ClanInfo")["my_clan"]!["a_c"]! < 50) continue;
            Assert.That((Do(Player, "ClanAttendanceReward"), Do(Player, "ClanAttendanceReward")), Is.EqualTo(("0", "13")));
            fetched++;
        }
        var me = Known();
        Assert.That((fetched, me.Gold, me.Mail.Count(letter => letter.gold == 10000)), Is.EqualTo((2, 3000 + 2 * 10000, 2)));
    }

    [Test]
    public void Each_of_eight_errands_ends_and_pays_also_who_was_away()
    {
        var open = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(one => (bool)one!["visible"]!)!;
        Assert.That((Do(Player, "ClanJoin", ("seq", open["seq"]!)), Do(Player, "ClanMissionReward")), Is.EqualTo(("0", "14")));
        int number = (int)Player.Ask("Game/ClanInfo")["my_clan"]!["mission_id"]!;
        Pass(TimeSpan.FromDays(250));
        Player.Return();
        int[] paid = [.. Known().Mail.Where(letter => letter.ball_super > 0).Take(8).Select(letter => letter.ball_super)];
        Assert.That(paid, Is.EqualTo(Enumerable.Range(number - 1, 8).Select(one => one % 8 < 4 ? 2 : 4)));
    }

    [Test]
    public void The_board_tells_what_a_member_has_done_in_a_match()
    {
        Assert.That(Do(Player, "ClanCreate", ("name", Name), ("visible", "True")), Is.EqualTo("0"));
        Change(account => account.Exp = 9);
        var foes = Player.AskSecretly("Game/LeagueStart", new { auto = 1, machine_id = "here" })["enemy_hero_info"]!;
        Assert.That((string?)Player.EndBattle("Game/LeagueEnd", BattleText.Won(Known().Lineup(2), foes))["E"], Is.Null);
        Assert.That(Player.Ask("Game/ClanHistoryList")["list"]!.AsArray().Select(one => $"{one!["kind"]} {one["v1"]} {one["v2"]}"),
            Does.Contain("5 Aladdin 10"));
    }

    void Pass(TimeSpan time) => Time.Reach(Time.GetUtcNow().UtcDateTime + time);

    Player Join(string nickname)
    {
        var player = new Player(Server, nickname);
        others.Add(player);
        player.Begin(nickname);
        var clan = player.Ask("Game/ClanIntroduce", ("name", Name))["clan"]!;
        Assert.That(Do(player, "ClanJoin", ("seq", clan["seq"]!)), Is.EqualTo("0"));
        return player;
    }

    string Shelf()
    {
        using var file = BackedUpDatabaseFile.Connect(Path);
        return (string)file.Ask("SELECT state FROM company WHERE json_extract(state, '$.Name') = $name", ("name", Name))!;
    }

    static string Do(Player who, string request, params (string, object)[] fields) => who.Error($"Game/{request}", fields);
}
