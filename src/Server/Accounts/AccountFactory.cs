using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Creates the accounts of new players.</summary>
static class AccountFactory
{
    const int Kinds = 8; // Number of battle modes with lineups of their own.
    const int OpenSlots = 3; // Number of lineups that a new player has for each mode.
    const int ChallengeLevels = 10; // Number of levels of a stage, including the normal one.

    public static Account Of(string nickname, string guest, DateTime now, GameContent content)
    {
        HeroInfo[] heroes =
            [.. content.Starters.Select(id => new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item })];
        var stages = content.Stages.Keys
            .Select(id => new StageInfo { id = id, stage_now = 1, s_f = new int[ChallengeLevels] });
        return new Account
        {
            Nickname = nickname,
            Guest = guest,
            Begun = now,
            Gold = content.Economy.start.gold,
            Chip = content.Economy.start.chip,
            Ball = content.Economy.start.ball,
            BallSuper = content.Economy.start.ball_super,
            Heroes = [.. heroes],
            Stages = [.. stages],
            Lineups = Lineups(string.Join(',', content.Starters), LoginLineupInfo.FirstFormation, "0,0,0"),
        };
    }

    /// <summary>
    /// Creates lineups for all kinds of battle, with the same heroes in every slot that is open from the beginning. The
    /// formation for Summon is always <see cref="LoginLineupInfo.SummonFormation"/>, because the SuperMonster stands in
    /// the middle.
    /// </summary>
    public static LoginLineupInfo[] Lineups(string heroes, string formation, string chain)
    {
        return [.. Enumerable.Range(0, Kinds).Select(Create)];

        LoginLineupInfo Create(int kind)
        {
            string cells = kind == LineupKind.Summon ? LoginLineupInfo.SummonFormation : formation;
            return new()
            {
                pos = 1,
                line_up = [.. Enumerable.Repeat(heroes, OpenSlots)],
                formation = [.. Enumerable.Repeat(cells, OpenSlots)],
                chain_attack = [.. Enumerable.Repeat(chain, OpenSlots)],
            };
        }
    }
}
