/*
 * Shows one buff of each kind on a hero, chosen from a list on a selection screen. Open places the
 * hero and the monster that gives the buffs, aims the camera and builds the list. Each choice goes
 * to BuffCountdown.Show, which replaces the previous buff and sets the icon, while OnFrame keeps
 * the remaining time up to date.
 */
namespace Fablemarch.Tools;

public sealed class BuffsExhibit : Exhibit
{
    const int JoanId = 3; // Unit ID of the hero who gets the buffs.
    const int WolfId = 1001; // Unit ID of the monster that gives the buffs.

    public override string About => "all buffs on a hero: effect, description and duration";

    public override float Moment => 1;

    public override void Open(Loop loop, Settings settings)
    {
        var battle = new TestBattle(loop);
        battle.Field.battleManager!.Object.Get<Canvas>()!.Enabled = false;
        SceneObject hero = battle.Place(JoanId, isBlue: true, 12, 4),
            giver = battle.Place(WolfId, isBlue: false, 15, 5);
        battle.Field.BattleUICanvas.Enabled = true;
        hero.Transform.Euler = new(0, 150, 0);
        var camera = loop.View.Main!;
        camera.Transform.Position = new(11.6f, 2.4f, -2.6f);
        camera.LookAt(new(11.6f, 1.3f, 4));

        var kinds = BuffScript.GET_LIST().GroupBy(buff => buff.Kind).OrderBy(rows => rows.Key);
        // Keeps one row per kind. True sorts before false in descending order, so a row whose
        // Effect1 isn't "0" wins; among equals the sort is stable and the first in the list stays.
        BuffScript[] buffs = [.. kinds.Select(rows => rows.OrderByDescending(row => row.Effect1 != "0").First())];
        var wanted = (Unit.BUFF_KIND)(int)settings.Number("kind", (int)Unit.BUFF_KIND.BUFF_STUN);
        // FindIndex gives -1 for a kind without a row, and Max turns that into the first entry.
        int first = Math.Max(0, Array.FindIndex(buffs, buff => buff.Kind == wanted));
        var display = loop.Assets.Load<SceneObject>("templates/battle/buffs/desc")!.Copy();
        var countdown = display.Add<BuffCountdown>();
        var screen = SelectionScreen.Open(loop, "Buffs", before: true);
        void Show(int chosen) => countdown.Show(hero.Get<StageBuffHandler>()!, buffs[chosen], giver);
        screen.ShowLeft(
            [.. buffs.Select(buff => (BuffString.GET(buff.Kind)?.parameter ?? $"{buff.Kind}", buff.BuffToString()))],
            Show, first);
        countdown.After(0.1f, () => Show(first)); // The hero looks round first.
    }

    /// <summary>Countdown for the most recently chosen buff.</summary>
    sealed class BuffCountdown : Component
    {
        IBuff? buff;
        int id;

        public void Show(StageBuffHandler buffs, BuffScript script, SceneObject giver)
        {
            // The buff may have left the list since it was chosen, so it is removed only if it is
            // still there.
            if (buff != null && buffs.buffList.Contains(buff)) buffs.removeActiveBuff(buff);
            id = script.ID;
            // Sent directly, so that no unit can resist it.
            Command.send(buffs.Object, Command.Type.commandAddActiveBuff,
                new AddActiveBuffCommand(giver.Get<CommandName>()!.id, id, IsLoop: false, IsForAllParts: false,
                    IsInteraction: false));
            // Looked up by its script after the command; it is null if no such buff is in the
            // list, and the timer then shows 0.
            buff = buffs.buffList.Find(one => one.Script == script);
            Object.GetBelow<DescBuffIconHandler>()!.setBuff(id, !script.IsDebuff());
        }

        protected override void OnFrame() =>
            Object.GetBelow<DescBuffTimerHandler>()!.setTimer(
                buff?.Script.ID == id && buff.Target != null ? buff.GetRemainTime() : 0);
    }
}
