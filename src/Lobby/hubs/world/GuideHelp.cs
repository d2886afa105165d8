namespace Fablemarch.Lobby;

/// <summary>What a guide explains when he is asked. The buttons that ask show as soon as there is somebody to answer.</summary>
public static class GuideHelp
{
    /// <summary>Plays a lesson with these words in its texts.</summary>
    public static Action<TutorialScript.SORT, string[]>? Explain { get; set; }
}
