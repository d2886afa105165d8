/*
 * Runs a friendly battle like a league battle, but with its own score, and shows the result once
 * the server has confirmed the end.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Course of a friendly battle. Its result only has points, which are not ranked.</summary>
public sealed class FriendlyPlayController : LeaguePlayController
{
    /// <summary>
    /// The sum is multiplied by the rank points, so with 0 of them the score is 0.
    /// </summary>
    public override string calculationResultPoint() =>
        ((BattleContext.Clock.GetRemainTime() + getSurvivalCount() + getKillCount() + getGiveAllDamage() + getGetAllDamage())
            * getRankPoint()).ToString(CultureInfo.InvariantCulture);

    protected override bool IsBlendedIn => true;

    protected override void Report(bool isWin) => FriendlyEnd.Request(WhileAlive((FriendlyEnd end) =>
    {
        if (!end.IsSucceed()) return;
        var result = new ResultUIData { isWin = isWin };
        result.initFriendly();
        // The cast cuts off the fraction: 12.9 counts as 12.
        result.AddPoint((int)float.Parse(calculationResultPoint(), CultureInfo.InvariantCulture), 0);
        Show(result);
    }));
}
