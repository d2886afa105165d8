/*
 * Runs a friendly battle with the league's controller, but with its own score and result. Report
 * tells the server about the end, and only a successful reply leads to Open, which builds and
 * shows the result.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Controls the course of a friendly battle. Its result has points, but no influence on a ranking.</summary>
public sealed class FriendlyPlayController : LeaguePlayController
{
    public override string calculationResultPoint()
    {
        // The rank factor is at least 0.1. It is 1 for equal averages and 1.5 if the opponents'
        // average is 50 higher.
        var points = BattleContext.Clock.GetRemainTime() + getSurvivalCount() + getKillCount() + getGiveAllDamage()
            + getGetAllDamage();
        return (points * getRankPoint()).ToString(CultureInfo.InvariantCulture);
    }

    protected override bool IsBlendedIn => true;

    protected override void Report(bool isWin) => FriendlyEnd.Request(WhileAlive((FriendlyEnd end) =>
    {
        if (end.IsSucceed()) ShowWhenDue(() => Open(isWin));
    }));

    void Open(bool isWin)
    {
        var result = new ResultUIData { isWin = isWin };
        result.initFriendly();
        // Parses with the culture that wrote the text, so the decimal separator matches. The cast
        // cuts off the fraction: 812.7 gives 812.
        result.AddPoint((int)float.Parse(calculationResultPoint(), CultureInfo.InvariantCulture), 0);
        Show(result);
    }
}
