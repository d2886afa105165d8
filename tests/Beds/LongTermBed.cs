using Fablemarch.Game.Net.Http;

namespace Fablemarch.Tests;

/// <summary>
/// For tests that last weeks of game time. Their battles aren't fought: the game sends a log that was written by the
/// test.
/// </summary>
public abstract class LongTermBed : OnlineBed
{
    /// <summary>Length of each battle in seconds.</summary>
    const int Length = 20;

    /// <summary>Sends the log of the next battle in a stage.</summary>
    protected void ReportBattle(int stage, bool isWon = true)
    {
        StageStart? started = null;
        StageEnd? ended = null;
        HttpAgent.TIME_CHECK_CLEAR<StageStart>();
        StageStart.Request(stage, reply => started = reply);
        Until(() => started != null, "the battle begins");
        Assert.That(started!.IsSucceed(), $"error {started.E}");
        UIDataManager.Instance.battleLog = WriteLog(stage, started.stage_now, isWon);
        Time.Reach(Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(Length));
        StageEnd.Request(reply => ended = reply);
        Until(() => ended != null, "the result is stored");
        Assert.That(ended!.IsSucceed(), $"error {ended.E}");
    }

    static string WriteLog(int stage, int page, bool isWon)
    {
        var heroes = LineupLogText.Of(LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: false)!);
        int level = Math.Max(0, page - StageDataScript.GET(stage)!.SubStageCount - 1);
        var map =
            Loop.Current.Assets.Load<MapJsonManager.SaveFileClass>(
                level > 0 ? $"{stage}-challenge_{level}" : $"{stage}-{page}")!;
        var units = heroes.Select(hero => (hero.id, Side: 0)).Concat(map.P.Select(placed => (placed.ID, Side: 1)))
            .ToList();
        string log = $"-2,0,Manager,25&{LineupLogText.Write(heroes)}:"
            + string.Concat(units.Select((unit, i) => $"0,0,{i},39&{unit.Item1},1,0,{unit.Side}:"))
            + "0,900,4,11&null:";
        return isWon
            ? log + string.Concat(units.Select((unit, i) => unit.Side == 1 ? $"0,900,{i},11&0:" : ""))
                + $"0,{Length * 100},pc,13&0:"
            : log;
    }
}
