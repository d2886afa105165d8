using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>A match that is played for its own sake: all that comes of it is a number to boast of.</summary>
public sealed class FriendlyPlayController : LeaguePlayController
{
    public override string calculationResultPoint() =>
        ((BattleContext.Clock.GetRemainTime() + getSurvivalCount() + getKillCount() + getGiveAllDamage() + getGetAllDamage())
            * getRankPoint()).ToString(CultureInfo.InvariantCulture);

    protected override bool IsBlendedIn => true;

    protected override void Report(bool isWin) => FriendlyEnd.Request(WhileAlive((FriendlyEnd end) =>
    {
        if (!end.IsSucceed()) return;
        var result = new ResultUIData { isWin = isWin };
        result.initFriendly();
        result.AddPoint((int)float.Parse(calculationResultPoint(), CultureInfo.InvariantCulture), 0);
        Show(result);
    }));
}
