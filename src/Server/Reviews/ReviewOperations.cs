using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Operations that reviews of heroes and reviews of lineups share.</summary>
static class ReviewOperations
{
    const int PageSize = 10; // Number of reviews on a page.
    const int HighestPage = 100_000; // Highest page number that is accepted.
    const int VoteAgainst = 2; // Highest number of a vote in the request: 2 is a vote against the review.

    /// <summary>
    /// Minimum time between two reviews by the same player. Heroes and lineups are counted separately.
    /// </summary>
    static readonly TimeSpan ReviewInterval = TimeSpan.FromDays(1);

    /// <summary>Order in which reviews are listed.</summary>
    public enum ReviewOrder { Best, Newest, Worst }

    public static object List(RequestContext context, string about)
    {
        var all = Read(context, about);
        // The player's newest review comes first. Older ones are in the list.
        int mine = all.FindLastIndex(one => one.Note.Writer == context.Account.Id),
            page = Math.Clamp(context.Int("page"), 1, HighestPage);
        var own = mine < 0 ? default : all[mine];
        if (mine >= 0) all.RemoveAt(mine);
        var sorted = Sort(all, context.Int("sort") == 1 ? ReviewOrder.Newest : ReviewOrder.Best);
        var list = sorted.Skip((page - 1) * PageSize).Take(PageSize).Select(one => Describe(context, one));
        return new { list, mine = mine < 0 ? null : Describe(context, own) };
    }

    /// <summary>The best review; with empty texts if there is none.</summary>
    public static object Top(RequestContext context, string about)
    {
        var best = Sort(Read(context, about), ReviewOrder.Best).FirstOrDefault();
        return best.Note == null
            ? new { nickname = "", msg = "" }
            : new { nickname = GetWriter(context, best.Note).Name, msg = best.Note.Text };
    }

    /// <summary>Stores a review.</summary>
    /// <param name="last">When the player last wrote a review of this type. It is set to the current time.</param>
    /// <returns>Number of the new review.</returns>
    public static object Write(RequestContext context, StoredReview review, ref DateTime last)
    {
        string text = context.Content.PlayerTexts.Clean(context.Text("msg")).Trim();
        if (text.Length is < ReviewLimits.Shortest or > ReviewLimits.LongestReview)
            throw new RequestRefusedException(ErrorCode.Unclear);
        bool isInvited = !review.IsLineup && context.Account.Events.Runs(EVENT_KIND.STRATEGY);
        if (!isInvited && review.Heroes.Any(hero => hero.r < ReviewLimits.Grown || hero.t < ReviewLimits.Grown))
            throw new RequestRefusedException(ErrorCode.Locked);
        if (context.Now < last + ReviewInterval)
            throw new RequestRefusedException(ErrorCode.WrittenToday, new { wrtime = MessageTime.ToSeconds(last) });
        last = context.Now;
        return new { seq = context.Accounts.Reviews.Write(review with { Text = text,
            Heroes = [.. review.Heroes.Select(hero => hero with { skin = 0, spray = 0, s = 0 })] }) };
    }

    public static object Delete(RequestContext context)
    {
        var review = Find(context);
        if (review.Writer != context.Account.Id) throw new RequestRefusedException(ErrorCode.NotThere);
        context.Accounts.Reviews.Delete(review);
        return new { };
    }

    public static object Recommend(RequestContext context)
    {
        var (review, vote) = (Find(context), context.Int("recommend"));
        if (vote is < 0 or > VoteAgainst || review.Writer == context.Account.Id)
            throw new RequestRefusedException(ErrorCode.Unclear);
        context.Accounts.Reviews.Vote(review, context.Account.Id, vote, context.Now);
        return new { };
    }

    public static object Info(RequestContext context, bool isLineup) =>
        Find(context) is var review && review.IsLineup == isLineup
            ? Describe(context, (review, context.Accounts.Reviews.VotesOn(review, context.Account.Id)))
            : throw new RequestRefusedException(ErrorCode.NotThere);

    /// <summary>
    /// The player's own reviews. All are on the first page, because the game doesn't ask for another.
    /// </summary>
    public static object Mine(RequestContext context, bool isLineup)
    {
        var order = context.Int("sort") switch
        {
            1 => ReviewOrder.Best,
            2 => ReviewOrder.Worst,
            _ => ReviewOrder.Newest,
        };
        var mine = context.Accounts.Reviews.Of(context.Account.Id).Where(review => review.IsLineup == isLineup)
            .Select(review => (review, context.Accounts.Reviews.VotesOn(review, context.Account.Id)));
        return new { list = context.Int("page") > 1
            ? []
            : Sort([.. mine], order).Select(one => Describe(context, one)) };
    }

    /// <summary>Number of positive votes on all reviews about these heroes.</summary>
    public static int Votes(RequestContext context, string about) => Read(context, about).Sum(one => one.Votes.Up);

    static StoredReview Find(RequestContext context)
    {
        int seq = context.Int("seq");
        var review = seq > ReviewStore.LastBotReview
            ? context.Accounts.Reviews.Find(seq)
            : context.Content.BotReviews.Find(seq, context.Now);
        return review ?? throw new RequestRefusedException(ErrorCode.NotThere);
    }

    static List<(StoredReview Note, ReviewStore.Votes Votes)> Read(RequestContext context, string about) =>
        [.. context.Accounts.Reviews.About(about).Concat(context.Content.BotReviews.About(about, context.Now))
            .Select(review => (review, context.Accounts.Reviews.VotesOn(review, context.Account.Id)))];

    static IEnumerable<(StoredReview Note, ReviewStore.Votes Votes)> Sort(
        List<(StoredReview Note, ReviewStore.Votes Votes)> notes, ReviewOrder order) =>
        notes.OrderByDescending(one =>
            order switch
            {
                ReviewOrder.Best => one.Votes.Up - one.Votes.Down,
                ReviewOrder.Worst => one.Votes.Down,
                _ => 0,
            })
            .ThenByDescending(one => one.Note.Time);

    static (string Name, string Company, int Banner) GetWriter(RequestContext context, StoredReview review)
    {
        string clan = Clans.FindByMember(context, review.Writer)?.Name ?? "";
        if (review.Writer < 0 && context.Content.Bots.FindById(review.Writer) is { } bot)
            return (bot.nickname, clan, bot.banner);
        var writer = context.Accounts.Summaries.Find(review.Writer)!;
        return (writer.Nickname, clan, writer.Banner);
    }

    static object Describe(RequestContext context, (StoredReview Note, ReviewStore.Votes Votes) entry)
    {
        var ((like, unlike, recommend), review) = (entry.Votes, entry.Note);
        var (nickname, clan, banner) = GetWriter(context, review);
        return new
        {
            seq = review.Seq, msg = review.Text, nickname, like, unlike, recommend, banner,
            clan_name = clan,
            wrtime = MessageTime.Write(review.Time),
            hero_id = review.Heroes[0].id,
            line_up = string.Join(',', review.Heroes.Select(hero => hero.id)),
            formation = review.Formation,
            chain_attack = review.Chain,
            hero_info = review.IsLineup ? (object)review.Heroes : review.Heroes[0],
        };
    }
}
