using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What the pages of the events give comes by letter.</summary>
static class Presents
{
    /// <summary>So many of one thing lie in a letter at most: a shelf has no room for many more.</summary>
    const int ALetter = 20;

    /// <summary>All that an event keeps at a place, in one letter.</summary>
    /// <param name="times">So often what it holds, in as many letters as that takes.</param>
    public static void Send(this Call call, Origin.Place from, EVENT_KIND kind, int place, int times = 1)
    {
        for (; times > ALetter; times -= ALetter) call.Send(from, call.World.Rewards[(kind, place)], ALetter);
        call.Send(from, call.World.Rewards[(kind, place)], times);
    }

    public static void Send(this Call call, Origin.Place from, IEnumerable<Gift> gifts, int times = 1)
    {
        var letter = call.Account.Write(new(from), call.Now);
        foreach (var gift in gifts)
        {
            int count = gift.Count * times;
            switch (gift.Kind)
            {
                case "gold": letter.gold += count; break;
                case "chip": letter.chip += count; break;
                case "ball": letter.ball += count; break;
                case "ball_super": letter.ball_super += count; break;
                default: letter.Enclose(gift.Kind, gift.Rank, gift.Thing > 0 ? gift.Thing : call.Any(gift.Kind, gift.Rank), count); break;
            }
        }
    }

    /// <summary>Any thing of a rank that may be given away.</summary>
    public static int Any(this Call call, string kind, int rank) => call.Dice.GetItems(call.World.Gifts[(kind, rank)].ToArray(), 1)[0];
}
