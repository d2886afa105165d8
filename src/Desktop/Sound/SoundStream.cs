using SDL;
using static SDL.SDL3;

namespace Fablemarch.Desktop;

/// <summary>
/// Decodes a sound in small portions and sends them to the sound device. It can be reused for the next sound. A long
/// piece of music takes no more memory than a short sound.
/// </summary>
sealed unsafe class SoundStream(VorbisReader reader) : IDisposable
{
    /// <summary>
    /// SecondsAhead is the number of seconds of sound that are decoded in advance. MusicSecondsAhead is the number for
    /// repeated sounds, which must continue while a scene is loaded.
    /// </summary>
    const float SecondsAhead = 0.25f, MusicSecondsAhead = 1;

    /// <summary>Seconds for fading out a stopped sound. An abrupt end would be heard as a click.</summary>
    const float FadeOutSeconds = 0.005f;

    SDL_AudioDeviceID device;
    SDL_AudioStream* stream, leaving;
    byte[]? file; // Null once all of it has been sent.
    bool loops;
    float volume;

    public void Begin(SDL_AudioDeviceID device, byte[] sound, bool again)
    {
        this.device = device;
        reader.Open(sound);
        var shape = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = reader.Channels,
            freq = reader.Rate };
        stream = SDL_CreateAudioStream(&shape, null);
        if (stream == null) throw new FormatException(SDL_GetError());
        SDL_BindAudioStream(device, stream);
        file = sound;
        loops = again;
        volume = -1;
    }

    public void Feed(float wanted)
    {
        if (stream == null) return;
        if (wanted != volume) SDL_SetAudioStreamGain(stream, volume = wanted);
        while (file != null
            && SDL_GetAudioStreamQueued(stream) < (loops ? MusicSecondsAhead : SecondsAhead) * reader.Rate
                * reader.Channels * sizeof(float))
        {
            var samples = reader.Read();
            if (samples.IsEmpty && loops)
            {
                reader.Open(file);
                samples = reader.Read();
            }
            fixed (float* from = samples)
                if (from != null && SDL_PutAudioStreamData(stream, (nint)from, samples.Length * sizeof(float)))
                    continue;
            file = null;
            SDL_FlushAudioStream(stream);
        }
    }

    /// <summary>Stops the sound with a short fade-out. The next sound may start meanwhile.</summary>
    public void End()
    {
        if (stream == null) return;
        reader.Close();
        SDL_DestroyAudioStream(leaving);
        leaving = stream;
        stream = null;
        file = null;
        SDL_UnbindAudioStream(leaving);
        SDL_AudioSpec shape;
        SDL_GetAudioStreamFormat(leaving, null, &shape);
        shape.format = SDL_AudioFormat.SDL_AUDIO_F32LE;
        SDL_SetAudioStreamFormat(leaving, null, &shape);
        int length = (int)(FadeOutSeconds * shape.freq) * shape.channels;
        float* last = stackalloc float[length];
        length = SDL_GetAudioStreamData(leaving, (nint)last, length * sizeof(float)) / sizeof(float);
        if (length <= 0) return; // The sound had already reached its end.
        for (int i = 0; i < length; i++) last[i] *= 1 - (float)i / length;
        SDL_ClearAudioStream(leaving);
        SDL_SetAudioStreamFormat(leaving, &shape, null);
        SDL_SetAudioStreamGain(leaving, 1); // The samples already have the sound's volume.
        SDL_PutAudioStreamData(leaving, (nint)last, length * sizeof(float));
        SDL_FlushAudioStream(leaving);
        SDL_BindAudioStream(device, leaving);
    }

    public void Dispose()
    {
        SDL_DestroyAudioStream(stream);
        SDL_DestroyAudioStream(leaving);
    }
}
