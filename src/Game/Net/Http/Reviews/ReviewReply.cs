/*
 * Takes one review as flat reply fields, which a subclass's Note turns into a Review by passing
 * its own hero data through Fill.
 */
using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of requests for a single review of a hero or a lineup.</summary>
public abstract class ReviewReply : BackgroundRequest
{
    public int seq { get; set; }

    public string nickname { get; set; } = "";

    public string msg { get; set; } = "";

    public int like { get; set; }

    public int unlike { get; set; }

    public string wrtime { get; set; } = "";

    protected override string[] Needed => ["seq", "msg", "hero_info"];

    public abstract Review Note { get; }

    /// <summary>
    /// Returns the object it was given; recommend, clan_name and banner keep their defaults,
    /// because the reply has no such fields.
    /// </summary>
    private protected T Fill<T>(T note) where T : Review
    {
        note.seq = seq;
        note.nickname = nickname;
        note.msg = msg;
        note.like = like;
        note.unlike = unlike;
        note.wrtime = wrtime;
        return note;
    }
}
