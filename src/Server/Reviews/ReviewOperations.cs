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
        int own = all.FindLastIndex(one => one.Writer == context.Account.Id),
            page = Math.Clamp(context.Int("page"), 1, HighestPage);
        object? mine = null;
        if (own >= 0)
        {
            mine = Describe(context, [all[own]]).FirstOrDefault();
            all.RemoveAt(own);
        }
        var sorted = Sort(all, context.Int("sort") == 1 ? ReviewOrder.Newest : ReviewOrder.Best);
        return new { list = Describe(context, sorted.Skip((page - 1) * PageSize).Take(PageSize)), mine };
    }

    /// <summary>The best review; with empty texts if there is none.</summary>
    public static object Top(RequestContext context, string about)
    {
        var best = Sort(Read(context, about), ReviewOrder.Best).Select(one => Find(context, one.Seq))
            .FirstOrDefault(review => review != null);
        return best == null
            ? new { nickname = "", msg = "" }
            : new { nickname = GetWriter(context, best).Name, msg = best.Text };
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
            ? Describe(context, review)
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
            .Select(review => CountVotes(context, review));
        return new { list = context.Int("page") > 1 ? [] : Describe(context, Sort(mine, order)) };
    }

    /// <summary>Number of positive votes on all reviews about these heroes.</summary>
    public static int Votes(RequestContext context, string about) =>
        context.Accounts.Reviews.CountVotesFor(about, context.Now) + ReadBotReviews(context, about).Sum(one => one.Up);

    static StoredReview Find(RequestContext context) =>
        Find(context, context.Int("seq")) ?? throw new RequestRefusedException(ErrorCode.NotThere);

    /// <returns>Null if there is no such review, or its writer's account was damaged and lost.</returns>
    static StoredReview? Find(RequestContext context, int seq)
    {
        if (seq <= ReviewStore.LastBotReview) return context.Content.BotReviews.Find(seq, context.Now);
        var review = context.Accounts.Reviews.Find(seq);
        return review != null && context.Accounts.Summaries.Find(review.Writer) != null ? review : null;
    }

    static List<ReviewStore.ListedReview> Read(RequestContext context, string about) =>
        [.. context.Accounts.Reviews.About(about), .. ReadBotReviews(context, about)];

    static IEnumerable<ReviewStore.ListedReview> ReadBotReviews(RequestContext context, string about) =>
        context.Content.BotReviews.About(about, context.Now).Select(review => CountVotes(context, review));

    static ReviewStore.ListedReview CountVotes(RequestContext context, StoredReview review)
    {
        var (up, down, _) = context.Accounts.Reviews.VotesOn(review, context.Account.Id);
        return new(review.Seq, review.Writer, review.Time, up, down);
    }

    static IEnumerable<ReviewStore.ListedReview> Sort(IEnumerable<ReviewStore.ListedReview> reviews,
        ReviewOrder order) =>
        reviews.OrderByDescending(one =>
            order switch
            {
                ReviewOrder.Best => one.Up - one.Down,
                ReviewOrder.Worst => one.Down,
                _ => 0,
            })
            .ThenByDescending(one => one.Time);

    static (string Name, string Company, int Banner) GetWriter(RequestContext context, StoredReview review)
    {
        string clan = Clans.FindByMember(context, review.Writer)?.Name ?? "";
        if (review.Writer < 0 && context.Content.Bots.FindById(review.Writer) is { } bot)
            return (bot.nickname, clan, bot.banner);
        var writer = context.Accounts.Summaries.Find(review.Writer)!;
        return (writer.Nickname, clan, writer.Banner);
    }

    /// <summary>Reads reviews, and describes them for the game. Those that can't be read are left out.</summary>
    static IEnumerable<object> Describe(RequestContext context, IEnumerable<ReviewStore.ListedReview> reviews) =>
        reviews.Select(one => Find(context, one.Seq)).OfType<StoredReview>()
            .Select(review => Describe(context, review));

    static object Describe(RequestContext context, StoredReview review)
    {
        var (like, unlike, recommend) = context.Accounts.Reviews.VotesOn(review, context.Account.Id);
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
