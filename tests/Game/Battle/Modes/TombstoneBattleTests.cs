/*
 * Opens a tombstone battle, lets a hero attack the four portals one after the other and destroys
 * each with a single command. Handlers on one hero and one enemy collect the buffs that result,
 * which are compared after the last portal.
 */
namespace Fablemarch.Game.Tests;

public sealed class TombstoneBattleTests : GameBed
{
    [Test]
    public void Each_portal_gives_a_buff_the_last_weakens_the_enemies_and_all_heroes_are_released()
    {
        var settings = new Settings();
        settings.Add("mode=tombstone");
        new LeagueExhibit().Open(Loop, settings);
        // Gives up after 600 frames, so a battle that doesn't start can't block the run.
        for (int i = 0; i < 600
            && !(BattleContext.IsOpen && BattleContext.Controller is { isStart: true }); i++)
            Loop.Advance(FrameTime);
        Seconds(0.5f);
        SceneObject hero = BattleContext.Heroes.heros[0]!, foe = BattleContext.Targets.getNormalTarget(hero, 0)!;
        var mind = hero.Get<StageAIHandler>()!;
        List<int> blessings = [], curses = [];
        hero.Get<StageBuffHandler>()!.onAddBuffEvent += buff => blessings.Add(buff.Script.ID);
        foe.Get<StageBuffHandler>()!.onAddBuffEvent += buff => curses.Add(buff.Script.ID);
        foreach (int place in (ReadOnlySpan<int>)[0, 1, 2, 3])
        {
            var window = BattleContext.Field.interactionManager!.GetInteractionHandler(place)!;
            // The hero must be bound to the portal first; otherwise its release after the
            // destruction would prove nothing.
            window.AddInteractionAttackers(mind);
            Assert.That(mind.isInteractionMode);
            Command.send(window.Object, Command.Type.commandDoDamageEvent,
                new DamageCommand(hero.Get<CommandName>()!.id, 1_000_000));
            Seconds(0.1f);
            Assert.That((window.IsDie(), mind.isInteractionMode), Is.EqualTo((true, false)));
        }
        // A superset is enough, because the hero may receive other buffs during the fight.
        Assert.That(blessings, Is.SupersetOf(new[] { 7200, 7201, 7202, 7203 }));
        Assert.That(curses, Does.Contain(7204));
    }
}
