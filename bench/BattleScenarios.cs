namespace Fablemarch.Bench;

/// <summary>Measures what a battle costs.</summary>
static class BattleScenarios
{
    static readonly int[] Cast = [1, 2, 3, 5, 42, 53];

    /// <summary>A battle that never ends: all units get their full health back every second.</summary>
    public static Action Fight(int count)
    {
        var loop = Boot.Start(new Settings());
        var testBattle = new TestBattle(loop);
        var everybody = new List<StageUnitStatus>();
        for (int i = 0; i < count; i++)
        {
            bool isBlue = i < count / 2;
            int column = i % (count / 2) / 12;
            everybody.Add(
                testBattle.Place(Cast[i % 6], isBlue, isBlue ? 5 - column : 17 + column,
                    1 + i % (count / 2) % 12 * 1.1f, rank: 40)
                    .Get<StageUnitStatus>()!);
            // With less health, fifty units that attack one would kill it within a second.
            everybody[i].herodata.Hp = 1_000_000;
        }
        loop.Advance(1 / 30f);
        testBattle.Preload();
        testBattle.Fight();
        int frame = 0;
        return () =>
        {
            loop.Advance(1 / 30f);
            if (frame++ % 30 != 0) return;
            foreach (var one in everybody) one.setCurHp();
            Command.resetGamePlay(); // Otherwise its log would grow without end.
        };
    }

    /// <summary>
    /// Plays the first stage again and again, as a player sees it. The returned function says whether a frame counts:
    /// loading, stories and the march between sections don't.
    /// </summary>
    /// <param name="steadyOnly">Whether frames in which a unit enters, falls or leaves don't count either.</param>
    public static Func<bool> World(bool steadyOnly)
    {
        var loop = Boot.Start(new Settings());
        var player = new NullRenderer(loop);
        BattleExhibit? battle = null;
        return () =>
        {
            if (battle is not { Result: null }) (battle = new()).Open(loop, new Settings());
            var roll = UnitCounts.Call();
            loop.Advance(1 / 30f);
            player.Render();
            return roll != null && UnitCounts.Call() is { } now && (!steadyOnly || now == roll);
        };
    }

    /// <summary>
    /// Plays a hundred battles in a row on the grounds of all stages. After the thirtieth the memory must not grow any
    /// more.
    /// </summary>
    /// <returns>Memory in MB, after each ten battles.</returns>
    public static IEnumerable<double> Memory()
    {
        const int Battles = 100, Grounds = 15;
        var loop = Boot.Start(new Settings());
        var player = new NullRenderer(loop);
        ScriptManager.LoadAllScripts(true);
        for (int i = 0; i < Battles; i++)
        {
            string stage = $"{1 + i % Grounds}-1";
            var progress = Progress.At(stage);
            var settings = new Settings();
            foreach (string told in (string[])[$"stage={stage}", $"seed={i}", $"rank={progress.Rank}",
                $"tech={progress.Tech}", $"gear={progress.Gear}"])
                settings.Add(told);
            var battle = new BattleExhibit();
            battle.Open(loop, settings);
            while (battle.Result == null)
            {
                loop.Advance(1 / 30f);
                player.Render();
            }
            if (i % 10 == 9) yield return GC.GetTotalMemory(forceFullCollection: true) / 1048576.0;
        }
    }
}
