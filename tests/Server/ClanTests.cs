/*
 * Tests clans from founding to dissolution: grades and refusals, chat and news over live
 * connections, attendance, missions, rewards, and the bots that join, apply and fight. Most tests
 * found a clan called Name or join one of the bots' clans, move the clock with Pass, and then
 * compare what the requests answer. Do returns the error code of a request as text, where "0"
 * means that it was accepted. ChangeClan edits the stored clan directly to reach states that would
 * take long to play. Further players go into the list others, which Leave empties after each test.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Clans of players and bots. The tests move the clock forward.</summary>
public sealed class ClanTests : ServerBed
{
    const string Name = "OddSocks";

    /// <summary>
    /// Players besides the one of the base class. A player added here needs no using of its own,
    /// because Leave disposes it.
    /// </summary>
    readonly List<Player> others = [];

    [TearDown]
    public void Leave()
    {
        others.ForEach(player => player.Dispose());
        // NUnit by default runs the tests of a class on one object, so without this the next test
        // would dispose the same players again.
        others.Clear();
    }

    [Test]
    public void Clan_members_can_do_only_what_their_grade_allows()
    {
        Assert.That(Do(Player, "ClanCreate", ("name", Name), ("visible", "True")), Is.EqualTo("0"));
        var mate = Join("Mate");
        var member = Join("Member");
        var guest = Join("Other");
        Assert.That(Do(Player, "ClanAppointment", ("nickname", "Mate")), Is.EqualTo("0"));
        // The clan closes only after three players have come in, so that Guest, who asks next, has
        // to wait. This gives the table below one row of each sort: captain, mate, member and
        // applicant.
        Assert.That(Do(Player, "ClanChangeType", ("visible", "false")), Is.EqualTo("0"));
        Join("Guest");

        var allowed = new List<string>();
        // Three grades try six deeds on four people, 72 attempts in all. What succeeds is
        // collected and compared as a whole, so a deed that is allowed by mistake fails the test
        // just like one that is missing.
        foreach (var (grade, who) in new[] { ("member", member), ("mate", mate), ("captain", Player) })
            foreach (string row in new[] { "Aladdin", "Mate", "Other", "Guest" })
                foreach (string deed in new[] { "Reject", "Accept", "Exile", "Appointment", "Dismissal", "Mandate" })
                {
                    string before = Shelf();
                    if (Do(who, $"Clan{deed}", ("nickname", row)) != "0")
                        Assert.That(Shelf(), Is.EqualTo(before), "a refused request changes nothing");
                    else allowed.Add($"{grade} {deed} {row}");
                    // Puts the clan back after each attempt, so that all start from the same
                    // state. Otherwise the first accepted Guest would no longer be waiting for the
                    // next one, and a mandate would change who is captain.
                    Sql(
                        $"UPDATE company SET state = '{before}', mark = '' WHERE json_extract(state, '$.Name') = '{Name}'");
                }
        // A captain can expel Other but not Mate, who must first be dismissed. Nobody succeeds
        // with a deed on himself, and an ordinary member succeeds with none at all.
        Assert.That(allowed, Is.EquivalentTo(new[]
        {
            "mate Reject Guest", "mate Accept Guest", "captain Reject Guest", "captain Accept Guest",
            "captain Exile Other", "captain Appointment Other", "captain Dismissal Mate", "captain Mandate Mate",
        }));

        // The office goes to Mate and straight back, so the captain of the next check is one who
        // has held it twice.
        Assert.That((Do(Player, "ClanMandate", ("nickname", "Mate")), Do(mate, "ClanMandate", ("nickname", "Aladdin"))),
            Is.EqualTo(("0", "0")));
        Assert.That(Do(Player, "ClanSecession"), Is.EqualTo("43"),
            "a captain, also one who has got the office back, must first hand over the clan");
        // Once the clan is handed over again, leaving works, but whoever left of his own accord
        // can't found a clan at once: that is error 44.
        Assert.That((Do(Player, "ClanMandate", ("nickname", "Mate")), Do(Player, "ClanSecession"),
            Do(Player, "ClanCreate", ("name", "Again"), ("visible", "True"))),
            Is.EqualTo(("0", "0", "44")));
        // Mate is captain since the last mandate and may therefore expel. Unlike the player who
        // left, the expelled one gets no 44.
        Assert.That(
            (Do(mate, "ClanExile", ("nickname", "Other")),
                Do(guest, "ClanCreate", ("name", "Again"), ("visible", "True"))), Is.EqualTo(("0", "0")),
                "an expelled player can join another clan at once");
    }

    [Test]
    public async Task Clan_members_are_told_of_a_new_notice()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        var member = Join("Member");
        using var connection = await TestConnection.Open(member.SignIn(), "Connect");
        // Waits until the server has answered the connection. A notice sent earlier could go out
        // before the member is listening.
        await connection.Receive("Connect");
        Do(Player, "ClanChangeNotice", ("notice", "News"));
        await connection.Receive("ClanEventChat");
    }

    [Test]
    public async Task Clan_members_are_told_who_comes_who_goes_and_who_is_expelled()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        var member = Join("Member");
        // The captain connects first, so that his connection is there to hear the member come.
        // Each side then reads its messages in the order in which the server sends them.
        using var captains = await TestConnection.Open(Player.SignIn(), "Connect");
        Assert.That(await captains.Receive(), Does.Contain("Aladdin"));
        using var connection = await TestConnection.Open(member.SignIn(), "Connect");
        Assert.That(await connection.Receive(), Does.Contain("Aladdin"));
        Assert.That(await captains.Receive(), Does.Contain("Member"));
        Do(Player, "ClanExile", ("nickname", "Member"));
        Assert.That(await connection.Receive(), Does.Contain("ClanEventChat"));
        // The news travels as Base64 text around a JSON object. Its kind is a number written as
        // text, which is why the enum value is turned into a string for the comparison.
        var news =
            JsonNode.Parse(Convert.FromBase64String((string)(await captains.Receive("ClanEventChat"))["data"]!))!;
        Assert.That(((string?)news["kind"], (string?)news["value1"]),
            Is.EqualTo(($"{(int)ClanNewsKind.SentOff}", "Member")));
        // The guest's connection lives only for this statement. It is disposed as soon as the
        // captain has heard of the arrival, and this closing is what causes the ExitMember read
        // next.
        using (await TestConnection.Open(Join("Guest").SignIn(), "Connect")) await captains.Receive("Connect");
        Assert.That((string?)(await captains.Receive("ExitMember"))["nickname"], Is.EqualTo("Guest"));
    }

    [Test]
    public async Task Bots_of_a_clan_greet_each_member_who_begins_to_write()
    {
        var seq =
            Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(node => (bool)node!["visible"]!)!["seq"]!;
        var other = new Player(Server, "there");
        others.Add(other);
        other.Register("Momo");
        foreach (var player in new[] { Player, other }) Do(player, "ClanJoin", ("seq", seq));
        // Brings the local clock into the hour after 18:00. Local time matters here because the
        // playing hours of bots are local hours.
        Pass(TimeSpan.FromHours(18 - Time.GetLocalNow().Hour));
        using var aladdin = await TestConnection.Open(Player.SignIn(), "Connect");
        using var momo = await TestConnection.Open(other.SignIn(), "Connect");
        await momo.Receive("Connect");
        foreach (var speaker in new[] { aladdin, momo })
        {
            await speaker.SendMessage("ClanChat", new { msg = "Good evening!" });
            // Momo hears both speakers, also herself. Waiting for the message before the clock
            // moves makes sure that the 20 seconds are counted from a message which the server
            // already knows.
            await momo.Receive("ClanChat");
            Pass(TimeSpan.FromSeconds(20));
            Assert.That((string?)(await momo.Receive("ClanMacroChat"))["msg"], Is.EqualTo("1"));
            // Leaves a pause before the second speaker, so that her greeting is a separate one and
            // not the answer to the first.
            Pass(TimeSpan.FromMinutes(2));
        }
    }

    [Test]
    public async Task Clan_chat_lists_who_plays_at_this_hour_and_shows_mates_how_many_wait()
    {
        var open = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(node => (bool)node!["visible"]!)!;
        var other = new Player(Server, "there");
        others.Add(other);
        other.Register("Momo");
        foreach (var player in new[] { Player, other }) Do(player, "ClanJoin", ("seq", open["seq"]!));
        // Once a connection is open, the server writes at any time, so the test doesn't change the database any more.
        ChangeClan(clan =>
        {
            // Bots have negative ids, so the first positive one is Player, who joined before Momo.
            // He becomes mate and she stays an ordinary member, which is why c_w is 1 for him and
            // 0 for her.
            clan.Members.Find(one => one.Id > 0)!.Grade = Grade.Mate;
            clan.Waiting = [new() { Id = -1, Since = Time.GetUtcNow().UtcDateTime }];
        }, (string)open["name"]!);
        using var mate = await TestConnection.Open(Player.SignIn(), "Connect");
        using var member = await TestConnection.Open(other.SignIn(), "Connect");
        Assert.That(((int)(await mate.Receive("Connect"))["c_w"]!, (int)(await member.Receive("Connect"))["c_w"]!),
            Is.EqualTo((1, 0)));
        // Takes the hours 1, 8, 15 and 22 UTC, each on a later day than the one before, so that
        // the clock only moves forward.
        for (int hour = 1; hour < 24; hour += 7)
        {
            Time.Reach(Time.GetUtcNow().UtcDateTime.Date.AddDays(1).AddHours(hour));
            var login = Player.SignIn();
            // Rows of human members find no bot and give null, which OfType drops further down.
            var bots = Player.Ask("Game/ClanInfo")["user_list"]!.AsArray()
                .Select(node => Content.Bots.All.FirstOrDefault(bot => bot.nickname == (string?)node!["nickname"]));
            using var connection = await TestConnection.Open(login, "Connect");
            int now = Time.GetLocalNow().Hour;
            // Both ends of the playing hours count. When the first is greater than the last, they
            // run over midnight: with 20 and 2 a bot is there at 23 and at 1, but not at 12.
            // Aladdin and Momo are added because their connections are open.
            Assert.That((await connection.Receive("Connect"))["c_m_l"]!.AsArray().Select(name => (string?)name),
                Is.EquivalentTo(bots.OfType<Bots.Bot>()
                    .Where(bot =>
                        bot.hours[0] <= bot.hours[1]
                            ? now >= bot.hours[0] && now <= bot.hours[1]
                            : now >= bot.hours[0] || now <= bot.hours[1])
                    .Select(bot => bot.nickname).Concat(["Aladdin", "Momo"])));
        }
    }

    /// <summary>
    /// Error 38 stands for a name that isn't valid: empty, a single letter, with a space, a
    /// semicolon or an invisible sign that turns the writing direction, or thirteen letters long.
    /// Error 37 means taken, and capitals make no difference, since the bots' clan is written
    /// TeaAndMaps. A refusal leaves the 3000 gold untouched.
    /// </summary>
    [TestCase("", "38")]
    [TestCase("A", "38")]
    [TestCase("Odd Socks", "38")]
    [TestCase("Odd;Socks", "38")]
    [TestCase("Odd\u202ESocks", "38")]
    [TestCase("ThirteenSigns", "38")]
    [TestCase("teaandmaps", "37")]
    public void Clan_name_must_be_valid_and_free(string name, string error)
    {
        Assert.That((Do(Player, "ClanCreate", ("name", name), ("visible", "True")), ReadAccount().Gold),
            Is.EqualTo((error, 3000)));
    }

    [Test]
    public void Private_clan_accepts_a_player_when_its_captain_plays_and_a_new_clan_gets_members()
    {
        var closed =
            Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(node => !(bool)node!["visible"]!)!;
        // The code "0" only means that the application has been taken. The sign-in that follows
        // still reports the player as waiting.
        Assert.That(Do(Player, "ClanJoin", ("seq", closed["seq"]!)), Is.EqualTo("0"));
        Assert.That((bool)Player.SignIn()["clan_wait"]!, Is.True);
        Pass(TimeSpan.FromDays(1));
        var back = Player.SignIn();
        Assert.That(((string?)back["clan_name"], (bool)back["clan_wait"]!),
            Is.EqualTo(((string?)closed["name"], false)));

        Assert.That(Do(Player, "ClanSecession"), Is.EqualTo("0"));
        // Whoever leaves a clan can't found one at once, so a day has to go by first.
        Pass(TimeSpan.FromDays(1));
        Player.SignIn();
        Assert.That(Do(Player, "ClanCreate", ("name", Name), ("visible", "False")), Is.EqualTo("0"));
        Pass(TimeSpan.FromDays(3));
        Player.SignIn();
        var waiting = Player.Ask("Game/ClanIntroduce", ("name", Name))["wait_user_list"]!.AsArray();
        // The clock starts at noon on 4 May. One day went by until the captain accepted and one
        // after leaving, so the clan dates from 6 May, and its applicants came on the 7th, 8th and
        // 9th: 3, 4 and 5 days after the start.
        Assert.That(waiting.Select(node => (string)node!["join_date"]!),
            Is.EqualTo(
                new[] { 3, 4, 5 }.Select(days => MessageTime.Write(new DateTime(2026, 5, 4, 12, 0, 0).AddDays(days)))),
                "one a day");
        Assert.That(waiting.Select(node => Content.Bots.Find((string)node!["nickname"]!)!.Language),
            Is.All.EqualTo("eng"), "the language of the clan");
        // Gathers members and applicants of all clans on the first page. A bot that belongs to one
        // clan and waits at another, or belongs to two, would appear twice.
        string[] everybody = [.. Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray()
            .Select(node => Player.Ask("Game/ClanIntroduce", ("name", node!["name"]!)))
            .SelectMany(node => node["user_list"]!.AsArray().Concat(node["wait_user_list"]!.AsArray()))
            .Select(node => (string)node!["nickname"]!)];
        Assert.That(everybody, Is.Unique);
    }

    [Test]
    public void Fifty_clan_attendances_pay_every_member_once_also_absent_ones()
    {
        var open = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(node => (bool)node!["visible"]!)!;
        Assert.That(Do(Player, "ClanJoin", ("seq", open["seq"]!)), Is.EqualTo("0"));
        // The second attendance of the day gives 13, already done. The reward gives 14, because
        // fifty attendances haven't come together yet.
        Assert.That((Do(Player, "ClanAttendance"), Do(Player, "ClanAttendance"), Do(Player, "ClanAttendanceReward")),
            Is.EqualTo(("0", "13", "14")));
        int fetched = 0;
        for (int day = 0; day < 30; day++)
        {
            // Goes to 23:30 UTC of the next day. From noon this is 24 - 12 + 23.5 = 35.5 hours,
            // and from then on exactly 24. The page is checked late in the day because it is
            // cleared at midnight.
            Pass(TimeSpan.FromDays(1) - Time.GetUtcNow().TimeOfDay + TimeSpan.FromHours(23.5));
            Player.SignIn();
            // After day 15 the player fetches nothing more, so later rewards must come by mail.
            if (day > 15 || (int)Player.Ask("Game/ClanInfo")["my_clan"]!["a_c"]! < 50) continue;
            Assert.That((Do(Player, "ClanAttendanceReward"), Do(Player, "ClanAttendanceReward")),
                Is.EqualTo(("0", "13")));
            fetched++;
        }
        var me = ReadAccount();
        // Two rewards fetched by hand are in the gold, and two more lie in the mail, where they
        // don't count as gold yet.
        Assert.That((fetched, me.Gold, ReadMail().Count(letter => letter.gold == 10000)),
            Is.EqualTo((2, 3000 + 2 * 10000, 2)));
    }

    [Test]
    public void Simulated_members_were_last_there_when_their_playing_hours_began()
    {
        var now = Time.GetUtcNow().UtcDateTime;
        foreach (var clan in Content.Bots.Clans)
            foreach (var member in Player.Ask("Game/ClanIntroduce", ("name", clan.name))["user_list"]!.AsArray())
            {
                var came = MessageTime.Read((string)member!["last_login"]!);
                Assert.That(came, Is.InRange(now.AddDays(-1), now));
                // Compares the whole time of day, so the login must fall on the full hour. The
                // remainder turns a beginning at 24 into 0.
                Assert.That(TimeZoneInfo.ConvertTimeFromUtc(came, Time.LocalTimeZone).TimeOfDay.TotalHours,
                    Is.EqualTo(
                        Content.Bots.All.Single(bot => bot.nickname == (string?)member["nickname"]).hours[0] % 24));
            }
    }

    [Test]
    public void Each_clan_mission_ends_and_pays_also_absent_members()
    {
        var open = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(node => (bool)node!["visible"]!)!;
        Assert.That(Do(Player, "ClanJoin", ("seq", open["seq"]!)), Is.EqualTo("0"));
        int number = (int)Player.Ask("Game/ClanInfo")["my_clan"]!["mission_id"]!;
        // Long enough for at least eight missions to end while the player never signs in.
        Pass(TimeSpan.FromDays(250));
        Player.SignIn();
        int[] paid = [.. ReadMail().Where(letter => letter.ball_super > 0).Take(8)
            .Select(letter => letter.ball_super)];
        // Eight missions take turns: the first four pay 2 balls and the last four pay 4. The list
        // starts with the mission that ran at joining: from mission 3 on, the remainders are 2, 3,
        // 4, 5, 6, 7, 0, 1 and the pay is 2, 2, 4, 4, 4, 4, 2, 2.
        Assert.That(paid, Is.EqualTo(Enumerable.Range(number - 1, 8).Select(one => one % 8 < 4 ? 2 : 4)));
    }

    [Test]
    public void Clan_mission_counts_each_battle_of_a_bot_once()
    {
        var open = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(node => (bool)node!["visible"]!)!;
        Assert.That(Do(Player, "ClanJoin", ("seq", open["seq"]!)), Is.EqualTo("0"));
        var before = Mission();
        Pass(TimeSpan.FromMinutes(1)); // The server simulates bots once a minute.
        // Within a minute at most one battle may be added. Counting a battle again at each
        // simulation would show up as a bigger step.
        Assert.That(Mission(), Is.EqualTo(before).Or.EqualTo(before with { Count = before.Count + 1 }));

        (int Number, int Count) Mission() =>
            Player.Ask("Game/ClanInfo")["my_clan"] is { } clan
                ? ((int)clan["mission_id"]!, (int)clan["mission_count"]!)
                : default;
    }

    [Test]
    public void Clan_history_shows_what_a_member_reached_in_a_match()
    {
        Assert.That(Do(Player, "ClanCreate", ("name", Name), ("visible", "True")), Is.EqualTo("0"));
        // One below ten, so that the victory that follows is what brings the 10 in the expected
        // history entry.
        Change(account => account.Exp = 9);
        var foes = Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" })["enemy_hero_info"]!;
        // Lineup 2 is the one for league matches. The battle log is written from the stored
        // account and the foes just received, and an answer without "E" means that the server
        // accepted it.
        Assert.That(
            (string?)Player.EndBattle("Game/LeagueEnd", BattleLogText.WriteVictory(ReadAccount().GetLineup(2), foes))["E"],
            Is.Null);
        Assert.That(
            Player.Ask("Game/ClanHistoryList")["list"]!.AsArray()
                .Select(node => $"{node!["kind"]} {node["v1"]} {node["v2"]}"), Does.Contain("5 Aladdin 10"));
    }

    /// <summary>
    /// Reach wants a point in time, so the span is added to the present one of the test clock.
    /// </summary>
    void Pass(TimeSpan time) => Time.Reach(Time.GetUtcNow().UtcDateTime + time);

    Player Register(string nickname)
    {
        var player = new Player(Server, nickname);
        others.Add(player);
        player.Register(nickname);
        return player;
    }

    /// <summary>
    /// Needs a clan called Name. In an open clan the new player is a member afterwards, in a closed
    /// one an applicant; the code is "0" either way.
    /// </summary>
    Player Join(string nickname)
    {
        var player = Register(nickname);
        var clan = player.Ask("Game/ClanIntroduce", ("name", Name))["clan"]!;
        Assert.That(Do(player, "ClanJoin", ("seq", clan["seq"]!)), Is.EqualTo("0"));
        return player;
    }

    /// <summary>
    /// Reads the stored JSON of the clan past the server, so that a comparison covers the whole
    /// state and not just what requests show.
    /// </summary>
    string Shelf()
    {
        using var file = BackedUpDatabaseFile.Connect(Path);
        return (string)file.Ask("SELECT state FROM company WHERE json_extract(state, '$.Name') = $name",
            ("name", Name))!;
    }

    static string Do(Player who, string request, params (string, object)[] fields) =>
        who.Error($"Game/{request}", fields);

    [Test]
    public void Clan_rewards_and_the_last_free_place_have_exact_limits()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        var clan = Player.Ask("Game/ClanInfo")["my_clan"]!;
        var guest = new Player(Server, "there");
        others.Add(guest);
        guest.Register("Guest");
        // Each row holds a request, the error it gives just outside its limit, and a change that
        // puts the clan either one short of the limit or right on it. In the last row the request
        // uses the JSON read above, while the change works on the stored clan that is passed in
        // under the same name.
        var limits = new (Func<string> Ask, ErrorCode Refusal, Action<Clan, int> Given)[]
        {
            (() => Do(Player, "ClanAttendanceReward"), ErrorCode.Missing,
                (clan, missing) => clan.Attendance.Answers = 50 - missing),
            (() => Do(Player, "ClanMissionReward"), ErrorCode.Missing,
                (clan, missing) => clan.Mission.Done = 500 - missing),
            (() => Do(guest, "ClanJoin", ("seq", clan["seq"]!)), ErrorCode.ClanFull, (clan, missing) =>
                clan.Members = [clan.Captain,
                    .. Enumerable.Range(1, 28 + missing).Select(id => new Member { Id = -id })]),
        };
        foreach (var (ask, refusal, given) in limits)
            foreach (int missing in (int[])[1, 0])
            {
                ChangeClan(clan => given(clan, missing));
                Assert.That(ask(), Is.EqualTo(missing == 0 ? "0" : $"{(int)refusal}"));
            }
    }

    [Test]
    public void Tenth_attendance_makes_a_player_a_mate_only_in_a_clan_of_bots()
    {
        var open = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(node => (bool)node!["visible"]!)!;
        Do(Player, "ClanJoin", ("seq", open["seq"]!));
        for (int day = 1; day <= 10; day++)
        {
            Do(Player, "ClanAttendance");
            // Each attendance adds 10 to the contribution. On day 9 the player is a member with
            // 90, on day 10 a mate with 100.
            Assert.That(Me(), Is.EqualTo((day < 10 ? Grade.Member : Grade.Mate, 10 * day)));
            Pass(TimeSpan.FromDays(1));
        }

        (Grade, int) Me() =>
            Player.Ask("Game/ClanInfo")["user_list"]!.AsArray()
                .First(node => (string?)node!["nickname"] == "Aladdin") is { } me
                ? ((Grade)(int)me["clan_grade"]!, (int)me["clan_contribution"]!) : default;
    }

    [Test]
    public void Clans_are_listed_ten_by_ten_the_newest_of_players_first_then_those_of_the_own_language()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        // Gives the two clans different ages; the later NewSocks must come before OddSocks.
        Pass(TimeSpan.FromHours(1));
        Do(Register("Founder"), "ClanCreate", ("name", "NewSocks"), ("visible", "True"));
        var first = Page(0);
        Assert.That(first[..4], Is.EqualTo((string[])["NewSocks", Name, "TeaAndMaps", "SecondDraft"]));
        // A page is asked for by the seq of the last clan already shown, with 0 for the beginning.
        // The tenth entry of the first page therefore leads to the second.
        int last = (int)Player.Ask("Game/ClanList", ("num", 0))["list"]![9]!["seq"]!;
        // Both pages together must hold the bots' clans and the two new ones without gaps or
        // repetitions. A seq that isn't in the list, such as 999, gives an empty page.
        Assert.That(first.Concat(Page(last)),
            Is.EquivalentTo(Content.Bots.Clans.Select(one => one.name).Append(Name).Append("NewSocks")));
        Assert.That((first.Length, Page(999).Length), Is.EqualTo((10, 0)));

        string[] Page(int last) =>
            [.. Player.Ask("Game/ClanList", ("num", last))["list"]!.AsArray().Select(node => (string)node!["name"]!)];
    }

    [Test]
    public void Clan_whose_captain_deletes_the_account_goes_to_the_next_in_rank()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        // Member joins before Mate, so it is the grade and not the time of joining that makes Mate
        // the successor.
        var (member, mate) = (Join("Member"), Join("Mate"));
        Do(Player, "ClanAppointment", ("nickname", "Mate"));
        Player.Ask("Game/InitAccount");
        Assert.That((string?)member.Ask("Game/ClanInfo")["my_clan"]!["master_nickname"], Is.EqualTo("Mate"));
        mate.Ask("Game/InitAccount");
        var left = member.Ask("Game/ClanInfo");
        Assert.That(((string?)left["my_clan"]!["master_nickname"], left["user_list"]!.AsArray().Count),
            Is.EqualTo(("Member", 1)));
        member.Ask("Game/InitAccount");
        // The player's own account was deleted above, so a new one is needed before a clan can be
        // founded.
        Player.Register("Newcomer");
        Assert.That(Do(Player, "ClanCreate", ("name", Name), ("visible", "True")), Is.EqualTo("0"),
            "the name is free again, because nobody is left");
    }

    [Test]
    public void Bots_of_a_clan_play_two_friendly_matches_a_day_and_the_much_stronger_wins()
    {
        const string Strong = "Pockets", Weak = "MuddyBoots";
        // In a closed clan other bots can only apply, so these two remain the only ones who fight.
        Do(Player, "ClanCreate", ("name", Name), ("visible", "False"));
        ChangeClan(clan => clan.Members.AddRange(Content.Bots.All.Where(bot => bot.nickname is Strong or Weak)
            .Select(bot => new Member { Id = -bot.id, Since = clan.Founded.AddDays(-9) })));
        Pass(TimeSpan.FromDays(3));
        // Asking in between makes the server tell the matches in two portions. The checks below
        // would notice if one was repeated or put out of order.
        Player.Ask("Game/ClanFriendlyBattleHistoryList");
        Pass(TimeSpan.FromDays(3));
        var matches = Player.Ask("Game/ClanFriendlyBattleHistoryList")["list"]!.AsArray();
        // Two matches a day for six days make 12, with one more or less at the edges.
        Assert.That(matches.Count, Is.InRange(11, 13));
        Assert.That(matches.Select(node => (string)node!["t"]!), Is.Ordered.And.Unique);
        // The one who asks is looked up among the bots, so a match that Aladdin had asked for
        // would fail here. He can only be the one who is challenged, and such matches are left out
        // below.
        Assert.That(matches.Where(node => !Content.Bots.All.Single(bot => bot.nickname == (string?)node!["a_n"])
            .IsOnline(
                TimeZoneInfo.ConvertTimeFromUtc(MessageTime.Read((string)node!["t"]!),
                    TimeProvider.System.LocalTimeZone).Hour)), Is.Empty, "who asks plays at that hour");
        var duels = matches.Select(node => $"{node!["a_n"]} {node["d_n"]} {node["r"]}")
            .Where(text => !text.Contains("Aladdin")).ToHashSet();
        // The result is told from the side of the one who asks, so the same outcome reads W when
        // the strong bot asks and L when the weak one does.
        Assert.That(duels, Is.Not.Empty.And.SubsetOf((string[])[$"{Strong} {Weak} W", $"{Weak} {Strong} L"]));
    }

    [Test]
    public void Bots_play_no_friendly_match_before_they_join()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        // The clan is open and bots join it one after another, so their dates of joining differ.
        Pass(TimeSpan.FromDays(8));
        var matches = Player.Ask("Game/ClanFriendlyBattleHistoryList")["list"]!.AsArray();
        var joined = Player.Ask("Game/ClanIntroduce", ("name", Name))["user_list"]!.AsArray()
            .ToDictionary(node => (string)node!["nickname"]!, node => MessageTime.Read((string)node!["join_date"]!));
        Assert.That(matches, Is.Not.Empty);
        // Checks both sides of a match. A name that isn't among the members makes the dictionary
        // throw, which fails the test as well.
        Assert.That(
            matches.Where(node =>
                ((string[])["a_n", "d_n"]).Any(who =>
                    joined[(string)node![who]!] > MessageTime.Read((string)node["t"]!))), Is.Empty);
    }

    /// <summary>
    /// Opens a store of its own on the server's database file and runs the change as one
    /// transaction. The clan must exist, since change would otherwise get null.
    /// </summary>
    void ChangeClan(Action<Clan> change, string name = Name)
    {
        using var store = new AccountStore(Path);
        store.RunTransaction(() =>
        {
            change(store.Clans.Find(clan => clan.Name == name)!);
            return true;
        });
    }

    [Test]
    public async Task Clan_chat_accepts_its_own_phrases_and_shows_the_last_two_hours()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        var member = Join("Member");
        using var captain = await TestConnection.Open(Player.SignIn(), "Connect");
        using var connection = await TestConnection.Open(member.SignIn(), "Connect");
        await connection.Receive("Connect");
        await captain.SendMessage("ClanChat", new { msg = "Tea?" });
        Assert.That((string?)(await connection.Receive("ClanChat"))["msg"], Is.EqualTo("Tea?"));
        foreach (var (phrase, isAllowed) in new[] { (1, true), (13, true), (21, false) })
        {
            await captain.SendMessage("ClanMacroChat", new { msg = phrase });
            // Phrases 1 and 13 come back to the sender as a JSON object. For 21 there is no such
            // object.
            Assert.That(await captain.Receive("ClanMacroChat") is JsonObject, Is.EqualTo(isAllowed),
                $"phrase {phrase}");
        }
        Pass(TimeSpan.FromMinutes(1));
        Join("Latecomer");
        Pass(TimeSpan.FromMinutes(1));
        await captain.SendMessage("ClanChat", new { msg = "Welcome!" });
        await captain.Receive("ClanChat");
        // Tea? is now 1 + 1 + 118 minutes less a second old, just within two hours. Another second
        // makes it exactly two hours, and it disappears, while Welcome! is only 118 minutes old.
        Pass(TimeSpan.FromMinutes(118) - TimeSpan.FromSeconds(1));
        // An entry without text is joined as an empty string, which leaves two spaces side by
        // side. The pattern therefore wants at least two before Welcome!.
        Assert.That(await Heard(), Does.Match("Tea\\? 1 13 {2,}Welcome!"),
            "oldest first; the news of the latecomer has no text");
        Pass(TimeSpan.FromSeconds(1));
        Assert.That(await Heard(), Does.Not.Contain("Tea?").And.Contain("Welcome!"));

        async Task<string> Heard()
        {
            using var next = await TestConnection.Open(member.SignIn(), "Connect");
            return string.Join(' ',
                (await next.Receive("Connect"))["c_h"]!.AsArray().Select(node => (string?)node!["msg"]));
        }
    }

    /// <summary>
    /// Three bots fight from the day on which they join. Each mission counts its own kind, which is a share of their
    /// battles.
    /// </summary>
    [TestCase(1, 0, 0.6)]
    [TestCase(1, 5, 0.6)]
    [TestCase(2, 0, 0.2)]
    [TestCase(3, 0, 0.08)]
    [TestCase(4, 0, 0.08)]
    public void Battles_of_bots_count_for_the_clan_mission_by_their_kind(int mission, int joined, double share)
    {
        Assert.That((Do(Player, "ClanCreate", ("name", Name), ("visible", "False")), Do(Player, "ClanMissionReward")),
            Is.EqualTo(("0", "14")), "the mission has just begun");
        ChangeClan(clan =>
        {
            clan.Mission.Number = mission;
            // Replaces the members by the captain and the same three bots that the expected number
            // is reckoned from. The closed clan keeps others from adding battles.
            clan.Members = [clan.Captain,
                .. Content.Bots.All.Take(3)
                    .Select(bot => new Member { Id = -bot.id, Since = clan.Founded.AddDays(joined) })];
        });
        Pass(TimeSpan.FromDays(10));
        // If the three fought 60 battles a day together, mission 1 would count 10 * 0.6 * 60 =
        // 360, and 180 if they joined after five days. A difference of one is allowed for
        // rounding.
        double battles = (10 - joined) * share * Content.Bots.All.Take(3).Sum(bot => bot.plays_a_day);
        Assert.That((int)Player.Ask("Game/ClanInfo")["my_clan"]!["mission_count"]!, Is.EqualTo(battles).Within(1));
    }

    [Test]
    public void Captain_of_a_closed_clan_thinks_for_a_quarter_of_an_hour()
    {
        // Six in the evening by local time, whatever zone the machine is in: at two hours ahead of
        // UTC this is 16:00 UTC.
        Time.Reach(
            new DateTime(2026, 5, 4, 18, 0, 0)
                - TimeProvider.System.LocalTimeZone.GetUtcOffset(new DateTime(2026, 5, 4)));
        Do(Player, "ClanJoin", ("seq", Player.Ask("Game/ClanIntroduce", ("name", "SecondDraft"))["clan"]!["seq"]!));
        // One second before the quarter of an hour the player must still be waiting, and on the
        // second he must be in.
        Pass(TimeSpan.FromMinutes(15) - TimeSpan.FromSeconds(1));
        Assert.That((bool)Player.SignIn()["clan_wait"]!, Is.True);
        Pass(TimeSpan.FromSeconds(1));
        Assert.That((bool)Player.SignIn()["clan_wait"]!, Is.False);
    }

    [Test]
    public void Clan_of_bots_tells_one_success_of_each_of_the_last_seven_days()
    {
        Time.Reach(new(2026, 5, 4, 23, 59, 0)); // By now today's bot has played, wherever the server stands.
        Do(Player, "ClanJoin", ("seq", Player.Ask("Game/ClanIntroduce", ("name", "TeaAndMaps"))["clan"]!["seq"]!));
        var news = Successes();
        Assert.That(news, Has.Count.EqualTo(7));
        // The kinds are 8 and 10. Two different neighbours add up to 18, two equal ones to 16 or
        // 20.
        Assert.That(news.Zip(news.Skip(1), (one, next) => one.Kind + next.Kind), Is.All.EqualTo(18), "they alternate");
        // Adds three bots that aren't in the clan yet. If the successes of past days were drawn
        // from today's members, the list would change now.
        ChangeClan(clan => clan.Members.AddRange(Content.Bots.All.Where(bot => clan.Find(-bot.id) == null).Take(3)
            .Select(bot => new Member { Id = -bot.id, Since = Time.GetUtcNow().UtcDateTime })), "TeaAndMaps");
        Assert.That(Successes(), Is.EqualTo(news), "newcomers don't change it");

        List<(int Kind, string Who, string Time)> Successes() =>
            [.. Player.Ask("Game/ClanHistoryList")["list"]!.AsArray()
                .Select(node => ((int)node!["kind"]!, (string)node["v1"]!, (string)node["t"]!))
                .Where(one => one.Item1 is 8 or 10)];
    }

    [Test]
    public void Accepted_applicant_leaves_the_others_waiting()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "False"));
        Player[] guests = [.. ((string[])["First", "Second", "Third", "Fourth"]).Select(Join)];
        Assert.That((Do(Player, "ClanAccept", ("nickname", "Second")), Do(Player, "ClanReject", ("nickname", "Third"))),
            Is.EqualTo(("0", "0")));
        // Fourth deletes the account and must vanish from the applicants. Together with the
        // acceptance of Second and the rejection of Third, this leaves First as the only one
        // waiting.
        guests[3].Ask("Game/InitAccount");
        var clan = Player.Ask("Game/ClanIntroduce", ("name", Name));
        Assert.That(
            ((string[])["user_list", "wait_user_list"]).Select(list =>
                string.Join(' ', clan[list]!.AsArray().Select(node => node!["nickname"]))),
                Is.EqualTo((string[])["Aladdin Second", "First"]));
    }

    [Test]
    public void Friendly_match_needs_another_member_of_the_clan()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        Join("Member");
        // Oneself, someone outside the clan and a name nobody has are all refused with 5; only the
        // fellow member can be challenged.
        Assert.That(
            ((string[])["Aladdin", "ElZurdo", "Nobody", "Member"]).Select(rival =>
                Do(Player, "FriendlyStart", ("nickname", rival))), Is.EqualTo((string[])["5", "5", "5", "0"]));
    }

    [Test]
    public void Members_are_shown_with_their_lineup_for_each_kind_of_battle()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        using (var store = new AccountStore(Path))
            store.RunTransaction(() =>
            {
                // Writes the number of each lineup as the first sign of its formation, so that the
                // answer reveals which lineup it was taken from.
                foreach (var (kind, lineup) in store.ByNickname("Aladdin")!.Lineups.Index())
                    lineup.formation[0] = $"{kind},30,31,32,33";
                // The third hero gets 20 + 20 = 40 and the others 30 + 9 = 39. Judged by rank
                // alone, one of the others would win.
                foreach (var (place, hero) in store.ByNickname("Aladdin")!.Heroes.Index())
                    (hero.r, hero.t) = place == 2 ? (20, 20) : (30, 9);
                return true;
            });
        var me = Player.Ask("Game/ClanIntroduce", ("name", Name))["user_list"]![0]!;
        Assert.That(
            ((string[])["l_world", "l_league", "l_defence", "l_summon", "l_conquest", "l_competition"]).Select(kind =>
                ((string)me[kind]!["formation"]!)[0]), Is.EqualTo("123456"));
        Assert.That(((int)me["hero_info"]!["rank"]!, (int)me["hero_info"]!["tech"]!), Is.EqualTo((20, 20)),
            "the best hero by rank and tech together");
        // The clan page shows lineup 0, which is none of the six above.
        Assert.That(((string)Player.Ask("Game/ClanInfo")["user_list"]![0]!["l_formation"]!)[0], Is.EqualTo('0'));
    }

    [Test]
    public void Player_belongs_to_one_clan_which_only_its_captain_dissolves()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "False"));
        var guest = Join("Guest");
        string other = (string)guest.Ask("Game/ClanIntroduce", ("name", "TeaAndMaps"))["clan"]!["seq"]!.ToString();
        Assert.That(
            guest.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().Where(node => (bool)node!["wait"]!)
                .Select(node => (string?)node!["name"]), Is.EqualTo((string[])[Name]));
        string taken = $"{(int)ErrorCode.HasClan}";
        // The four requests build on each other: waiting at one clan already blocks a second
        // application, cancelling frees the guest, the open clan takes him in, and membership
        // blocks again.
        Assert.That(
            (Do(guest, "ClanJoin", ("seq", other)), Do(guest, "ClanJoinCancel"), Do(guest, "ClanJoin", ("seq", other)),
                Do(guest, "ClanJoin", ("seq", other))), Is.EqualTo((taken, "0", "0", taken)));
        // The guest is an ordinary member of TeaAndMaps by now, so 42 refuses him for his grade.
        // After the captain's request the clan is gone for the captain too.
        Assert.That((Do(guest, "ClanDeconstruction"), Do(Player, "ClanDeconstruction"), Do(Player, "ClanInfo")),
            Is.EqualTo(("42", "0", $"{(int)ErrorCode.NoClan}")));
    }

    [Test]
    public void Next_clan_mission_and_a_new_attendance_page_begin_at_midnight()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "False"));
        ChangeClan(clan => (clan.Mission.Done, clan.Attendance.Answers) = (500, 50));
        // The clock starts at noon UTC, so this is 23:59:59, when mission and page must still be
        // untouched although both are complete.
        Pass(TimeSpan.FromHours(12) - TimeSpan.FromSeconds(1));
        Assert.That(Now(), Is.EqualTo((1, 500, 50)));
        Pass(TimeSpan.FromSeconds(1));
        Pass(TimeSpan.FromMinutes(1)); // The server simulates clans once a minute.
        Assert.That(Now(), Is.EqualTo((2, 0, 0)));
        var told = Player.Ask("Game/ClanHistoryList")["list"]!.AsArray()
            .Where(news => (int)news!["kind"]! == (int)ClanNewsKind.NewMission);
        Assert.That(told.Select(news => (string?)news!["v1"]), Is.EqualTo((string[])["2"]));
        Player.SignIn();
        // The sums cover the whole mailbox, so the gold of the two letters first and second has to
        // be added to the 10,000 for the attendance.
        Assert.That(
            (ReadMail().Sum(letter => letter.gold), ReadMail().Sum(letter => letter.ball_super)),
            Is.EqualTo((Content.Events.letters["first"].gold + Content.Events.letters["second"].gold + 10_000, 2)),
            "rewards that nobody fetched come by mail");

        (int, int, int) Now() =>
            Player.Ask("Game/ClanInfo")["my_clan"] is { } clan
                ? ((int)clan["mission_id"]!, (int)clan["mission_count"]!, (int)clan["a_c"]!)
                : default;
    }

    [Test]
    public void Clan_reward_that_a_member_has_fetched_does_not_come_again_at_midnight()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        Join("Guest");
        ChangeClan(clan => (clan.Mission.Done, clan.Attendance.Answers) = (500, 50));
        Assert.That((Do(Player, "ClanMissionReward"), Do(Player, "ClanAttendanceReward")), Is.EqualTo(("0", "0")));
        Pass(TimeSpan.FromHours(12));
        Pass(TimeSpan.FromMinutes(1)); // The server simulates clans once a minute.
        Player.SignIn();
        others[0].SignIn();
        // Aladdin fetched both rewards and gets no letter. The guest fetched neither and gets two,
        // one with the gold and one with the balls.
        foreach (var (name, letters) in ((string, int)[])[("aladdin", 0), ("guest", 2)])
            Assert.That(
                StoredEntries.ReadLetters(Path, name).Count(letter => letter.gold == 10_000 || letter.ball_super == 2),
                Is.EqualTo(letters), name);
        // Both requests would give 13 if the server still remembered yesterday's fetching. The
        // count is set far above the 500 of the first mission, so that the second one is complete
        // as well.
        ChangeClan(clan => (clan.Mission.Done, clan.Attendance.Answers) = (100_000, 50));
        Assert.That((Do(Player, "ClanMissionReward"), Do(Player, "ClanAttendanceReward")), Is.EqualTo(("0", "0")),
            "the next ones can be fetched");
    }

    [Test]
    public void Requests_of_a_member_do_not_read_the_accounts_of_the_others()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        Join("Guest");
        // Makes the guest's stored state useless, with a mark worked out for the new text. A
        // request that loaded this account would stumble over it, so two codes of "0" show that
        // neither did.
        Sql(
            "UPDATE account SET state = 'unreadable', mark = mark(id, nickname, guest, machine, 'unreadable') WHERE nickname = 'Guest'");
        Pass(TimeSpan.FromMinutes(1));
        Assert.That((Do(Player, "BallOpen", ("super", 0), ("count", 1)), Do(Player, "LeagueMain", ("t", 1))),
            Is.EqualTo(("0", "0")));
    }

    [Test]
    public void Clan_has_at_most_as_many_applicants_as_members()
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "False"));
        Join("Guest");
        // Guest already waits, and MostMembers - 2 more leave exactly one place, which Last takes.
        // With 30 as the most, that is 1 + 28 + 1.
        ChangeClan(clan =>
            clan.Waiting.AddRange(
                Enumerable.Range(0, ClanLimits.MostMembers - 2)
                    .Select(i => new Member { Id = -1 - i, Since = clan.Founded })));
        var last = Join("Last");
        using var late = new Player(Server, "late");
        late.Register("Late");
        var clan = late.Ask("Game/ClanIntroduce", ("name", Name));
        Assert.That(clan["wait_user_list"]!.AsArray().Count, Is.EqualTo(ClanLimits.MostMembers));
        Assert.That(late.Refusal("Game/ClanJoin", ("seq", clan["clan"]!["seq"]!)), Is.EqualTo(ErrorCode.ClanFull));
        // One applicant fewer makes room again, so the same request that was refused as ClanFull
        // now succeeds.
        Do(last, "ClanJoinCancel");
        Assert.That(late.Refusal("Game/ClanJoin", ("seq", clan["clan"]!["seq"]!)), Is.EqualTo(ErrorCode.None));
    }

    [TestCase("ClanChangeNotice", "notice", 128)]
    [TestCase("ClanChangeMsg", "msg", 256)]
    public void Clan_texts_have_a_longest_length(string request, string field, int longest)
    {
        Do(Player, "ClanCreate", ("name", Name), ("visible", "True"));
        // A text of exactly the longest length is accepted, and one sign more gives error 1.
        Assert.That(
            (Do(Player, request, (field, new string('x', longest))),
                Do(Player, request, (field, new string('x', longest + 1)))), Is.EqualTo(("0", "1")));
    }
}
