namespace Fablemarch.Game.Tests;

/// <summary>
/// Compares what battles show with recorded films. Each line tells what has changed or begun within a second, see <see cref="FilmReader"/>. Enemies fall soon
/// after they have come, so that the strength of the units has little influence. After an intended change, record the films again:
/// <code>GOLDEN=new dotnet test tests/Game --filter BattleFilm</code>
/// </summary>
public sealed class BattleFilmTests : GameBed
{
    /// <summary>Seconds from the appearance of an enemy to its fall.</summary>
    const int EnemyLife = 3;

    /// <summary>Seconds for which a film continues after the end of the battle.</summary>
    const int Ending = 12;

    /// <summary>Greatest difference of places, in world units, that doesn't count.</summary>
    const float Tolerance = 0.5f;

    /// <param name="seconds">Length of the film if the battle hasn't ended before.</param>
    [TestCase("world-1", 60, "stage=1-3")]
    [TestCase("world-6", 60, "stage=6-3")]
    [TestCase("world-9", 60, "stage=9-3")]
    [TestCase("world-15", 60, "stage=15-3")]
    [TestCase("league", 60)]
    [TestCase("tombstone", 60, "mode=tombstone")]
    [TestCase("summon", 60)]
    [TestCase("defence", 24)]
    [TestCase("conquest", 60)]
    public void Battle_shows_what_is_recorded(string name, int seconds, params string[] options)
    {
        Loop.View.HasWindow = true;
        AutoBattleExhibit battle = name.Split('-')[0] switch
        {
            "world" => new BattleExhibit(), "summon" => new SummonExhibit(), "defence" => new DefenceExhibit(), "conquest" => new ConquestExhibit(),
            _ => new LeagueExhibit(),
        };
        var settings = new Settings();
        foreach (string option in options) settings.Add(option);
        battle.Open(Loop, settings);
        while (!BattleContext.IsOpen || BattleContext.Controller is not { Destroyed: false }) Frame();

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
            else if (BattleContext.Controller!.isStart) FellEnemies(ages);
        }
        RecordedLines.Compare($"battles/{name}.txt", film, Tolerance);
    }

    /// <param name="ages">Seconds for which each enemy has been there.</param>
    static void FellEnemies(Dictionary<SceneObject, int> ages)
    {
        var enemies = new List<SceneObject>();
        BattleContext.Units.GetRedTeam(isIncludeSummon: true, enemies);
        var blow = new DamageCommand(CommandName.IdOf(BattleContext.Heroes.heroStatus[0].Object), 99_999);
        foreach (var enemy in enemies)
            if ((ages[enemy] = ages.GetValueOrDefault(enemy) + 1) >= EnemyLife) Command.send(enemy, Command.Type.commandDoDamageEvent, blow);
    }
}
