namespace Fablemarch.Game.Net.Http;

public sealed class EventDazoPresent : HttpHandler
{
    /// <summary>Content of each present: the ids of three mods, separated by commas.</summary>
    public string[] result { get; set; } = [];

    public PresentItem[] r_mod { get; set; } = [];

    protected override string[] Needed => ["result", "r_mod"];

    public static void Request(Action<EventDazoPresent>? callback) => HttpAgent.NEW.Request(callback);

    public override void Succeed()
    {
        foreach (var item in r_mod)
            UserData.Instance.IncResouce(RewardPlace.JpnEventDazoPresent,
                new AddResourceData().AddMod(NotByMail(item.id, item.message), item.count), "", true);
    }

    /// <summary>One kind of thing in the present.</summary>
    /// <param name="message">Whether it was sent by mail.</param>
    public sealed record PresentItem(int id, int count, bool message);
}
