/*
 * Checks what commands do with their parameters when they are applied to a unit. The first test
 * sends malformed texts and then a correct one, comparing a snapshot of the red unit before and
 * after. The second records two overlapping blows and reads their critical flags back from the
 * log.
 */
namespace Fablemarch.Game.Tests;

public sealed class CommandPayloadTests : CombatBed
{
    /// <summary>
    /// The first text of each case is valid and the others are not. They have too few or too many
    /// fields, or a number out of range, such as a damage of 0, a coordinate of 1e30 or a skill
    /// value of 100 instead of 37.
    /// </summary>
    [TestCase(Command.Type.commandDoDamageEvent, "0,5,0,0,0,0,0", "0,5", "0,0,0,0,0,0,0", "0,5,0,0,0,0,0,0")]
    [TestCase(Command.Type.commandPlaySkill0, "9,0,7,0,37", "9,0,7,0", "1e30,0,7,0,37", "9,0,7,0,100")]
    [TestCase(Command.Type.commandPlaySkill3, "9,0,7,0", "9,0,7", "9,0,1e30,0")]
    [TestCase(Command.Type.commandMoveTarget, "1,9,0,7,8,0,7", "1,9,0,7", "1e9,9,0,7,8,0,7", "1,9,0,7,1e30,0,7")]
    [TestCase(Command.Type.commandPlayKnockDown, "null,9,0,7,8,0,7,1", "null,9,0,7,8,0,7", "null,9,0,7,8,0,7,-1")]
    [TestCase(Command.Type.commandPlayKnockBack, "null,9,0,7,8,0,7,1", "null,9,0,7", "null,9,0,7,8,0,7,1e30")]
    [TestCase(Command.Type.commandPlayPush, "1,0,0,1", "1,0,0", "5,0,0,1")]
    [TestCase(Command.Type.commandChargeAttack, "0.1,1,0,0,9,0,7,1,1,0", "0.1,1,0,0,9,0,7", "1e30,1,0,0,9,0,7,1,1,0")]
    [TestCase(Command.Type.commandAddActiveBuff, "null,7000,False,False,False", "null,7000", "null,999999,False,False,False")]
    [TestCase(Command.Type.commandRevival, "null,False,50", "null,False", "null,False,1e30")]
    [TestCase(Command.Type.commandSetLocalPosition, "9,0,7", "9,0", "9,0,1e30")]
    public void Command_with_invalid_parameters_changes_nothing(Command.Type type, string right, params string[] wrong)
    {
        string before = Seen();
        foreach (string text in wrong) Assert.Throws<FormatException>(() => Apply(text), text);
        Assert.That(Seen(), Is.EqualTo(before));
        // The valid command must change the snapshot. Otherwise the comparison above would pass
        // even if the snapshot missed what this command affects.
        Apply(right);
        Assert.That(Seen(), Is.Not.EqualTo(before));

        void Apply(string text) => CommandManager.Instance.doSend(Red, type, CommandParameters.Read(text.Split(',')));
        string Seen() =>
            $"{State(Red)} {HP(Red)} {Red.Transform.Position} {Red.Get<Agent>()!.Running} {AnimationHandler(Red).isPushing} {AnimationHandler(Red).isCharging} {Red.Get<StageBuffHandler>()!.buffList.Count}";
    }

    [Test]
    public void Delayed_damage_does_not_become_critical_through_another_hit()
    {
        // Rules out a critical hit by chance, so the flag can come just from the direct blow
        // below.
        Blue.Get<StageUnitStatus>()!.herodata.CriticalRate = 0;
        CommandManager.Instance.setCommandType(CommandManager.Mode.RECODING);
        // Scheduled first but lands second, after the direct critical blow, hence the expected
        // order of true and then false.
        AnimationHandler(Red).doTimeLimitDamage(Blue, 0.01f, 0.2f);
        AnimationHandler(Red).playDamageEvent(Blue, 1, isMelee: true, isCritical: true);
        Seconds(0.4f);
        // The log text is written on closing, so this has to come before it is read.
        Command.close();
        var blows = UIDataManager.Instance.battleLog.Split(':').Where(text => text != "")
            .Select(HelperCommand.buildCommandPacket)
            .Where(one => one.command == (int)Command.Type.commandDoDamageEvent)
            .Select(one => DamageCommand.Read(CommandParameters.Read(one.parameter)).IsCritical);
        Assert.That(blows, Is.EqualTo(new[] { true, false }));
    }
}
