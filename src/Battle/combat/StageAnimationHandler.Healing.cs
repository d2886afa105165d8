/*
 * Turns an amount of health into a heal or a blow. The rate methods cut percentages down to whole
 * numbers and end in playRegenHP, where the sign and the curse buff decide which it is.
 */
namespace Fablemarch.Game;

public partial class StageAnimationHandler
{
    /// <summary>Of all that it can have: less is seen on its bar.</summary>
    const float WorthTelling = 0.05f;

    readonly Steps<int> draining;

    /// <summary>Heals, or hurts whoever is cursed; below 0 it hurts.</summary>
    public void playRegenHP(int value)
    {
        if (value <= 0)
        {
            // Plain and without an attacker, so it sets off no after effects.
            sendCommandDoDamageEvent(Object, new(IdOf(Object, Nothing), -value, IsPlain: true));
        }
        else if (buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_CURSE_DAMAGE))
        {
            sendCommandDoDamageEvent(Object, new(IdOf(Object, Nothing), OnTheGround(value), IsPlain: true, IsDown: IsDown));
        }
        else
        {
            if (value >= status.GetBaseHP() * WorthTelling) ShowRegenFont(value);
            if (!status.isDie()) StageUnitStatus.Count(Object, StageUnitStatus.STAT.HEAL_POINT, value);
        }
    }

    /// <summary>
    /// The fraction is dropped: 1.5 percent of 250 is 3.75 and gives 3.
    /// </summary>
    public void playRegenHPRate(float percent) => playRegenHP((int)(status.GetBaseHP() * percent * 0.01f));

    public void playHPDrain(SceneObject attacker, float rate, int damage) => attacker.Get<StageAnimationHandler>()?.playRegenHP((int)(rate * 0.01f * damage));

    /// <summary>In three parts, one a second.</summary>
    public void playHPDamageDrain(float rate, int damage) => Start(draining.With((int)(rate * 0.01f * damage / 3)));

    IEnumerable<Wait> Drain(Given<int> part)
    {
        // Each part is rounded down by itself: a rate of 10 on 100 damage gives 3 three times, 9
        // in all, the first before any wait.
        for (int i = 0; i < 3; i++)
        {
            playRegenHP(part.Value);
            yield return Wait.Seconds(1);
        }
    }
}
