using SDL;
using static SDL.SDL3;

namespace Fablemarch.Desktop;

/// <summary>Plays the engine's <see cref="Sounds"/>. Without a sound device it does nothing.</summary>
sealed unsafe class AudioOutput : IDisposable
{
    const int InitialCapacity = 32; // Number of sounds for which there is room at the start. More are possible.

    readonly Loop loop;
    readonly SoundFiles files;
    readonly SDL_AudioDeviceID device;
    readonly VorbisReader first = new();
    readonly Dictionary<Sound, SoundStream> playing = new(InitialCapacity);
    readonly Stack<SoundStream> free = new(InitialCapacity);

    /// <param name="unheard">Whether it does all its work without a real device, so that a frame can be measured on any
    /// machine.</param>
    public AudioOutput(Loop loop, bool unheard)
    {
        (this.loop, files) = (loop, new SoundFiles(loop.Assets.Files));
        if (unheard) SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        // Where this library exists without its service, it would complain in the terminal.
        _ = SDL_setenv_unsafe("PIPEWIRE_DEBUG"u8, "0"u8, 0);
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO) && AnyDevice())
            device = SDL_OpenAudioDevice(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, null);
    }

    // Linux lists a default device even where there is none, and opening it leaves long complaints in the terminal.
    static bool AnyDevice() =>
        SDL_GetCurrentAudioDriver() != "alsa"
        || (Directory.Exists("/dev/snd") && Directory.EnumerateFiles("/dev/snd", "pcm*p").Any());

    internal SDL_AudioDeviceID Device => device;

    /// <summary>Starts and stops sounds, and sends new samples to the device. Call this every frame.</summary>
    public void Update()
    {
        if (device == 0) return;
        foreach (var (sound, stream) in playing)
        {
            if (!sound.Ended) continue;
            stream.End();
            free.Push(stream);
            playing.Remove(sound);
        }
        foreach (var sound in loop.Sounds.Playing)
            if (!sound.Ended) Feed(sound);
    }

    public void Dispose()
    {
        foreach (var stream in playing.Values.Concat(free)) stream.Dispose();
        if (device != 0) SDL_CloseAudioDevice(device);
    }

    void Feed(Sound sound)
    {
        bool begun = playing.TryGetValue(sound, out var stream);
        stream ??= playing[sound] = free.TryPop(out var used) ? used : new SoundStream(new VorbisReader(like: first));
        try
        {
            if (!begun) stream.Begin(device, files.Of(sound.File), sound.Loops);
            stream.Feed(sound.Volume);
        }
        catch (FormatException fault) // The file of a pack may be damaged.
        {
            stream.End();
            loop.Log.Fault(new FormatException($"{sound.File}: {fault.Message}", fault), null);
        }
    }
}
