/*
 * Tests the chat in two ways. Some tests ask BotChat, BotDropNews and WeeklyRewardNews directly
 * for the lines of fixed dates in a fixed time zone, and compare them with the bots and the
 * content. The others sign a player in, open a TestConnection and exchange named messages with the
 * server, moving the clock with Time. Receive waits for a message of one name, so these tests have
 * to read messages in the order in which they arrive, including the echoes of their own.
 */
using System.Diagnostics;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class ChatTests : ServerBed
{
    /// <summary>
    /// Japanese has to stay last: the test of a whole day compares its hours with the last list.
    /// </summary>
    static readonly string[] languages = ["kor", "eng", "spa", "chi", "jpn"];
    /// <summary>
    /// A fixed zone nine hours ahead of UTC, without summer time, keeps the results independent of
    /// the machine. A day here begins at 15:00 UTC of the day before.
    /// </summary>
    static readonly TimeZoneInfo here = TimeZoneInfo.CreateCustomTimeZone("here", TimeSpan.FromHours(9), null, null);

    [Test]
    public void Bot_chat_has_no_silent_hour_and_no_repetition_within_an_hour(
        [ValueSource(nameof(languages))] string language)
    {
        for (int day = 0; day < 120; day++)
        {
            var date = new DateOnly(2026, 3, 1).AddDays(day);
            var midnight = BotChat.StartOfDay(date, here);
            var said = Content.BotChat.CreateLines(date, language, here);
            // Hours are counted from midnight and run on past 23: the range covers 7 to 27, and 27
            // is three o'clock in the next night.
            Assert.That(said.Select(entry => (int)(entry.Time - midnight).TotalHours).Distinct(),
                Is.SupersetOf(Enumerable.Range(7, 21)), $"{date}: an hour without messages");
            // Every line is paired with every later one. The strict comparison of times keeps a
            // line from being paired with itself, and the same text exactly one hour later is
            // allowed.
            var twice = from entry in said
                from other in said
                where entry.Body == other.Body && entry.Time < other.Time
                    && other.Time - entry.Time < TimeSpan.FromHours(1)
                select $"{entry} {other}";
            Assert.That(twice, Is.Empty);
        }
    }

    [Test]
    public void Bot_chat_of_a_day_is_created_quickly_and_always_the_same()
    {
        // 3:00 UTC is noon here, so the span of 24 hours touches two local days and has to join
        // the lines of both.
        var from = new DateTime(2026, 5, 4, 3, 0, 0, DateTimeKind.Utc);
        var until = new DateTime(2026, 5, 5, 3, 0, 0, DateTimeKind.Utc);
        long start = Stopwatch.GetTimestamp();
        // ToList makes sure that all lines are really created before the time is measured.
        var days = languages.Select(language => Content.BotChat.Between(from, until, language, here).ToList()).ToList();
        Assert.That(Stopwatch.GetElapsedTime(start).TotalSeconds, Is.LessThan(1));
        var again = GameContent.Find();
        // The same span is asked for hour by hour. A line at the border of two hours that was lost
        // or returned twice would make this list differ from that of the whole day.
        var hours = Enumerable.Range(0, 24)
            .SelectMany(hour => again.BotChat.Between(from.AddHours(hour), from.AddHours(hour + 1), "jpn", here))
            .ToList();
        Assert.That(hours, Is.EqualTo(days[^1]), "the chat of each hour is the same as in the whole day");
        Assert.That(again.BotChat.Between(until.AddDays(9), from, "jpn", here), Is.Empty,
            "the end is before the start");
        // Between 110 and 132 finds in a day.
        Assert.That(hours.Count(entry => entry.IsNews), Is.InRange(5 * 22, 6 * 22), "finds");
    }

    [Test]
    public async Task Spectator_receives_what_has_happened_before_in_the_battle()
    {
        using var host = await TestConnection.Open(Player.SignIn(ReadAccount().Guest));
        await host.SendMessage("BattleLog", new { begins = true, battle_log = "0,100:0,200:" });
        // The chat line serves as a marker: once its echo is back, the log sent before it has been
        // handled.
        await host.SendMessage("NormalChat", new { msg = "Look!" });
        await host.Receive("NormalChat"); // Now the server has the battle log, too.
        using var other = new Player(Server, "there");
        using var spectator = await TestConnection.Open(other.Register("Sindbad"));
        // A position before the start of the log is answered with an error code instead of a part
        // of the log.
        await spectator.SendMessage("BattleLog", new { host = "Aladdin", known = -5 });
        Assert.That((string?)await spectator.Receive("BattleLog"), Is.EqualTo($"{(int)ErrorCode.Unclear}"));
        // The spectator tells how many characters it knows. The first entry, "0,100:", has six, so
        // the answer begins with the second one.
        await spectator.SendMessage("BattleLog", new { host = "Aladdin", known = 6 });
        var seen = await spectator.Receive("BattleLog");
        Assert.That(((int)seen["from"]!, (string?)seen["battle_log"]), Is.EqualTo((6, "0,200:")));
    }

    [Test]
    public async Task Chat_sends_the_last_two_hours_and_then_each_line_once()
    {
        // Both times are fixed before the connection opens, so the expected lines can be computed
        // from them later.
        var (from, until) = (Time.GetUtcNow().UtcDateTime, Time.GetUtcNow().UtcDateTime.AddHours(3));
        using var connection = await TestConnection.Open(Player.SignIn(ReadAccount().Guest));
        await connection.SendMessage("NormalChat", new { msg = "I \u202Eam here." });
        var before = (await connection.Receive("NormalConnect"))["t_h"]!.AsArray();
        Assert.That((string?)(await connection.Receive("NormalChat"))["msg"], Is.EqualTo("I am here."),
            "characters that reverse the text are removed");
        Time.Reach(until);
        // The server creates its chat in the zone of the machine, not in the fixed zone of the
        // other tests.
        var zone = TimeProvider.System.LocalTimeZone;
        string[] all = [.. Content.BotChat.Between(from.AddHours(-2), until, "eng", zone).Where(entry => !entry.IsNews)
            .Select(entry => entry.Body)];
        // Entries of another kind, such as news, are left out, as they are in the expected list.
        // The lines still missing from the backlog have to arrive as single messages; a lost,
        // doubled or misplaced line breaks the comparison.
        var events = before.Where(node => (int)node!["kind"]! == 0).Select(node => (string)node!["msg"]!).ToList();
        while (events.Count < all.Length) events.Add((string)(await connection.Receive("NormalChat"))["msg"]!);
        Assert.That(events, Is.EqualTo(all));

        // A new connection is needed, because the backlog comes with NormalConnect.
        using var again = await TestConnection.Open(Player.SignIn(ReadAccount().Guest));
        var lines = (await again.Receive("NormalConnect"))["n_h"]!.AsArray();
        Assert.That(lines.Select(node => (string)node!["msg"]!), Has.None.EqualTo("I am here."),
            "the message is three hours old");
    }

    /// <summary>As after an empty battery: the clock is corrected while a player listens.</summary>
    [Test]
    public async Task Chat_continues_with_recent_lines_after_the_clock_was_years_behind()
    {
        // The connection opens while the clock is 1,000 days slow, and stays open when the clock
        // is put right.
        Time.Off = TimeSpan.FromDays(-1000);
        using var connection = await TestConnection.Open(Player.SignIn(ReadAccount().Guest));
        Time.Off = default;
        var before = Time.GetUtcNow();
        Time.Reach(before.UtcDateTime.AddDays(1)); // By then, the next line is due.
        double first = (double)(await connection.Receive("NormalChat"))["time"]!;
        // A chat that went on from its old position would first send lines from years ago. The
        // first line may be at most ChatEntry.Lasts older than the moment of the correction.
        Assert.That(DateTimeOffset.UnixEpoch.AddSeconds(first), Is.GreaterThan(before - ChatEntry.Lasts));
    }

    [Test]
    public async Task Greeting_is_returned_once_and_a_reported_bot_stays_hidden_for_the_day()
    {
        // Reach takes UTC, so the offset of the machine's zone is subtracted to make it 18:00
        // there. The check of the greeter's playing time relies on that hour.
        Time.Reach(
            new DateTime(2026, 5, 4, 18, 0, 0)
                - TimeProvider.System.LocalTimeZone.GetUtcOffset(new DateTime(2026, 5, 4)));
        using var connection = await TestConnection.Open(Player.SignIn(ReadAccount().Guest));
        // Two lines are sent, yet a single greeting may follow.
        foreach (string line in new[] { "Good evening!", "How are you all?" })
            await connection.SendMessage("NormalChat", new { msg = line });
        await connection.Receive("NormalConnect");
        // The player's own two lines come back first and have to be read, or a later Receive would
        // return them.
        await connection.Receive("NormalChat");
        await connection.Receive("NormalChat");
        // Both players share one clock, so moving it moves time for both.
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        using var friend = await TestConnection.Open(other.SignIn());
        await friend.SendMessage("NormalChat", new { msg = "Hello!" });
        await connection.Receive("NormalChat");
        // The answering greeting comes with a delay; 20 seconds are enough for it to be due.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(20));
        await friend.SendMessage("NormalMacroChat", new { msg = "1" });
        string greeter = (string)(await connection.Receive("NormalMacroChat"))["nickname"]!;
        Assert.That(Content.Bots.All.Single(one => one.nickname == greeter) is { lang: "eng" } bot && bot.IsOnline(18),
            "who greets plays at this hour");
        // Had a bot greeted the two players separately, a second greeting would arrive here before
        // Momo's own macro.
        Assert.That((string?)(await connection.Receive("NormalMacroChat"))["nickname"], Is.EqualTo("Momo"),
            "both players get one greeting");

        await connection.SendMessage("NormalChatReport", new { nickname = greeter, time = "5" });
        // Waiting for the answer ensures that the report is stored before the next connection asks
        // for the backlog.
        await connection.Receive("NormalChatReport");
        Assert.That(await Backlog(), Has.Some.EqualTo("Aladdin").And.None.EqualTo(greeter));
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(1));
        // The passing of the day alone changes nothing in the stored account. The list is emptied
        // by the first request of the new day.
        Assert.That(ReadAccount().Today.Unheard, Is.Not.Empty);
        Player.Ask("Game/SessionCheck");
        Assert.That(ReadAccount().Today.Unheard, Is.Empty, "tomorrow");

        // Opens another connection for each look and returns the names of those whose lines are in
        // its backlog.
        async Task<IEnumerable<string>> Backlog()
        {
            using var next = await TestConnection.Open(Player.SignIn(ReadAccount().Guest));
            return (await next.Receive("NormalConnect"))["t_h"]!.AsArray().Select(node => (string)node!["nickname"]!);
        }
    }

    [Test]
    public async Task Reported_clan_member_is_silent_in_every_chat()
    {
        Player.SignIn(ReadAccount().Guest);
        Change(account => account.Gold = 5000);
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        using Player rude = new(Server, "there") { Time = Time }, kind = new(Server, "elsewhere") { Time = Time };
        // Both newcomers look the clan up by its name, because joining needs its number.
        foreach (var (player, name) in new[] { (rude, "Momo"), (kind, "Uta") })
        {
            player.Register(name);
            player.Ask("Game/ClanJoin",
                ("seq", player.Ask("Game/ClanIntroduce", ("name", "OddSocks"))["clan"]!["seq"]!));
        }
        // One login serves two connections: "Connect" opens the clan chat, the default opens the
        // chat for everybody.
        var login = Player.SignIn();
        using var clan = await TestConnection.Open(login, "Connect");
        using var everybody = await TestConnection.Open(login);
        using var momo = await TestConnection.Open(rude.SignIn(), "Connect");
        using var uta = await TestConnection.Open(kind.SignIn(), "Connect");
        await momo.SendMessage("ClanChat", new { msg = "A rude word" });
        int time = (int)(await clan.Receive("ClanChat"))["time"]!;
        // The report goes through the chat for everybody, but names a line of the clan chat by its
        // author and time. It has to work across both.
        await everybody.SendMessage("NormalChatReport", new { nickname = "Momo", time = $"{time}" });
        await everybody.Receive("NormalChatReport");

        await momo.SendMessage("ClanChat", new { msg = "Another one" });
        // Momo still hears the line. Reading it here proves that the server has handled it before
        // Uta writes, so if it had reached the clan connection, it would be received there ahead
        // of "Tea?".
        await momo.Receive("ClanChat");
        await uta.SendMessage("ClanChat", new { msg = "Tea?" });
        Assert.That((string?)(await clan.Receive("ClanChat"))["msg"], Is.EqualTo("Tea?"));
        using var again = await TestConnection.Open(Player.SignIn(), "Connect");
        // The history leaves out Momo altogether, including the line sent before the report.
        Assert.That((await again.Receive("Connect"))["c_h"]!.ToJsonString(),
            Does.Contain("Tea?").And.Not.Contain("Momo"));
    }

    /// <summary>
    /// Each case gives the kind of the message, the data sent and the data heard, or "14" for a
    /// refusal. Accepted data is written anew by the server: "1001" in quotes becomes a number,
    /// missing fields become 0 or an empty text, and unknown order is put right. A text of 32
    /// characters passes and one of 33 is refused.
    /// </summary>
    [TestCase(8, """{"item_id":2011,"mod_id":0}""", "14")]
    [TestCase(8, """{"item_id":"1001","mod_id":0}""", """{"mod_id":0,"item_id":1001}""")]
    [TestCase(7, """{"place":4,"hero_id":57,"mod_id":0,"item_id":0,"skin_id":0,"data":"<b>"}""", "14")]
    [TestCase(7, """{"place":4,"mod_id":7}""", """{"place":4,"mod_id":7,"item_id":0,"skin_id":0,"hero_id":0,"data":""}""")]
    [TestCase(5, """{"hero_id":1,"value":70}""", "14")]
    [TestCase(5, """{"hero_id":1,"value":9}""", """{"hero_id":1,"value":9}""", Description = "the rank of a hero")]
    [TestCase(5, """{"hero_id":1,"value":10}""", "14")]
    [TestCase(6, """{"hero_id":1,"value":7}""", """{"hero_id":1,"value":7}""", Description = "the tech of a hero")]
    [TestCase(6, """{"hero_id":1,"value":8}""", "14")]
    [TestCase(6, """{"hero_id":1,"value":-1}""", "14")]
    [TestCase(7, """{"item_id":2011,"hero_id":1}""", "14", Description = "others would see only the item")]
    [TestCase(8, """{"item_id":2011,"mod_id":7}""", "14", Description = "others would see only the item")]
    [TestCase(7, """{"hero_id":1,"data":"12345678901234567890123456789012"}""",
        """{"place":0,"mod_id":0,"item_id":0,"skin_id":0,"hero_id":1,"data":"12345678901234567890123456789012"}""")]
    [TestCase(7, """{"hero_id":1,"data":"123456789012345678901234567890123"}""", "14")]
    [TestCase(7, """{"skin_id":13}""", "14")]
    [TestCase(8, """{"mod_id":21,"item_id":0}""", """{"mod_id":21,"item_id":0}""", Description = "a hero wears it")]
    [TestCase(3, "1,2,3,4,5", "1,2,3,4,5")]
    [TestCase(3, "1,2", "14")]
    [TestCase(4, "1", "14", Description = "only the server says who leads")]
    [TestCase(8, "nonsense", "14")]
    public async Task Chat_announces_only_what_the_player_really_owns(int kind, string body, string heard)
    {
        // The cases depend on these possessions: item 1001, mod 7, and hero 1 with rank 9, tech 7
        // and mod 21. A rank of 10 or a tech of 8 is therefore refused, while mod 21 counts as
        // owned although it is worn and not put among the mods.
        Change(account =>
        {
            account.Items.Put(1001);
            account.Mods.Put(7);
            account.GetHero(1).r = 9;
            account.GetHero(1).t = 7;
            account.GetHero(1).m4 = 21;
        });
        using var connection = await TestConnection.Open(Player.SignIn(ReadAccount().Guest));
        await connection.SendMessage("SystemChat",
            new { kind = $"{kind}", nickname = "Momo", data = Convert.ToBase64String(Encoding.UTF8.GetBytes(body)) });
        var news = await connection.Receive("SystemChat");
        // A refusal arrives as a bare JSON value with the code, an accepted message as an object
        // whose data is Base64.
        Assert.That(
            news is JsonValue
                ? (string?)news
                : Encoding.UTF8.GetString(Convert.FromBase64String((string)news["data"]!)), Is.EqualTo(heard));
    }

    [Test]
    public async Task Chat_refuses_messages_that_come_too_fast_or_are_too_long()
    {
        using var connection = await TestConnection.Open(Player.SignIn(ReadAccount().Guest));
        var errors = new List<string?>();
        // Messages 0 to 4 pass and number 5 is refused with "51". Before number 6 the clock moves
        // on by ten seconds, after which the player may write again.
        for (int i = 0; i < 7; i++)
        {
            if (i == 6) Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(10));
            await connection.SendMessage("NormalChat", new { msg = $"{i}" });
            // An accepted message is noted as null, a refused one by its code.
            errors.Add(await connection.Receive("NormalChat") is JsonValue error ? (string?)error : null);
        }
        // This comes right after a message that passed, so the code "1" belongs to the length of
        // 129 characters and not to the speed.
        await connection.SendMessage("NormalChat", new { msg = new string('a', 129) });
        errors.Add((string?)await connection.Receive("NormalChat"));
        Assert.That(errors, Is.EqualTo(new[] { null, null, null, null, null, "51", null, "1" }));
    }

    [Test]
    public async Task Shared_items_count_as_messages()
    {
        // The player has to own the mod, or the messages would be refused for that reason before
        // the limit is reached.
        Change(account => account.Mods.Put(7));
        using var connection = await TestConnection.Open(Player.SignIn(ReadAccount().Guest));
        var errors = new List<string?>();
        for (int i = 0; i < 6; i++)
        {
            await connection.SendMessage("SystemChat",
                new { kind = $"{(int)ChatEntry.ChatEntryKind.Thing}",
                    data = Convert.ToBase64String("{\"mod_id\":7}"u8) });
            errors.Add(await connection.Receive("SystemChat") is JsonValue error ? (string?)error : null);
        }
        // Five shared things pass and the sixth gets the same code as a sixth written line.
        Assert.That(errors, Is.EqualTo(new[] { null, null, null, null, null, "51" }));
    }

    [Test]
    public void Bots_tell_only_of_their_best_finds_while_they_play()
    {
        var skins = new HashSet<int>();
        for (int day = 0; day < 60; day++)
        {
            var date = new DateOnly(2026, 3, 1).AddDays(day);
            foreach (var news in BotDropNews.CreateNews(date, Content, here))
            {
                var find = MessageJson.Read<LootingData>(news.Body)!;
                var who = Content.Bots.All.Single(bot => bot.nickname == news.Nickname);
                // The first id above 0 tells what was found, in the order item, mod, skin. What
                // remains is a hero, which is worth telling if it is not in the bot's lineup.
                bool isBest = find switch
                {
                    { item_id: > 0 } => Content.Items[find.item_id] is { Rank: >= 2, Grade: >= 4 },
                    { mod_id: > 0 } => Content.ModRanks[find.mod_id] == 3,
                    { skin_id: > 0 } => Content.Skins[find.skin_id].Rank == 2,
                    _ => !who.lineup.Contains(find.hero_id),
                };
                Assert.That(
                    (isBest, find.place, who.IsOnline((int)(news.Time - BotChat.StartOfDay(date, here)).TotalHours)),
                    Is.EqualTo((true, 4, true)), $"{news}");
                // Finds without a skin add 0 to the set, which is why 0 is appended to the
                // expected ids. Over the 60 days, every skin of rank 2 has to turn up and no
                // other.
                skins.Add(find.skin_id);
            }
        }
        Assert.That(skins,
            Is.EquivalentTo(Content.Skins.Where(skin => skin.Value.Rank == 2).Select(skin => skin.Key).Append(0)));
    }

    [Test]
    public void Bots_say_what_suits_their_voice_while_they_play()
    {
        // The tests run in a build folder, so the search climbs until a folder contains
        // content/world.
        string folder = AppContext.BaseDirectory;
        while (!Directory.Exists(System.IO.Path.Combine(folder, "content", "world")))
            folder = System.IO.Path.GetDirectoryName(folder)!;
        var talk =
            JsonSerializer.Deserialize<BotChat.TalkFile>(
                File.ReadAllText(System.IO.Path.Combine(folder, "content", "world", "talk.json")))!;
        // Single lines take their voice from their group, lines of a conversation carry their own.
        // The same text can belong to several voices, so a lookup is used; a text that is not in
        // the file yields no voice and fails the test.
        var voices = talk.lines.SelectMany(voice => voice.Value.Select(line => (Text: line["eng"], Voice: voice.Key)))
            .Concat(talk.talks.SelectMany(lines => lines).Select(line => (Text: line["eng"], Voice: line["voice"])))
            .ToLookup(one => one.Text, one => one.Voice);
        for (int day = 0; day < 60; day++)
        {
            var date = new DateOnly(2026, 3, 1).AddDays(day);
            foreach (var line in Content.BotChat.CreateLines(date, "eng", here))
            {
                var who = Content.Bots.All.Single(bot => bot.nickname == line.Nickname);
                // The lines of a day run on past midnight, so hour 27 is turned into 3 before the
                // playing time is checked.
                Assert.That(
                    voices[line.Body].Contains(who.voice)
                        && who.IsOnline((int)(line.Time - BotChat.StartOfDay(date, here)).TotalHours % 24), $"{line}");
            }
        }
        Assert.That(BotChat.StartOfDay(new(2026, 3, 1), here), Is.EqualTo(new DateTime(2026, 2, 28, 15, 0, 0)));
    }

    [Test]
    public void Leader_of_another_contest_is_announced_each_day_at_noon()
    {
        var news = Enumerable.Range(0, 9)
            .SelectMany(day => WeeklyRewardNews.CreateNews(new DateOnly(2026, 3, 1).AddDays(day), Content, here))
            .ToList();
        // Nine days have to name each key of the weekly rewards exactly once, in any order. A
        // contest announced twice or left out fails.
        Assert.That(news.Select(entry => int.Parse(entry.Body)), Is.EquivalentTo(Content.WeeklyRewards.Keys));
        // Times are in UTC: 03:24 is 12:24 in the zone used here.
        Assert.That(news.Select(entry => entry.Time.ToString("HH:mm")), Is.All.EqualTo("03:24"));
    }
}
