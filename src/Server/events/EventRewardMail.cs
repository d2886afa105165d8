using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What the pages of the events give comes by letter.</summary>
static class EventRewardMail
{
    /// <summary>So many of one thing lie in a letter at most: a shelf has no room for many more.</summary>
    const int ALetter = 20;

    /// <summary>All that an event keeps at a place, in one letter.</summary>
    /// <param name="times">So often what it holds, in as many letters as that takes.</param>
    public static void Send(this RequestContext context, RewardPlace from, EVENT_KIND kind, int place, int times = 1)
    {
        for (; times > ALetter; times -= ALetter) context.Send(from, context.Content.Rewards[(kind, place)], ALetter);
        context.Send(from, context.Content.Rewards[(kind, place)], times);
    }

    public static void Send(this RequestContext context, RewardPlace from, IEnumerable<EventReward> rewards, int times = 1)
    {
        var letter = context.Account.Write(new(from), context.Now);
        foreach (var reward in rewards)
        {
            int count = reward.Count * times;
            switch (reward.Kind)
            {
                case "gold": letter.gold += count; break;
                case "chip": letter.chip += count; break;
                case "ball": letter.ball += count; break;
                case "ball_super": letter.ball_super += count; break;
                default: letter.Attach(reward.Kind, reward.Rank, reward.Thing > 0 ? reward.Thing : context.Any(reward.Kind, reward.Rank), count); break;
            }
        }
    }

    /// <summary>Any thing of a rank that may be given away.</summary>
    public static int Any(this RequestContext context, string kind, int rank) => context.Dice.GetItems(context.Content.Gifts[(kind, rank)].ToArray(), 1)[0];
}
