namespace Fablemarch.Tools;

/// <summary>
/// Parent object for a screen that a development scene shows. It handles the buttons that all screens have.
/// </summary>
public sealed class SampleScreen : Screen
{
    public void GoBack() => Gallery.Start(Loop).Leave();

    public void OpenOptions() { }
}
