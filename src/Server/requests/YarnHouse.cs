/*
 * Opens balls, sells today's guest with his costumes, and hands out the snack box. BallOpen checks
 * and pays, then leaves the finds to one Unrolling for the whole request. TodayHeroPurchase
 * narrows the wish to what the player lacks before it reckons the price. TimeBoxOpen is held back
 * by account.SnackRipe, and Waiting reports that time and the golden gauge.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Balls are unrolled here, today's guest waits, and the snack box fills up by itself.</summary>
[Answers("Game")]
static class YarnHouse
{
    const int Many = 1000;

    public static object BallOpen(Call call)
    {
        var account = call.Account;
        bool isSuper = call.Int("super") switch { 0 => false, 1 => true, _ => throw new Refusal(ErrorCode.Unclear) };
        int count = call.Int("count");
        // Golden balls are opened one at a time, plain ones singly or by the thousand. Any other
        // count, zero and negative ones among them, is refused.
        if (count != 1 && (isSuper || count != Many)) throw new Refusal(ErrorCode.Unclear);
        if (count > (isSuper ? account.BallSuper : account.Ball)) throw new Refusal(ErrorCode.TooLittleYarn);

        var balls = new Unrolling(call, call.Dice);
        if (isSuper)
        {
            account.Pay(ballSuper: 1);
            // The count is compared before it goes up, so this is true for the very first golden
            // ball only.
            bool isFirst = account.School.BallSuperOpen++ == 0; // Captain Saffron promises whoever pulls its end that somebody comes.
            // The gauge runs from 1 to Last. From 0 or from Last it goes to 1, and from Last - 1
            // to Last, where the ball about to be opened holds a newcomer.
            account.Scraps = account.Scraps % GoldenScraps.Last + 1; // A full gauge is seen until the next ball.
            balls.Golden(holdsNewcomer: isFirst || account.Scraps == GoldenScraps.Last);
        }
        else
        {
            account.Pay(ball: count);
            account.School.BallOpen += count;
            // One object serves all the balls, so a hero who joins with one ball is already known
            // to the next.
            for (int i = 0; i < count; i++) balls.Plain();
        }
        return balls.Keep(new(isSuper ? Origin.Place.BallSuper : Origin.Place.Ball), isSuper, count);
    }

    /// <summary>The game names the guest also when only his costumes are wanted: only what is new is paid and told.</summary>
    public static object TodayHeroPurchase(Call call)
    {
        var (account, world) = (call.Account, call.World);
        int guest = call.Int("hero_id");
        if (guest != account.Today.Hero) throw new Refusal(ErrorCode.OfferChanged);
        string asked = call.Text("skin_id");
        // An empty text means that no costume is wanted. Otherwise ids are counted by their
        // commas, and doubles are dropped, so that a costume named twice is neither paid nor added
        // twice.
        int[] skins = asked == "" ? [] : [.. Call.Numbers(asked, asked.Count(sign => sign == ',') + 1).Distinct()];
        // One id that is unknown, special or made for another hero refuses the whole purchase. An
        // empty list passes, which is the case of a guest bought alone.
        if (!Array.TrueForAll(skins, id => world.Skins.TryGetValue(id, out var skin) && skin.Hero == guest && !skin.IsSpecial))
            throw new Refusal(ErrorCode.CostumeOfAnother);

        // Costumes already owned are dropped before the price is summed. A known guest with two
        // costumes asked for and one of them owned costs just the other one.
        skins = [.. skins.Except(account.Skins)];
        bool isNew = !account.Heroes.Exists(hero => hero.id == guest);
        if (!isNew && skins.Length == 0) throw new Refusal(ErrorCode.Taken);
        account.Pay(ballSuper: (isNew ? GuestPrices.Hero : 0) + skins.Sum(id => GuestPrices.Costume(world.Skins[id].Rank)));
        account.Join(guest, world);
        account.Skins.AddRange(skins);
        // hero_id is 0 when only costumes were bought, and skin_id lists the new ones alone.
        return call.WithTotals(new { hero_id = isNew ? guest : 0, ball_super = account.BallSuper, skin_id = string.Join(',', skins) });
    }

    public static object TimeBoxOpen(Call call)
    {
        var (account, box) = (call.Account, call.World.Economy.time_box);
        if (account.SnackRipe > call.Now) throw new Refusal(ErrorCode.Taken);
        // The next wait is counted from the moment of opening, not from when the box was ripe, so
        // waiting longer does not pile up snacks.
        account.SnackRipe = call.Now.AddHours(box.hours);
        // Whether the pass runs at this moment decides gold, chips and the odds of a rare bookmark
        // together.
        var snack = account.PassEnd > call.Now ? box.super_pass : box.normal;
        account.Gold += snack.gold;
        account.Chip += snack.chip;
        // The throw settles whether one bookmark or none is asked for.
        int r_mod = call.Any("mod", call.Dice.NextDouble() < snack.rare_mod ? 1 : 0);
        bool mod_message = call.Give("mod", r_mod, new(Origin.Place.TimeBox, account.PassEnd > call.Now ? "superpass" : "normal"));
        return call.WithTotals(new { r_gold = snack.gold, r_chip = snack.chip, r_mod, mod_message, next_time = Day.Seconds(account.SnackRipe) });
    }

    /// <summary>
    /// Both values are the same ones that TimeBoxOpen returns as next_time and Unrolling.Keep as
    /// open_ball_super, so the game can show them before either is called.
    /// </summary>
    [AddsTo("Login")]
    static object Waiting(Call call) => new { time_box = Day.Seconds(call.Account.SnackRipe), open_ball_super = call.Account.Scraps };
}
