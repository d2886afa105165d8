namespace Fablemarch.Server;

/// <summary>What a game says before anybody has signed in.</summary>
[Answers("")]
static class Greeting
{
    /// <summary>Somebody has opened the game for the first time.</summary>
    public static object New(Call call) => new { };
}
