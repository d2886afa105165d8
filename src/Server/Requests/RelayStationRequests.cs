using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests of the RelayStation screen: open balls, buy today's hero, and open the time box.</summary>
static class RelayStationRequests
{
    const int BallsAtOnce = 1000; // Balls are opened one by one, or so many at once.

    public static object BallOpen(RequestContext context)
    {
        var account = context.Account;
        bool isSuper = context.Int("super") switch
        {
            0 => false,
            1 => true,
            _ => throw new RequestRefusedException(ErrorCode.Unclear),
        };
        int count = context.Int("count");
        if (count != 1 && (isSuper || count != BallsAtOnce)) throw new RequestRefusedException(ErrorCode.Unclear);
        if (count > (isSuper ? account.BallSuper : account.Ball))
            throw new RequestRefusedException(ErrorCode.TooFewBalls);

        var balls = new BallOpening(context, context.Dice);
        if (isSuper)
        {
            account.Pay(ballSuper: 1);
            // The first super ball always contains a new hero, as the tutorial promises.
            bool isFirst = account.School.BallSuperOpen++ == 0;
            // The count stays at its maximum until the next ball, so that the game can show it.
            account.GuaranteedHeroCount = account.GuaranteedHeroCount % GuaranteedHeroDraw.DrawsForHero + 1;
            balls.OpenBallSuper(
                holdsNewcomer: isFirst || account.GuaranteedHeroCount == GuaranteedHeroDraw.DrawsForHero);
        }
        else
        {
            account.Pay(ball: count);
            account.School.BallOpen += count;
            for (int i = 0; i < count; i++) balls.OpenBall();
        }
        var source = new RewardSource(isSuper ? RewardPlace.BallSuper : RewardPlace.Ball, count == 1 ? "" : $"{count}");
        return balls.Keep(source, isSuper, count);
    }

    /// <summary>
    /// Buys today's hero and skins. The request names the hero even if only skins are wanted. The player pays and gets
    /// only what is missing.
    /// </summary>
    public static object TodayHeroPurchase(RequestContext context)
    {
        var (account, content) = (context.Account, context.Content);
        int heroId = context.Int("hero_id");
        if (heroId != account.Today.Hero) throw new RequestRefusedException(ErrorCode.OfferChanged);
        string skinList = context.Text("skin_id");
        int[] skins = skinList == ""
            ? []
            : [.. RequestContext.Numbers(skinList, skinList.Count(sign => sign == ',') + 1).Distinct()];
        if (!Array.TrueForAll(skins,
            id => content.Skins.TryGetValue(id, out var skin) && skin.Hero == heroId && !skin.IsSpecial))
        {
            throw new RequestRefusedException(ErrorCode.CostumeOfAnother);
        }

        skins = [.. skins.Except(account.Skins)];
        bool isNew = !account.Heroes.Exists(hero => hero.id == heroId);
        if (!isNew && skins.Length == 0) throw new RequestRefusedException(ErrorCode.Taken);
        account.Pay(
            ballSuper: (isNew ? TodayHeroPrices.Hero : 0)
                + skins.Sum(id => TodayHeroPrices.Costume(content.Skins[id].Rank)));
        account.AddHero(heroId, content);
        account.Skins.AddRange(skins);
        return context.WithTotals(
            new { hero_id = isNew ? heroId : 0, ball_super = account.BallSuper, skin_id = string.Join(',', skins) });
    }

    public static object TimeBoxOpen(RequestContext context)
    {
        var (account, box) = (context.Account, context.Content.Economy.time_box);
        if (account.NextTimeBox > context.Now) throw new RequestRefusedException(ErrorCode.Taken);
        account.NextTimeBox = context.Now.AddHours(box.hours);
        var reward = account.PassEnd > context.Now ? box.super_pass : box.normal;
        account.Earn(reward.gold, reward.chip);
        int r_mod = context.DrawGift("mod", context.Dice.NextDouble() < reward.rare_mod ? 1 : 0);
        bool mod_message = context.Give("mod", r_mod,
            new(RewardPlace.TimeBox, account.PassEnd > context.Now ? "superpass" : "normal"));
        return context.WithTotals(new { r_gold = reward.gold, r_chip = reward.chip, r_mod, mod_message,
            next_time = MessageTime.ToSeconds(account.NextTimeBox) });
    }

    /// <summary>Creates the part of the login's reply about time box and guaranteed hero.</summary>
    internal static object CreateReply(RequestContext context) =>
    new { time_box = MessageTime.ToSeconds(context.Account.NextTimeBox),
        open_ball_super = context.Account.GuaranteedHeroCount };
}
