/*
 * Lets two units fight in an arena and ends with a sentence about the outcome. Open places both,
 * starts the fight and hands them to a Referee on the controller's object, which looks every frame
 * until at least one is down.
 */
namespace Fablemarch.Game;

public sealed class DuelExhibit : Exhibit
{
    public override string About => "any two units fight until one falls: left=ID, right=ID, rank=NUMBER";

    public override float Moment => 4;

    public override float? Longest => 300;

    public override void Open(Loop loop, Settings settings)
    {
        var arena = new Arena(loop);
        arena.Field.battleManager.Object.Get<Canvas>()!.Enabled = false;
        int rank = (int)settings.Number("rank", 1);
        var left = arena.Place((int)settings.Number("left", 3), isBlue: true, 7, 7, rank);
        var right = arena.Place((int)settings.Number("right", 1), isBlue: false, 17, 7, rank);
        arena.Fight();
        arena.Controller.Object.Add<Referee>().Watch(this, left, right);
    }

    /// <summary>Tells who is left.</summary>
    sealed class Referee : Component
    {
        /// <summary>
        /// Null before Watch and after the verdict, when OnFrame has nothing to do.
        /// </summary>
        Action? look;

        /// <summary>
        /// Names are read at the start, because a unit may be gone when the result is told.
        /// </summary>
        public void Watch(DuelExhibit duel, SceneObject left, SceneObject right)
        {
            (string leftName, string rightName, double begun) = (NameOf(left), NameOf(right), Clock.Now);
            look = () =>
            {
                // Both are checked in the same frame, so two that fall together are reported as a
                // draw.
                bool isLeftUp = IsUp(left), isRightUp = IsUp(right);
                if (isLeftUp && isRightUp) return;
                string who = isLeftUp ? $"{leftName} beats {rightName}" : isRightUp ? $"{rightName} beats {leftName}" : $"{leftName} and {rightName} both fall";
                duel.End($"{who} after {Clock.Now - begun:0} s");
                // Without this, End would be called again on every later frame.
                look = null;
            };
        }

        protected override void OnFrame() => look?.Invoke();

        /// <summary>
        /// A unit that no longer exists counts as fallen; this is tested first, because its status
        /// can't be read then.
        /// </summary>
        static bool IsUp(SceneObject unit) => unit != null && !unit.Get<StageUnitStatus>()!.isDie();

        static string NameOf(SceneObject unit) => unit.Get<StageUnitStatus>()!.getUnit().name;
    }
}
