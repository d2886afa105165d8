namespace Fablemarch.Tests;

/// <summary>To battles and popups it looks as if a row of the tutorial were shown.</summary>
sealed class PlayingTutorial : TutorialService
{
    public override bool IsPlaying => true;
}
