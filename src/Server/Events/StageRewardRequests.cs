namespace Fablemarch.Server;

/// <summary>
/// Requests for the additional reward of certain stages. Each player gets it once, after completing the stage.
/// </summary>
static class StageRewardRequests
{
    const int CardCount = 3; // Number of rewards of different kinds that are drawn.

    public static object StageReward(RequestContext context)
    {
        var (account, pay) = (context.Account, context.Content.Economy.world.event_stage);
        int stage_id = context.Int("stage_id");
        if (!pay.stages.Contains(stage_id)) throw new RequestRefusedException(ErrorCode.Unclear);
        var progress = account.Stages.Find(stage => stage.id == stage_id)!;
        if (!context.Content.Stages[stage_id].IsCleared(progress.stage_now))
            throw new RequestRefusedException(ErrorCode.Locked);
        if (progress.stage_reward) throw new RequestRefusedException(ErrorCode.Taken);

        progress.stage_reward = true;
        var cards = Draw(context, stage_id, withHero: pay.heroes.Contains(stage_id));
        return new
        {
            stage_id,
            kind = cards.Select(card => card.Kind),
            value = cards.Select(card => card.Value),
            message = cards.Select(card => Give(context, card.Kind, card.Value)).ToArray(),
        };
    }

    /// <summary>
    /// Draws rewards of different kinds. Amounts of gold and chips grow with the stage. In some stages, one reward is a
    /// hero whom the player doesn't own.
    /// </summary>
    static (string Kind, int Value)[] Draw(RequestContext context, int stage, bool withHero)
    {
        var (dice, pay) = (context.Dice, context.Content.Economy);
        var choose = pay.world.event_stage.choose;
        int[] strangers = [.. pay.today_hero.order.Where(id =>
            context.Account.Heroes.TrueForAll(hero => hero.id != id))];
        int gold = dice.Next(choose.r_gold[0], choose.r_gold[1] + 1) * stage / 100 * 100; // Whole hundreds.
        int chip = dice.Next(choose.r_chip[0], choose.r_chip[1] + 1) * stage;
        (string, int)[] others =
        [
            ("r_gold", gold),
            ("r_chip", chip),
            ("r_mod_id", context.DrawGift("mod", choose.r_mod_id)),
            ("r_item_id", context.DrawGift("item", choose.r_item_id)),
            ("r_spray_id", context.DrawGift("spray", choose.r_spray_id)),
        ];
        dice.Shuffle(others);
        if (!withHero || strangers.Length == 0) return [.. others.Take(CardCount)];
        return [("r_hero_id", strangers[dice.Next(strangers.Length)]), .. others.Take(CardCount - 1)];
    }

    static bool Give(RequestContext context, string kind, int value)
    {
        switch (kind)
        {
            case "r_gold": context.Account.Earn(gold: value); return false;
            case "r_chip": context.Account.Earn(chip: value); return false;
            case "r_hero_id": context.Account.AddHero(value, context.Content); return false;
            default: return context.Give(kind[2..^3], value, new(RewardPlace.StageRandomBall));
        }
    }
}
