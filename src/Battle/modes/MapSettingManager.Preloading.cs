/*
 * Requests a unit's effects, voice and face picture, and the sounds shared by battles, before they
 * are needed. PreloadUnit does this for one hero; preloadUnitID goes through it too, after pooling
 * the face object. The sound getters' results are dropped, so these calls matter only for what
 * they leave loaded.
 */
namespace Fablemarch.Game;

// What would otherwise be read in the middle of the fight.
public sealed partial class MapSettingManager
{
    static readonly IReadOnlyList<SoundManager.UISound> battleSounds =
    [
        SoundManager.UISound.chain_chain, SoundManager.UISound.chain_start, SoundManager.UISound.chain_target, SoundManager.UISound.chain_end,
        SoundManager.UISound.hit_critical, SoundManager.UISound.skill_use, SoundManager.UISound.hero_kill,
    ];

    static ReadOnlySpan<int> CastingSkills => [0, 1, 2, 3, 4, 5, 7];

    /// <summary>
    /// The unit may be null: preloadUnitID has only the hero's data, and Rehearsal.EffectsOf gets
    /// that null as it is.
    /// </summary>
    public void PreloadUnit(HeroData hero, SceneObject? unit)
    {
        foreach (var effect in Rehearsal.EffectsOf(hero, unit)) ObjectPool.Instance.Pool(effect);
        PreloadVoice(hero);
        _ = Resources.Load<Sprite>($"face/f_{hero.UNIT_SCRIPT.template}");
    }

    /// <summary>For whoever may yet be called into the battle.</summary>
    [Named] public void preloadUnitID(HeroData hero)
    {
        ObjectPool.Instance.Pool(Resources.Load<SceneObject>(hero.GetFace()));
        PreloadUnit(hero, null);
    }

    static void PreloadVoice(HeroData hero)
    {
        var sounds = SoundManager.instance;
        // The if covers just the loop below it; the sounds after that are requested for heroes of
        // every kind.
        if (Unit.isHeroDirectionKind(hero.UNIT_SCRIPT.kind))
            for (int i = 1; i <= 3; i++) sounds.GetHeroSound(hero, i);
        foreach (int skill in CastingSkills) sounds.GetSkillSound(hero, skill);
        sounds.GetCheerSound(hero);
        sounds.GetDeathSound(hero);
        sounds.GetGetHitSound(hero);
        for (int i = 1; i <= 3; i++) sounds.GetShoutSound(hero, i);
        sounds.GetComeSound(hero);
    }

    static void PreloadSounds()
    {
        var sounds = SoundManager.instance;
        // Pairs each defence kind with attacks 1 to 11, so four kinds would make 44 requests.
        foreach (var defence in Enum.GetValues<Unit.DEFENCE_KIND>())
            for (int attack = 1; attack <= 11; attack++) sounds.GetHitSound(attack, (int)defence);
        foreach (var sound in battleSounds) sounds.GetUISound(sound);
        foreach (string weight in (ReadOnlySpan<string>)["hit_heavy", "hit_last", "skill_breath"]) sounds.GetSound(weight, "EffectSound/");
    }
}
