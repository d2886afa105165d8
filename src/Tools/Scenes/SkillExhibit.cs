namespace Fablemarch.Tools;

public sealed class SkillExhibit : Exhibit
{
    const int AnneBonnyId = 58; // Hero who is shown if no other unit is chosen.
    const int TinPrivateId = 2001; // Monster on which heroes use their skills.
    const float Pause = 0.1f; // Seconds from the start of the battle until the skill is ready.

    public override string About => "a unit that uses a skill at the start of a fight: unit=ID, skill=3, rank=NUMBER";

    public override float Moment => 2;

    public override void Open(Loop loop, Settings settings)
    {
        var battle = new TestBattle(loop);
        battle.Field.battleManager!.Object.Get<Canvas>()!.Enabled = false;
        int rank = (int)settings.Number("rank", 30);
        int skill = settings.Number("skill", SkillSlot.Fixed, SkillSlot.Fixed, SkillSlot.LastChoice);
        var user = new HeroData(settings.Unit("unit", AnneBonnyId), rank, 0);
        if (skill != SkillSlot.Fixed) user.AdditionalSkillIndex = skill - SkillSlot.FirstChoice;
        bool isHero = user.UNIT_SCRIPT.kind == Unit.KIND.HERO;
        (int Hero, float X, float Z)[] others = [(3, 13, 7), (2, 14, 5), (53, 15.5f, 8.5f), (42, 16.5f, 6.5f)];
        foreach (var (hero, x, z) in others)
            battle.Place(isHero ? TinPrivateId : hero, !isHero, isHero ? x : 24 - x, z, rank);
        var acts = battle.Place(user, isHero, isHero ? 11 : 13, 7).Get<StageAnimationHandler>()!;
        battle.Preload();
        battle.Fight();
        acts.After(Pause, () => acts.SetBattlePointMax(skill));
    }
}
