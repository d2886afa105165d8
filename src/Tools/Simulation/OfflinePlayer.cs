using System.Globalization;

namespace Fablemarch.Tools;

/// <summary>Creates a player for simulated battles without a sign-in. Nothing that he does is stored.</summary>
static class OfflinePlayer
{
    const string FiveStarters = "7,2,53,58,42";

    /// <summary>Reads the heroes from the options of a scene: lineup, hero (their rank), tech and gear.</summary>
    public static void Enter(Settings settings)
    {
        int[] heroes = UIDefine.CONVERT_STRING_TO_INT_ARR(settings.Text("lineup", FiveStarters));
        int rank = (int)settings.Number("hero", 30), tech = (int)settings.Number("tech", 20);
        Enter(heroes, new Progress(rank, tech, settings.Number("gear", 4)));
    }

    public static void Enter(IReadOnlyList<int> heroes, int rank) => Enter(heroes, new Progress(rank, 1));

    public static void Enter(IReadOnlyList<int> heroes, Progress progress)
    {
        if (!ScriptManager.IsCoreLoaded) ScriptManager.LoadAllScripts(true);
        HeroData.INIT(LineupLogText.Of([.. heroes.Select(Create)]), new HeroWorkInfo());
        var lineup = new LoginLineupInfo
        {
            pos = 1, line_up = [string.Join(',', heroes)], chain_attack = ["0,0,0"],
            formation = [LoginLineupInfo.FirstFormation]
        };
        LineupManager.Instance.Init(lineup, lineup, lineup, lineup, lineup, lineup, lineup, lineup);

        HeroData Create(int hero, int place)
        {
            var own = place < progress.Raised ? progress with { Rank = progress.Rank + 1 } : progress;
            return own.Of(hero, place);
        }
    }

    /// <summary>Prepares the player for a battle.</summary>
    /// <param name="stage">A stage such as "3-2", or "3-c1" for a challenge.</param>
    /// <param name="isTold">Whether the player has won this sub-stage before, so that its story isn't told
    /// again.</param>
    public static void Choose(string stage, string seed, bool isTold = false)
    {
        var (row, step, isChallenge) = Find(stage);
        int now = isChallenge ? row.SubStageCount + 1 + step : step;
        // A challenge follows the last sub-stage, and therefore has no story.
        UserData.Instance.SetStageNow(row.ID, isTold ? now + 1 : now);
        GameMaster.Instance.SetSelectedStage(row.ID);
        GameMaster.Instance.SelectedBattle.Preview = WorldMode.Choose(row.ID, now, seed);
        GameMaster.Instance.SelectedBattle.Progress = now;
    }

    public static (StageDataScript Stage, int Step, bool IsChallenge) Find(string stage)
    {
        int dash = stage.IndexOf('-');
        bool isChallenge = dash > 0 && stage[(dash + 1)..].StartsWith('c');
        if (dash < 1
            || !Number(stage[..dash], out int id)
            || StageDataScript.GET(id) is not { } row
            || !Number(stage[(dash + (isChallenge ? 2 : 1))..], out int step))
        {
            throw new ArgumentException($"There is no stage '{stage}': it should be like 3-2, or 3-c1 for a challenge.",
                nameof(stage));
        }
        return (row, step, isChallenge);

        static bool Number(string text, out int number) =>
            int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out number);
    }
}
