/*
 * Places five heroes and one boss in a test battle, starts the fight and soon lowers the boss's
 * health, so that his low-health skill can be watched without a long fight.
 */
namespace Fablemarch.Tools;

public sealed class LowHealthSkillExhibit : Exhibit
{
    const int OldMotherOvenId = 1004; // Unit ID of the boss that is shown if no other is chosen.

    public override string About =>
        "the skill that a boss uses at low health: boss=ID, rank=NUMBER, left=0.31 (part of his health)";

    public override float Moment => 3;

    public override void Open(Loop loop, Settings settings)
    {
        var battle = new TestBattle(loop);
        battle.Field.battleManager!.Object.Get<Canvas>()!.Enabled = false;
        battle.Field.BattleUICanvas.Enabled = true;
        int rank = (int)settings.Number("rank", 5);
        float left = settings.Number("left", 0.31f);
        (int Hero, float X, float Z)[] lineup = [(3, 11, 5), (2, 11, 8), (58, 8, 4), (53, 8, 7), (42, 7, 10)];
        // Heroes and boss share one rank, so the rank setting strengthens both sides.
        foreach (var (hero, x, z) in lineup) battle.Place(hero, isBlue: true, x, z, rank);
        var boss = battle.Place(settings.Unit("boss", OldMotherOvenId), isBlue: false, 15, 7, rank)
            .Get<StageUnitStatus>()!;
        battle.Fight();
        boss.After(0.3f, () =>
        {
            // The cast drops fractions: a base of 10,000 and left=0.31 give 3,100 health.
            boss.SetHP((int)(boss.GetBaseHP() * left));
            // Otherwise he would begin with his other skills.
            boss.Object.Get<StageAnimationHandler>()!.playCountReset();
        });
    }
}
