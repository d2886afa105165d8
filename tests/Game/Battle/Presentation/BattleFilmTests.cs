namespace Fablemarch.Game.Tests;

/// <summary>
/// Compares what battles show with recorded films. Each line tells what has changed or begun within a second, see
/// <see cref="FilmReader"/>. The units of the losing side fall soon, so that the strength of the units has little
/// influence. All heroes take part. After an intended change, record the films again:
/// <code>GOLDEN=new dotnet test tests/Game --filter BattleFilm</code>
/// </summary>
public sealed class BattleFilmTests : GameBed
{
    /// <summary>Seconds from the appearance of a unit of the losing side to its fall.</summary>
    const int LifeSeconds = 3;

    /// <summary>Seconds for which a film continues after the end of the battle.</summary>
    const int Ending = 12;

    /// <summary>Greatest difference of places, in world units, that doesn't count.</summary>
    const float Tolerance = 0.5f;

    /// <param name="seconds">Length of the film if the battle hasn't ended before.</param>
    [TestCase("world-1", 60, "stage=1-3")]
    [TestCase("world-6", 60, "stage=6-3", "lineup=1,3,4,5,10")]
    [TestCase("world-9", 60, "stage=9-3", "lineup=11,13,16,18,19")]
    [TestCase("world-15", 60, "stage=15-3", "lineup=22,23,27,28,29")]
    [TestCase("defeat", 30, "stage=3-3", "lineup=34,35,36,46,49")]
    [TestCase("league", 60)]
    [TestCase("league-defeat", 30, "lineup=34,35,36,46,49")]
    [TestCase("tombstone", 60, "mode=tombstone", "lineup=51,54,57,60,62")]
    [TestCase("summon", 60, "lineup=34,35,36,46,49")]
    [TestCase("summon-defeat", 30, "lineup=1,3,4,5,10")]
    [TestCase("defence", 24)]
    [TestCase("conquest", 60, "lineup=51,54,57,60,62")]
    public void Battle_shows_what_is_recorded(string name, int seconds, params string[] options)
    {
        Loop.View.HasWindow = true;
        AutoBattleExhibit battle = name.Split('-')[0] switch
        {
            "world" or "defeat" => new BattleExhibit(), "summon" => new SummonExhibit(), "defence" =>
                new DefenceExhibit(), "conquest" => new ConquestExhibit(),
            _ => new LeagueExhibit(),
        };
        var settings = new Settings();
        foreach (string option in options) settings.Add(option);
        battle.Open(Loop, settings);
        while (!BattleContext.IsOpen || BattleContext.Controller == null) Frame();

        bool isDefeat = name.EndsWith("defeat", StringComparison.Ordinal);
        var film = new List<string>();
        var reader = new FilmReader(Loop);
        var ages = new Dictionary<SceneObject, int>();
        while (film.Count < seconds)
        {
            for (float passed = 0; passed < 1; passed += FrameTime)
            {
                Frame();
                reader.NoteBeginnings();
            }
            film.Add($"{film.Count + 1} s: {string.Join(RecordedLines.Separator, reader.DescribeChanges())}");
            Loop.Scenes.Find("Watch").OrNull()?.Destroy(); // This observer would stop the battle at its end.
            if (BattleContext.IsOver) seconds = Math.Min(seconds, film.Count + Ending);
            else if (BattleContext.Controller!.isStart) Fell(isDefeat, ages);
        }
        RecordedLines.Compare($"Battles/{name}.txt", film, Tolerance);
    }

    /// <summary>Fells the units of one side that have been there for long enough.</summary>
    /// <param name="ages">Seconds for which each of them has been there.</param>
    static void Fell(bool isBlue, Dictionary<SceneObject, int> ages)
    {
        List<SceneObject> blue = [], red = [];
        BattleContext.Units.GetBlueTeam(isIncludeSummon: true, blue);
        BattleContext.Units.GetRedTeam(isIncludeSummon: true, red);
        var (falling, others) = isBlue ? (blue, red) : (red, blue);
        foreach (var unit in falling)
            if ((ages[unit] = ages.GetValueOrDefault(unit) + 1) >= LifeSeconds && others.Count > 0)
                Command.send(unit, Command.Type.commandDoDamageEvent,
                    new DamageCommand(CommandName.IdOf(others[0]), 99_999));
    }
}
