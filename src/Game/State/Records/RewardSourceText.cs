using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Game;

/// <summary>Creates texts about the source of a reward, for the history and for letters.</summary>
/// <param name="data">Details separated by commas. Their meaning depends on the place.</param>
public readonly struct RewardSourceText(RewardPlace place, string data)
{
    readonly string[] parts = data.Split(',');

    string First => parts[0];

    /// <summary>The first detail as a number, such as the ID of a stage.</summary>
    int Id => Number(First);

    string Second => parts.ElementAtOrDefault(1) ?? "";

    public string Title => place switch
    {
        RewardPlace.None => "",
        RewardPlace.World or RewardPlace.WorldFirstClear =>
            $"[{Lang.Format(Key, StageDataScript.GET(Id)?.Name)}]",
        RewardPlace.Ball when data != "" => $"[{UIDefine.TEXT_WITH_COUNT(Lang.MSG(Key), BallOpen.MANY)}]",
        RewardPlace.TimeBox => $"[{Pass} {Lang.MSG(Key)}]",
        _ => $"[{Lang.MSG(Key)}]",
    };

    public string Description
    {
        get
        {
            switch (place)
            {
                case RewardPlace.World: return FormatPlace(Progress(StageDataScript.GET(Id), Number(Second)));
                case RewardPlace.Summon or RewardPlace.SummonLoot: return FormatPlace(StageUnitScript.GET(Id)?.name);
                case RewardPlace.Defence: return FormatPlace(First, Second);
                case RewardPlace.Fellowship: return FormatPlace(Lang.MSG(First), Second);
                case RewardPlace.LeagueBox: return FormatPlace(Lang.MSG("DROP_LEAGUE"));
                case RewardPlace.Attendance when First == "0": return Lang.MSG("SUPER_PASS_ATTENDANCE_REWARD");
                case RewardPlace.Attendance or RewardPlace.LeagueWeekend: return FormatPlace(First);
                case RewardPlace.Mission: return FormatPlace(MissionScript.GET(Id)?.GetTitle());
                case RewardPlace.Research: return FormatPlace(ResearchScript.GET(Id)?.Name);
                case RewardPlace.WorldFirstClear: return FormatPlace(Number(Second));
                case RewardPlace.ClanMission: return FormatPlace(ClanMissionScript.GET(Id)?.name);
                case RewardPlace.ToChips: return OneOf(("mod", "MOD"), ("item", "ITEM"), ("Spray", "SPRAY"));
                case RewardPlace.Combination: return OneOf(("mod", "MOD"), ("item", "ITEM"), ("hero", "HERO"));
                case RewardPlace.Exploration:
                    return FormatPlace(Lang.MSG($"{StageUnitScript.GET(Id)?.race}"), Lang.Format("TIME", Second));
                case RewardPlace.StageWeekMission:
                    return FormatPlace(Lang.MSG($"{WorldMissionScript.GET(Id)?.npc}_NAME"));
                case RewardPlace.ClickSchool when First == "": return "";
                case RewardPlace.ClickSchool: return FormatPlace(ClickSchoolScript.GET(Id)?.name);
                case RewardPlace.MessageAdmin when data.Split('\n') is [var title, _, ..]: return title;
                default: return Format;
            }
        }
    }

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
