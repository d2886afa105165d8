using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>
/// Pages that only show information: how to write to us, and when mails with presents arrive. They have no button, because this edition never asks
/// for a review.
/// </summary>
public sealed class ReviewEventManager : EventPage
{
    static readonly IReadOnlyList<int> post = [3, 5, 13, 15]; // Hours in UTC.

    public required Label eventTimeText { get; set; }

    protected override void SetEnableData() =>
        eventTimeText.Text = Lang.FORMAT("OPEN_EVENT_PUSH_TIME",
            [.. post.Select(hour => (object)TimeUtil.ConverterUTCToTimeDatetime(hour, 0, 0).ToString("HH:mm", CultureInfo.InvariantCulture))]);
}
