using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Whom notes are about: a hero, or five who march together. It knows all in which the two differ.</summary>
public abstract class ReviewSubject
{
    public abstract int[] Heroes { get; }

    public bool IsLineup => Heroes.Length > 1;

    /// <summary>What the writing sheet asks for.</summary>
    public abstract string Wish { get; }

    /// <summary>Said when a note is kept.</summary>
    /// <param name="asks">Whether it also asks the player to go and see it.</param>
    public abstract string Thanks(bool asks);

    /// <summary>Whether the player is invited to write.</summary>
    public abstract bool CanWrite { get; }

    /// <summary>The copy on this device; none has been made yet.</summary>
    public abstract RecordManager.ScanData? Copy { get; }

    /// <summary>Whether the player has everybody whom it is about.</summary>
    public bool IsOwned => Heroes.All(id => HeroData.GET(id) is { IsOwn: true });

    public static ReviewSubject Of(params int[] heroes) => heroes.Length == 1 ? new HeroReviewSubject(heroes[0]) : new LineupReviewSubject(heroes);

    /// <summary>Whether somebody knows his hero well enough to write about him.</summary>
    public static bool IsGrown(HeroData hero) => hero.Rank >= ReviewLimits.Grown && hero.Tech >= ReviewLimits.Grown;

    /// <param name="told">Gets the notes and the player's own, which is not among them; none when it failed.</param>
    public abstract void Ask(int page, int sort, [Owned] Action<IReadOnlyList<Review>?, Review?> told);

    public abstract void AskBest(Action<TopReview> told);

    public abstract void AskFor(int seq, Action<ReviewReply> told);

    public abstract void Vote(int seq, int vote, Action<HttpHandler> told);

    public abstract void Delete(int seq, Action<HttpHandler> told);

    /// <summary>Keeps weapon and bookmarks of a note on this device.</summary>
    public void Keep(Review note)
    {
        RecordManager.ScanHeroData[] heroes = [.. note.Heroes.Select(hero =>
            new RecordManager.ScanHeroData(hero.id, hero.i, hero.m0, hero.m1, hero.m2, hero.m3, hero.m4))];
        if (IsLineup) RecordManager.Instance.SetScanInfo(note.nickname, note.seq, note.clan_name, note.banner, heroes, note.Formation);
        else RecordManager.Instance.SetScanInfo(note.nickname, note.seq, note.clan_name, note.banner, heroes[0]);
    }

    /// <summary>The note behind the copy is gone, and so is the copy.</summary>
    public abstract void Forget();

    /// <param name="written">Only when it is kept. Otherwise the player is told why not.</param>
    public void Send(string text, [Owned] Action written)
    {
        if (text == "") return;
        string? fault = Heroes.Length == 1 && !IsOwned ? Lang.ERROR_MSG(ErrorCode.HeroNotHere)
            : text.Length < ReviewLimits.Shortest ? Lang.MSG("REGISTER_COMMENT_ERROR_MIN")
            : text.Length > ReviewLimits.Longest ? Lang.MSG("REGISTER_COMMENT_ERROR_MAX")
            : Heroes.Select(FaultOf).FirstOrDefault(one => one != null);
        if (fault != null) PopupMessage.MSG_WARNING(null, fault, true, null);
        else Write(text, reply =>
        {
            if (!reply.IsSucceed()) return;
            written();
            Announce();
        });
    }

    protected abstract void Write(string text, Action<ReviewWrite> told);

    /// <summary>The talk hears of it.</summary>
    protected abstract void Announce();

    /// <summary>The first who fails decides.</summary>
    string? FaultOf(int id) =>
        HeroData.GET(id) is not { IsOwn: true } hero ? Lang.ERROR_MSG(ErrorCode.HeroNotHere) : IsGrown(hero) || CanWrite ? null : Lang.MSG("REGISTER_HERO_COMMMENT_ERROR");
}
