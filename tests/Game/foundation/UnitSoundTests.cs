/*
 * Checks which sound files a unit's SoundHandler starts and how many of them run at once.
 * Loop.Sounds.Playing is the only witness: its last entry names the file, and the entries that
 * have not ended are counted.
 */
using static Fablemarch.Battle.SoundHandler;

namespace Fablemarch.Game.Tests;

public sealed class UnitSoundTests : BattleBed
{
    [SetUp]
    public void Watch() => Loop.View.HasWindow = true;

    [Test]
    public void Blows_sound_by_weapon_and_armour_and_the_dead_are_missed()
    {
        var unit = Place(1, isBlue: true, 5, 5);
        var sound = unit.GetOrAdd<SoundHandler>();
        var status = unit.Get<StageUnitStatus>()!;
        sound.PlayHitSound((int)AttackType.cut);
        Assert.That(Heard(), Is.EqualTo($"hit_3_{status.GetHeroData().GetDefenceKind()}"));
        sound.PlayHitSound((int)AttackType.fist);
        Assert.That(Loop.Sounds.Playing.ToArray().Count(one => !one.Ended), Is.EqualTo(1), "each blow takes the place of the last");
        status.SetHP(0);
        sound.PlayHitSound((int)AttackType.cut);
        // The last part of the name was the kind of armour while the unit lived; with no HP left
        // it is 0.
        Assert.That(Heard(), Is.EqualTo("hit_3_0"));
    }

    [Test]
    public void A_shout_and_the_voice_of_a_skill_are_heard_together()
    {
        var unit = Place(1, isBlue: true, 5, 5);
        var sound = unit.GetOrAdd<SoundHandler>();
        var hero = unit.Get<StageUnitStatus>()!.GetHeroData();
        Assert.That(sound.Shout(hero), Is.Positive);
        Assert.That(sound.Skill(hero, 0), Is.Positive);
        Assert.That(Loop.Sounds.Playing.ToArray().Count(one => !one.Ended), Is.EqualTo(2));
        sound.Skill(hero, 1);
        Assert.That(Loop.Sounds.Playing.ToArray().Count(one => !one.Ended), Is.EqualTo(2), "the third takes the place of the first");
        // Passing false is what silences the heroes here: Cheer then returns zero, where a voice
        // that plays gives a positive number.
        Field.soundMananger.MuteHero(false);
        Assert.That(sound.Cheer(hero), Is.Zero);
    }

    string Heard() => Path.GetFileNameWithoutExtension(Loop.Sounds.Playing[^1].File);
}
