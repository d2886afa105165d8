namespace Fablemarch.Bench;

/// <summary>What a battle costs.</summary>
static class BattleScenarios
{
    static readonly int[] Cast = [1, 2, 3, 5, 42, 53];

    /// <summary>A fight of two dozen that never ends: whoever is hurt is well again after a second.</summary>
    public static Action Fight()
    {
        var loop = Boot.Start(new Settings());
        var arena = new Arena(loop);
        var everybody = new List<StageUnitStatus>();
        for (int i = 0; i < 24; i++) everybody.Add(arena.Place(Cast[i % 6], isBlue: i < 12, i < 12 ? 5 : 17, 1 + i % 12 * 1.1f, rank: 40).Get<StageUnitStatus>()!);
        loop.Advance(1 / 30f);
        arena.Preload();
        arena.Fight();
        int frame = 0;
        return () =>
        {
            loop.Advance(1 / 30f);
            if (frame++ % 30 != 0) return;
            foreach (var one in everybody) one.setCurHp();
            Command.resetGamePlay(); // Or its log would grow without end.
        };
    }

    /// <summary>The first stage again and again, as a player sees it. Loading, story and the march between sections do not count.</summary>
    /// <param name="steadyOnly">Nor do the frames in which somebody enters, falls or leaves.</param>
    public static Func<bool> World(bool steadyOnly)
    {
        var loop = Boot.Start(new Settings());
        var player = new Onlooker(loop);
        BattleExhibit? battle = null;
        return () =>
        {
            if (battle is not { Result: null }) (battle = new()).Open(loop, new Settings());
            var roll = Roll.Call();
            loop.Advance(1 / 30f);
            player.Look();
            return roll != null && Roll.Call() is { } now && (!steadyOnly || now == roll);
        };
    }
}
