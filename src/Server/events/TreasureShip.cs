/*
 * Lets a player draw prizes from the hold of a treasure ship and trade points for a mod. All state
 * lies in the account's ship progress, and only TreasureShipMain calls ship.Call, which begins a
 * new hold or offer; until a first visit the other requests are refused. Each draw takes one piece
 * out of Left and adds a point, and TreasureShipTrade spends those points. Points outlast a change
 * of hold.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

[Answers("Game")]
static class TreasureShip
{
    /// <summary>So many lie on top of the net: whoever pulls one is talked about.</summary>
    const int TopPrizes = 3;

    public static object TreasureShipMain(Call call)
    {
        var (ship, world) = (call.Account.Ship, call.World);
        int nets = ship.Nets;
        ship.Call(world, call.Now);
        // Nets is compared with its value from before ship.Call, so only a new hold is announced,
        // and a first visit (from 0 to 1) is not. The last hold in the list has a saying of its
        // own.
        if (nets > 0 && ship.Nets > nets) Tell(call, ship.Hold(world) == world.Events.ship.holds[^1] ? Saying.Of.ShipSpecial : Saying.Of.ShipRefresh, "");
        return new
        {
            pos = ship.Place(world),
            draw_time = (long)(ship.NetEnds - call.Now).TotalSeconds,
            trade_id = ship.Mod(world),
            trade_time = (long)(ship.DealEnds - call.Now).TotalSeconds,
            trade_point = ship.Points,
            is_trade = ship.Dealt,
        };
    }

    public static object TreasureShipDrawList(Call call)
    {
        var ship = call.Account.Ship;
        // Before the first visit Hold would count from -1, so this must be asked first.
        if (ship.Nets == 0) throw new Refusal(ErrorCode.OfferChanged);
        return new { list = ship.Hold(call.World).prizes.Zip(ship.Left, (prize, left) => new { prize.p, prize.k, prize.i, c = left, prize.m_c }) };
    }

    public static object TreasureShipDraw(Call call)
    {
        var (account, ship, sea) = (call.Account, call.Account.Ship, call.World.Events.ship);
        // Covers both a hold that is empty and a player who has never opened the ship, whose Left
        // has no entries.
        if (ship.Left.Sum() == 0) throw new Refusal(ErrorCode.OfferChanged);
        account.Pay(ball: ShipPrices.Pull);
        // Each piece left is equally likely, so a prize with more pieces comes up more often.
        int at = Find(ship.Left, call.Dice.Next(ship.Left.Sum()));
        ship.Left[at]--;
        ship.Points++;
        var prize = ship.Hold(call.World).prizes[at];
        // How many the player gets depends on the kind: by rank for mods and items, fixed for
        // sprays, rolled for the rest. The + 1 lets the upper bound itself be rolled.
        int r_c = prize.k switch
        {
            "mod" => sea.copies.mod[$"{call.World.ModRanks[prize.i]}"],
            "item" => sea.copies.item[$"{call.World.Items[prize.i].Rank}"],
            "spray" => sea.copies.spray,
            "gold" => call.Dice.Next(sea.gold[0], sea.gold[1] + 1),
            _ => call.Dice.Next(sea.chip[0], sea.chip[1] + 1),
        };
        bool send_message = false;
        if (prize.k == "gold") account.Gold += r_c;
        else if (prize.k == "chip") account.Chip += r_c;
        else send_message = call.Give(prize.k, prize.i, new(Origin.Place.JoeTreasureShipDraw), r_c);
        if (prize.p <= TopPrizes) Tell(call, Saying.Of.ShipDraw, $"{prize.k},{prize.i}");
        return call.WithTotals(new { kind = prize.k, r_id = prize.i, r_c, send_message });
    }

    public static object TreasureShipTrade(Call call)
    {
        var ship = call.Account.Ship;
        int id = call.Int("id");
        // The id is the mod that the player saw; if the offer has changed since, nothing is paid.
        // Deals is checked first because Mod needs at least one offer.
        if (ship.Deals == 0 || id != ship.Mod(call.World)) throw new Refusal(ErrorCode.OfferChanged);
        if (ship.Dealt) throw new Refusal(ErrorCode.DealDone);
        if (ship.Points < ShipPrices.Points) throw new Refusal(ErrorCode.TooFewPoints);
        call.Account.Pay(ballSuper: ShipPrices.BallSuper);
        (ship.Dealt, ship.Points) = (true, ship.Points - ShipPrices.Points);
        Tell(call, Saying.Of.ShipTrade, $"{id}");
        return call.WithTotals(new { r_mod_id = id, r_c = 1, send_message = call.Give("mod", id, new(Origin.Place.JoeTreasureShipTrade)) });
    }

    [AddsTo("Login")]
    static object Place(Call call) => new { t_s_p = call.Account.Ship.Place(call.World) };

    static void Tell(Call call, Saying.Of what, string about) => Talk.Tell(call, new(call.Now, call.Account.Nickname, what, about));

    /// <summary>
    /// Walks through the stacks until the piece falls into one. With left = [1, 2, 5], piece 3
    /// passes the first (2 remain) and the second (0 remain) and ends at index 2. The piece must be
    /// below the sum, or the walk runs off the end.
    /// </summary>
    static int Find(int[] left, int piece)
    {
        int at = 0;
        while (piece >= left[at]) piece -= left[at++];
        return at;
    }
}
