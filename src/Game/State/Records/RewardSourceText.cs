using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Game;

/// <summary>Creates texts about the source of a reward, for the history and for letters.</summary>
/// <param name="data">Details separated by commas. Their meaning depends on the place.</param>
public readonly struct RewardSourceText(RewardPlace place, string data)
{
    readonly string[] parts = data.Split(',');

    string First => parts[0];

    string Second => parts.ElementAtOrDefault(1) ?? "";

    public string Title => place switch
    {
        RewardPlace.None => "",
        RewardPlace.World or RewardPlace.WorldFirstClear =>
            $"[{Lang.Format(Key, StageDataScript.GET(Number(First))?.Name)}]",
        RewardPlace.Ball when data != "" => $"[{UIDefine.TEXT_WITH_COUNT(Lang.MSG(Key), BallOpen.MANY)}]",
        RewardPlace.TimeBox => $"[{Pass} {Lang.MSG(Key)}]",
        _ => $"[{Lang.MSG(Key)}]",
    };

    public string Description => place switch
    {
        RewardPlace.World => FormatPlace(Progress(StageDataScript.GET(Number(First)), Number(Second))),
        RewardPlace.Summon or RewardPlace.SummonLoot => FormatPlace(StageUnitScript.GET(Number(First))?.name),
        RewardPlace.Defence or RewardPlace.Fellowship =>
            FormatPlace(place == RewardPlace.Fellowship ? Lang.MSG(First) : First, Second),
        RewardPlace.LeagueBox => FormatPlace(Lang.MSG("DROP_LEAGUE")),
        RewardPlace.Attendance when First == "0" => Lang.MSG("SUPER_PASS_ATTENDANCE_REWARD"),
        RewardPlace.Attendance or RewardPlace.LeagueWeekend => FormatPlace(First),
        RewardPlace.Mission => FormatPlace(MissionScript.GET(Number(First))?.GetTitle()),
        RewardPlace.Research => FormatPlace(ResearchScript.GET(Number(First))?.Name),
        RewardPlace.WorldFirstClear => FormatPlace(Number(Second)),
        RewardPlace.ClanMission => FormatPlace(ClanMissionScript.GET(Number(First))?.name),
        RewardPlace.ToChips => OneOf(("mod", "MOD"), ("item", "ITEM"), ("Spray", "SPRAY")),
        RewardPlace.Combination => OneOf(("mod", "MOD"), ("item", "ITEM"), ("hero", "HERO")),
        RewardPlace.Exploration =>
            FormatPlace(Lang.MSG($"{StageUnitScript.GET(Number(First))?.race}"), Lang.Format("TIME", Second)),
        RewardPlace.StageWeekMission => FormatPlace(Lang.MSG($"{WorldMissionScript.GET(Number(First))?.npc}_NAME")),
        RewardPlace.ClickSchool => First == "" ? "" : FormatPlace(ClickSchoolScript.GET(Number(First))?.name),
        RewardPlace.TimeBox => FormatPlace(Pass),
        RewardPlace.MessageAdmin when data.Split('\n') is [var title, _, ..] => title,
        _ => Format,
    };

    string Key => $"Place{place}";

    string Format => Lang.MSG($"PlaceDesc{place}");

    string Pass => Lang.MSG(First == "normal" ? "FREE" : "SUPER_PASS");

    /// <summary>
    /// Progress of the player in a world stage, in percent. The challenge levels after its completion follow as 101,
    /// 102 and so on.
    /// </summary>
    public static int Progress(StageDataScript? stage, int reached)
    {
        if (stage is not { SubStageCount: > 0 and var last }) return 0;
        return reached > last + 1 ? reached - last + 99 : (int)((reached - 1) / (float)last * 100);
    }

    static int Number(string part) => ServerNumbers.Numbers(part, 1)[0];

    string FormatPlace(params ReadOnlySpan<object?> words) => Lang.Format($"PlaceDesc{place}", words);

    /// <summary>Returns the text for the first detail, if it is one of the known names.</summary>
    string OneOf(params (string Name, string Key)[] known)
    {
        string first = First;
        return known.FirstOrDefault(one => one.Name == first).Key is { } key ? FormatPlace(Lang.MSG(key)) : Format;
    }
}
