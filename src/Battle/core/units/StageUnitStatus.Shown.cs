/*
 * Passes the current hit points on to whatever displays or reacts to them: bars, the hero state,
 * condition buffs, the shader of a giant's parts and the boss's story event. The handlers read
 * curHp and GetBaseHP when called, so they need no arguments.
 */
namespace Fablemarch.Game;

// Who follows the hit points.
public sealed partial class StageUnitStatus
{
    static readonly Color Wounded = new(0xDD, 0x8C, 0x36), Hurt = new(0xFF, 0xCE, 0x63);

    public void SetHeroStateManager(HeroStateManager manager)
    {
        heroStateManager = manager;
        UpdateCurrentHPEvent += UpdateHeroState;
    }

    /// <summary>Colours a bar by how much is left; the fallen lose theirs.</summary>
    public void UpdateUIHPColor(Image image)
    {
        float share = (float)curHp / GetBaseHP();
        image.Grey = share <= 0;
        if (image.Object.Children.Count > 0) image.Object.Children[0].Active = image.Grey;
        // At 30 of 100 the bar is Wounded, at 70 Hurt, and above that white.
        if (!image.Grey) image.Color = share <= 0.3f ? Wounded : share <= 0.7f ? Hurt : Color.White;
    }

    void UpdateHeroState()
    {
        if (heroStateManager != null) heroStateManager.UpdateHP(curHp, GetBaseHP());
    }

    void UpdateConditionBuff()
    {
        if (conditionBuff != null) conditionBuff.SetConditionE(curHp, GetBaseHP());
    }

    void UpdateSuperMonsterParts()
    {
        // A part with a core follows its hit points only while that core lives.
        if (actorFxEvent != null && (coreStatus == null || !coreStatus.isDie())) actorFxEvent.SetHPShader(curHp, GetBaseHP());
    }

    /// <summary>A boss who is nearly beaten has something to say, once.</summary>
    void PlayLowHPBossEvent()
    {
        if (Battle.Controller == null || Battle.Field.stageEvent.OrNull() is not { } story) return;
        int wave = Battle.Units.WaveOf(Object);
        bool exists = story.isEventExist(wave, StageEventScript.SECTION_KIND.LOW_HP_BOSS);
        if (exists && (float)curHp / GetBaseHP() >= 0.3f) return;
        // Reached below 30 percent, or at once when the wave has no such event; unsubscribing
        // before playing keeps it to one time.
        UpdateCurrentHPEvent -= PlayLowHPBossEvent;
        if (exists) story.PlayEvent(wave, StageEventScript.SECTION_KIND.LOW_HP_BOSS);
    }
}
