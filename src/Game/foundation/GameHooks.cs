namespace Fablemarch.Game;

/// <summary>What is asked down here of scenes, battles and lessons, which lie a floor above. They answer by attaching themselves.</summary>
public static class GameHooks
{
    public static Func<bool> IsLobby { get; set; } = () => false;

    /// <summary>The five of the tales march to the Quiet Stones.</summary>
    public static Func<bool> IsTombstoneSelected { get; set; } = () => false;

    /// <summary>Battles go on, on a dark and silent screen.</summary>
    public static Func<bool> IsPowerSaving { get; set; } = () => false;

    public static Func<TutorialScript.SORT, bool> IsTutorialComplete { get; set; } = _ => true;

    /// <summary>Of the scene that is loaded.</summary>
    public static Func<string> Music { get; set; } = () => "";

    /// <summary>The music dies away, and with it what else plays: each is handed to the one who turns it down.</summary>
    public static event Action<Action<SoundChannel>> MusicEnded = delegate { };

    public static void EndMusic(Action<SoundChannel> turnDown) => MusicEnded(turnDown);
}
