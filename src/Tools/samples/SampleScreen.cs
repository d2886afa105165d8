namespace Fablemarch.Tools;

/// <summary>Stands above a screen that is only looked at, and answers the buttons that all screens share.</summary>
public sealed class SampleScreen : Screen
{
    public void GoHome() => Gallery.Start(Loop).Leave();

    public void OpenOptions() { }
}
