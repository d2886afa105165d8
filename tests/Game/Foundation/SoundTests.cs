/*
 * Drives the sound manager and checks what the loop's sound output then plays, looked up by file
 * name. Music is read through the one channel on the manager's own object, effects through
 * channels that the tests add to scene objects. Expected volumes are squares of the settings,
 * which the setup puts back to 0.8 for music and 1 for effects before each test. Fades take game
 * time, so the tests call Seconds before they look at the result.
 */
using static Fablemarch.Game.SoundManager;

namespace Fablemarch.Game.Tests;

public sealed class SoundTests : GameBed
{
    static SettingManager.SettingData Set => SettingManager.Instance.settingData;

    static SoundManager Sounds => instance;

    static SoundChannel Music => Sounds.Object.Get<SoundChannel>()!;

    /// <summary>Volume at which the player hears the music. 0 if there is none.</summary>
    float MusicVolume => VolumeOf(Music.Clip);

    /// <summary>
    /// The output volume is the square of the setting: 0.8 is heard as 0.64 and 0.5 as 0.25.
    /// </summary>
    static float Squared(float setting) => setting * setting;

    /// <summary>
    /// The effect volume of 1 stays 1 when squared, so an effect at full volume can be compared
    /// with 1 directly.
    /// </summary>
    [SetUp]
    public void Turn() => (Set.soundBGMVolume, Set.soundEffectVolume) = (0.8f, 1);

    [Test]
    public void Every_sound_in_use_exists()
    {
        // Collects the values without a sound instead of testing them one by one, so a failure
        // lists all the missing ones.
        Assert.That(Enum.GetValues<UISound>().Where(sound => Sounds.GetUISound(sound) == null), Is.Empty);
        Assert.That(new[] { "BGM_War", "BGM_League", "BGM_UI_Stereo", "BGM_Intro",
            "BGM_Chain" }.Where(name => Sounds.GetSound(name, "BackGroundSound/") == null),
            Is.Empty);
        Assert.That(from attack in Enum.GetValues<SoundHandler.AttackType>()
                    from armour in Enum.GetValues<SoundHandler.ArmorType>()
                    where Sounds.GetHitSound((int)attack, (int)armour) == null
                    select (attack, armour), Is.Empty);
        // A missing variant falls back to another voice: casting number 2 of joan gives number 0,
        // and the wolf gets the common beast voice. A name without any match gives null.
        Assert.That(
            (Sounds.GetSound("casting_joan_2", "CastingSound/"), Sounds.GetSound("come_payrollwolf", "ComeSound/"),
                Sounds.GetSound("come_nobody", "ComeSound/")),
            Is.EqualTo(("sounds/voices/joan/casting_joan_0", "sounds/voices/beast/come_beast", (string?)null)));
    }

    [Test]
    public void Every_skin_has_a_voice()
    {
        ScriptManager.LoadAllScripts(true);
        var dressed = SkinScript.skinScripts.Where(skin => skin.HaveSound())
            .Select(skin => new HeroData(new HeroInfo { id = skin.HeroID, skin = skin.ID }, true)).ToList();
        // Without this check an empty list would let the next assertion pass without testing a
        // voice.
        Assert.That(dressed, Is.Not.Empty);
        Assert.That(from hero in dressed
                    from sound in new[] { hero.GetComeSound(), hero.GetCheerSound(), hero.GetDeathSound(),
                        hero.GetCastingSound(0) }
                    where Sounds.GetSound(sound, "CheerSound/") == null
                    select sound, Is.Empty);
    }

    [Test]
    public void Music_is_quieter_during_stories_and_fades_out_in_seven_steps()
    {
        Sounds.StartBGM();
        Assert.That((MusicVolume, Music.IsPlaying), Is.EqualTo((Squared(0.8f), true)));
        // A story scene halves the music: 0.64 * 0.5 = 0.32.
        Sounds.PlayEventScene();
        Assert.That(MusicVolume, Is.EqualTo(0.32f).Within(0.00001));
        Sounds.EndEventScene();
        // This switch lowers the music to 60 percent: 0.64 * 0.6 = 0.384. It is turned off again
        // before the fade begins.
        Sounds.BgmForVolumn(true);
        Assert.That(MusicVolume, Is.EqualTo(0.384f).Within(0.00001));
        Sounds.BgmForVolumn(false);
        Sounds.EndBGM();
        // The fade must still be running after 0.65 seconds and be over after 0.95.
        Seconds(0.65f);
        Assert.That(Music.IsPlaying);
        Seconds(0.3f);
        Assert.That(Music.IsPlaying, Is.False);
        // Asks for a fade and starts a piece in the same moment. A second later any fade would
        // have run out, so a volume below 0.64 would mean that it had lowered the new piece.
        Sounds.EndBGM();
        Sounds.StartBGM();
        Seconds(1);
        Assert.That((MusicVolume, Music.IsPlaying), Is.EqualTo((Squared(0.8f), true)),
            "fading out doesn't affect the next piece");
    }

    [Test]
    public void Sound_that_begins_while_the_last_scene_fades_out_keeps_its_volume()
    {
        // The fade of the scene sounds starts first, so the interface sound begins while it runs
        // and is measured half a second into it.
        Sounds.EndBGE();
        Sounds.PlayUISound(UISound.win_bgm);
        Seconds(0.5f);
        Assert.That(VolumeOf(Sounds.GetUISound(UISound.win_bgm)), Is.EqualTo(1));
    }

    [Test]
    public void Only_one_piece_of_music_plays_at_a_time([Values] bool isAlone)
    {
        Sounds.StartBGM();
        Sounds.Visit("BGM_Yarn");
        Assert.That(Music.Clip, Is.EqualTo("sounds/music/lobby"), "the first piece fades out before");
        // Longer than the fade of the old piece, so the new one has taken over the channel at full
        // volume.
        Seconds(1.2f);
        Assert.That((Music.Clip, Music.IsPlaying, MusicVolume),
            Is.EqualTo(("sounds/music/yarn_house", true, Squared(0.8f))));
        Sounds.EndBGM();
        Seconds(1.2f);
        // Both ways to announce a victory must lead to the same order: the final sound alone, then
        // the result music.
        if (isAlone) Sounds.PlayLonelyVictory();
        else Sounds.PlayResultUISound(isWin: true);
        Seconds(0.5f);
        Assert.That(Music.IsPlaying, Is.False, "only the final sound is played");
        Seconds(15);
        Assert.That((Music.Clip, Music.IsPlaying), Is.EqualTo(("sounds/music/result_won", true)));
    }

    [Test]
    public void Ninth_interface_sound_replaces_the_first()
    {
        var channels = new HashSet<SoundChannel>();
        for (int i = 0; i < MAX_UISOUND; i++)
        {
            // The channel is fetched before the sound is played, so the set collects the one that
            // is next in line. Fetching it twice without playing would not show that the channels
            // take turns.
            channels.Add(Sounds.getUIAudioSource());
            Sounds.PlayUISound(UISound.win_bgm);
        }
        Assert.That(channels, Has.Count.EqualTo(8));
        // No channel is removed from the set, so First gives the one that was added first, which
        // is the oldest to be reused.
        Assert.That(Sounds.getUIAudioSource(), Is.SameAs(channels.First()));
    }

    [Test]
    public void New_sound_effect_and_music_each_have_their_own_volume()
    {
        // The two settings differ, so a mix-up would show: the effect must be heard at 0.25 and
        // the music at 0.64.
        Set.soundEffectVolume = 0.5f;
        Sounds.StartBGM();
        var unit = new SceneObject("Unit").Add<SoundChannel>();
        PlayAudioClip(unit, Sounds.GetHitSound(3, 1), true);
        Assert.That((VolumeOf(unit.Clip), MusicVolume), Is.EqualTo((Squared(0.5f), Squared(0.8f))));
    }

    [Test]
    public void Volume_of_the_music_applies_at_once_and_to_every_next_piece()
    {
        Sounds.StartBGM();
        // The assignment stores the setting and passes the same value to the manager, so that the
        // playing piece and the stored setting agree.
        Sounds.SetBGMVolume(Set.soundBGMVolume = 0.5f);
        Assert.That(MusicVolume, Is.EqualTo(Squared(0.5f)), "the piece that plays");
        // Each of these calls changes the music in its own way. The wait lets the fade between two
        // pieces end before the volume is read.
        foreach (var next in (Action[])[() => Sounds.Visit("BGM_Yarn"), Sounds.PlayChainBGM, Sounds.PlayBackgoundBGM,
            Sounds.StartBGMForTutorial])
        {
            next();
            Seconds(1.2f);
            Assert.That(MusicVolume, Is.EqualTo(Squared(0.5f)), Music.Clip);
        }
    }

    [Test]
    public void Volume_setting_applies_to_existing_sound_channels()
    {
        var unit = new SceneObject("Unit").Add<SoundChannel>();
        var gone = new SceneObject("Gone").Add<SoundChannel>();
        foreach (var one in new[] { unit, gone }) PlayAudioClip(one, Sounds.GetHitSound(3, 1), true);
        // Destroyed while its sound plays, so the change of volume that follows must cope with a
        // channel that is gone.
        gone.DestroyNow();
        Sounds.SetEffectVolume(0.5f);
        Assert.That(VolumeOf(unit.Clip), Is.EqualTo(0.25f));
        unit.Object.Active = false;
        Assert.That(unit.IsPlaying, Is.False);
        // False switches the hero sounds off, after which the lookup gives null instead of a name.
        Sounds.MuteHero(false);
        Assert.That(Sounds.GetHitSound(3, 1), Is.Null);
    }

    /// <summary>
    /// Takes the loudest sound that plays the clip and has not ended. The result is 0 both when
    /// there is none and when it is silent, so tests that need the difference also check IsPlaying.
    /// </summary>
    float VolumeOf(string? clip)
    {
        float volume = 0;
        foreach (var sound in Loop.Sounds.Playing)
            if (sound.File == $"{clip}.ogg" && !sound.Ended) volume = Math.Max(volume, sound.Volume);
        return volume;
    }
}
