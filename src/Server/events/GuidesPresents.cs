/*
 * Pays once for each of the listed stages when its tale has been told. StageReward checks the
 * request and marks the stage, Draw chooses the cards, and Give puts each on the account while the
 * reply is built.
 */
namespace Fablemarch.Server;

/// <summary>Presents for the first victory over six of the stages; a guide keeps each beside its tale.</summary>
[Answers("Game")]
static class GuidesPresents
{
    const int Cards = 3;

    public static object StageReward(Call call)
    {
        var (account, pay) = (call.Account, call.World.Economy.world.event_stage);
        int stage_id = call.Int("stage_id");
        // This also keeps ids that are not listed away from the lookups below.
        if (!pay.stages.Contains(stage_id)) throw new Refusal(ErrorCode.Unclear);
        var progress = account.Stages.Find(stage => stage.id == stage_id)!;
        if (!call.World.Stages[stage_id].IsTold(progress.stage_now)) throw new Refusal(ErrorCode.Locked);
        if (progress.stage_reward) throw new Refusal(ErrorCode.Taken);

        // Marked before the draw, so that asking again is refused as Taken.
        progress.stage_reward = true;
        var cards = Draw(call, stage_id, withHero: pay.heroes.Contains(stage_id));
        return new
        {
            stage_id,
            kind = cards.Select(card => card.Kind),
            value = cards.Select(card => card.Value),
            message = cards.Select(card => Give(call, card.Kind, card.Value)).ToArray(),
        };
    }

    /// <summary>Somebody who has not joined yet, if there is anybody left, and no kind twice. Later tales are worth more.</summary>
    static (string Kind, int Value)[] Draw(Call call, int tale, bool withHero)
    {
        // All five other cards are rolled each time, though at most three are handed out.
        var (dice, pay) = (call.Dice, call.World.Economy);
        // Ranges include their upper end, hence the + 1. Gold is multiplied by the tale and cut
        // down to a full hundred: a roll of 130 for tale 3 makes 390 and pays 300. Chips are not
        // rounded.
        var choose = pay.world.event_stage.choose;
        int[] strangers = [.. pay.today_hero.order.Where(id => call.Account.Heroes.TrueForAll(hero => hero.id != id))];
        (string, int)[] others =
        [
            ("r_gold", dice.Next(choose.r_gold[0], choose.r_gold[1] + 1) * tale / 100 * 100),
            ("r_chip", dice.Next(choose.r_chip[0], choose.r_chip[1] + 1) * tale),
            ("r_mod_id", call.Any("mod", choose.r_mod_id)),
            ("r_item_id", call.Any("item", choose.r_item_id)),
            ("r_spray_id", call.Any("spray", choose.r_spray_id)),
        ];
        dice.Shuffle(others);
        // The hero stands before the shuffled cards, so Take cannot drop him, and two others go
        // with him. With no stranger left, all three come from the others.
        return [.. (withHero && strangers.Length > 0 ? [("r_hero_id", strangers[dice.Next(strangers.Length)]), .. others] : others).Take(Cards)];
    }

    /// <summary>
    /// Gold, chips and heroes answer false; for things it passes on what call.Give says. The slice
    /// cuts the kind out of the card's name: r_mod_id becomes mod.
    /// </summary>
    static bool Give(Call call, string kind, int value)
    {
        switch (kind)
        {
            case "r_gold": call.Account.Gold += value; return false;
            case "r_chip": call.Account.Chip += value; return false;
            case "r_hero_id": call.Account.Join(value, call.World); return false;
            default: return call.Give(kind[2..^3], value, new(Origin.Place.StageRandomBall));
        }
    }
}
