/*
 * Builds the account a player begins with from the game content: Of fills it and has Lineups set
 * out the same heroes for each kind of battle. Nothing is stored here, so Id stays 0 until
 * AccountStore.Add inserts the row.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>With what a player sets out.</summary>
static class AccountFactory
{
    /// <summary>
    /// Account indexes its line-ups by kind, so these run from 0 to 7, and kind 4 ignores the
    /// formation passed in.
    /// </summary>
    const int Kinds = 8, OpenSlots = 3, Summon = 4, ChallengeLevels = 10;

    /// <summary>
    /// A starting amount below 0 throws ArithmeticException in the Account setters.
    /// </summary>
    public static Account Of(string nickname, string guest, DateTime now, GameContent content)
    {
        // Their order becomes the places in each line-up: 3 and 7 would give "3,7".
        int[] heroes = [.. content.Starters];
        return new Account
        {
            Nickname = nickname,
            Guest = guest,
            Begun = now,
            Gold = content.Economy.start.gold,
            Chip = content.Economy.start.chip,
            Ball = content.Economy.start.ball,
            BallSuper = content.Economy.start.ball_super,
            Heroes = [.. heroes.Select(id => new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item })],
            Stages = [.. content.Stages.Keys.Select(id => new StageInfo { id = id, stage_now = 1, s_f = new int[ChallengeLevels] })],
            Lineups = Lineups(string.Join(',', heroes), LoginLineupInfo.FirstFormation, "0,0,0"),
        };
    }

    /// <summary>The same for each kind of battle, in all slots that are open from the beginning.</summary>
    public static LoginLineupInfo[] Lineups(string heroes, string formation, string chain) => [.. Enumerable.Range(0, Kinds).Select(kind => new LoginLineupInfo
    {
        pos = 1,
        line_up = [.. Enumerable.Repeat(heroes, OpenSlots)],
        formation = [.. Enumerable.Repeat(kind == Summon ? LoginLineupInfo.SummonFormation : formation, OpenSlots)],
        chain_attack = [.. Enumerable.Repeat(chain, OpenSlots)],
    })];
}
