using System.Globalization;
using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Balance;

/// <summary>
/// Reads battles from the input, one a line, plays them, and writes a line with the outcome of each. A process can have
/// only one game, so there is one process for each core.
/// </summary>
static class Worker
{
    public const string Argument = "--worker";

    /// <summary>The stage at which the war island opens.</summary>
    const string DrumrockOpens = "6-1";

    /// <summary>The rank from which on a hero can take part in a chain attack.</summary>
    const int EndingsBegin = 30;

    /// <summary>
    /// A monster of the summon mode comes once a week. These are the stages that a player has reached when he meets it
    /// at ranks E to S.
    /// </summary>
    static readonly string[] ColossalTimes = [DrumrockOpens, "8-2", "11-1", "14-1", "1-c2", "1-c3"];

    static readonly Lazy<Server.GameContent> server = new(Server.GameContent.Find);

    public static void Run(TextReader orders, TextWriter answers)
    {
        var faults = new List<string>();
        // A folder of its own, so that the player's isn't touched.
        var folder = Directory.CreateTempSubdirectory("fablemarch");
        var loop = Boot.Start(new Settings());
        FileInOutput.Folder = folder.FullName;
        ScriptManager.LoadAllScripts(true);
        loop.Log.Written += line =>
        {
            if (line.Kind >= LogKind.Error)
                faults.Add($"{line.Text} {line.Owner} {string.Join(' ', (line.Trace ?? "").Split('\n').Take(3))}");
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
            Stages.Green or Stages.Stones or Stages.Garden => new LeagueExhibit(),
            Stages.March => new ConquestExhibit(),
            _ => new BattleExhibit()
        };
        string[] where = battle switch
        {
            DefenceExhibit => [$"round={place[1]}", $"hero={progress.Rank}"],
            SummonExhibit =>
                [$"unit={place[1]}", $"rank={place[2]}", $"hero={progress.Rank}", $"health={fight.Health}"],
            LeagueExhibit when place[0] == Stages.Stones =>
                ["mode=tombstone", $"tale={place[1]}", $"grade={place[2]}", $"foes={fight.Foes}",
                    $"places={fight.Places}", $"hero={progress.Rank}"],
            LeagueExhibit =>
                [$"mode={(place[0] == Stages.Garden ? "friendly" : "league")}", $"foes={fight.Foes}",
                    $"places={fight.Places}", $"hero={progress.Rank}"],
            ConquestExhibit => [$"place={place[1]}", $"class={place[2]}", $"hero={progress.Rank}"],
            _ => [$"stage={fight.Stage}", $"rank={progress.Rank}"],
        };
        string[] options = [.. where, $"seed={fight.Seed}",
            $"lineup={(fight.Lineup == Options.Starters ? Starters(fight.Seed) : fight.Lineup)}",
            $"tech={progress.Tech}", FormattableString.Invariant($"gear={progress.Gear}"), $"raised={progress.Raised}",
            $"vanish={fight.Vanish}", $"things={fight.Things}", $"endings={fight.Endings}",
            "skills=yes"];
        foreach (string option in options) settings.Add(option);
        var begun = loop.Clock.Utc;
        battle.Open(loop, settings);
        var lineups = LineupManager.Instance;
        foreach (var kind in (LineupManager.KIND[])[LineupManager.KIND.WORLD, LineupManager.KIND.LEAGUE,
            LineupManager.KIND.DEFENCE, LineupManager.KIND.SUMMON])
            // The default of a player who has chosen nothing.
            lineups.SetChainAttack(kind,
                string.Join(',', LineupManager.FirstChain(lineups.GetLineup(kind, completed: false))));
        bool isOver = battle.Run(loop);
        ReportedResult[] rounds =
            [.. battle.RoundReports.Select((round, i) => ReportOf(round, first: NumbersOf(fight)[0], i))];
        if (!isOver || battle.Result is not { } result)
            return new(null, progress, [.. faults, "came to no end"]) { Reports = rounds };
        var log = new Server.BattleLog(result.Log);
        int[] left = battle is SummonExhibit ? LeftOf(fight, log) : [];
        ReportedResult[] reports = battle is DefenceExhibit ? rounds : [ReportOf(fight, battle, result, log, left)];
        faults.AddRange(from report in reports where report.Impossibility != null
                        select $"no server would believe its result: {report.Impossibility}");
        if (battle is LeagueExhibit && result.IsWon && !log.HasBeatenFoes)
            faults.Add("won, but its log tells of somebody who still stands");
        return new(result with { Log = "" }, progress,
            [.. faults, .. result.Idle.Select(idle => $"stood idle: {idle}")], battle.Reached,
            (loop.Clock.Utc - begun).TotalSeconds, PointsOf(fight, battle, log, left))
        {
            Left = left, RoundPoints = battle.RoundPoints, Reports = reports,
        };
    }

    /// <summary>Returns what the server would say about the result of a battle.</summary>
    /// <param name="left">Health that is left of a colossal.</param>
    static ReportedResult ReportOf(Fight fight, AutoBattleExhibit battle, BattleResult result, Server.BattleLog log,
        int[] left)
    {
        var mode = battle switch
        {
            SummonExhibit => Server.CurrentBattle.Kind.Summon,
            LeagueExhibit when fight.Stage == Stages.Garden => Server.CurrentBattle.Kind.Friendly,
            LeagueExhibit when fight.Stage.StartsWith(Stages.Stones, StringComparison.Ordinal) =>
                Server.CurrentBattle.Kind.Tombstone,
            LeagueExhibit => Server.CurrentBattle.Kind.League,
            ConquestExhibit => Server.CurrentBattle.Kind.Conquest,
            _ => Server.CurrentBattle.Kind.World
        };
        var finished = Server.FinishedBattle.Of(new() { Mode = mode }, log, result.IsWon)
            with { EnemyHealth = EnemyHealth(fight, log) };
        if (battle is ConquestExhibit)
            finished = server.Value.ConquestRows[NumbersOf(fight)[0]]
                .WithLimits(finished, server.Value, Stages.Classes.IndexOf(fight.Stage[^1]), before: [], after: []);
        if (battle is SummonExhibit)
            finished = finished with { Shortest = Server.BattleLimits.ShortestSummon(
                HealthOf(fight).Zip(left, (before, after) => (long)Math.Max(0, before - after)).Sum()) };
        double since = result.SecondsSinceLoading;
        return new(result.IsWon, log.Seconds, since, finished.FindImpossibility(since));
    }

    /// <summary>Returns what the server would say about a round of a defence.</summary>
    /// <param name="place">Number of the round within the run, from 0.</param>
    static ReportedResult ReportOf((string Log, double Seconds) round, int first, int place)
    {
        var log = new Server.BattleLog(round.Log);
        bool isWon = log.EndRecord is ["1", ..];
        var battle = new Server.CurrentBattle
        {
            Mode = Server.CurrentBattle.Kind.Defence, FirstRound = first, Round = first + place
        };
        var finished = Server.FinishedBattle.Of(battle, log, isWon);
        return new(isWon, log.Seconds, round.Seconds, finished.FindImpossibility(round.Seconds));
    }

    /// <summary>Returns the points as the server counts them for the rankings.</summary>
    /// <param name="left">Health that is left of a colossal.</param>
    static int PointsOf(Fight fight, AutoBattleExhibit battle, Server.BattleLog log, int[] left)
    {
        switch (battle)
        {
            case DefenceExhibit:
                return battle.RoundPoints.ElementAtOrDefault((int)battle.Reached - NumbersOf(fight)[0]);
            case SummonExhibit:
                int[] before = HealthOf(fight);
                return BattlePoints.OfSummon(Math.Max(0, before[0] - left[0]), Outcome.CountLostParts(before, left),
                    NumbersOf(fight)[1]);
            default: return log.Points(Fight.IsChallenge(fight.Stage) ? NumbersOf(fight)[1] : 0);
        }
    }

    /// <summary>Returns the health that a battle has left of a colossal's core and parts.</summary>
    static int[] LeftOf(Fight fight, Server.BattleLog log)
    {
        var monster = server.Value.WarIsland.SuperMonsters[NumbersOf(fight)[0]];
        int[] before = HealthOf(fight), whole = monster.Health(NumbersOf(fight)[1]);
        return [.. monster.Body.Select((piece, i) => log.GetRemainingHealth(piece.Unit, before[i], whole[i]))];
    }

    /// <summary>Returns the health of a colossal's core and parts at the beginning of a battle.</summary>
    static int[] HealthOf(Fight fight) =>
        fight.Health != ""
            ? [.. fight.Health.Split(',').Select(health => int.Parse(health, CultureInfo.InvariantCulture))]
            : server.Value.WarIsland.SuperMonsters[NumbersOf(fight)[0]].Health(NumbersOf(fight)[1]);

    /// <summary>The numbers in the name of a stage: 3 and 2 for "3-2" and for "3-c2".</summary>
    static int[] NumbersOf(Fight fight) =>
        [.. from part in fight.Stage.Split('-')
            let digits = part.TrimStart('c')
            where int.TryParse(digits, CultureInfo.InvariantCulture, out _)
            select int.Parse(digits, CultureInfo.InvariantCulture)];

    /// <summary>
    /// Total hit points of the enemies as the server knows them; 0 in modes in which it doesn't need them.
    /// </summary>
    static double EnemyHealth(Fight fight, Server.BattleLog log)
    {
        if (fight.Stage == Stages.Garden) return 0;
        if (log.Foes != "") return server.Value.HealthOf(log.Foes);
        if (fight.Stage.Split('-') is not [var id, var page]
            || !int.TryParse(id, CultureInfo.InvariantCulture, out int number))
        {
            return 0;
        }
        var stage = server.Value.Stages[number];
        return server.Value.HealthOf(stage,
            page[0] == 'c' ? stage.PageAt(page[1] - '0') : int.Parse(page, CultureInfo.InvariantCulture));
    }

    /// <summary>
    /// The heroes that a new player gets. He chooses one of each pair, and 32 seeds in a row cover all combinations.
    /// </summary>
    static string Starters(int seed) =>
        string.Join(',',
            TutorialScript.GET_LIST().Where(row => row.left_hero != 0)
                .Select((pair, i) => (seed >> i & 1) == 0 ? pair.left_hero : pair.right_hero));

    static Progress Known(Fight fight)
    {
        var by = fight.Stage.StartsWith(Stages.March, StringComparison.Ordinal)
            ? Progress.ForConquest(Stages.Classes.IndexOf(fight.Stage[^1]))
            : Progress.At(fight.Stage.StartsWith(Stages.Colossal, StringComparison.Ordinal)
                ? ColossalTimes[fight.Stage[^1] - '1']
                : char.IsAsciiLetter(fight.Stage[0]) ? DrumrockOpens : fight.Stage);
        int? rank = fight.Rank
            ?? (fight.Below is { } below
                ? Math.Min(by.Rank, Math.Max(fight.Endings == "" ? 1 : EndingsBegin, by.Rank - below))
                : null);
        if (rank is { } chosen && Fight.IsChallenge(fight.Stage)) by = Progress.ForChallenge(fight.Stage, chosen);
        return new(rank ?? by.Rank, fight.Tech ?? by.Tech, fight.Gear ?? by.Gear, rank == null ? by.Raised : 0);
    }
}
