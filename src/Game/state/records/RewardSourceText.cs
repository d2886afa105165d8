/*
 * Puts into words where a reward came from: Title is a short name in brackets, Description a
 * sentence with details. Both switch on the place, read the details through First and Second, and
 * look up ids in the script tables. The wording comes from Lang, under keys built from the place's
 * name, so renaming a member of Place changes the keys too.
 */
using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Game;

/// <summary>Texts for the source of a reward, in the history and in messages.</summary>
/// <param name="data">Details separated by commas. Their meaning depends on the place.</param>
public readonly struct RewardSourceText(Place place, string data)
{
    const int BallsAtOnce = 1000;

    /// <summary>
    /// Split gives at least one part even for empty data, so First can't fail; Second falls back to
    /// an empty text.
    /// </summary>
    readonly string[] parts = data.Split(',');

    string First => parts[0];

    string Second => parts.ElementAtOrDefault(1) ?? "";

    /// <summary>
    /// The count of balls is added only if there are details; otherwise Ball takes the last case.
    /// </summary>
    public string Title => place switch
    {
        Place.None => "",
        Place.World or Place.WorldFirstClear => $"[{Lang.FORMAT(Key, StageDataScript.GET(Number(First))?.Name)}]",
        Place.Ball when data != "" => $"[{UIDefine.TEXT_WITH_COUNT(Lang.MSG(Key), BallsAtOnce)}]",
        Place.TimeBox => $"[{Pass} {Lang.MSG(Key)}]",
        _ => $"[{Lang.MSG(Key)}]",
    };

    /// <summary>
    /// The order matters: Attendance with "0" must come before the general Attendance. World shows
    /// percent: with 10 sub-stages, reaching 6 gives 50, 11 gives 100 and 12 gives 101.
    /// MessageAdmin splits the whole data by lines, not commas, and uses the first only if another
    /// follows; a single line falls through to Format.
    /// </summary>
    public string Description => place switch
    {
        Place.World => Filled(Progress(StageDataScript.GET(Number(First)), Number(Second))),
        Place.Summon or Place.SummonLoot => Filled(StageUnitScript.GET(Number(First))?.name),
        Place.Defence or Place.Fellowship => Filled(place == Place.Fellowship ? Lang.MSG(First) : First, Second),
        Place.LeagueBox => Filled(Lang.MSG("DROP_LEAGUE")),
        Place.Attendance when First == "0" => Lang.MSG("SUPER_PASS_ATTENDANCE_REWARD"),
        Place.Attendance or Place.LeagueWeekend => Filled(First),
        Place.Mission => Filled(MissionScript.GET(Number(First))?.GetTitle()),
        Place.Research => Filled(ResearchScript.GET(Number(First))?.Name),
        Place.WorldFirstClear => Filled(Number(Second)),
        Place.ClanMission => Filled(ClanMissionScript.GET(Number(First))?.name),
        Place.ToChips => OneOf(("mod", "MOD"), ("item", "ITEM"), ("Spray", "SPRAY")),
        Place.Combination => OneOf(("mod", "MOD"), ("item", "ITEM"), ("hero", "HERO")),
        Place.Exploration => Filled(Lang.MSG($"{StageUnitScript.GET(Number(First))?.race}"), Lang.FORMAT("TIME", Second)),
        Place.StageWeekMission => Filled(Lang.MSG($"{WorldMissionScript.GET(Number(First))?.npc}_NAME")),
        Place.ClickSchool => First == "" ? "" : Filled(ClickSchoolScript.GET(Number(First))?.name),
        Place.TimeBox => Filled(Pass),
        Place.MessageAdmin when data.Split('\n') is [var title, _, ..] => title,
        _ => Format,
    };

    string Key => $"Place{place}";

    string Format => Lang.MSG($"PlaceDesc{place}");

    /// <summary>
    /// Whatever isn't "normal" counts as the super pass.
    /// </summary>
    string Pass => Lang.MSG(First == "normal" ? "FREE" : "SUPER_PASS");

    /// <summary>Progress in a stage, in percent. Challenge levels continue from 101.</summary>
    public static int Progress(StageDataScript? stage, int reached) => stage is not { SubStageCount: > 0 and var last } ? 0
        : reached > last + 1 ? reached - last + 99
        : (int)((reached - 1) / (float)last * 100);

    /// <summary>
    /// A part that is missing or no number becomes 0, and the lookups then ask for id 0.
    /// </summary>
    static int Number(string part) => ServerNumbers.Numbers(part, 1)[0];

    string Filled(params ReadOnlySpan<object?> words) => Lang.FORMAT($"PlaceDesc{place}", words);

    /// <summary>
    /// Names must match exactly, including the capital in "Spray". If none does, FirstOrDefault
    /// gives a pair whose Key is null, and the unfilled text is used.
    /// </summary>
    string OneOf(params (string Name, string Key)[] known)
    {
        // Copied to a local because a lambda inside a struct can't use the struct's own members.
        string first = First;
        return known.FirstOrDefault(one => one.Name == first).Key is { } key ? Filled(Lang.MSG(key)) : Format;
    }
}
