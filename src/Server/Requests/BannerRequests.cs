/*
 * Builds the banner text shown beside a player's name and stores the choice of banner. The three
 * requests end in Text or in the account's Banner field, and the two that take a banner ID read it
 * through GetRequested, which refuses unknown ones. Text looks up the banner's value code in the
 * content; Value turns that code into a string and leaves the numeric ones to Count.
 */
using System.Globalization;

namespace Fablemarch.Server;

/// <summary>
/// Requests to choose the banner beside a player's name. A banner's text has the form ID; clan; nickname; displayed
/// value.
/// </summary>
static class BannerRequests
{
    /// <summary>IDs of the SuperMonsters. A banner refers to one by its index here.</summary>
    internal static readonly int[] SuperMonsters = [9400, 9410, 9420, 9440, 9430];

    public static object BannerInfo(RequestContext context)
    {
        context.Sessions.CheckPlays(context.Session);
        var owner = context.Find(context.Text("nickname")) ?? throw new RequestRefusedException(ErrorCode.NobodyFound);
        return new { banner = TextOf(context, owner) };
    }

    /// <summary>
    /// Previews a banner with the caller's own data. Nothing is stored and the research isn't
    /// checked, so locked banners can be shown too.
    /// </summary>
    public static object BannerIdInfo(RequestContext context) =>
        new { banner = Text(context, context.Account, GetRequested(context)) };

    public static object BannerChange(RequestContext context)
    {
        int banner_id = GetRequested(context);
        // Only a banner listed in BannerResearches needs its research; one without an entry is
        // free to choose.
        if (context.Content.BannerResearches.TryGetValue(banner_id, out int research)
            && !context.Account.Researches.Contains(research))
        {
            throw new RequestRefusedException(ErrorCode.BannerNotYours);
        }
        context.Account.Banner = banner_id;
        return new { banner_id };
    }

    /// <summary>Text of a player's chosen banner.</summary>
    internal static string TextOf(RequestContext context, Account owner) => Text(context, owner, owner.Banner);

    static int GetRequested(RequestContext context) =>
        context.Int("banner_id") is var id && context.Content.BannerValues.ContainsKey(id)
            ? id
            : throw new RequestRefusedException(ErrorCode.Unclear);

    static string Text(RequestContext context, Account owner, int banner)
    {
        // Without a clan the name is null, which leaves the second field empty but keeps both
        // semicolons.
        string? clan = Clans.FindByMember(context, owner.Id)?.Name;
        string value = Value(owner, context.Content.BannerValues.GetValueOrDefault(banner));
        return $"{banner};{clan};{owner.Nickname};{value}";
    }

    static string Value(Account owner, int which) => which switch
    {
        0 => "",
        1 => MessageTime.Write(owner.Begun),
        13 => owner.School.LeagueObtainDate,
        _ => Count(owner, which).ToString(CultureInfo.InvariantCulture),
    };

    /// <summary>
    /// Codes 20 to 69 hold two numbers: the tens select the SuperMonster and the units the rank.
    /// Code 43 gives index 43 / 10 - 2 = 2, monster 9420, and element 3 of its wins. Missing
    /// entries count as 0.
    /// </summary>
    static int Count(Account owner, int which) => which switch
    {
        2 => owner.Exp,
        10 => owner.Records.TotalLeagueWin,
        11 => owner.Records.TotalLeagueKill,
        12 => owner.School.LeagueBoxOpen,
        >= 20 and < 70 =>
            owner.SuperMonsterWins.TryGetValue(SuperMonsters[which / 10 - 2], out var ranks)
                ? ranks.ElementAtOrDefault(which % 10)
                : 0,
        70 => owner.Records.TotalDefence,
        71 => owner.Records.TotalDefenceRound,
        80 => owner.Records.TotalConquest,
        81 => owner.Records.TotalConquestWin,
        82 => owner.Records.TotalConquestKill,
        _ => 0,
    };
}
