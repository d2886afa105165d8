using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Sends the rewards of events by mail.</summary>
static class EventRewardMail
{
    /// <summary>
    /// Maximum number of times that the same reward is put into one letter. A player's inventory has space for few
    /// more.
    /// </summary>
    const int MostRewardsInLetter = 20;

    /// <summary>
    /// Sends the rewards that the table "event_reward" lists for one step of an event, such as a box or a milestone.
    /// </summary>
    /// <param name="times">How often the rewards are given. Large numbers are split into several letters.</param>
    public static void Send(this RequestContext context, RewardPlace from, EVENT_KIND kind, int place, int times = 1)
    {
        for (; times > MostRewardsInLetter; times -= MostRewardsInLetter)
            context.Send(from, context.Content.Rewards[(kind, place)], MostRewardsInLetter);
        context.Send(from, context.Content.Rewards[(kind, place)], times);
    }

    public static void Send(this RequestContext context, RewardPlace from, IEnumerable<EventReward> rewards,
        int times = 1)
    {
        var letter = context.Account.AddLetter(new(from), context.Now);
        foreach (var reward in rewards)
        {
            int count = reward.Count * times;
            switch (reward.Kind)
            {
                case "gold": letter.gold += count; break;
                case "chip": letter.chip += count; break;
                case "ball": letter.ball += count; break;
                case "ball_super": letter.ball_super += count; break;
                default:
                    letter.Attach(reward.Kind, reward.Rank,
                        reward.Thing > 0 ? reward.Thing : context.DrawGift(reward.Kind, reward.Rank), count);
                    break;
            }
        }
    }

    /// <summary>Draws a random item of a kind and rank, from those that can be given as a gift.</summary>
    public static int DrawGift(this RequestContext context, string kind, int rank) =>
        context.Dice.GetItems(context.Content.Gifts[(kind, rank)].ToArray(), 1)[0];
}
