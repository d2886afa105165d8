using System.Globalization;
using BATTLE_TYPE = Fablemarch.Tools.MapToolTileManager.BATTLE_TYPE;

namespace Fablemarch.Tools;

/// <summary>Reads from the name of a map to which kind of battle and to which stage it belongs.</summary>
public static class MapName
{
    const string Summon = "war_summon";

    public static BATTLE_TYPE KindOf(string name)
    {
        if (Begins(name, "formation")) return BATTLE_TYPE.FORMATION;
        if (Begins(name, Summon)) return BATTLE_TYPE.SUMMON;
        if (Begins(name, "war_defence")) return BATTLE_TYPE.DEFENCE;
        return Begins(name, "league") || Begins(name, "friendly") ? BATTLE_TYPE.LEAGUE : BATTLE_TYPE.WORLD;
    }

    /// <summary>
    /// Number of the stage to which a map belongs. 1 for maps that belong to none, such as those of tombstones.
    /// </summary>
    public static int StageOf(string name) =>
        int.TryParse(name.Split('-')[0], NumberStyles.None, CultureInfo.InvariantCulture, out int stage) ? stage : 1;

    /// <summary>Whether the monsters of a map come in waves to one place, as in defence battles.</summary>
    public static bool IsWaves(string name) => KindOf(name) switch
    {
        BATTLE_TYPE.DEFENCE => true,
        BATTLE_TYPE.WORLD => StageDataScript.GET(StageOf(name))?.Kind == StageDataScript.KIND.SURVIVAL,
        _ => false,
    };

    /// <summary>Name of the scene with its ground; empty for a formation.</summary>
    public static string SceneOf(string name) => KindOf(name) switch
    {
        BATTLE_TYPE.SUMMON => "WI_ruins_01",
        BATTLE_TYPE.DEFENCE => "WI_colosseum_01",
        BATTLE_TYPE.LEAGUE => "League",
        BATTLE_TYPE.FORMATION => "",
        _ => $"stage_{StageOf(name)}",
    };

    /// <summary>Name of the super monster's figure on a map of the summon mode; empty for other maps.</summary>
    public static string SuperMonsterOf(string name) =>
        Begins(name, Summon) && name.Length > Summon.Length ? name[(Summon.Length + 1)..] : "";

    static bool Begins(string name, string with) => name.StartsWith(with, StringComparison.OrdinalIgnoreCase);
}
