using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Base for the pages of events that give a present after five battles of one kind.</summary>
public abstract class PlayEventManager : EventPage
{
    static readonly IReadOnlyList<(string Icon, string Name)> kinds = [("", ""), ("nav/world", "WORLD"),
        ("nav/league", "LEAGUE"),
        ("nav/warisland", "SUMMON"), ("nav/candle", "DEFENCE")];

    public required SceneObject Counts { get; set; }
    public required Label PlayCountText { get; set; }
    public required Row Plays { get; set; }
    public required Button RewardButton { get; set; }

    /// <summary>Key of the text that shows how many battles the player has fought for the present.</summary>
    protected abstract string CountKey { get; }

    /// <summary>The player's progress in the event. Null while it isn't running.</summary>
    protected abstract EventPresent? Record { get; }

    public void OnClickButton()
    {
        if (Record?.IsReady() == true) Take();
    }

    /// <summary>Takes the present. Only called if it is ready.</summary>
    protected abstract void Take();

    protected override void SetEnableData()
    {
        var record = Record ?? new();
        var (icon, name) = kinds[record.Kind];
        Counts.Part<Image>("Icon").Sprite = icon == "" ? null : Resources.Load<Sprite>(icon);
        Counts.Part<Label>("Kind").Key = name;
        PlayCountText.Text = Lang.Format(CountKey,
            $"<color={(record.Played < EventPresent.PLAYS ? "redD" : "greenD")}>{record.Played}</color>",
            EventPresent.PLAYS);
        Plays.Show([.. Enumerable.Range(0, EventPresent.PLAYS)],
            (play, i) => play.Part("Done").Active = i < record.Played);
        RewardButton.Usable = record.IsReady();
    }

    protected void RequestReward<T>(Action<Action<T>> request, Action<T>? then = null)
        where T : HttpHandler => request(reply =>
    {
        if (reply.IsSucceed())
        {
            Record?.IsTaken = true;
            then?.Invoke(reply);
        }
        SetEnableData();
    });
}
