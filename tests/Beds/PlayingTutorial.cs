namespace Fablemarch.Tests;

/// <summary>Makes the game behave as if a tutorial step were shown.</summary>
sealed class PlayingTutorial : TutorialService
{
    public override bool IsPlaying => true;
}
