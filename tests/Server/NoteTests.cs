/*
 * Posts, votes on and deletes notes about heroes through the game's own requests, then reads them
 * back from the review list. Sort 1 is asked where the newest note must lead, sort 0 where the
 * balance of votes decides. The first test follows one note from refusal to deletion, so its steps
 * rely on their order. Both tests move the bed's clock, because the pause between two notes and
 * the texts on offer depend on the time.
 */
using System.Text.Json.Nodes;

namespace Fablemarch.Server.Tests;

/// <summary>What is written into the book of heroes, and how others receive it.</summary>
public sealed class NoteTests : KeptBed
{
    const int RedHood = 46;

    [Test]
    public async Task A_note_is_found_voted_on_once_and_only_its_writer_rubs_it_out()
    {
        int hero = Known().Heroes[0].id;
        string Write(string words) => Player.Error("Game/AnalyticsHeroReview", ("msg", words), ("hero_id", hero));
        Assert.That(Write("Too early."), Is.EqualTo("31"));
        // With the hero as he was, the same request got 31. The 2 in m0 is read back below from
        // the note's hero_info.
        Change(account => (account.Heroes[0].r, account.Heroes[0].t, account.Heroes[0].m0) = (50, 50, 2));
        Assert.That((Write("abc"), Write(new string('x', 129)), Write("<color=red>A\n{0} note")), Is.EqualTo(("1", "1", "0")));
        var refused = Player.Ask("Game/AnalyticsHeroReview", ("msg", "One more"), ("hero_id", hero));
        // "D" holds JSON inside a string, so it is parsed a second time; wrtime counts seconds
        // since the Unix epoch.
        Assert.That(((string?)refused["E"], (double)JsonNode.Parse((string)refused["D"]!)!["wrtime"]!), Is.EqualTo(("162", (Time.GetUtcNow() - DateTimeOffset.UnixEpoch).TotalSeconds)).Within(60));

        using var other = new Player(Server, "there");
        other.Begin("Sindbad");
        JsonNode? Found() => Notes(other, hero, sort: 1)["list"]!.AsArray().FirstOrDefault(note => (string)note!["nickname"]! == "Aladdin");
        Assert.That(((string)Found()!["msg"]!, (int)Found()!["hero_info"]!["m0"]!), Is.EqualTo(("<color=red>A {0} note", 2)));
        int seq = (int)Found()!["seq"]!;
        string Vote(Player who, int vote) => who.Error("Game/AnalyticsHeroReviewRecommend", ("seq", seq), ("recommend", vote));
        // Repeating a vote succeeds but adds nothing, as the next check still finds one like. The
        // writer himself and the value 3 are refused.
        Assert.That((Vote(other, 1), Vote(other, 1), Vote(Player, 1), Vote(other, 3)), Is.EqualTo(("0", "0", "1", "1")));
        Assert.That(((int)Found()!["like"]!, (int)Found()!["recommend"]!), Is.EqualTo((1, 1)));
        // The tuple is evaluated from left to right, so both counts are read after the vote has
        // moved from like to unlike.
        Assert.That((Vote(other, 2), (int)Found()!["like"]!, (int)Found()!["unlike"]!), Is.EqualTo(("0", 0, 1)));
        Assert.That(other.Error("Game/AnalyticsHeroReviewDelete", ("seq", seq)), Is.EqualTo("4"));

        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(1.1));
        Assert.That(Write("A better one"), Is.EqualTo("0"));
        // Restarting the server proves that the second note was stored.
        await Server.DisposeAsync();
        await Serve();
        Player.Return();
        var mine = Notes(Player, hero, sort: 0);
        // The new note starts without the old one's unlike, and its writer finds it under "mine",
        // not in the list.
        Assert.That(((string)mine["mine"]!["msg"]!, (int)mine["mine"]!["unlike"]!, mine["list"]!.AsArray().Count(note => (string)note!["nickname"]! == "Aladdin")), Is.EqualTo(("A better one", 0, 0)));
        Assert.That(Player.Error("Game/AnalyticsHeroReviewDelete", ("seq", mine["mine"]!["seq"]!)), Is.EqualTo("0"));
        Assert.That(Notes(Player, hero, sort: 0)["mine"], Is.Null);
    }

    [Test]
    public void There_is_always_something_new_to_read()
    {
        var (first, second) = (Notes(Player, RedHood, sort: 0)["list"]!.AsArray(), Notes(Player, RedHood, sort: 0, page: 2)["list"]!.AsArray());
        var votes = first.Concat(second).Select(note => (int)note!["like"]! - (int)note["unlike"]!).ToArray();
        Assert.That((first.Count, second.Count, first.Concat(second).Select(note => (string)note!["nickname"]!).Distinct().Count()), Is.EqualTo((10, 2, 12)));
        Assert.That(votes, Is.Ordered.Descending);
        string Newest() => (string)Notes(Player, RedHood, sort: 1)["list"]![0]!["msg"]!;
        // Four readings, 30 days apart, must give at least three different texts.
        var leads = new HashSet<string> { Newest() };
        for (int month = 0; month < 3; month++)
        {
            Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(30));
            leads.Add(Newest());
        }
        Assert.That(leads, Has.Count.GreaterThan(2));
    }

    static JsonNode Notes(Player reader, int hero, int sort, int page = 1) => reader.Ask("Game/AnalyticsHeroReviewList", ("page", page), ("sort", sort), ("hero_id", hero));
}
