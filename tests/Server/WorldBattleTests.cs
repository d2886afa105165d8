/*
 * Fights stages through the requests StageStart and StageEnd and checks progress, pay, scores and
 * the refusal of logs that don't fit. Begin opens a battle, Told writes its log from the lineup
 * and the enemies of a sub-stage, and EndBattle sends it; the tests compare the reply with the
 * stored account. A refused log leaves the battle open, so many tests send the right one
 * afterwards to prove it. A battle that has been paid is closed: the same log then gets the same
 * reply, and a different one gets 54. Several tests restart the server or move its clock between
 * start and end.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class WorldBattleTests : ServerBed
{
    [Test]
    public void Stage_advances_by_sub_stages_and_pays_its_final_reward_once()
    {
        // Begins as true so that the check after the loop can succeed just through a reply.
        bool sent = true;
        for (int page = 1; page <= 3; page++)
        {
            var begun = Begin(1);
            var before = ReadAccount();
            var end = Player.EndBattle("Game/StageEnd", Log(isWon: true, page: page));
            var after = ReadAccount();
            sent = (bool)end["spray_message"]!;
            // The stage has three sub-stages. A victory moves stage_now one on, up to 4, and s_f
            // reports the completion in the third.
            Assert.That(((int)begun["stage_now"]!, (int)end["stage_now"]!, (bool)end["s_f"]!),
                Is.EqualTo((page, page + 1, page == 3)));
            // Gold, balls and Exp are the same in each sub-stage; the super ball comes with the
            // last one.
            Assert.That(
                (after.Gold - before.Gold, after.Ball - before.Ball, after.BallSuper - before.BallSuper,
                    after.Exp - before.Exp), Is.EqualTo((180, 3, page == 3 ? 1 : 0, 1)));
            // The reply gives totals, not gains. Told reports two kills in each battle, hence 2 *
            // page.
            Assert.That(
                ((int)end["t_gold"]!, (int)end["user_exp"]!, (int)end["t_w_w"]!, (int)end["d_w"]!, (int)end["t_w_k"]!),
                Is.EqualTo((after.Gold, after.Exp, page, page, 2 * page)));
        }
        Assert.That(ReadAccount().Sprays, Contains.Key(1), "the reward of the stage is a spray");
        Assert.That(sent, Is.False, "there is room for it");
        // A completed stage is fought again at sub-stage 3 although 4 is stored. The refused start
        // of stage 3 doesn't replace the battle of stage 2, which ends below.
        Assert.That(((int)Begin(1)["stage_now"]!, (int)Begin(2)["stage_now"]!, (string?)Begin(3)["E"]),
            Is.EqualTo((3, 1, "31")), "the last sub-stage again, the next stage, but not the one after it");
        Assert.That((bool)Player.EndBattle("Game/StageEnd", Log(isWon: true, stage: 2))["s_f"]!, Is.False);
    }

    [Test]
    public void Completed_stage_gives_a_legendary_item_to_a_hero_without_one()
    {
        const int Tale = 9; // In its last sub-stage a bystander is left after the victory.
        var lineup = ReadAccount().GetLineupIds(LineupKind.World);
        // The first legendary item whose kind suits the hero. First throws if the content has
        // none, which fails the test.
        int Legendary(int hero) =>
            Content.Items.First(item =>
                item.Value.Rank == Rarity.Legendary && Content.ItemKinds[item.Value.Kind].Contains(hero)).Key;

        // With the first hero equipped, the gift must suit the second one.
        Equip(lineup[0]);
        var found = Content.Items[End()];
        Assert.That((found.Rank, found.Grade), Is.EqualTo((Rarity.Legendary, 4)));
        Assert.That(Content.ItemKinds[found.Kind], Contains.Item(lineup[1]), "the first hero without a legendary item");
        Assert.That(ReadMail().Select(letter => letter.subject), Is.EqualTo((string[])["first", "tale9"]));
        // The stage is complete now, so even a further battle in its last sub-stage must not send
        // the letter again.
        Begin(Tale);
        Player.EndBattle("Game/StageEnd", Log(isWon: false, stage: Tale, page: 3));
        Assert.That(ReadMail(), Has.Count.EqualTo(2), "the next battle there brings no letter");
        Equip(lineup);
        // The battle may give no item at all; the null that results is accepted as well, since it
        // isn't legendary.
        Assert.That(Content.Items.GetValueOrDefault(End())?.Rank, Is.Not.EqualTo(Rarity.Legendary));

        void Equip(params int[] heroes) =>
            Change(account =>
                account.Heroes.FindAll(hero => heroes.Contains(hero.id)).ForEach(hero => hero.i = Legendary(hero.id)));

        int End()
        {
            // Restores the moment before the completion: earlier stages done, this one in its last
            // sub-stage, later ones untouched. That lets End complete the same stage twice.
            Change(account =>
                account.Stages.ForEach(one => one.stage_now = one.id < Tale ? 4 : one.id == Tale ? 3 : 1));
            Begin(Tale);
            return (int)Player.EndBattle("Game/StageEnd", Log(isWon: true, stage: Tale, page: 3))["r_item_id"]!;
        }
    }

    [Test]
    public void Repeated_battle_log_returns_the_same_reply_and_pays_once()
    {
        Begin(1);
        string log = Log(isWon: false);
        var lost = Player.EndBattle("Game/StageEnd", log, counts: false);
        var after = ReadAccount();
        // The same text is sent a second time without a new start. The reply must be identical and
        // the gold unchanged; a defeat pays 36 and stays in sub-stage 1.
        var again = Player.EndBattle("Game/StageEnd", log);
        Assert.That((again.ToJsonString(), ReadAccount().Gold, (int)again["r_gold"]!, (int)again["stage_now"]!),
            Is.EqualTo((lost.ToJsonString(), after.Gold, 36, 1)));
        Begin(1);
        Player.EndBattle("Game/StageEnd", Log(isWon: false), counts: false);
        Begin(1);
        Assert.That((string?)Player.EndBattle("Game/StageEnd", Log(isWon: true))["E"], Is.Null,
            "a lost reply doesn't prevent the next victory");
        // One second more makes this a different log. It can't be taken for a repetition, so the
        // server looks for an open battle and finds none.
        Assert.That((string?)Player.EndBattle("Game/StageEnd", Log(isWon: true, seconds: 31))["E"], Is.EqualTo("54"),
            "a battle ends once");
    }

    /// <summary>The game keeps running while the server restarts.</summary>
    [Test]
    public async Task Battle_that_spans_a_server_restart_is_paid()
    {
        Begin(1);
        // Keeps the client that began the battle, because it goes on with its old session after
        // the restart. The new server must listen on the same port for that.
        using var fighter = Player;
        int before = ReadAccount().Gold, port = Server.Address.Port;
        await Server.DisposeAsync();
        await StartServer(port);
        // The start was received by the old server and the end by the new one, so the open battle
        // must have been stored.
        Assert.That((int?)fighter.EndBattle("Game/StageEnd", Log(isWon: true))["t_gold"], Is.EqualTo(before + 180));
        fighter.Order = 7;
        Assert.That(Quiet(), Is.EqualTo("off"));
        fighter.Order = 8;
        fighter.Ask("Game/PushChange", ("kind", "advertising"), ("agree", "off"));
        // Order 7 is sent again after order 8 and after the option was changed to "told". The
        // reply must be the old "off", but the option must stay "told": the server answers from
        // what it stored and doesn't carry out the order twice.
        fighter.Order = 7;
        Change(account => account.Options.push.notice = "told");
        await Server.DisposeAsync();
        await StartServer(port);
        Assert.That((Quiet(), ReadAccount().Options.push.notice), Is.EqualTo(("off", "told")),
            "an order whose answer went down with the server counts once, also after another");
        fighter.Order = null;
        await Server.DisposeAsync();
        await StartServer(port);
        using var other = new Player(Server);
        other.SignIn(); // Another player signs in before the first one contacts the new server.
        // The other player was first to reach the restarted server, and the old session of this
        // one is refused with 999. After one more restart the session of the other player still
        // works.
        Assert.That(fighter.Error("Game/SessionCheck"), Is.EqualTo("999"));
        await Server.DisposeAsync();
        await StartServer(port);
        Assert.That((fighter.Error("Game/SessionCheck"), other.Error("Game/SessionCheck")), Is.EqualTo(("999", "0")));

        string? Quiet() => (string?)fighter.Ask("Game/PushChange", ("kind", "notice"), ("agree", "off"))["notice"];
    }

    [Test]
    public void Battle_end_that_could_not_be_stored_can_be_sent_again()
    {
        Begin(1);
        // The trigger makes every update of the account table fail, as a full disk would. The
        // server then answers with an HTTP error and writes one line to its log.
        Sql("CREATE TRIGGER full BEFORE UPDATE ON account BEGIN SELECT RAISE(FAIL, 'disk full'); END");
        Assert.That(() => Player.EndBattle("Game/StageEnd", Log(isWon: true)), Throws.TypeOf<HttpRequestException>());
        Assert.That(ServerLog, Has.Count.EqualTo(1));
        ServerLog.Clear();
        Sql("DROP TRIGGER full");
        int before = ReadAccount().Gold;
        // The same log is accepted in full once storing works again, so the failed attempt neither
        // closed the battle nor counted as its first delivery.
        Assert.That((int)Player.EndBattle("Game/StageEnd", Log(isWon: true))["t_gold"]!, Is.EqualTo(before + 180));
    }

    [Test]
    public void Log_of_another_battle_is_refused_and_the_right_one_still_counts()
    {
        Begin(1);
        // Another stage gives 57 and heroes with a wrong rank give 54. Text that is no log and a
        // log without its last 40 characters can't be read as a finished battle and give 1.
        string[] foreign = [Log(isWon: true, stage: 2), Log(isWon: true, rank: 99), "nonsense",
            Log(isWon: true)[..^40]];
        Assert.That(foreign.Select(log => (string?)Player.EndBattle("Game/StageEnd", log)["E"]),
            Is.EqualTo((string[])["57", "54", "1", "1"]));
        Assert.That(ServerLog, Has.Exactly(1).Items.And.All.Contains("another version"));
        ServerLog.Clear();
        // The right log still counts, but s_f is false because this was the first of three
        // sub-stages.
        Assert.That((bool?)Player.EndBattle("Game/StageEnd", Log(isWon: true))["s_f"], Is.False);
    }

    [Test]
    public void Battle_is_not_paid_before_it_can_have_ended()
    {
        using var hasty = new Player(Server, "there");
        hasty.Register("Hasty");
        // The clock stands still after this start, so a battle of 60 s can't be over yet.
        hasty.AskEncrypted("Game/StageStart", new { stage_id = 1 });
        string log = Log(isWon: true, seconds: 60);
        var early = hasty.EndBattle("Game/StageEnd", log);
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(60));
        // The same log is refused at first and accepted after the clock has moved by its 60 s, so
        // the refusal didn't use up the battle.
        Assert.That(((string?)early["E"], (string?)hasty.EndBattle("Game/StageEnd", log)["E"]),
            Is.EqualTo(("1", (string?)null)));
    }

    /// <summary>Forged battle logs.</summary>
    [Test]
    public void Impossible_victories_are_not_paid()
    {
        Begin(1);
        string won = Log(isWon: true);
        int hero = ReadAccount().GetLineupIds(LineupKind.World)[0];
        // Each forgery changes one thing in a believable log: a length of 7 s, 10,000 kills,
        // 2,000,000,000 damage, a thousand more heroes, or a final victory record after a defeat
        // in which enemies are left.
        string[] forged = [Log(isWon: true, seconds: 7),
            won.Replace(",11,2:", ",11,10000:").Replace("6&11,2:", "6&11,10000:"),
            won.Replace("6&2,1234:", "6&2,2000000000:"),
            won + string.Concat(Enumerable.Range(100, 1000).Select(i => $"0,0,{i},39&{hero},1,0,0:")),
            Log(isWon: false) + "0,3000,pc,13&0:"];
        Assert.That(forged.Select(log => (string?)Player.EndBattle("Game/StageEnd", log)["E"]), Is.All.EqualTo("1"),
            "too soon, too many, too much damage, too many heroes, somebody still stands");
        // Five logs were refused, but four of the refusals are written to the server's log.
        Assert.That(ServerLog, Has.Count.EqualTo(4).And.All.StartsWith("Aladdin sent an impossible result (World): "));
        Assert.That((string?)Player.EndBattle("Game/StageEnd", won)["E"], Is.Null);
        using var hasty = new Player(Server, "there");
        hasty.Register("Hasty");
        hasty.AskEncrypted("Game/StageStart", new { stage_id = 1 });
        // The length itself is 8 s, but no time has passed since the start.
        Assert.That((string?)hasty.EndBattle("Game/StageEnd", Log(isWon: true, seconds: 8))["E"], Is.EqualTo("1"),
            "within a moment");
        string lost = Log(isWon: false, seconds: 3);
        Assert.That((string?)hasty.EndBattle("Game/StageEnd", lost)["E"], Is.EqualTo("1"), "also a defeat takes time");
        // Three seconds are enough for a defeat, while a victory after 7 s was refused above.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(3));
        Assert.That((string?)hasty.EndBattle("Game/StageEnd", lost)["E"], Is.Null, "but it can be quick");
        ServerLog.Clear();
    }

    [Test]
    public void Challenge_pays_more_than_the_stage_and_enters_the_ranking()
    {
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        // Sub-stage 6 lies beyond the three ordinary ones and is a challenge. It can't be started
        // until the first entry of s_f is set, although stage_now already points to it.
        Change(account => account.Stages[0].stage_now = 6);
        Assert.That((string?)Begin(1)["E"], Is.EqualTo("14"), "the levels must be completed in order");
        Change(account => account.Stages[0].s_f[0] = 1);
        Assert.That((int)Begin(1)["stage_now"]!, Is.EqualTo(6));
        var end = Player.EndBattle("Game/StageEnd", Log(isWon: true, page: 6, seconds: 30));
        Assert.That(
            ((int)end["r_gold"]!, (int)end["r_ball"]!, (int)end["r_ball_super"]!, (int)end["stage_now"]!,
                (int)end["t_w_c_w"]!), Is.EqualTo((306, 4, 2, 6, 1)));
        // The score adds 100 for each of the 270 s left, 10,000 for each of four survivors, 100
        // for each of two kills, and the damage: 68,434. The level adds a tenth, and the integer
        // division drops the rest, which gives 75,277.
        const int Points = (270 * 100 + 4 * 10_000 + 2 * 100 + 1234) * 11 / 10;
        // The score of this battle and the best score are equal because it is the first challenge.
        Assert.That(((int)end["c_s_r"]!["u_s"]!, (int)end["c_s_r"]!["u_t_s"]!), Is.EqualTo((Points, Points)));
        Assert.That(
            Player.Ask("Game/ClanHistoryList")["list"]!.AsArray()
                .Select(node => $"{node!["kind"]} {node["v1"]} {node["v2"]}"),
                Is.EqualTo((string[])[$"6 Aladdin {Points}"]), "the clan hears of the best score");
        var best = Player.Ask("Game/StageChallengeRank", ("stage_id", 1))["t_l"]!.AsArray();
        // The reply to the battle contains the first five places, the separate request ten.
        Assert.That(best.Take(5).Select(node => node!.ToJsonString()),
            Is.EqualTo(end["c_s_r"]!["t_l"]!.AsArray().Select(node => node!.ToJsonString())),
            "both replies contain the same ranking");
        // The rank is one more than the number of bots with strictly more points, so a bot with
        // the same score doesn't push the player down.
        Assert.That((best.Count, (int)end["c_s_r"]!["u_r"]!, (int)end["c_s_r"]!["u_t_r"]!),
            Is.EqualTo((10, 1 + People(), 1 + People())), "the ranking contains bots");

        int People() => Content.Bots.All.Count(bot => ChallengeRanking.Points(Content, bot, 1) > Points);
    }

    /// <summary>A battle of 300 seconds has no time left; its last record may be a little later.</summary>
    [Test]
    public void Score_counts_the_time_left_the_survivors_and_the_level() =>
        Assert.That(
            new[] { (299, 0), (300, 1), (302, 3) }.Select(one =>
                new BattleLog(Log(isWon: true, seconds: one.Item1)).Points(one.Item2)),
                Is.EqualTo(new[] { 41_534, 41_434, 49_720 }));

    [Test]
    public void World_missions_count_what_happened_in_the_battle()
    {
        // The missions are replaced by six chosen ones, whose counts the reply returns in the same
        // order as w_w_m_1 to w_w_m_6.
        Change(account =>
            account.Today.WorldMissions = [new() { i = 1 }, new() { i = 4 }, new() { i = 6 }, new() { i = 10 },
                new() { i = 13 }, new() { i = 20 }]);
        Begin(1);
        Player.EndBattle("Game/StageEnd", Log(isWon: true));
        Begin(1);
        var end = Player.EndBattle("Game/StageEnd", Log(isWon: true, page: 2));
        var heroes = ReadAccount().GetLineup(LineupKind.World).Select(hero => Content.Heroes[hero.id]).ToList();
        // Three of the missions depend on who is in the lineup, so their counts are derived from
        // the content. One fitting hero is enough and counts once in each of the two battles,
        // giving 2, no matter how many fit.
        int[] expected = [heroes.Any(hero => hero.Feature == 4) ? 2 : 0, heroes.Any(hero => hero.Sex == 2) ? 2 : 0, 8,
            0,
            heroes.Any(hero => hero.Pattern == 18) ? 2 : 0, 5];
        Assert.That(Enumerable.Range(1, 6).Select(slot => (int)end[$"w_w_m_{slot}"]!["c"]!), Is.EqualTo(expected));
    }

    /// <summary>
    /// The request names just the stage; the server chooses the sub-stage and returns it as
    /// stage_now. A refusal comes back in "E", so callers must look there.
    /// </summary>
    JsonNode Begin(int stage) =>
        Player.AskEncrypted("Game/StageStart", new { stage_id = stage, tutorial = 0, machine_id = "here" });

    /// <summary>
    /// The lineup is read anew for each log, because the server compares the heroes in it with
    /// those of the account.
    /// </summary>
    string Log(bool isWon, int stage = 1, int page = 1, int seconds = 30, int rank = 1) =>
        Told(Content, ReadAccount().GetLineup(LineupKind.World), isWon, stage, page, seconds, rank);

    /// <summary>Log of a battle in which two crows and the last hero die. A victory leaves only bystanders.</summary>
    internal static string Told(GameContent content, IEnumerable<HeroInfo> lineup, bool isWon, int stage = 1,
        int page = 1, int seconds = 30, int rank = 1)
    {
        // Two of these are added behind the enemies of the stage, so the last two units can fall
        // even in a defeat.
        const int Crow = 1003;
        var heroes = lineup.ToList();
        // The rank comes from the parameter and not from the hero, so a test can write a log that
        // doesn't match the account.
        string team = string.Join(',',
            heroes.Select(hero =>
                $"{hero.id},{hero.skin},{hero.spray},{rank},{hero.t},{hero.s},{hero.i},{hero.m0},{hero.m1},{hero.m2},{hero.m3},{hero.m4}"));
        // The position in this list is the number of a unit in all later records. Heroes come
        // first, so five of them have 0 to 4 and the enemies begin at 5.
        var units = heroes.Select(hero => (hero.id, Side: 0))
            .Concat(
                content.EnemiesOf(content.Stages[stage], page).Append(Crow).Append(Crow).Select(id => (id, Side: 1)))
            .ToList();
        string log = $"-2,0,Manager,25&{team}:-2,0,Manager,26:-2,0,Manager,40&ABC:"
            + string.Concat(units.Select((unit, i) => $"0,0,{i},39&{unit.id},1,0,{unit.Side}:"));
        // Unit 0 reports 1234 damage and two kills, the two crows fall at 2 and 2.5 s, and unit 4,
        // the last of five heroes, falls at the end. Four survivors remain, on which the expected
        // scores are based. The time is written in hundredths, so 30 s become 3000.
        log +=
            $"0,100,0,6&2,1234:0,100,0,6&8,3:0,200,0,6&11,2:0,200,{units.Count - 1},11&0:0,250,{units.Count - 2},11&0:0,{seconds * 100},4,11&null:";
        // A defeat stops here: the other enemies stand and the record that closes a victory is
        // missing.
        if (!isWon) return log;
        // Bystanders get no record of falling. All other enemies must have one before the final
        // record, or the server refuses the victory because somebody still stands.
        var left = content.Bystanders(content.Stages[stage], page);
        return log
            + string.Concat(
                units.Select((unit, i) =>
                    unit.Side == 1 && !left.Contains(unit.id) ? $"0,{seconds * 100},{i},11&0:" : ""))
            + $"0,{seconds * 100},pc,13&0:";
    }
}
