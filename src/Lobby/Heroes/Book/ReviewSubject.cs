using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Base class for the subject of reviews, which is either a hero or a lineup.</summary>
public abstract class ReviewSubject
{
    public abstract int[] Heroes { get; }

    public bool IsLineup => Heroes.Length > 1;

    /// <summary>Key of the text that asks the player to write a review.</summary>
    public abstract string Wish { get; }

    /// <summary>
    /// Returns the message after the player has saved a review. If <c>asks</c> is true, the message about a hero also
    /// offers to open his page in the hero book.
    /// </summary>
    /// <param name="asks">Whether the message also asks if the player wants to see the review.</param>
    public abstract string Thanks(bool asks);

    /// <summary>Whether the player may write a review.</summary>
    public abstract bool CanWrite { get; }

    /// <summary>Equipment that the player has copied from a review to this device; null if there is none.</summary>
    public abstract RecordManager.ScanData? Copy { get; }

    /// <summary>Whether the player may copy the equipment from a review.</summary>
    public abstract bool CanCopy { get; }

    /// <summary>Whether the player owns all heroes of the subject.</summary>
    public bool IsOwned => Heroes.All(id => HeroData.GET(id) is { IsOwn: true });

    public static ReviewSubject Of(params int[] heroes) =>
        heroes.Length == 1 ? new HeroReviewSubject(heroes[0]) : new LineupReviewSubject(heroes);

    /// <summary>Whether a hero's rank and tech are high enough to write about him.</summary>
    public static bool IsGrown(HeroData hero) => hero.Rank >= ReviewLimits.Grown && hero.Tech >= ReviewLimits.Grown;

    /// <summary>
    /// Creates a hero without the equipment of a review: with the player's own levels, or with those of a new hero.
    /// </summary>
    public static HeroData WithoutReview(int id) =>
        HeroData.GET(id) is { IsOwn: true } own ? new(id, own.Rank, own.Tech) : new(id, 1, 1);

    /// <summary>Requests a page of reviews.</summary>
    /// <param name="told">Receives the reviews, and separately the player's own one. The reviews are null if the
    /// request has failed.</param>
    public abstract void RequestReviews(int page, int sort, [Owned] Action<IReadOnlyList<Review>?, Review?> told);

    public abstract void RequestBest(Action<TopReview> told);

    public abstract void RequestReview(int seq, Action<ReviewReply> told);

    public abstract void Vote(int seq, int vote, Action<HttpHandler> told);

    public abstract void Delete(int seq, Action<HttpHandler> told);

    /// <summary>Copies the equipment of a review to this device.</summary>
    public void Keep(Review review)
    {
        RecordManager.ScanHeroData[] heroes = [.. review.Heroes.Select(hero =>
            new RecordManager.ScanHeroData(hero.id, hero.i, hero.m0, hero.m1, hero.m2, hero.m3, hero.m4))];
        if (IsLineup)
            RecordManager.Instance.SetScanInfo(review.nickname, review.seq, review.clan_name, review.banner, heroes,
                review.Formation);
        else
            RecordManager.Instance.SetScanInfo(review.nickname, review.seq, review.clan_name, review.banner, heroes[0]);
    }

    /// <summary>Deletes the copied equipment, because its review no longer exists.</summary>
    public abstract void Forget();

    /// <summary>Checks a review and sends it.</summary>
    /// <param name="written">Called only when the review is saved. Otherwise the player is told why not.</param>
    public void Send(string text, [Owned] Action written)
    {
        string? fault = FaultOf(text);
        if (fault != null) PopupMessage.MSG_WARNING(null, fault, true, null);
        else Write(text, reply =>
        {
            if (!reply.IsSucceed()) return;
            written();
            Announce();
        });
    }

    protected abstract void Write(string text, Action<ReviewWrite> told);

    /// <summary>Announces the player's new review in the chat.</summary>
    protected abstract void Announce();

    /// <summary>Returns why the player can't write about a hero, or null if he can.</summary>
    string? FaultOf(int id)
    {
        if (HeroData.GET(id) is not { IsOwn: true } hero) return Lang.ERROR_MSG(ErrorCode.HeroNotHere);
        return IsGrown(hero) || CanWrite ? null : Lang.MSG("REGISTER_HERO_COMMMENT_ERROR");
    }

    /// <summary>Why the player can't send a text; null if he can.</summary>
    string? FaultOf(string text)
    {
        if (Heroes.Length == 1 && !IsOwned) return Lang.ERROR_MSG(ErrorCode.HeroNotHere);
        if (text.Length < ReviewLimits.Shortest) return Lang.MSG("REGISTER_COMMENT_ERROR_MIN");
        if (text.Length > ReviewLimits.LongestReview) return Lang.MSG("REGISTER_COMMENT_ERROR_MAX");
        return Heroes.Select(FaultOf).FirstOrDefault(one => one != null);
    }
}
