using System.Diagnostics;

namespace Fablemarch.Bench;

static class TableScenarios
{
    public const string Name = "all tables, first time";

    /// <summary>
    /// Loads all tables as at the start of the game, when nothing is compiled yet. Call this before anything else.
    /// </summary>
    public static string FirstTime()
    {
        Boot.Start(new Settings());
        long start = Stopwatch.GetTimestamp();
        ScriptManager.LoadAllScripts(isForGame: true);
        return Measure.Text(Stopwatch.GetTimestamp() - start);
    }

    public static Action Again()
    {
        Boot.Start(new Settings());
        return () =>
        {
            Mathfx.SetXOR();
            ScriptManager.LoadAllScripts(isForGame: true);
        };
    }
}
