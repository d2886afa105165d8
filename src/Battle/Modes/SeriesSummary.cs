namespace Fablemarch.Battle;

/// <summary>
/// Tells the player who leaves an automatic series during a battle what its earlier battles have brought. Otherwise he
/// would never see it, because the result page appears only after a finished battle.
/// </summary>
static class SeriesSummary
{
    /// <summary>
    /// Shows the rewards as soon as the player is in the lobby. Called before the lobby is loaded, also for a conquest
    /// that ends the battle. Does nothing if there were none, or if the player has seen the result page.
    /// </summary>
    public static void TellInLobby()
    {
        bool isLeftEarly = BattleContext.Controller is { isOver: false } or { IsResultHeldBack: true };
        if (!isLeftEarly) return;
        string rewards = Describe(BatterySavingManager.Instance.Results);
        if (rewards != "")
            IBattleState.Current.RunInLobby(() =>
                PopupMessage.MSG(null, "", $"{Lang.MSG("SERIES_SO_FAR")}\n{rewards}", modal: true, null));
    }

    static string Describe(List<ResultUIData> results)
    {
        var paid = results.FindAll(result => BattleMode.Get(result.kind).RewardsImmediately);
        (string Key, int Amount)[] sums =
        [
            ("GOLD", paid.Sum(result => result.gold)), ("CHIP", paid.Sum(result => result.chip)),
            ("BALL", paid.Sum(result => result.ball)), ("BALL_SUPER", paid.Sum(result => result.ball_super)),
        ];
        var things = paid.SelectMany(NameThings).OfType<string>().CountBy(name => name);
        return string.Join('\n',
            [
                .. sums.Where(sum => sum.Amount > 0).Select(sum =>
                    UIDefine.TEXT_WITH_COUNT(Lang.MSG(sum.Key), sum.Amount)),
                .. things.Select(thing => thing.Value > 1
                    ? UIDefine.TEXT_WITH_COUNT(thing.Key, thing.Value)
                    : thing.Key),
            ]);
    }

    static string?[] NameThings(ResultUIData result) =>
    [
        SprayScript.GET(result.spray_id)?.GetColorNameWithRankColor(),
        ModScript.GET(result.mod_id)?.GetNameWithColor(),
        ItemScript.GET(result.item_id)?.GetNameWithColor(),
        ModScript.GET(result.decryption_mod_id)?.GetNameWithColor(),
    ];
}
