/*
 * Sets up a battle of up to five heroes against one boss and repeats the chain attack until the
 * boss is dead. Open places the units, starts the fight and then pauses the AI, so the Show
 * coroutine sets the pace: knock the boss down, start the attack, wait for its end.
 */
namespace Fablemarch.Tools;

public sealed class ChainAttackExhibit : Exhibit
{
    public override string About =>
        "a chain attack of three heroes on a boss: lineup=1,3,7 target=ID rank=NUMBER film=yes";

    public override float Moment => 4;

    public override void Open(Loop loop, Settings settings)
    {
        SettingManager.Instance.settingData.chainSkill = settings.Text("film") == "no" ? 0 : 1;
        var battle = new TestBattle(loop);
        int rank = (int)settings.Number("rank", 40);
        int[] heroes = settings.Units("lineup", "1,3,7");
        // Fills five slots whatever the lineup's length: 1,3,7 puts heroes in slots 0 to 2 at 5, 7
        // and 9, while slots 3 and 4 are set to null.
        for (int i = 0; i < 5; i++)
        {
            var hero = i < heroes.Length ? battle.Place(heroes[i], isBlue: true, 8, 5 + 2 * i, rank) : null;
            battle.Field.battleManager!.SetHero(hero, hero.OrNull()?.Get<StageUnitStatus>()!.herodata, i);
        }
        var boss = battle.Place(settings.Unit("target", 2004), isBlue: false, 13, 7, rank);
        battle.Fight();
        StageAIHandler.pauseAllAI();
        // The camera ignores units that do nothing.
        BattleContext.Camera.AddSpecialCameraInPoints(boss.Transform.Position);
        battle.Field.Start(Show());

        IEnumerator<Wait> Show()
        {
            yield return Wait.Seconds(2.5f); // The camera first moves to the battle.
            while (boss != null && !boss.Get<StageUnitStatus>()!.isDie())
            {
                yield return Wait.Seconds(0.5f);
                boss.Get<StageAnimationHandler>()!.SendKnockDown(new Vector3(10, 0, 7), 1);
                yield return Wait.Seconds(0.8f);
                var director = battle.Field.chainAttackManager;
                director.PlayChainAttackForTest();
                // Without this wait the next round would knock the boss down and start another
                // attack during the current one.
                yield return Wait.Until(() => !director.isPlayingChainAttack);
            }
        }
    }
}
