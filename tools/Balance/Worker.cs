using System.Text.Json;

namespace Fablemarch.Balance;

/// <summary>Plays what it is told, one battle a line, and answers each with a line. The game has
/// one loop a process, so there is a process for each core.</summary>
static class Worker
{
    public const string Argument = "--worker";

    /// <summary>Whoever comes to the island for the first time stands before this page.</summary>
    const string DrumrockOpens = "6-1";

    /// <summary>At this rank a hero can take part in one.</summary>
    const int EndingsBegin = 30;

    /// <summary>Each colossal comes once a week: how far somebody is when he meets it at ranks E to S.</summary>
    static readonly string[] ColossalTimes = [DrumrockOpens, "8-2", "11-1", "14-1", "1-c2", "1-c3"];

    public static void Run(TextReader orders, TextWriter answers)
    {
        var faults = new List<string>();
        var folder = Directory.CreateTempSubdirectory("fablemarch"); // Never the player's own.
        var loop = Boot.Start(new Settings());
        FileInOutput.Folder = folder.FullName;
        ScriptManager.LoadAllScripts(true);
        AutoBattleExhibit.TellsSkills = true;
        loop.Log.Written += line =>
        {
            if (line.Kind >= LogKind.Error) faults.Add($"{line.Text} {line.Owner} {string.Join(' ', (line.Trace ?? "").Split('\n').Take(3))}");
        };
        while (orders.ReadLine() is { } order)
        {
            faults.Clear();
            answers.WriteLine(JsonSerializer.Serialize(Play(loop, JsonSerializer.Deserialize<Fight>(order)!, faults)));
            answers.Flush();
        }
        folder.Delete(recursive: true);
    }

    static Outcome Play(Loop loop, Fight fight, List<string> faults)
    {
        var progress = Known(fight);
        var settings = new Settings();
        string[] place = fight.Stage.Split('-');
        AutoBattleExhibit battle = place[0] switch
        {
            Stages.Bridge => new DefenceExhibit(),
            Stages.Colossal => new SummonExhibit(),
            Stages.Green => new LeagueExhibit(),
            Stages.March => new ConquestExhibit(),
            _ => new BattleExhibit()
        };
        string[] where = battle switch
        {
            DefenceExhibit => [$"round={place[1]}", $"hero={progress.Rank}"],
            SummonExhibit => [$"unit={place[1]}", $"rank={place[2]}", $"hero={progress.Rank}"],
            LeagueExhibit => [$"foes={fight.Foes}", $"places={fight.Places}", $"hero={progress.Rank}"],
            ConquestExhibit => [$"place={place[1]}", $"class={place[2]}", $"hero={progress.Rank}"],
            _ => [$"stage={fight.Stage}", $"rank={progress.Rank}"],
        };
        string[] options = [.. where, $"seed={fight.Seed}", $"lineup={(fight.Lineup == Options.Starters ? Starters(fight.Seed) : fight.Lineup)}",
            $"tech={progress.Tech}", $"gear={progress.Gear}", $"raised={progress.Raised}", $"vanish={fight.Vanish}", $"things={fight.Things}", $"endings={fight.Endings}"];
        foreach (string option in options) settings.Add(option);
        var begun = loop.Clock.Utc;
        battle.Open(loop, settings);
        var lineups = LineupManager.Instance;
        foreach (var kind in (LineupManager.KIND[])[LineupManager.KIND.WORLD, LineupManager.KIND.LEAGUE, LineupManager.KIND.DEFENCE, LineupManager.KIND.SUMMON])
            // As for everybody who has not chosen.
            lineups.SetChainAttack(kind, string.Join(',', LineupManager.FirstChain(lineups.GetLineup(kind, completed: false))));
        if (!battle.Run(loop) || battle.Result is not { } result) return new(null, progress, [.. faults, "came to no end"]);
        var mode = battle switch
        {
            DefenceExhibit => Server.CurrentBattle.Kind.Defence,
            SummonExhibit => Server.CurrentBattle.Kind.Summon,
            LeagueExhibit => Server.CurrentBattle.Kind.League,
            _ => Server.CurrentBattle.Kind.World
        };
        if (result.IsWon && !Server.FinishedBattle.Of(new() { Mode = mode }, new(result.Log), isWon: true).IsPossible)
            faults.Add("won, and no server would believe it");
        if (battle is LeagueExhibit && result.IsWon && !new Server.BattleLog(result.Log).HasBeatenFoes)
            faults.Add("won, but its log tells of somebody who still stands");
        return new(result with { Log = "" }, progress, [.. faults, .. result.Idle.Select(idle => $"stood idle: {idle}")], battle.Reached,
            (loop.Clock.Utc - begun).TotalSeconds);
    }

    /// <summary>A new player takes one of each pair: 32 seeds in a row make every choice once.</summary>
    static string Starters(int seed) =>
        string.Join(',',
            TutorialScript.GET_LIST().Where(row => row.left_hero != 0).Select((pair, i) => (seed >> i & 1) == 0 ? pair.left_hero : pair.right_hero));

    static Progress Known(Fight fight)
    {
        var by = fight.Stage.StartsWith(Stages.March, StringComparison.Ordinal) ? Progress.ForConquest(Stages.Classes.IndexOf(fight.Stage[^1]))
            : Progress.At(fight.Stage.StartsWith(Stages.Colossal, StringComparison.Ordinal)
                ? ColossalTimes[fight.Stage[^1] - '1']
                : fight.Stage[0] is 'b' or 'g' ? DrumrockOpens : fight.Stage);
        int? rank = fight.Rank ?? (fight.Below is { } below ? Math.Min(by.Rank, Math.Max(fight.Endings == "" ? 1 : EndingsBegin, by.Rank - below)) : null);
        return new(rank ?? by.Rank, fight.Tech ?? by.Tech, fight.Gear ?? by.Gear, rank == null ? by.Raised : 0);
    }
}
