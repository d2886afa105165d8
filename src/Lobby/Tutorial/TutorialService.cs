using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Implementation of the interface through which lower projects, such as the battle code, use the tutorial.
/// </summary>
public class TutorialService : ITutorial
{
    static TutorialManager Tutorial => TutorialManager.Instance;

    public virtual bool IsPlaying => Tutorial.isPlayTutorial();

    public bool IsShown => Tutorial.CheckPlayForWorldEnd();

    public bool IsPaused => Tutorial.isPause;

    public bool IsDue => TutorialManager.getActiveTutorialID() != 0;

    public int PausedRow => Tutorial.isPause ? Tutorial.getTutorialID() : 0;

    public virtual int SyncStep => Tutorial.GetSync();

    public virtual bool IsComplete(SORT sort) => TutorialManager.IsComplete(sort);

    public bool HandleBack() => Tutorial.HandleBack();
}
