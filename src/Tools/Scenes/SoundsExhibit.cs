/*
 * Offers the game's sounds for listening, as shelves on the left and the sounds of the chosen
 * shelf on the right. Open first collects pairs of a name and a file for music, interface, blows
 * and each speaker, then drops the pairs without a file. Choosing a shelf calls Offer, which fills
 * the right side and plays a chosen sound in the way that suits the shelf.
 */
using static Fablemarch.Game.SoundManager;

namespace Fablemarch.Tools;

public sealed class SoundsExhibit : Exhibit
{
    /// <summary>
    /// Said puts the speaker into these names: "come" and joan give "come_joan". It splits at
    /// underscores and expects at most one; with two, the speaker would go to the end.
    /// </summary>
    static IReadOnlyList<string> Moments { get; } =
        ["come", "cheer", "gethit", "death", "shout_1", "shout_2", "casting_0", "casting_1", "casting_3", "casting_4",
            "casting_5", "casting_7", "speech_1",
            "speech_2", "speech_3"];

    public override string About =>
        "music, sounds of the interface, hits and voices, with the player's volume settings";

    public override float Moment => 1;

    public override void Open(Loop loop, Settings settings)
    {
        var sounds = instance;
        var names = SoundNames.Of(loop);
        var unit = new SceneObject("Unit").Add<SoundChannel>();

        (string Name, string? File)[] music = [.. names.Music.Select(name =>
            (name, sounds.GetSound(name, "BackGroundSound/")))];
        (string Name, string? File)[] screen = [.. Enum.GetValues<UISound>()
            .Select(sound => ($"{sound}", sounds.GetUISound(sound)))];
        (string Name, string? File)[] blows =
        [
            .. from attack in Enum.GetValues<SoundHandler.AttackType>()
               from armour in Enum.GetValues<SoundHandler.ArmorType>()
               select ($"{attack} on {armour}", sounds.GetHitSound((int)attack, (int)armour)),
        ];
        (string Name, (string Name, string? File)[] Sounds)[] shelves =
        [
            ("music", music), ("interface", screen), ("blows", blows),
            .. names.Speakers.Select(speaker =>
                (speaker,
                    Moments.Select(moment => (moment, sounds.GetSound(Said(moment, speaker), "Voice/"))).ToArray())),
        ];
        // From here on every File is set, which the later uses of File! rely on. A shelf that
        // loses all its sounds stays in the list with 0 sounds.
        shelves = [.. shelves.Select(shelf => (shelf.Name, shelf.Sounds.Where(one => one.File != null).ToArray()))];

        var list = SelectionScreen.Open(loop, "Sounds");
        // FindIndex returns -1 for an unknown shelf, and Max turns this into 0, the music.
        int first = Math.Max(0, Array.FindIndex(shelves, shelf => shelf.Name == settings.Text("shelf", "music")));
        list.ShowLeft([.. shelves.Select(shelf => (shelf.Name, $"{shelf.Sounds.Length} sounds"))],
            chosen => Offer(shelves[chosen].Name, shelves[chosen].Sounds), first);
        // Fills the right side at once, before anyone has chosen a shelf.
        Offer(shelves[first].Name, shelves[first].Sounds);

        void Offer(string shelf, (string Name, string? File)[] offered) =>
            list.ShowRight(
                [.. offered.Select(one =>
                    (one.Name, FormattableString.Invariant($"{loop.Sounds.LengthOf(one.File!):0.0} s")))], chosen =>
            {
                string file = offered[chosen].File!;
                // Music plays on the manager's own channel and voices and blows on that of the
                // separate unit, so the two do not share one.
                if (shelf == "music") PlayAudioClipBGM(sounds.Object.Get<SoundChannel>(), file);
                else if (shelf == "interface") sounds.PlayLoginTouchSound(file);
                else PlayAudioClip(unit, file, true);
            });
    }

    /// <summary>
    /// Returns the name of a sound for a speaker. For "casting_0" and joan, this is "casting_joan_0".
    /// </summary>
    static string Said(string moment, string speaker) =>
        moment.Split('_') is [var kind, var number] ? $"{kind}_{speaker}_{number}" : $"{moment}_{speaker}";
}
