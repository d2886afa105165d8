/*
 * Answers the game's requests for the treasure ship, working on the TreasureShipProgress of the
 * requesting account. Only TreasureShipMain calls Update, so it has to run before the others: it
 * fills the hold and sets the trade offer that listing, drawing and trading then rely on. A draw
 * takes one piece out of Left and adds a point, and a trade spends such points on the offered mod.
 * Requests that don't fit the stored progress are refused before anything is paid.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

static class TreasureShipRequests
{
    /// <summary>How many of the best prizes in each hold are announced in the chat when a player draws them.</summary>
    const int TopPrizes = 3;

    public static object TreasureShipMain(RequestContext context)
    {
        var (ship, content) = (context.Account.TreasureShip, context.Content);
        // Read before Update, which raises Nets. A first visit goes from 0 to 1 and isn't
        // announced; going from 1 to 2 is.
        int nets = ship.Nets;
        ship.Update(content, context.Now);
        if (nets > 0 && ship.Nets > nets)
            AnnounceInChat(context,
                ship.Hold(content) == content.Events.ship.holds[^1]
                    ? ChatEntry.ChatEntryKind.ShipSpecial
                    : ChatEntry.ChatEntryKind.ShipRefresh, "");
        return new
        {
            pos = ship.Place(content),
            draw_time = (long)(ship.NetEnds - context.Now).TotalSeconds,
            trade_id = ship.Mod(content),
            trade_time = (long)(ship.DealEnds - context.Now).TotalSeconds,
            trade_point = ship.Points,
            is_trade = ship.Dealt,
        };
    }

    public static object TreasureShipDrawList(RequestContext context)
    {
        var ship = context.Account.TreasureShip;
        if (ship.Nets == 0) throw new RequestRefusedException(ErrorCode.OfferChanged);
        return new { list = ship.Hold(context.Content).prizes.Zip(ship.Left,
            (prize, left) => new { prize.p, prize.k, prize.i, c = left, prize.m_c }) };
    }

    public static object TreasureShipDraw(RequestContext context)
    {
        var account = context.Account;
        var ship = context.Account.TreasureShip;
        // Left is also empty before the first visit, so this covers that case too.
        if (ship.Left.Sum() == 0) throw new RequestRefusedException(ErrorCode.OfferChanged);
        account.Pay(ball: TreasureShipPrices.BallsPerDraw);
        // Each remaining piece is equally likely, so a prize's chance is its share of all the
        // pieces left.
        int at = Find(ship.Left, context.Dice.Next(ship.Left.Sum()));
        ship.Left[at]--;
        ship.Points++;
        var prize = ship.Hold(context.Content).prizes[at];
        // Rolled once and kept, because gold and chips are random and the reply must name the
        // amount that was given.
        int r_c = CountOf(context, prize);
        bool send_message = false;
        if (prize.k == "gold") account.Earn(gold: r_c);
        else if (prize.k == "chip") account.Earn(chip: r_c);
        else send_message = context.Give(prize.k, prize.i, new(RewardPlace.JoeTreasureShipDraw), r_c);
        if (prize.p <= TopPrizes) AnnounceInChat(context, ChatEntry.ChatEntryKind.ShipDraw, $"{prize.k},{prize.i}");
        return context.WithTotals(new { kind = prize.k, r_id = prize.i, r_c, send_message });
    }

    public static object TreasureShipTrade(RequestContext context)
    {
        var ship = context.Account.TreasureShip;
        int id = context.Int("id");
        // Deals must be tested first: at 0, Mod would compute its index from -1. The ID comparison
        // refuses a game that still shows an earlier offer.
        if (ship.Deals == 0 || id != ship.Mod(context.Content))
            throw new RequestRefusedException(ErrorCode.OfferChanged);
        if (ship.Dealt) throw new RequestRefusedException(ErrorCode.DealDone);
        if (ship.Points < TreasureShipPrices.Points) throw new RequestRefusedException(ErrorCode.TooFewPoints);
        context.Account.Pay(ballSuper: TreasureShipPrices.BallSuper);
        (ship.Dealt, ship.Points) = (true, ship.Points - TreasureShipPrices.Points);
        AnnounceInChat(context, ChatEntry.ChatEntryKind.ShipTrade, $"{id}");
        return context.WithTotals(
            new { r_mod_id = id, r_c = 1,
                send_message = context.Give("mod", id, new(RewardPlace.JoeTreasureShipTrade)) });
    }

    /// <summary>Returns how many pieces a prize brings: copies of a thing, or an amount of gold or chips.</summary>
    static int CountOf(RequestContext context, EventSchedule.Prize prize)
    {
        var ship = context.Content.Events.ship;
        switch (prize.k)
        {
            case "mod": return ship.copies.mod[$"{context.Content.ModRanks[prize.i]}"];
            case "item": return ship.copies.item[$"{context.Content.Items[prize.i].Rank}"];
            case "spray": return ship.copies.spray;
            default:
                // Every kind not handled above, except gold, uses the chip range. The upper bound
                // is included, hence the + 1.
                int[] range = prize.k == "gold" ? ship.gold : ship.chip;
                return context.Dice.Next(range[0], range[1] + 1);
        }
    }

    internal static object Place(RequestContext context) =>
        new { t_s_p = context.Account.TreasureShip.Place(context.Content) };

    static void AnnounceInChat(RequestContext context, ChatEntry.ChatEntryKind what, string about) =>
        ChatMessages.SendToAll(context, new(context.Now, context.Account.Nickname, what, about));

    /// <summary>Returns the kind to which a piece belongs.</summary>
    static int Find(int[] left, int piece)
    {
        // Walks through the counts, subtracting each one passed. With left = [2, 0, 3], piece 1
        // gives index 0 and piece 2 gives index 2, as an empty kind is skipped. The piece must be
        // below the sum of left, or the index runs past the end.
        int at = 0;
        while (piece >= left[at]) piece -= left[at++];
        return at;
    }
}
