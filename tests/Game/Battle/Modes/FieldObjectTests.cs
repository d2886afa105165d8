/*
 * Opens world battles and sends heroes to objects on the field, through the Send flag, the hero
 * slots or a touch on the object itself. Tap and Touch do the player's part, Play advances one
 * frame under a time limit, and Things gives access to the objects and their helpers. The tests
 * follow the panel from opening to closing: when a hero is sent, the section changes, a chain
 * attack begins or the battle is decided. Tests that need a quick end strike the enemies down with
 * damage commands.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Objects on the field to which the player can send heroes.</summary>
public sealed class FieldObjectTests : GameBed
{
    static InteractionManager Things => BattleContext.Field.interactionManager!;

    bool HasFlag => Ui.Reaches("Send");

    [Test]
    public void Flag_and_hero_slot_send_a_hero_for_the_pie_that_heals_everybody()
    {
        WorldBattleTests.Open(Loop, "1-2", "5");
        while (!HasFlag) Play(within: 60);
        Assert.That((BattleContext.Controller!.wave, InteractionManager.IsHere(Things.GetInteractionHandler(2)!)),
            Is.EqualTo((2, true)), "the object appears in its own section");
        Tap("Send");
        Assert.That(Things.IsInteractionMode());
        Tap("BattleSlot3");
        var pie = Things.GetInteractionHandler(2)!;
        var fetcher = BattleContext.Heroes.heros[3]!.Get<StageAIHandler>()!;
        Assert.That(pie.GetAttackers(), Is.EqualTo(new[] { fetcher }));
        Seconds(1);
        Tap("BattleSlot2");
        Assert.That(pie.GetAttackers(), Has.Count.EqualTo(2), "one opening is enough for several heroes");
        Tap("BattleSlot2");
        Assert.That(pie.GetAttackers(), Is.EqualTo(new[] { fetcher }), "a second touch takes the hero off again");
        Seconds(3);
        Assert.That(Things.IsInteractionMode(), Is.False, "there is nothing else to choose");
        List<int> blessings = [];
        // Hero 4 is never sent, so a buff on him shows that the pie reaches heroes who didn't
        // fetch it. The handler is attached before the pie falls, or the event would be missed.
        BattleContext.Heroes.heros[4]!.Get<StageBuffHandler>()!.onAddBuffEvent += buff => blessings.Add(buff.Script.ID);
        while (!pie.IsDie()) Play(within: 100);
        Seconds(0.2f);
        Assert.That(blessings, Does.Contain(7200));
        Assert.That((fetcher.isInteractionMode, HasFlag), Is.EqualTo((false, false)));
    }

    [Test]
    public void Hero_at_an_object_joins_the_others_when_they_move_on()
    {
        WorldBattleTests.Open(Loop, "12-1", "1", "rank=41", "tech=30", "gear=4");
        while (!HasFlag) Play(within: 90);
        Tap("Send");
        Tap("BattleSlot2");
        var mind = BattleContext.Heroes.heros[2]!.Get<StageAIHandler>()!;
        Assert.That(mind.isInteractionMode);
        int wave = BattleContext.Controller!.wave;
        // Strikes the foes in each frame, because new ones may appear until the section changes.
        while (BattleContext.Controller.wave == wave)
        {
            List<SceneObject> foes = [];
            BattleContext.Units.GetRedTeamTarget(null, true, true, foes);
            foreach (var foe in foes)
                Command.send(foe, Command.Type.commandDoDamageEvent, new DamageCommand("null", 1_000_000));
            Play(within: 150);
        }
        Assert.That((mind.isInteractionMode, HasFlag, Things.IsInteractionMode()), Is.EqualTo((false, false, false)));
    }

    [Test]
    public void Chain_attack_prompt_closes_the_panel_over_its_button()
    {
        WorldBattleTests.Open(Loop, "1-3", "5", "rank=12");
        while (!HasFlag) Play(within: 90);
        var boss = BattleContext.Units.boss!;
        while (!boss.Get<StageAIHandler>()!.isAIStart) Play(within: 100);
        Seconds(4);
        Tap("Send");
        // Takes 80 % of the boss's current health, for example 800 of 1000, which is meant to call
        // the chain attack without killing the boss.
        Command.send(boss, Command.Type.commandDoDamageEvent,
            new DamageCommand("null", (int)(boss.Get<StageUnitStatus>()!.GetCurrentHP() * 0.8f)));
        while (!BattleContext.Field.chainAttackManager.isPlayingChainAttack) Play(within: 150);
        // Without this check, a panel that had closed earlier for another reason would pass the
        // test.
        Assert.That(Things.IsInteractionMode(), "the panel is still open");
        Seconds(1);
        Assert.That(Things.IsInteractionMode(), Is.False);
        Seconds(15);
        Assert.That(BattleContext.Display!.RaisedChainButton != null, "the chain attack waits for the player");
    }

    [Test]
    public void Panel_closes_when_the_battle_is_decided()
    {
        WorldBattleTests.Open(Loop, "2-1", "1", "rank=12");
        while (!HasFlag) Play(within: 90);
        Tap("Send");
        while (!BattleContext.IsOver)
        {
            List<SceneObject> foes = [];
            BattleContext.Units.GetRedTeamTarget(null, true, true, foes);
            foreach (var foe in foes)
                Command.send(foe, Command.Type.commandDoDamageEvent, new DamageCommand("null", 1_000_000));
            Play(within: 150);
        }
        Seconds(1);
        Assert.That(Things.IsInteractionMode(), Is.False);
    }

    [Test]
    public void Several_heroes_can_be_sent_to_objects_during_a_pause()
    {
        WorldBattleTests.Open(Loop, "2-1", "5", "rank=5");
        while (!HasFlag) Play(within: 90);
        Seconds(1);
        Tap("Pause");
        Seconds(1);
        Touch(2);
        Tap("BattleSlot0");
        Touch(3);
        Tap("BattleSlot1");
        Tap("BattleSlot2");
        // The scale 0 means that the pause holds. Hero 0 went to object 2, heroes 1 and 2 to
        // object 3, the second of them without another touch on the object.
        Assert.That((Loop.Clock.Scale, Helpers(2), Helpers(3)), Is.EqualTo((0, 1, 2)));
        Assert.That(Windows(), Is.EqualTo("BottomLeft BottomRight*"), "the object that was touched last is selected");
        Ui.Click("Objects/BottomLeft/Glass");
        Assert.That(Windows(), Is.EqualTo("BottomLeft* BottomRight"));
        // The index -1 names no object, so the panel has to choose: object 3 with two heroes goes
        // before object 2 with one.
        Loop.Scenes.Get<InteractionUIManager>()!.OpenUI(-1);
        Assert.That(Windows(), Is.EqualTo("BottomLeft BottomRight*"), "two heroes work there");
        Things.GetInteractionHandler(3)!.CheckDie(null, 100_000);
        Seconds(0.5f);
        Touch(2);
        Tap("BattleSlot3");
        Seconds(0.5f);
        Tap("BattleSlot4");
        // Hero 0 from before and now heroes 3 and 4 make three.
        Assert.That(Helpers(2), Is.EqualTo(3), "the last hero can be sent, too");
        Tap("Pause");
        Seconds(3);
        Assert.That((Things.IsInteractionMode(), Loop.Clock.Scale), Is.EqualTo((false, 1)));

        // Lists the places whose window is active and marks the selected one with a star; hidden
        // windows are left out.
        string Windows() =>
            string.Join(' ', from place in (string[])["TopLeft", "TopRight", "BottomLeft", "BottomRight"]
                let window = Loop.Scenes.Get<InteractionUIManager>()!.Object.Part($"Objects/{place}")
                    where window.Active
                select place + (window.Part("selectedImage").Active ? "*" : ""));

        static int Helpers(int place) => Things.GetInteractionHandler(place)!.GetAttackers().Count;
    }

    /// <summary>With the second seed, the objects have their buffs the other way round.</summary>
    [Test]
    public void Object_that_heals_is_always_the_first_choice([Values("5", "9f3c27d41be8a056")] string seed)
    {
        WorldBattleTests.Open(Loop, "2-1", seed, "rank=5");
        while (!HasFlag) Play(within: 90);
        Tap("Send");
        var panel = Loop.Scenes.Get<InteractionUIManager>()!;
        // Reads the effects in the order of the buttons from left to right, not of the place
        // numbers. Effect 0 must come first and be selected, whichever object carries it under the
        // given seed.
        int[] buffs = [.. from place in (int[])[2, 3] orderby panel.ButtonOf(place).Rect.ScreenBox().Left
            select Things.GetInteractionHandler(place)!.Effect];
        Assert.That((buffs, Things.GetInteractionHandler(panel.selectedIndex)!.Effect),
            Is.EqualTo((new[] { 0, 1 }, 0)));
    }

    void Touch(int place)
    {
        // Aims one unit above the object's position and converts that point to the screen. The
        // frame between Down and Up lets the game see the press before the release.
        Ui.Pointer.Down(Ui.FromWorld(Things.GetInteractionHandler(place)!.Transform.Position + Vector3.UnitY)!.Value);
        Loop.Advance(FrameTime);
        Ui.Pointer.Up(Ui.Pointer.At);
        Seconds(0.3f);
    }

    void Tap(string name)
    {
        // Gives the button up to 30 frames to become reachable, as panels take a while to open.
        // The frame after the click lets it take effect before the caller checks anything.
        for (int i = 0; i < 30 && !Ui.Reaches(name); i++) Loop.Advance(FrameTime);
        Ui.Click(name);
        Loop.Advance(FrameTime);
    }

    void Play(float within)
    {
        // Keeps the open while loops of the tests from running forever. The limit is a reading of
        // the game clock, not a duration from the start of the loop, so later waits in a test need
        // higher values.
        Assert.That(Loop.Clock.Now, Is.LessThan(within), "the flag hasn't appeared");
        Loop.Advance(FrameTime);
    }
}
