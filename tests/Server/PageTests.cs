/*
 * Checks the lists and texts that the game shows: mail, questions, notices, banners, recommended
 * line-ups and missions. Most tests first write a known state straight into the account or the
 * stored entries, then compare the replies with numbers worked out from that state. `Down` builds
 * the expected falling row of numbers and `Numbers` takes one member out of a list in a reply.
 * Expectations that involve time rest on the bed's clock, which starts at noon.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Lists and texts that a player reads: which entries a page has, in which order, and what they say.</summary>
public sealed class PageTests : ServerBed
{
    DateTime Now => Time.GetUtcNow().UtcDateTime;

    [Test]
    public void Mail_comes_in_pages_from_the_newest_letter_on_and_says_how_long_it_stays()
    {
        // With the mail emptied and LastLetter at 0, the 45 new letters are numbered 1 to 45,
        // which the expected pages rely on.
        ChangeMail(mail => mail.Clear());
        Change(account =>
        {
            account.LastLetter = 0;
            for (int i = 0; i < 45; i++) account.AddLetter(new(RewardPlace.TimeBox), Now);
            account.NewLetters[0].delete_date = "2026-05-04 00:00:00";
        });
        // The number sent is the last one already seen, and 0 asks for the start. A page has up to
        // 20 letters: after 26 come 25 to 6, after 6 the remaining 5 to 1.
        Assert.That(new[] { 0, 26, 6 }.Select(last => Numbers(Page(last), "seq")),
            Is.EqualTo(new[] { Down(45, 26), Down(25, 6), Down(5, 1) }));
        // Below letter 1 there is nothing, and the list is then null, not empty.
        Assert.That(Page(1), Is.Null);
        // Letters 2 and 1 are left. At noon, letter 2 has 30 days and the half day until midnight;
        // letter 1, whose date has passed, has just the 43,200 seconds of that half day.
        Assert.That(Numbers(Page(3), "remain_time"), Is.EqualTo(new[] { 30.5 * 86_400, 43_200 }),
            "an expired letter stays until midnight");

        JsonNode? Page(int last) => Player.Ask("Game/MessageList", ("num", last))["message_list"];
    }

    [Test]
    public void First_list_of_a_day_contains_the_letter_that_the_day_brings()
    {
        // This count is itself a list request, so today's letter can't be mistaken for tomorrow's.
        int before = Count();
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(1));
        Assert.That(Count(), Is.EqualTo(before + 1));

        int Count() => Player.Ask("Game/MessageList", ("num", 0))["message_list"]!.AsArray().Count;
    }

    [Test]
    public void Hundred_questions_are_kept_and_listed_by_pages_of_ten()
    {
        // The seeded questions are an hour old, so they don't count towards the limit on waiting
        // questions tested at the end.
        Keep([.. Enumerable.Range(1, 100).Select(i => new Question(i, "Hare", "?", 0, "", "", "", Now.AddHours(-1)))]);
        // Kind 7 is accepted and stored as question 101. It pushes out question 1, which is why
        // the pages below run from 101 down to 2.
        Assert.That(
            new[] { -1, 7, 8 }.Select(kind =>
                Player.Refusal("Game/CustomerWrite", ("kind", kind), ("subject", "Hat"), ("contents", "?"),
                    ("model", ""), ("os_info", ""), ("run_time", ""))),
                    Is.EqualTo((ErrorCode[])[ErrorCode.Unclear, 0, ErrorCode.Unclear]));
        // Each pair breaks one rule: blank contents, blank subject, a subject over 120 characters,
        // contents over 2000. The exact limits are accepted further down.
        foreach (var (subject, contents) in new[] { ("Hat", " "), (" ", "?"), (new string('x', 121), "?"),
            ("Hat", new string('x', 2001)) })
            Assert.That(
                Player.Refusal("Game/CustomerWrite", ("kind", 1), ("subject", subject), ("contents", contents),
                    ("model", ""), ("os_info", ""), ("run_time", "")), Is.EqualTo(ErrorCode.Unclear));
        // Page 0 gives the same as page 1, and a page past the end gives an empty list.
        Assert.That(new[] { 0, 1, 10, 11 }.Select(page => Numbers(Page(page)["list"], "seq")),
            Is.EqualTo(new[] { Down(101, 92), Down(101, 92), Down(11, 2), [] }));
        Assert.That((int)Page(1)["max_page"]!, Is.EqualTo(10));
        // Dropping 89 of the 100 leaves eleven, one more than fits on a page.
        Keep(StoredEntries.ReadQuestions(Path, "aladdin")[89..]);
        Assert.That((int)Page(1)["max_page"]!, Is.EqualTo(2));
        Assert.That(
            Player.Refusal("Game/CustomerWrite", ("kind", 1), ("subject", new string('x', 120)),
                ("contents", new string('x', 2000)), ("model", ""), ("os_info", ""), ("run_time", "")),
                Is.EqualTo((ErrorCode)0));

        // The questions of kind 7 and of greatest length are already waiting, so these eight make
        // ten and the next is refused. An hour later there is room again.
        for (int i = 2; i < 10; i++) Assert.That(Ask(), Is.EqualTo((ErrorCode)0));
        Assert.That(Ask(), Is.EqualTo(ErrorCode.TooFast), "ten questions wait for an answer");
        Time.Reach(Now.AddHours(1));
        Assert.That(Ask(), Is.EqualTo((ErrorCode)0));

        ErrorCode Ask() => Player.Refusal("Game/CustomerWrite", ("kind", 1), ("subject", "Hat"), ("contents", "?"),
            ("model", ""), ("os_info", ""), ("run_time", ""));
        JsonNode Page(int page) => Player.Ask("Game/CustomerList", ("page", page));
        // Replaces the stored questions directly, past the checks that a request goes through.
        void Keep(List<Question> questions) => StoredEntries.ChangeQuestions(Path, "aladdin", known =>
        {
            known.Clear();
            known.AddRange(questions);
        });
    }

    [Test]
    public void Notices_tell_of_events_of_the_last_two_weeks_and_of_the_last_season()
    {
        // The last two digits of a notice number tell its kind, and 99 is the season's notice,
        // which comes first.
        const int Season = 99;
        var first = DateOnly.FromDateTime(Now);
        Assert.That(Kinds(day: 0), Is.EqualTo(new[] { Season, 9, 8 }));
        Assert.That(Kinds(day: 13), Is.EqualTo(new[] { Season, 13, 9, 8 }));
        // Notices 9 and 8 were still there on day 13 and are gone on day 14.
        Assert.That(Kinds(day: 14), Is.EqualTo(new[] { Season, 10, 5 }));
        // The clock still stands on day 14 after the last call of Kinds, so the texts belong to
        // notices 99, 10 and 5, in that order.
        int[] numbers = Numbers();
        string[] texts = [.. numbers.Select(number =>
            (string)Player.Ask("Game/NoticeContent", ("number", number))["content"]!)];
        var winners = Player.Ask("Game/LeagueLastWeekRankList");
        for (int place = 0; place < 3; place++)
            Assert.That(texts[0],
                Does.Contain($"{place + 1}. {winners["nickname"]![place]} ({winners["wp"]![place]})"));
        Assert.That((texts[0].Contains("4. "), texts[1].Contains("2026-05-25 00:00:00Z")), Is.EqualTo((false, true)),
            "three winners; the end of the event");
        // The first number ends in 99, so the next one ends in 00 and belongs to no notice in the
        // list.
        Assert.That(Player.Refusal("Game/NoticeContent", ("number", numbers[0] + 1)), Is.EqualTo(ErrorCode.NoAccount));

        int[] Numbers() => [.. Player.Ask("Game/NoticeList")["numbers"]!.AsArray().Select(number => (int)number!)];

        int[] Kinds(int day)
        {
            Time.Reach(first.AddDays(day).ToDateTime(new(12, 0)));
            return [.. Numbers().Select(number => number % 100)];
        }
    }

    /// <summary>
    /// Gives each record its own number in the table "banner", so that every banner must show that number.
    /// </summary>
    [Test]
    public void Each_banner_shows_its_own_record()
    {
        Change(account =>
        {
            var (records, school) = (account.Records, account.School);
            account.Exp = 2;
            records.TotalLeagueWin = 10;
            records.TotalLeagueKill = 11;
            school.LeagueBoxOpen = 12;
            records.TotalDefence = 70;
            records.TotalDefenceRound = 71;
            records.TotalConquest = 80;
            records.TotalConquestWin = 81;
            records.TotalConquestKill = 82;
            // The place in this array, not the id, sets the numbers: 9400 gets 20 to 25, and 9440,
            // being fourth, gets 50 to 55, before 9430 with 60 to 65. They stay clear of the 70s
            // and 80s used above.
            foreach (var (place, id) in new[] { 9400, 9410, 9420, 9440, 9430 }.Index())
                account.SuperMonsterWins[id] = [.. Enumerable.Range(20 + 10 * place, 6)];
        });
        // Record 0 stands for a banner without a number and 1 for one that shows the present time;
        // other records are the very numbers written above.
        foreach (var (banner, record) in Content.BannerValues)
            Assert.That((string?)Player.Ask("Game/BannerIdInfo", ("banner_id", banner))["banner"],
                Is.EqualTo($"{banner};;Aladdin;{record switch { 0 => "", 1 => "2026-05-04 12:00:00", _ => record }}"));
        // One banner needs a research that the account lacks, the other needs none. The banner is
        // read last in the tuple, after both attempts, so it must be the free one.
        int locked = Content.BannerResearches.Keys.First(),
            free = Content.BannerValues.Keys.Except(Content.BannerResearches.Keys).Last();
        Assert.That(
            (Player.Refusal("Game/BannerChange", ("banner_id", locked)),
                Player.Refusal("Game/BannerChange", ("banner_id", free)), ReadAccount().Banner),
                Is.EqualTo((ErrorCode.BannerNotYours, (ErrorCode)0, free)));
        Change(account => account.Researches.Add(Content.BannerResearches[locked]));
        Assert.That(Player.Refusal("Game/BannerChange", ("banner_id", locked)), Is.EqualTo((ErrorCode)0));
    }

    [Test]
    public void Recommended_lineup_is_the_one_that_wins_most_often_with_a_hero()
    {
        var today = DateOnly.FromDateTime(Now);
        // Keeps repetitions, because the rank below counts how many line-ups a hero marches in.
        int[] marching = [.. Content.Bots.All.SelectMany(bot => bot.lineup)];
        foreach (int hero in marching.Distinct().Where((_, i) => i % 5 == 0))
            for (int kind = 1; kind <= 5; kind++)
            {
                var reply = Player.Ask("Game/AnalyticsPopularHeroLineUp", ("hero_id", hero), ("kind", kind));
                var shares = Content.Bots.All.Where(bot => bot.lineup.Contains(hero))
                    .Select(bot => (bot.lineup, Share: Share(bot, kind - 1))).ToList();
                // Several bots can share a line-up or the best result, so it is enough that one
                // bot with the recommended line-up reaches the highest share.
                Assert.That(
                    shares.Where(one => string.Join(',', one.lineup) == (string)reply["line_up"]!)
                        .Select(one => one.Share), Does.Contain(shares.Max(one => one.Share)));
                // The reply is in whole percent; 0.51 allows for rounding by half a percent and a
                // little floating-point error.
                Assert.That((int)reply["win_rate"]!, Is.EqualTo(100 * shares.Max(one => one.Share)).Within(0.51));
                // The rank is one more than the number of heroes found in more line-ups: if two
                // heroes have more than this one, it is third. Heroes with equal counts share a
                // rank.
                Assert.That((int)reply["use_rank"]!,
                    Is.EqualTo(1 + marching.CountBy(id => id).Count(pair => pair.Value > shares.Count)));
            }
        Assert.That((string?)Player.Ask("Game/AnalyticsPopularHeroLineUp", ("hero_id", 9999), ("kind", 1))["line_up"],
            Is.Empty);

        // Kinds count from 1 and modes from 0. A bot without battles in a mode has share 0, which
        // avoids dividing by zero.
        double Share(Bots.Bot bot, int mode) =>
            BotBattleStatistics.Until(bot, today)[mode] is { Battles: > 0 } counts
                ? (double)counts.Wins / counts.Battles
                : 0;
    }

    /// <summary>
    /// Range takes a start and a count, so Down(5, 1) makes 1 to 5 and then turns them round.
    /// </summary>
    static int[] Down(int from, int to) => [.. Enumerable.Range(to, from - to + 1).Reverse()];

    static double[] Numbers(JsonNode? list, string member) =>
        [.. list!.AsArray().Select(node => (double)node![member]!)];

    [Test]
    public void Reply_names_everything_that_was_taken_from_the_mail()
    {
        int Mod(int rank) => Content.ModRanks.First(pair => pair.Value == rank).Key;
        // The hero must be one that the account lacks, or his letter would not add him.
        int hero = Content.Heroes.Keys.First(id => !ReadAccount().Heroes.Exists(one => one.id == id)),
            item = Content.Items.First(pair => pair.Value.Rank == 2).Key,
            dye = Content.SprayRanks.Keys.First(), skin = Content.Skins.First(pair => pair.Value.Rank == 2).Key;
        ChangeMail(mail => mail.Clear());
        Change(account =>
        {
            account.LastLetter = 0;
            // With 98 already held, the two that the third letter brings are too many, so that
            // letter has to stay in the mail.
            account.Mods[Mod(1)] = 98;
            Write(1, 2, 3, 4).Attach("mod", 0, Mod(0), 5);
            // Same mod as in the first letter: the reply lists it twice, with 5 and 6, while gold
            // and balls are added up, such as 1 + 10 = 11.
            Write(10, 20, 30, 40).Attach("mod", 0, Mod(0), 6);
            (account.NewLetters[1].hero_id, account.NewLetters[1].skin_id) = (hero, skin);
            Write(0, 0, 0, 0).Attach("mod", 1, Mod(1), 2);
            Write(0, 0, 0, 0).Attach("item", 2, item, 7);
            // Index 3 is the letter written just above, so one letter carries both an item and a
            // spray.
            account.NewLetters[3].Attach("spray", 0, dye, 8);
            // The second letter already gives this skin, so this one turns into 29 super balls on
            // top of 4 + 40.
            Write(0, 0, 0, 0).skin_id = skin;

            MessageData Write(int gold, int chip, int ball, int super)
            {
                var letter = account.AddLetter(new(RewardPlace.TimeBox), Now);
                letter.gold = gold;
                letter.chip = chip;
                letter.ball = ball;
                letter.ball_super = super;
                return letter;
            }
        });
        var reply = Player.Ask("Game/MessageRecvAll");
        // "left" is an array and is printed over several lines, hence the line breaks. The rare
        // mod's field is empty because its letter was not taken.
        Assert.That(
            ((string[])["left", "r_gold", "r_chip", "r_ball", "r_ball_super", "r_normal_mod_id", "r_normal_mod_count",
                "r_legendary_item_id", "r_legendary_item_count",
                "r_spray_id", "r_spray_count", "r_hero_id", "r_skin_id", "r_rare_mod_id"]).Select(name =>
                    $"{reply[name]}"),
            Is.EqualTo(
                (string[])["[\n  3\n]", "11", "22", "33", $"{44 + 29}", $"{Mod(0)},{Mod(0)}", "5,6", $"{item}", "7",
                    $"{dye}", "8", $"{hero}", $"{skin}", ""]),
            "the third letter doesn't fit, and the second skin becomes super balls");
    }

    [TestCase(0, "kor")]
    [TestCase(1, "eng")]
    [TestCase(2, "spa")]
    [TestCase(3, "chi")]
    [TestCase(7, "jpn")]
    public void Texts_come_in_the_language_of_the_game(int number, string language)
    {
        // Registers a fresh account, whose first login tells the server the language number.
        Player.ExchangeKeys();
        Player.Login((string)Player.Ask("Auth/GuestRegister", ("nickname", "Sindbad"))["otp"]!, number);
        Assert.That((string?)Player.Ask("Game/NoticeList")["titles"]![0],
            Is.EqualTo(Content.Text("NOTICE_SEASON_TITLE", language)));
        Assert.That((string?)Player.Ask("Game/MessageList", ("num", 0))["message_list"]![0]!["sender"],
            Is.EqualTo(Content.Text("LETTER_SENDER", language)));
    }

    [Test]
    public void Game_is_told_the_missions_of_the_day_and_which_were_paid()
    {
        // The two lists run in parallel: slot 2 has mission 11 and paid 0, which the reply must
        // show as "11 0".
        Change(account => (account.Today.Missions, account.Today.MissionsPaid) = ([1, 11, 21, 31], [1, 0, 0, 1]));
        var now = Player.Ask("Game/TimeUpdate");
        Assert.That(Enumerable.Range(1, 4).Select(slot => $"{now[$"m_l_id_{slot}"]} {now[$"m_c_{slot}"]}"),
            Is.EqualTo((string[])["1 1", "11 0", "21 0", "31 1"]));
    }
}
