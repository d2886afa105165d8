/*
 * Opens a room for trying out one hero. Open makes an arena with a Rehearsing part, switches off
 * the battle's own canvas and starts the fight before it hands the arena to the room; the taps
 * come last, when the room is open.
 */
namespace Fablemarch.Lobby;

public sealed class ShowroomExhibit : Exhibit
{
    const int Siegfried = 2;

    public override string About => "try out a hero: every clip, skill, buff and weapon of unit=58, tap=skill3,Tabs/Weapons";

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        var arena = new Arena(loop, static root => root.Add<Rehearsing>(), scene: "showroom");
        arena.Field.battleManager.Object.Get<Canvas>()!.Enabled = false;
        arena.Fight();
        var room = Resources.Load<SceneObject>("tools/showroom")!.Copy().Get<SceneShowRoom>()!;
        room.Open(arena, (int)settings.Number("unit", Siegfried));
        Workshop.Of(loop).Welcome();
        Taps.Follow(loop, settings, pause: 0.3f);
    }
}
