/*
 * Pays four presents: two for counted battles, one from a box that opens again after some hours,
 * and one for tales that were told. Each request passes Fair.Check, which refuses once the event
 * is over, and leaves its mark on the account before anything is paid, so that the same present is
 * not given twice. What is given goes out by letter, through Give, or straight onto the account's
 * balances.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Five battles of one kind bring a present; and whatever pays for tales that are told.</summary>
[Answers("Game")]
static class BattleEvents
{
    const int BoxPlace = 1, Cards = 3;

    /// <summary>
    /// Take throws when nothing is due, so it has to come before the letter is written.
    /// </summary>
    public static object EventFoolsDayDazo(Call call)
    {
        Take(call, EVENT_KIND.APRIL_FOOL, call.Account.Fair.UpsideDown.Battles);
        call.Send(Origin.Place.EventAprilFoolDazo, EVENT_KIND.APRIL_FOOL, 0);
        return new { };
    }

    /// <summary>Three cards of three kinds. The game knows fifteen places for them, three a kind: the first of each is enough.</summary>
    public static object EventFoolsDayBox(Call call)
    {
        var (account, day) = (call.Account, call.Account.Fair.UpsideDown);
        account.Fair.Check(EVENT_KIND.APRIL_FOOL);
        if (day.BoxAt > call.Now) throw new Refusal(ErrorCode.Missing);
        // Set before the gifts are drawn: until box_hours have passed, a further request is
        // refused as Missing.
        day.BoxAt = call.Now.AddHours(call.World.Events.box_hours);
        // A copy, because the shuffle works in place and the world's own list must keep its order.
        Gift[] gifts = [.. call.World.Rewards[(EVENT_KIND.APRIL_FOOL, BoxPlace)]];
        call.Dice.Shuffle(gifts);
        var reply = new JsonObject { ["time"] = (long)(day.BoxAt - call.Now).TotalSeconds };
        foreach (var gift in gifts.Take(Cards))
        {
            if (gift.Kind == "gold") account.Gold += gift.Count;
            else if (gift.Kind == "chip") account.Chip += gift.Count;
            else
            {
                // Other kinds bring one random thing of the gift's rank. The reply then names its
                // id and not a count, which is why the loop continues early.
                int id = call.Any(gift.Kind, gift.Rank);
                call.Give(gift.Kind, id, new(Origin.Place.EventAprilFoolBox));
                reply[$"r_{gift.Kind}_id_1"] = id;
                continue;
            }
            reply[$"r_{gift.Kind}_1"] = gift.Count;
        }
        return call.WithTotals(reply);
    }

    public static object EventDazoPresent(Call call)
    {
        Take(call, EVENT_KIND.JPN_DAZO_PRESENT, call.Account.Fair.DrumPresent);
        // One mod is drawn for each rank. The arrays hold the draws fast, since both result and
        // r_mod read them: ranks [[1, 2], [3]] give two strings in result, but three entries in
        // r_mod.
        int[][] parcels = [.. call.World.Events.openings.Select(ranks => ranks.Select(rank => call.Any("mod", rank)).ToArray())];
        return new
        {
            result = parcels.Select(mods => string.Join(',', mods)).ToArray(),
            r_mod = parcels.SelectMany(mods => mods)
                .Select(id => new { id, count = 1, message = call.Give("mod", id, new(Origin.Place.JpnEventDazoPresent)) }).ToArray(),
        };
    }

    public static object EventWorldClearPresent(Call call)
    {
        var account = call.Account;
        int id = call.Int("id");
        account.Fair.Check(EVENT_KIND.JPN_WORLD_CLEAR);
        if (id < 1 || id > WorldClearPresent.All.Count) throw new Refusal(ErrorCode.Unclear);
        if (!call.World.Stages[id].IsTold(account.Stages.Find(stage => stage.id == id)!.stage_now)) throw new Refusal(ErrorCode.Locked);
        // Add both tests and marks, so it stands after the other checks: a tale that is still
        // locked must not be noted as paid.
        if (!account.Fair.Told.Add(id)) throw new Refusal(ErrorCode.Taken);
        var (kind, count) = WorldClearPresent.All[id - 1];
        // The reply names all four kinds, with zero for those that this present does not hold.
        int Of(string which) => kind == which ? count : 0;
        var (r_gold, r_chip, r_ball, r_ball_super) = (Of("gold"), Of("chip"), Of("ball"), Of("ball_super"));
        account.Gold += r_gold;
        account.Chip += r_chip;
        account.Ball += r_ball;
        account.BallSuper += r_ball_super;
        return call.WithTotals(new { r_gold, r_chip, r_ball, r_ball_super });
    }

    /// <summary>
    /// Throws unless the event runs and its present is ready and not yet taken; then marks it, and
    /// leaves the paying to the caller.
    /// </summary>
    static void Take(Call call, EVENT_KIND kind, EventPresent present)
    {
        call.Account.Fair.Check(kind);
        if (present.IsTaken) throw new Refusal(ErrorCode.Taken);
        if (!present.IsReady()) throw new Refusal(ErrorCode.Missing);
        present.IsTaken = true;
    }
}
