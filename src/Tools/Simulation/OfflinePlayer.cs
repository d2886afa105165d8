using System.Globalization;

namespace Fablemarch.Tools;

/// <summary>Creates a player for simulated battles without a sign-in. Nothing that he does is stored.</summary>
static class OfflinePlayer
{
    const string FiveStarters = "7,2,53,58,42";

    /// <summary>Reads the heroes from the options of a scene: lineup, hero (their rank), tech and gear.</summary>
    public static void Enter(Settings settings)
    {
        int rank = (int)settings.Number("hero", 30), tech = (int)settings.Number("tech", 20);
        Enter(settings, new Progress(rank, tech, settings.Number("gear", 4)));
    }

    /// <summary>
    /// Reads the heroes from the option "lineup": their IDs, or a complete lineup text with their own ranks and
    /// equipment.
    /// </summary>
    /// <param name="progress">Progress of heroes of whom only the ID is given.</param>
    public static void Enter(Settings settings, Progress progress)
    {
        Enter(Read(settings, "lineup", FiveStarters, progress));
    }

    /// <summary>
    /// Reads heroes from an option: their IDs, or a complete lineup text with their own ranks and equipment.
    /// </summary>
    /// <param name="progress">Progress of heroes of whom only the ID is given.</param>
    public static List<HeroInfo> Read(Settings settings, string name, string otherwise, Progress progress)
    {
        int[] numbers = settings.Numbers(name, otherwise);
        if (numbers.Length <= LineupManager.MEMBEM_MAX) return Create(settings.Units(name, otherwise), progress);
        if (numbers.Length % LineupLogText.ValuesPerHero == 0) return LineupLogText.Read([settings.Text(name)]);
        throw settings.Refuse(name,
            $"it should be up to {LineupManager.MEMBEM_MAX} heroes, or {LineupLogText.ValuesPerHero} numbers for each");
    }

    public static void Enter(IReadOnlyList<int> heroes, int rank) => Enter(heroes, new Progress(rank, 1));

    public static void Enter(IReadOnlyList<int> heroes, Progress progress)
    {
        if (!ScriptManager.IsCoreLoaded) ScriptManager.LoadAllScripts(true);
        Enter(Create(heroes, progress));
    }

    static List<HeroInfo> Create(IReadOnlyList<int> heroes, Progress progress)
    {
        return LineupLogText.Of([.. heroes.Select(Create)]);

        HeroData Create(int hero, int place)
        {
            var own = place < progress.Raised ? progress with { Rank = progress.Rank + 1 } : progress;
            return own.Of(hero, place);
        }
    }

    /// <summary>Creates a player who owns only these heroes, with their levels and equipment.</summary>
    static void Enter(List<HeroInfo> heroes)
    {
        if (!ScriptManager.IsCoreLoaded) ScriptManager.LoadAllScripts(true);
        HeroData.INIT(heroes, new HeroWorkInfo());
        var lineup = new LoginLineupInfo
        {
            pos = 1, line_up = [string.Join(',', heroes.Select(hero => hero.id))], chain_attack = ["0,0,0"],
            formation = [LoginLineupInfo.FirstFormation]
        };
        LineupManager.Instance.Init(lineup, lineup, lineup, lineup, lineup, lineup, lineup, lineup);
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
        GameMaster.Instance.SelectedBattle.Progress = UserData.Instance.GetStageNow(row.ID);
    }

    public static bool Exists(string stage) => Search(stage) != null;

    public static (StageDataScript Stage, int Step, bool IsChallenge) Find(string stage) =>
        Search(stage) ?? throw new ArgumentException($"There is no stage '{stage}'.", nameof(stage));

    static (StageDataScript Stage, int Step, bool IsChallenge)? Search(string stage)
    {
        int dash = stage.IndexOf('-');
        bool isChallenge = dash > 0 && stage[(dash + 1)..].StartsWith('c');
        if (dash < 1
            || !Number(stage[..dash], out int id)
            || StageDataScript.GET(id) is not { } row
            || !Number(stage[(dash + (isChallenge ? 2 : 1))..], out int step))
        {
            return null;
        }
        return (row, step, isChallenge);

        static bool Number(string text, out int number) =>
            int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out number);
    }
}
