/*
 * Checks how battle commands become text, how they are collected in a log, and how they are
 * replayed or passed between host and client. A record holds kind, time in hundredths of a second,
 * target and command number, then an ampersand with the parameters if there are any, and ends in a
 * colon. AddSender gives every test a sender named 3 and a clock at 1234. The mode of
 * CommandManager decides whether a command that is sent gets applied, recorded or ignored.
 */
using static Fablemarch.Battle.Command;

namespace Fablemarch.Game.Tests;

public sealed class CommandLogTests : BattleBed
{
    SceneObject sender = null!;

    [SetUp]
    public void AddSender()
    {
        sender = new("Sender");
        CommandManager.Instance.addTargetName(sender, "3");
        // Steps of 0.005 stop the clock between 12.345 and 12.35 seconds, which is written as 1234
        // in the expected records.
        Field.gameTimeManager.StartBattle();
        while (Field.gameTimeManager.GetTime() < 12.345f) Loop.Advance(0.005f);
    }

    /// <summary>
    /// Kinds are written as 0, -1 and -2. Fractions are cut to two places rather than rounded, so
    /// 3.999 becomes 3.99 and -0.019 becomes -0.01, but the large 12345.678 becomes 12345.68. Names
    /// in the league record lose their commas, colons and ampersands, which would otherwise split
    /// the record, whereas the text of commandBlueInfo keeps its commas.
    /// </summary>
    static IEnumerable<TestCaseData> Records =>
    [
        new(KIND.GAME_PLAY, Command.Type.commandPlaySkill0, CommandParameters.Of([1.5f, 0f, -2.25f, "0", 37]),
            "0,1234,3,0&1.5,0,-2.25,0,37:"),
        new(KIND.START_DIRECTION, Command.Type.commandStartDirection, CommandParameters.Of([]), "-1,1234,3,27:"),
        new(KIND.GAME_PLAY, Command.Type.commandPlayPush,
            CommandParameters.Of([3.999f, -3.999f, -0.019f, 12.3456f, 0.004f, -0.004f, 3f]),
            "0,1234,3,24&3.99,-3.99,-0.01,12.34,0,0,3:"),
        new(KIND.GAME_PLAY, Command.Type.commandPlayPush,
            CommandParameters.Of([2.3f, 1.505f, 7.065f, 9999.5f, 12345.678f]),
            "0,1234,3,24&2.3,1.5,7.06,9999.5,12345.68:"),
        new(KIND.GAME_PLAY, Command.Type.commandAddActiveBuff, CommandParameters.Of(["null", 101, true, false, false]),
            "0,1234,3,15&null,101,True,False,False:"),
        new(KIND.HERO_INFO, Command.Type.commandBlueInfo, CommandParameters.Of(["1,0,0,5,2"]),
            "-2,1234,3,25&1,0,0,5,2:"),
        new(KIND.HERO_INFO, Command.Type.commandLeagueInfo, CommandParameters.Of(["Eve:0,0,3,36&3", "Joan, the Maid"]),
            "-2,1234,3,28&Eve003363,Joan the Maid:"),
    ];

    [TestCaseSource(nameof(Records))]
    public void Command_is_written_to_the_log_exactly(KIND kind, Command.Type type, CommandParameters parameters,
        string text) =>
        Assert.That(HelperCommand.buildLog(kind, sender, type, parameters), Is.EqualTo(text));

    [Test]
    public void Command_is_read_from_the_log_and_an_invalid_one_is_refused()
    {
        // The closing colon is absent here, because it separates records and isn't part of one.
        var packet = HelperCommand.buildCommandPacket("0,1234,3,0&1.5,0,-2.25,0,37");
        Assert.That((packet.kind, packet.frameCount, packet.target, packet.command), Is.EqualTo((0, 1234, "3", 0)));
        Assert.That(packet.parameter, Is.EqualTo(new[] { "1.5", "0", "-2.25", "0", "37" }));
        // A target may be a name instead of a number, and a record without an ampersand yields an
        // empty list, not null.
        Assert.That(HelperCommand.buildCommandPacket("-1,0,heromanager,27").parameter, Is.Empty);
        // The cases are a missing command number, a time that isn't a number, and an empty text.
        foreach (string broken in new[] { "0,1,3", "0,x,3,0", "" })
            Assert.Throws<FormatException>(() => HelperCommand.buildCommandPacket(broken));
    }

    [Test]
    public void Log_has_three_parts_and_nothing_is_added_after_its_end()
    {
        // Placing a unit sends command 39 by itself, which explains the third record in the log
        // below.
        var unit = Place(1, isBlue: true, 5, 7);
        send(KIND.START_DIRECTION, sender, Command.Type.commandDefenceRound, [1]);
        // Without a kind, a command counts as GAME_PLAY and is written with a 0.
        send(sender, Command.Type.commandDefenceRound, [2]);
        send(KIND.HERO_INFO, sender, Command.Type.commandCRC, ["crc"]);
        close();
        Assert.That(UIDataManager.Instance.battleLog,
            Is.EqualTo("-2,1234,3,40&crc:-1,1234,3,33&1:0,1234,0,39&1,1,0,0:0,1234,3,33&2:"),
            "set-up commands come first, in whatever order they were sent");

        // Drops the records of kind 0, including the one from placing the unit, and opens the log
        // again for the next round.
        resetGamePlay();
        send(sender, Command.Type.commandDefenceRound, [3]);
        CommandManager.Instance.close();
        string log = UIDataManager.Instance.battleLog;
        Assert.That(log, Is.EqualTo("-2,1234,3,40&crc:-1,1234,3,33&1:0,1234,3,33&3:"),
            "the next round of a defence keeps the set-up commands");

        int hp = unit.Get<StageUnitStatus>()!.curHp;
        // Sent after the log was closed, so it must be neither recorded nor applied.
        send(unit, Command.Type.commandUpdateStat, [(int)UnitStat.KILL_COUNT, 1]);
        close();
        Assert.That((UIDataManager.Instance.battleLog, unit.Get<StageUnitStatus>()!.dmgStat.killCount),
            Is.EqualTo((log, 0)));
    }

    [Test]
    public void Replayed_log_applies_each_command_at_its_time()
    {
        var unit = Place(1, isBlue: true, 5, 7);
        var stat = unit.Get<StageUnitStatus>()!.dmgStat;
        // Stat 11 is the kill count. The two records at 13 seconds add 1 and 2, the one at 14
        // names a target that doesn't exist, and the one at 15 adds 4, so the count goes from 3 to
        // 7. The incomplete tail must do no harm.
        UIDataManager.Instance.battleLog = "0,1300,0,6&11,1:0,1300,0,6&11,2:0,1400,9,6&11,8:0,1500,0,6&11,4:rest";
        CommandManager.Instance.setCommandType(CommandManager.Mode.REPLAY);
        CommandManager.Instance.startBattleLog();
        // A replay takes its commands from the log alone, so these 100 kills must not show up.
        send(unit, Command.Type.commandUpdateStat, [11, 100]);

        var kills = new List<(int, int)>();
        // Notes each change of the count with its rounded second, and gives up at 20 seconds so
        // that a lost command can't hang the test.
        for (int last = 0; kills.Count < 2 && Field.gameTimeManager.GetTime() < 20; last = stat.killCount)
        {
            Loop.Advance(FrameTime);
            if (stat.killCount != last) kills.Add((stat.killCount, (int)MathF.Round(Field.gameTimeManager.GetTime())));
        }
        Assert.That(kills, Is.EqualTo(new[] { (3, 13), (7, 15) }));
    }

    [Test]
    public void Unit_that_starts_to_fight_already_has_its_recorded_passive_buffs()
    {
        SceneObject[] units = [Place(1, isBlue: true, 5, 7), Place(2, isBlue: true, 5, 10)];
        int row = BuffScript.GET_LIST().First(buff => buff.Kind == Unit.BUFF_KIND.BUFF_RATE_ATK).ID;
        // The last number of each gift identifies it. With the clock at 1234, gifts 1 and 2 are
        // due at once or nearly so, 3 comes from unit 1, 4 goes to unit 1, 5 isn't marked as
        // first, 6 lies just under three seconds ahead and 7 just over.
        UIDataManager.Instance.battleLog = string.Concat(
            Gift(1234, to: 0, from: "0", 1, isFirst: false), Gift(1235, to: 0, from: "0", 2),
            Gift(1400, to: 0, from: "1", 3), Gift(1400, to: 1, from: "0", 4), "0,1450,0,6&11,1:",
            Gift(1500, to: 0, from: "0", 5, isFirst: false), Gift(1530, to: 0, from: "0", 6),
            Gift(1540, to: 0, from: "0", 7));
        CommandManager.Instance.setCommandType(CommandManager.Mode.REPLAY);
        CommandManager.Instance.startBattleLog();
        Assert.That(Given(), Is.EqualTo(("", "")));
        // Starting to fight brings forward the first gifts of the next three seconds, here 2 and
        // 6, along with gift 1, which is already due.
        units[0].Get<StageAIHandler>()!.startAI();
        Assert.That(Given(), Is.EqualTo(("1 2 6", "")),
            "gifts from and to a unit that doesn't fight yet, later gifts, and those of the far future must wait");
        // Now that both units fight, the gifts between them, 3 and 4, are handed over too.
        units[1].Get<StageAIHandler>()!.startAI();
        Assert.That(Given(), Is.EqualTo(("1 2 3 6", "4")));
        Assert.That(units[0].Get<StageUnitStatus>()!.dmgStat.killCount, Is.Zero, "other commands keep their time");
        // The clock passes 1540, so 5 and 7 arrive at their own times, while those given early
        // must not be repeated.
        Seconds(4);
        Assert.That(Given(), Is.EqualTo(("1 2 3 5 6 7", "4")), "none is given twice");

        string Gift(int time, int to, string from, int number, bool isFirst = true) =>
            $"0,{time},{to},{(int)Command.Type.commandAddPassiveBuff}&{from},{row},{isFirst},{(int)IBuff.BUFF_ADD_TYPE.PASSIVE},{number},0:";

        (string, string) Given() => (Of(units[0]), Of(units[1]));
        // Sorting makes the text show which gifts a unit has, regardless of the order in which
        // they came.
        static string Of(SceneObject unit) =>
            string.Join(' ', unit.Get<StageBuffHandler>()!.getPassiveBuffs().Select(buff => buff.AddIndex).Order());
    }

    [Test]
    public void Received_commands_that_set_up_the_battle_are_applied_first()
    {
        var stat = Place(1, isBlue: true, 5, 7).Get<StageUnitStatus>()!.dmgStat;
        var queue = new CommandNetworkManager(CommandNetworkManager.MODE.CLIENT);
        // The packets arrive in the wrong order on purpose, with two game commands ahead of the
        // set-up.
        foreach (string text in (string[])["0,1,0,6&11,1:", "0,3,0,6&11,10:", "-1,0,3,33&1:", "-2,0,3,40&crc:",
            "-1,0,3,33&2:"])
            queue.addPacket(text);
        queue.updateCommand(KIND.GAME_PLAY);
        Assert.That(stat.killCount, Is.Zero, "the set-up comes first");
        queue.updateCommand(KIND.HERO_INFO);
        queue.updateCommand(KIND.START_DIRECTION);
        // Plays up to time 2, which covers the record at 1 but not the one at 3. The call after it
        // brings the total to 1 + 10.
        queue.updateCommand(2);
        Assert.That(stat.killCount, Is.EqualTo(1));
        queue.updateCommand(3);
        Assert.That(stat.killCount, Is.EqualTo(11));
    }

    [Test]
    public void Client_accepts_commands_only_from_the_host()
    {
        var bus = CommandManager.Instance;
        bus.setCommandType(CommandManager.Mode.CLIENT);
        bus.HostName = "Ada";
        // Eve isn't the host, so her packet is dropped.
        bus.addPacket("0,0,3,6&11,1:", "Eve");
        // This one comes from the host, yet it must not count as a log entry either.
        bus.addPacket("0,0,pc,16:", "Ada");
        Assert.That(bus.isLog(), Is.False);
        // The text after the angle bracket must not keep the command in front of it from being
        // accepted.
        bus.addPacket("0,0,3,6&11,1:>more", "Ada");
        Assert.That(bus.isLog());
    }

    [Test]
    public void Host_sends_the_commands_that_it_applies_and_another_takes_over_after_the_last_one()
    {
        var unit = Place(1, isBlue: true, 5, 7);
        var stat = unit.Get<StageUnitStatus>()!.dmgStat;
        var bus = CommandManager.Instance;
        var events = new List<string>();
        // Collects the text of each command that is sent as host, so the test can tell sending
        // from applying.
        bus.RecordHosted = events.Add;
        bus.setCommandType(CommandManager.Mode.HOST);
        Kill(1);
        bus.setCommandType(CommandManager.Mode.PLAYCLIENT);
        Kill(2);
        Assert.That((stat.killCount, bus.commandMode), Is.EqualTo((3, CommandManager.Mode.PLAYCLIENT)),
            "in this mode commands are still applied and sent");
        Assert.That(events, Is.EqualTo(new[] { "0,1234,0,6&11,1:", "0,1234,0,6&11,2:" }));

        bus.setCommandType(CommandManager.Mode.CLIENT);
        bus.HostName = "Ada";
        // The packet stays in the queue because the battle log hasn't been started, which puts
        // this client behind the host.
        bus.addPacket("0,1,0,6&11,10:", "Ada");
        Kill(50);
        // Taking over doesn't help yet, since the queued command has to be applied before any new
        // one.
        bus.changeModehost();
        Kill(50);
        Assert.That((stat.killCount, events.Count), Is.EqualTo((3, 2)),
            "neither a client nor a host who is behind applies commands");
        // Starting the logs lets the queue run, which adds the waiting 10. The new host then
        // applies and sends its own 100, giving 3 + 10 + 100 = 113 and a third event.
        bus.startLog();
        bus.startBattleLog();
        Seconds(0.1f);
        Kill(100);
        Assert.That((stat.killCount, events.Count), Is.EqualTo((113, 3)));

        void Kill(int count) => send(unit, Command.Type.commandUpdateStat, [(int)UnitStat.KILL_COUNT, count]);
    }
}
