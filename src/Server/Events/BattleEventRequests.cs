/*
 * Hands out the rewards of three events: April Fools' Day, the battle present and the completed
 * stages. Each handler checks that its event is running, directly or through Take, and refuses by
 * throwing before it gives anything. Progress is marked in the account's event data before the
 * reward goes out, so a repeated request is refused. The battle reward of April Fools' Day goes by
 * letter, while the other rewards are credited directly and reported in the reply.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests for rewards of events that count battles of one kind or completed stages.</summary>
static class BattleEventRequests
{
    // Value of the column "place" in the table "event_reward" for everything that the box can contain.
    const int BoxPlace = 1;
    const int RewardsOfBox = 3; // Number of rewards that are drawn when the box is opened.

    public static object EventFoolsDayDazo(RequestContext context)
    {
        Take(context, EVENT_KIND.APRIL_FOOL, context.Account.Events.FoolsDay.Battles);
        context.Send(RewardPlace.EventAprilFoolDazo, EVENT_KIND.APRIL_FOOL, 0);
        return new { };
    }

    /// <summary>Opens the box of the April Fools' Day event, which gives three rewards of different kinds.</summary>
    public static object EventFoolsDayBox(RequestContext context)
    {
        var (account, day) = (context.Account, context.Account.Events.FoolsDay);
        account.Events.Check(EVENT_KIND.APRIL_FOOL);
        if (day.BoxAt > context.Now) throw new RequestRefusedException(ErrorCode.Missing);
        // The next opening time is set before the draw and also supplies the countdown in the
        // reply.
        day.BoxAt = context.Now.AddHours(context.Content.Events.box_hours);
        // The spread makes a new array, so the shuffle doesn't reorder the table in the shared
        // game content.
        EventReward[] rewards = [.. context.Content.Rewards[(EVENT_KIND.APRIL_FOOL, BoxPlace)]];
        context.Dice.Shuffle(rewards);
        var reply = new JsonObject { ["time"] = (long)(day.BoxAt - context.Now).TotalSeconds };
        foreach (var reward in rewards.Take(RewardsOfBox))
        {
            if (reward.Kind == "gold") account.Earn(gold: reward.Count);
            else if (reward.Kind == "chip") account.Earn(chip: reward.Count);
            else
            {
                // The table gives only kind and rank here, so the concrete item is drawn now and
                // its ID is returned.
                int id = context.DrawGift(reward.Kind, reward.Rank);
                context.Give(reward.Kind, id, new(RewardPlace.EventAprilFoolBox));
                reply[$"r_{reward.Kind}_id_1"] = id;
                continue;
            }
            // The kind is part of the key, so two drawn rewards of one kind would leave only the
            // later one in the reply.
            reply[$"r_{reward.Kind}_1"] = reward.Count;
        }
        reply["m_c"] = context.LetterCount; // Things for which there is no room come by letter.
        return context.WithTotals(reply);
    }

    public static object EventDazoPresent(RequestContext context)
    {
        Take(context, EVENT_KIND.JPN_DAZO_PRESENT, context.Account.Events.DrumPresent);
        // Each inner list of openings holds the ranks of one parcel. The arrays fix the draws:
        // parcels is read twice below, and a lazy query would draw other mods the second time.
        int[][] parcels = [.. context.Content.Events.openings.Select(ranks =>
            ranks.Select(rank => context.DrawGift("mod", rank)).ToArray())];
        return new
        {
            result = parcels.Select(mods => string.Join(',', mods)).ToArray(),
            r_mod = parcels.SelectMany(mods => mods).Select(Give).ToArray(),
        };

        object Give(int id)
        {
            bool message = context.Give("mod", id, new(RewardPlace.JpnEventDazoPresent));
            return new { id, count = 1, message };
        }
    }

    public static object EventWorldClearPresent(RequestContext context)
    {
        var account = context.Account;
        int id = context.Int("id");
        account.Events.Check(EVENT_KIND.JPN_WORLD_CLEAR);
        // IDs start at 1 and index the reward list as id - 1, so this check must come before the
        // lookup.
        if (id < 1 || id > WorldClearPresent.All.Count) throw new RequestRefusedException(ErrorCode.Unclear);
        if (!context.Content.Stages[id].IsCleared(account.Stages.Find(stage => stage.id == id)!.stage_now))
            throw new RequestRefusedException(ErrorCode.Locked);
        // Add returns false for a stage that was already rewarded. It comes after the check for
        // completion, so a refused request for a locked stage doesn't use up its reward.
        if (!account.Events.RewardedStages.Add(id)) throw new RequestRefusedException(ErrorCode.Taken);
        var (kind, count) = WorldClearPresent.All[id - 1];
        // Yields the count for the one matching currency and 0 for the others, so all four fields
        // are always in the reply.
        int Of(string which) => kind == which ? count : 0;
        var r_gold = Of("gold");
        var r_chip = Of("chip");
        var r_ball = Of("ball");
        var r_ball_super = Of("ball_super");
        account.Earn(r_gold, r_chip, r_ball, r_ball_super);
        return context.WithTotals(new { r_gold, r_chip, r_ball, r_ball_super });
    }

    /// <summary>
    /// Marks a present as taken, or throws if the event is over, the present was taken or its
    /// battles aren't done. The caller must give the reward afterwards.
    /// </summary>
    static void Take(RequestContext context, EVENT_KIND kind, EventPresent present)
    {
        context.Account.Events.Check(kind);
        if (present.IsTaken) throw new RequestRefusedException(ErrorCode.Taken);
        if (!present.IsReady()) throw new RequestRefusedException(ErrorCode.Missing);
        present.IsTaken = true;
    }
}
