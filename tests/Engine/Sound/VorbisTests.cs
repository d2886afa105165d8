/*
 * Compares the engine's VorbisReader with the NVorbis decoder and with the game's real sound
 * files, found in the "sounds" folder below "content". Bytes loads a whole file, and Count decodes
 * it to the end, which is how the tests drive the reader: Open first, then Read until a block
 * comes back empty. One reader serves many files in a row in the first two tests, while the damage
 * test takes a new one for each input.
 */
namespace Fablemarch.Engine.Tests;

public sealed class VorbisTests
{
    static string Folder => Path.Combine(FolderFiles.Find("content"), "sounds");

    static byte[] Bytes(string sound) => File.ReadAllBytes(Path.Combine(Folder, sound + ".ogg"));

    /// <summary>
    /// Read counts single values, so the sum is divided by the channels: 2,000 values of a stereo
    /// file are 1,000 samples.
    /// </summary>
    static int Count(VorbisReader reader, byte[] file)
    {
        reader.Open(file);
        int count = 0;
        while (reader.Read().Length is > 0 and var more) count += more;
        return count / reader.Channels;
    }

    [Test]
    public void Reused_reader_gives_the_same_samples_as_another_decoder()
    {
        var reader = new VorbisReader();
        // The first sound comes again at the end, so anything the reader keeps from the files
        // between would show up as a difference.
        foreach (string sound in (string[])["effects/hit_4_2", "effects/chain_start", "voices/yeti/speech_yeti_3",
            "effects/reward_item_cri",
            "effects/hit_4_2"])
        {
            using var other = new NVorbis.VorbisReader(new MemoryStream(Bytes(sound))) { ClipSamples = false };
            float[] wanted = new float[other.TotalSamples * other.Channels];
            other.ReadSamples(wanted, 0, wanted.Length);
            var samples = new List<float>();
            reader.Open(Bytes(sound));
            while (reader.Read() is { IsEmpty: false } more) samples.AddRange(more);
            Assert.That((reader.Channels, reader.Rate, samples.Count),
                Is.EqualTo((other.Channels, other.SampleRate, wanted.Length)), sound);
            Assert.That(samples.Zip(wanted, (a, b) => MathF.Abs(a - b)).Max(), Is.LessThan(1e-5f), sound);
        }
    }

    [Test]
    public void Every_sound_of_the_game_is_readable_and_music_allocates_nothing()
    {
        var reader = new VorbisReader();
        foreach (string file in Directory.GetFiles(Folder, "*.ogg", SearchOption.AllDirectories))
        {
            reader.Open(File.ReadAllBytes(file));
            Assert.That(reader.Read().Length, Is.Positive, file);
        }
        // The file is loaded before the allocation counter is read, so that only decoding is
        // measured.
        byte[] music = Bytes("music/battle_march");
        long before = GC.GetAllocatedBytesForCurrentThread();
        int count = Count(reader, music);
        Assert.That(GC.GetAllocatedBytesForCurrentThread() - before, Is.Zero);
        // The comparison has no tolerance: OggLength must give exactly the samples divided by the
        // rate.
        Assert.That(count / (float)reader.Rate, Is.EqualTo(OggLength.Read(new MemoryStream(music))));
    }

    [Test]
    public void Damaged_sound_file_ends_early_or_is_refused()
    {
        byte[] whole = Bytes("effects/drum_answer");
        var dice = new Random(1);
        int length = Count(new(), whole), refused = 0;
        Assert.That(Count(new(), whole[..^700]), Is.InRange(1, length - 1));
        for (int i = 0; i < 200; i++)
        {
            // Every tenth input is cut at random but keeps at least one byte, so there is a byte
            // to spoil below. The others are copies, which leaves the whole file intact for later
            // rounds.
            byte[] spoilt = i % 10 == 0 ? whole[..dice.Next(1, whole.Length)] : [.. whole];
            // One to three bytes are changed, depending on i. XOR with 1 to 255 alters the byte
            // each time.
            for (int spot = 0; spot <= i % 3; spot++) spoilt[dice.Next(spoilt.Length)] ^= (byte)dice.Next(1, 256);
            try
            {
                // Only FormatException counts as a refusal; any other exception fails the test.
                Count(new(), spoilt);
            }
            catch (FormatException)
            {
                refused++;
            }
        }
        Assert.That(refused, Is.Positive);
    }
}
