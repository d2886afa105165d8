namespace Fablemarch.Desktop;

/// <summary>Pictures, measurements and runs without a window live through minutes in a moment; a server does not.</summary>
static class Haste
{
    static readonly TimeSpan patience = TimeSpan.FromSeconds(10);

    /// <summary>An answer that takes even longer is late for the game too.</summary>
    public static void LetAnswersCome(Loop loop) => loop.TakeExpected().Wait(patience);
}
