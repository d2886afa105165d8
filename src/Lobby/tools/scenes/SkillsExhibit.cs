/*
 * Lets one unit go through its skills on a row of five targets, over and over. Open places them
 * all, starts the fight, pauses the AI of the units it gets back from the controller, and leaves
 * the rest to Trainer. There Play calls Use for one slot after the other and waits until each
 * skill is over.
 */
namespace Fablemarch.Lobby;

public sealed class SkillsExhibit : Exhibit
{
    public override string About => "each skill of a unit on a row of targets: unit=ID, target=ID, rank=NUMBER";

    public override float Moment => 5;

    public override void Open(Loop loop, Settings settings)
    {
        var arena = new Arena(loop);
        arena.Field.battleManager.Object.Get<Canvas>()!.Enabled = false;
        var doer = arena.Place((int)settings.Number("unit", 1), isBlue: true, 9.5f, 7, (int)settings.Number("rank", 30));
        // The row bends away towards its ends: the target at z 7 stands at x 12, the one at 3.5
        // stands at 13.05.
        foreach (float z in (ReadOnlySpan<float>)[3.5f, 5.5f, 7, 8.5f, 10.5f]) arena.Place((int)settings.Number("target", 2001), isBlue: false, 12 + MathF.Abs(z - 7) * 0.3f, z, rank: 30);
        arena.Fight();
        foreach (var unit in arena.Field.unitController.getAll(true, [])) unit.Get<StageAIHandler>()!.isPause = true;
        arena.Controller.Object.Add<Trainer>().Train(doer, arena.Field.unitController, (int)settings.Number("skill", 3));
    }

    /// <summary>Lets the unit use its skills one after the other, and its targets recover.</summary>
    public sealed class Trainer : Component
    {
        /// <summary>
        /// Slots 0 to 2 are the normal skills, below Fixed; the two above them are active skills,
        /// told apart by the flag slot == Fixed.
        /// </summary>
        const int Fixed = 3, Chosen = 4;

        public void Train(SceneObject doer, StageUnitController units, int first) => Start(Play(doer, units, first));

        /// <summary>Answers whether the unit has that skill and began it.</summary>
        /// <param name="target">Whom it aims at; by itself it chooses.</param>
        public static bool Use(SceneObject doer, int slot, SceneObject? target = null)
        {
            var (hand, mind) = (doer.Get<StageAnimationHandler>()!, doer.Get<StageAIHandler>()!);
            // The aim is settled before the checks below, so it changes even when the answer is
            // false.
            if (target == null) mind.retargeting();
            else mind.setTarget(target);
            if (slot < Fixed && !hand.enableNormalSkills.Contains(slot)) return false;
            if (slot >= Fixed && hand.GetSkillAnimation(slot == Fixed) == null) return false;
            if (slot >= Fixed) hand.playActiveSKill(slot == Fixed);
            else mind.commonAttack(slot);
            // Asks the hand after the call, so a skill that exists but did not begin also answers
            // false.
            return hand.CheckPlayingSkill();
        }

        static IEnumerator<Wait> Play(SceneObject doer, StageUnitController units, int first)
        {
            var place = doer.Transform.Position;
            // Starting from 3, the slots run 3, 4, 0, 1, 2 and round again, until the doer is
            // gone.
            for (int slot = first; doer != null; slot = (slot + 1) % (Chosen + 1))
            {
                foreach (var unit in units.getAll(true, [])) unit.Get<StageUnitStatus>()!.setCurHp();
                yield return Wait.Seconds(0.7f);
                // A slot without a skill is passed over. The wait above comes before this, so the
                // loop gives up its turn even when no slot can be used.
                if (!Use(doer, slot)) continue;
                while (doer != null && doer.Get<StageAnimationHandler>()!.CheckPlayingSkill()) yield return Wait.Frame;
                // A skill may have moved the doer, so he is put back for the next one, unless he
                // was destroyed meanwhile.
                if (doer != null) doer.Transform.Position = place;
            }
        }
    }
}
