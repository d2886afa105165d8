/*
 * Puts a chosen unit into an endless battle with its display switched off, and lets SceneShowRoom
 * control it. The battle runs before the room opens, and the scripted taps come last, when there
 * is a room to press buttons in.
 */
namespace Fablemarch.Tools;

public sealed class ShowroomExhibit : Exhibit
{
    const int SiegfriedId = 2; // Unit ID of the hero who is shown if no other is chosen.

    public override string About => "all clips, skills, buffs and weapons of a unit: unit=58, tap=skill3,Tabs/Weapons";

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        var battle = new TestBattle(loop, static root => root.Add<EndlessBattleController>(), scene: "showroom");
        battle.Field.battleManager!.Object.Get<Canvas>()!.Enabled = false;
        battle.Fight();
        var room = Resources.Load<SceneObject>("tools/showroom")!.Copy().Get<SceneShowRoom>()!;
        room.Open(battle, settings.Unit("unit", SiegfriedId));
        ScriptedTaps.Follow(loop, settings, pause: 0.3f);
    }
}
