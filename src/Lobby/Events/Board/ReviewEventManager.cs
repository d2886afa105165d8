using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>
/// Page of events that only show information, such as how to contact the support or when presents arrive by mail. It
/// has no button.
/// </summary>
public sealed class ReviewEventManager : EventPage
{
    static readonly IReadOnlyList<int> post = [3, 5, 13, 15]; // Hours in UTC.

    public required Label eventTimeText { get; set; }

    protected override void SetEnableData() =>
        eventTimeText.Text = Lang.Format("OPEN_EVENT_PUSH_TIME",
            [.. post.Select(hour =>
                (object)TimeUtil.ConverterUTCToTimeDatetime(hour, 0, 0)
                    .ToString("HH:mm", CultureInfo.InvariantCulture))]);
}
