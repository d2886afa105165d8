using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Lets everything happen to a hero twice. The second time must have the same effect, and leave the same state, as the
/// first time.
/// </summary>
[TestFixture(GameMaster.SceneType.STAGE)]
[TestFixture(GameMaster.SceneType.WARISLAND_DEFENCE)] // Here, dead heroes stay on the field.
public sealed class RepetitionTests(GameMaster.SceneType scene) : CombatBed
{
    /// <summary>
    /// Values that may differ: statistics, what came before, lists that are only used for a moment, and places of texts
    /// on the screen.
    /// </summary>
    static readonly string[] passing =
    [
        "dmgStat", "PreState", "PrevActorState", "NowState", "isFirstAttack", "isTargetChange", "routine", "Farthest",
        "IsCritical", "PendingDamage.share", "ChainAttackManager.risen",
        "nextTicked", "blessed", "enemies", "struck", "parts", "BattleTargetManager", "ReactionPose", "SoundHandler",
        "BattleLabelLayout",
        "BuffTextManager", "SkillMessage", "BreathEffect", "Points", "Skills.IsOn", "Skills.Target", "sliders",
        "CombatText", "PendingDamage.ofEnding", "visibleUnits",
        "ChainAttackResultUI.Cards",
    ];

    /// <summary>Beginnings of the names of buffs whose strength depends on time, hits or deaths.</summary>
    static readonly string[] counted = ["BUFF_INCREASE", "BUFF_GET_", "BUFF_DEATH_GET", "BUFF_KILL_GET",
        "BUFF_TEAM_DEATH_GET", "BUFF_HIT_DOWN"];

    protected override GameMaster.SceneType Scene => scene;

    BattleMenu Menu => Field.battleManager!.Object.FindInChildren<BattleMenu>()!;

    [Test]
    public void Second_time_has_the_same_effect_as_the_first_and_leaves_nothing_behind()
    {
        Loop.View.HasWindow = true;
        SettingManager.Instance.settingData.chainSkill = 0; // Plays chain attacks without their film.
        string[] failed = [.. Deeds().SelectMany(one =>
        {
            Reset();
            var before = Read();
            var first = Cycle(one.Act, one.Seconds);
            var second = Cycle(one.Act, one.Seconds);
            return ComponentState.Differences(first.During, second.During)
                .Select(line => $"{one.What}, during it: {line}")
                .Concat(ComponentState.Differences(before, first.After).Select(line => $"{one.What}, after it: {line}"))
                .Concat(
                    ComponentState.Differences(first.After, second.After)
                        .Select(line => $"{one.What}, after the second time: {line}"));
        })];
        Assert.That(string.Join('\n', failed.Where(line => !passing.Any(line.Contains))), Is.Empty);
    }

    (Dictionary<string, string> During, Dictionary<string, string> After) Cycle(Action act, float seconds)
    {
        Reset();
        act();
        Seconds(0.2f);
        var during = Read();
        Seconds(seconds);
        Reset(); // A hero who comes back fights again.
        while (AnimationHandler(Blue).CheckPlayingSkill() || AnimationHandler(Red).CheckPlayingSkill()) Seconds(1);
        Reset();
        return (during, Read());
    }

    /// <summary>Reads the state of both heroes, and of everything that manages the battle and shows it.</summary>
    Dictionary<string, string> Read()
    {
        var all = new List<Component>();
        foreach (var unit in (SceneObject[])[Blue, Red, Field.Object, Field.battleManager!.Object])
            unit.CollectBelow(all, hiddenToo: true);
        return ComponentState.Read(all);
    }

    void Reset()
    {
        Mathfx.setSeed("7");
        CommandDice.Begin(7);
        foreach (var (unit, x) in new[] { (Blue, 8f), (Red, 11f) })
        {
            unit.Transform.Position = new(x, 0, 7);
            unit.Transform.LocalEuler = new(0, unit == Blue ? 90 : 270, 0);
            Field.buffmanager.removeAllBuff(unit, false);
            unit.Get<StageUnitStatus>()!.setCurHp();
            AnimationHandler(unit).Gauges.Empty();
            unit.Get<StageAIHandler>()!.setTarget(unit == Blue ? Red : Blue);
            PauseAI(unit);
        }
        Seconds(0.5f); // The effects of buffs fade out.
    }

    IEnumerable<(string What, Action Act, float Seconds)> Deeds()
    {
        yield return ("nothing", () => { }, 1);
        yield return ("hit", () => Hit(Red, Blue, 10), 1);
        yield return ("knock-back", () => AnimationHandler(Red).SendKnockBack(Blue, 0), 1);
        yield return ("knock-down", () => KnockDown(Red, Blue, 2), 4);
        yield return ("push", () => AnimationHandler(Red).SendPush(Blue), 1);
        yield return ("charge", () => AnimationHandler(Blue).chargeAttack(-1), 2);
        yield return ("pull", () => AnimationHandler(Blue).pulling(Red), 2);
        yield return ("attack", () => AnimationHandler(Blue).playSKill0(Red), 3);
        yield return ("first skill", () => UseSkill(isFix: true), 6);
        yield return ("second skill", () => UseSkill(isFix: false), 6);
        yield return ("chain attack",
            () => Field.chainAttackManager.SendChainAttackCommand(Blue, null, null, Red, isForced: false), 6);
        foreach (var state in Enum.GetValues<ActorState>())
            // Units can't be set to these states directly: only buffs and deaths lead to them.
            if (state is not (ActorState.DEATH or ActorState.DEATH_DEALY or ActorState.REVIVAL or ActorState.FEARRUN))
                yield return ($"state {state}", () => AnimationHandler(Red).SetState(state, [0f, 0f, 0f, 0f]), 3);
        foreach (string button in (string[])["ClickPauseButton", "ClickCameraButton"])
            yield return (button, () => Press(button, () => Ui.Click(Menu, button)), 1);
        yield return ("settings", () => Press("ClickSetupButton", () => PopupManager.Instance.ClosePopup()), 1);
        yield return ("full gauges", () =>
        {
            AnimationHandler(Blue).Gauges.HoldFull();
            foreach (bool isFix in (bool[])[true, false]) Blue.Get<StageAIHandler>()!.setSkillEnd(isFix);
        }, 1);
        yield return ("revival", () =>
        {
            foreach (var kind in Enum.GetValues<Unit.BUFF_KIND>().Where(kind => counted.Any($"{kind}".StartsWith)))
                AddPassive(kind, 20, 1);
            AddPassive(BUFF_REVIVAL, 50, 5);
            Field.buffmanager.addPassiveOneTarget(Red, false, false);
            Seconds(3);
            Kill(Red, Blue);
        }, 9);
        yield return ("revival by a card", () =>
        {
            Kill(Blue, Red);
            Seconds(4);
            Blue.Active = true;
            Command.send(Blue, Command.Type.commandRevival, [0, false, 50f]);
        }, 9);
        foreach (var kind in Enum.GetValues<Unit.BUFF_KIND>())
            if (kind is not (NONE or BUFF_SUMMON))
                yield return ($"{kind}", () => Give(Red, Row(kind, 20, 1, 3), Blue), 3);
    }

    void AddPassive(Unit.BUFF_KIND kind, float value, float timer) =>
        Field.buffmanager.addPassiveBuff(Red, Row(kind, value, timer, value2: 1),
            HeroSkill.TARGET.SELF, IBuff.BUFF_ADD_TYPE.PASSIVE, (int)kind, 0, true, false);

    /// <summary>Presses a button of the battle's menu, and takes it back after a second.</summary>
    void Press(string button, Action end)
    {
        Ui.Click(Menu, button);
        Seconds(1);
        end();
    }

    void UseSkill(bool isFix)
    {
        AnimationHandler(Blue).playCountMax();
        AnimationHandler(Blue).Skills.Play(isFix);
    }
}
