/*
 * Places a unit on the battlefield, plays sounds through its SoundHandler and checks which files
 * reach the sound output. Heard names the newest sound, while counting those that have not ended
 * shows whether a new sound replaced an earlier one or joined it.
 */
using static Fablemarch.Battle.SoundHandler;

namespace Fablemarch.Game.Tests;

public sealed class UnitSoundTests : BattleBed
{
    [SetUp]
    public void OpenWindow() => Loop.View.HasWindow = true;

    [Test]
    public void Sound_of_a_hit_depends_on_weapon_and_armour_and_a_dead_unit_has_no_armour()
    {
        var unit = Place(1, isBlue: true, 5, 5);
        var sound = unit.GetOrAdd<SoundHandler>();
        var status = unit.Get<StageUnitStatus>()!;
        sound.PlayHitSound((int)AttackType.cut);
        // The name is made of the weapon, 3 for cut, and the kind of armour that the hero wears.
        Assert.That(Heard(), Is.EqualTo($"hit_3_{status.GetHeroData().GetDefenceKind()}"));
        sound.PlayHitSound((int)AttackType.fist);
        Assert.That(Loop.Sounds.Playing.ToArray().Count(one => !one.Ended), Is.EqualTo(1),
            "each hit sound replaces the previous one");
        // With no health left the armour counts as 0, whatever the hero wears.
        status.SetHP(0);
        sound.PlayHitSound((int)AttackType.cut);
        Assert.That(Heard(), Is.EqualTo("hit_3_0"));
    }

    [Test]
    public void Shout_and_skill_voice_play_together()
    {
        var unit = Place(1, isBlue: true, 5, 5);
        var sound = unit.GetOrAdd<SoundHandler>();
        var hero = unit.Get<StageUnitStatus>()!.GetHeroData();
        // The voice calls return a positive number when something is played and zero when the
        // heroes are muted, as the end of this test shows.
        Assert.That(sound.Shout(hero), Is.Positive);
        Assert.That(sound.Skill(hero, 0), Is.Positive);
        Assert.That(Loop.Sounds.Playing.ToArray().Count(one => !one.Ended), Is.EqualTo(2));
        // Two voices fit side by side, so the count stays at 2 where a third channel would make it
        // 3.
        sound.Skill(hero, 1);
        Assert.That(Loop.Sounds.Playing.ToArray().Count(one => !one.Ended), Is.EqualTo(2),
            "the third sound replaces the first");
        Field.soundMananger.MuteHero(false);
        Assert.That(sound.Cheer(hero), Is.Zero);
    }

    [Test]
    public void Heavy_hits_skills_and_falling_bosses_have_their_own_sounds()
    {
        // Pairs each call with the file it must play. The sounds follow one another on one handler
        // without a pause, so each must be the newest entry right after its call.
        var sound = Place(1, isBlue: true, 5, 5).GetOrAdd<SoundHandler>();
        (Action Play, string Sound)[] sounds = [(() => sound.PlayWeight(isLast: true), "hit_last"),
            (() => sound.PlayWeight(isLast: false), "hit_heavy"),
            (sound.PlayBreath, "skill_breath"), (sound.PlayPage, "page_turn"),
            (sound.PlayHitCriticalSound, "hit_critical")];
        foreach (var (play, expected) in sounds)
        {
            play();
            Assert.That(Heard(), Is.EqualTo(expected));
        }
    }

    /// <summary>
    /// Reads the last entry of the list, so a sound must have been played before; on an empty list
    /// it throws.
    /// </summary>
    string Heard() => Path.GetFileNameWithoutExtension(Loop.Sounds.Playing[^1].File);
}
