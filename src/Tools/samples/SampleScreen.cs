namespace Fablemarch.Tools;

/// <summary>Parent of a screen that is opened only to look at it. It handles the buttons that all screens have.</summary>
public sealed class SampleScreen : Screen
{
    public void GoHome() => Gallery.Start(Loop).Leave();

    public void OpenOptions() { }
}
