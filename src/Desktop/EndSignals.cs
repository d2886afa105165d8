using System.Runtime.InteropServices;
using SDL;

namespace Fablemarch.Desktop;

/// <summary>
/// Closes the game's window when the system or a terminal tells the program to end, so that everything is saved as
/// after a click on the window's button. A second signal ends the program at once, in case it no longer answers.
/// </summary>
sealed class EndSignals : IDisposable
{
    readonly PosixSignalRegistration[] registrations;
    int received;

    /// <summary>Call this only after the window was opened.</summary>
    public EndSignals() => registrations =
    [
        PosixSignalRegistration.Create(PosixSignal.SIGTERM, CloseWindow),
        PosixSignalRegistration.Create(PosixSignal.SIGINT, CloseWindow),
        PosixSignalRegistration.Create(PosixSignal.SIGHUP, CloseWindow),
    ];

    public void Dispose() => Array.ForEach(registrations, registration => registration.Dispose());

    unsafe void CloseWindow(PosixSignalContext signal)
    {
        if (Interlocked.Increment(ref received) > 1) return;
        var closed = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT };
        signal.Cancel = SDL3.SDL_PushEvent(&closed);
    }
}
