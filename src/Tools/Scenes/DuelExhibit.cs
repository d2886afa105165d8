/*
 * Lets two units fight on a test field and reports who is left standing. Open replaces the stage's
 * controller with DuelExhibitController, places and starts the units, and then calls Watch. From
 * then on the controller checks both units in each frame and ends the exhibit once one has fallen
 * or the time is up.
 */
namespace Fablemarch.Tools;

public sealed class DuelExhibit : Exhibit
{
    /// <summary>Seconds after which a duel ends without a winner.</summary>
    const float TimeLimit = 300;

    public override string About => "a fight between any two units: left=ID, right=ID, rank=NUMBER";

    public override float Moment => 4;

    /// <summary>
    /// Five seconds more than the duel's own limit, so that the duel can still report its draw
    /// before the exhibit is cut off.
    /// </summary>
    public override float? Longest => TimeLimit + 5;

    public override void Open(Loop loop, Settings settings)
    {
        var battle = new TestBattle(loop, static root => root.Add<DuelExhibitController>());
        battle.Field.battleManager!.Object.Get<Canvas>()!.Enabled = false;
        int rank = (int)settings.Number("rank", 1);
        var left = battle.Place(settings.Unit("left", 3), isBlue: true, 7, 7, rank);
        var right = battle.Place(settings.Unit("right", 1), isBlue: false, 17, 7, rank);
        battle.Fight();
        ((DuelExhibitController)battle.Controller).Watch(this, left, right);
    }

    /// <summary>
    /// Battle controller that ends the duel when a unit has fallen. It replaces the rules of a stage.
    /// </summary>
    sealed class DuelExhibitController : StagePlayController
    {
        /// <summary>
        /// The check to run per frame. It is null before Watch and after the end, when OnFrame does
        /// nothing.
        /// </summary>
        Action? look;

        /// <summary>
        /// Left empty so that the stage's rules can't end the battle; the check in Watch decides
        /// instead.
        /// </summary>
        public override void CheckGameEnd(bool immediatelyDefeat, bool isBlue) { }

        public void Watch(DuelExhibit duel, SceneObject left, SceneObject right)
        {
            // Names are read at the start, because a unit may be gone when the result is written;
            // IsUp counts a null unit as fallen.
            string leftName = NameOf(left);
            string rightName = NameOf(right);
            double begun = Clock.Now;
            look = () =>
            {
                bool isLeftUp = IsUp(left);
                bool isRightUp = IsUp(right);
                double passed = Clock.Now - begun;
                // Past 300 s this lets two standing units through, which gives the "both stand"
                // text. Two that fall in the same frame give "both fall".
                if (isLeftUp && isRightUp && passed < TimeLimit) return;
                string who = (isLeftUp, isRightUp) switch
                {
                    (true, true) => $"{leftName} and {rightName} both stand",
                    (true, false) => $"{leftName} beats {rightName}",
                    (false, true) => $"{rightName} beats {leftName}",
                    _ => $"{leftName} and {rightName} both fall",
                };
                duel.End($"{who} after {passed:0} s");
                // Clears the check so that End is called once, not again in the next frame.
                look = null;
            };
        }

        protected override void OnFrame() => look?.Invoke();

        /// <summary>Whether a unit still fights. A fallen unit that will be revived still counts.</summary>
        static bool IsUp(SceneObject unit) => unit != null && !unit.Get<StageUnitStatus>()!.isEnd();

        static string NameOf(SceneObject unit) => unit.Get<StageUnitStatus>()!.getUnit().name;
    }
}
