namespace Fablemarch.Server;

/// <summary>
/// Reviews by bots. Each one is published again every 90 days and gets its votes within two weeks, so that there are
/// always new ones. Everything is calculated from the date, so nothing is stored.
/// </summary>
sealed class BotReviews(GameContent content, BotReviews.ReviewsFile reviews)
{
    const int MinutesADay = 1440;

    /// <summary>
    /// Minutes between the reviews of two bots with consecutive IDs, so that they don't all appear at the same time of
    /// day.
    /// </summary>
    const int MinutesBetweenReviews = 97;

    // Reviews by bots are older than this day.
    static readonly DateTime opening = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);
    // Time after which a bot's review appears again as a new one.
    static readonly TimeSpan ReviewCycle = TimeSpan.FromDays(90);
    static readonly TimeSpan VotingTime = TimeSpan.FromDays(14); // Time in which a new review gets all its votes.

    readonly ILookup<string, ReviewRow> all = reviews.heroes.Concat(reviews.lineups)
        .ToLookup(review => StoredReview.KeyOf(review.lineup ?? [review.hero]));

    /// <summary>Returns the reviews by bots of a hero or a lineup.</summary>
    /// <param name="heroes">Hero IDs, see <see cref="StoredReview.About"/>.</param>
    public IEnumerable<StoredReview> About(string heroes, DateTime now) =>
        all[heroes].Select(review => Publish(review, now));

    public StoredReview? Find(int seq, DateTime now)
    {
        var review = all.SelectMany(reviews => reviews).FirstOrDefault(review => review.id == seq);
        return review == null ? null : Publish(review, now);
    }

    /// <summary>Returns a review as it is at the moment.</summary>
    StoredReview Publish(ReviewRow one, DateTime now)
    {
        var firstTime = opening.AddDays(-one.days_ago).AddMinutes(one.id * MinutesBetweenReviews % MinutesADay);
        long since = (now - firstTime).Ticks % ReviewCycle.Ticks;
        var age = new TimeSpan(since < 0 ? since + ReviewCycle.Ticks : since);
        double shareOfVotes = Math.Min(1, age / VotingTime);
        var bot = content.Bots.All.First(somebody => somebody.id == one.person);
        int[] heroes = one.lineup == null ? [one.hero] : bot.lineup;
        var review = new StoredReview(one.id, -one.person, now - age, one.text,
            [.. heroes.Select(hero => content.Bots.CreateHero(bot, hero))],
            Up: (int)(one.good * shareOfVotes), Down: (int)(one.bad * shareOfVotes));
        return review.IsLineup
            ? review with { Formation = Rules.FormationCode.Encode(bot.formation), Chain = string.Join(',', bot.chain) }
            : review;
    }

    /// <summary>Contents of content/world/reviews.json.</summary>
    public sealed record ReviewsFile(ReviewRow[] heroes, ReviewRow[] lineups);

    /// <summary>A review by a bot.</summary>
    /// <param name="lineup">If set, the review is about the bot's own lineup instead of a hero.</param>
    /// <param name="days_ago">Age of the review in days on the date <see cref="opening"/>.</param>
    public sealed record ReviewRow(int id, int person, int good, int bad, int days_ago, string text, int hero = 0,
        int[]? lineup = null);
}
