/*
 * Lets a player look at banners and choose one, and writes each as four fields parted by
 * semicolons. Wanted checks the number that the game sends, Text puts the fields together, and
 * Value and Count fetch the figure from the owner's account.
 */
using System.Globalization;

namespace Fablemarch.Server;

/// <summary>What stands beside a player's name: banner; company; name; the figure that the banner boasts of.</summary>
[Answers("Game")]
static class Banners
{
    /// <summary>The giants, in the order in which banners number them.</summary>
    internal static readonly int[] Giants = [9400, 9410, 9420, 9440, 9430];

    public static object BannerInfo(Call call)
    {
        call.Sessions.CheckPlays(call.Session);
        var owner = call.Find(call.Text("nickname")) ?? throw new Refusal(ErrorCode.NobodyFound);
        return new { banner = Of(call, owner) };
    }

    /// <summary>
    /// Shows the banner with the player's own figure before he chooses it; nothing is changed.
    /// </summary>
    public static object BannerIdInfo(Call call) => new { banner = Text(call, call.Account, Wanted(call)) };

    public static object BannerChange(Call call)
    {
        int banner_id = Wanted(call);
        // A banner without an entry in BannerResearches is free to everybody.
        if (call.World.BannerResearches.TryGetValue(banner_id, out int research) && !call.Account.Researches.Contains(research))
            throw new Refusal(ErrorCode.BannerNotYours);
        call.Account.Banner = banner_id;
        return new { banner_id };
    }

    /// <summary>As it hangs beside somebody's name.</summary>
    internal static string Of(Call call, Account owner) => Text(call, owner, owner.Banner);

    static int Wanted(Call call) => call.Int("banner_id") is var id && call.World.BannerValues.ContainsKey(id) ? id : throw new Refusal(ErrorCode.Unclear);

    /// <summary>
    /// All four fields are written even when empty, as the company is for a player without one. A
    /// banner without a value counts as 0, which leaves the figure empty.
    /// </summary>
    static string Text(Call call, Account owner, int banner) =>
        $"{banner};{Companies.Of(call, owner.Id)?.Name};{owner.Nickname};{Value(owner, call.World.BannerValues.GetValueOrDefault(banner))}";

    static string Value(Account owner, int which) => which switch
    {
        0 => "",
        1 => Day.Text(owner.Begun),
        13 => owner.School.LeagueObtainDate,
        _ => Count(owner, which).ToString(CultureInfo.InvariantCulture),
    };

    /// <summary>
    /// From 20 to 69 the tens choose the giant and the units the rank, counted from 0: 43 reads
    /// Giants[2], which is 9420, and there the fourth count. A giant or rank not yet in the account
    /// gives 0.
    /// </summary>
    static int Count(Account owner, int which) => which switch
    {
        2 => owner.Exp,
        10 => owner.Records.TotalLeagueWin,
        11 => owner.Records.TotalLeagueKill,
        12 => owner.School.LeagueBoxOpen,
        >= 20 and < 70 => owner.Giants.TryGetValue(Giants[which / 10 - 2], out var ranks) ? ranks.ElementAtOrDefault(which % 10) : 0,
        70 => owner.Records.TotalDefence,
        71 => owner.Records.TotalDefenceRound,
        80 => owner.Records.TotalConquest,
        81 => owner.Records.TotalConquestWin,
        82 => owner.Records.TotalConquestKill,
        _ => 0,
    };
}
