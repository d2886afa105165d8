using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>Pages that only tell something: write to us, or when the post comes. This edition never asks for a review, so they have no button.</summary>
public sealed class ReviewEventManager : EventPage
{
    static readonly IReadOnlyList<int> post = [3, 5, 13, 15]; // Hours, universal time.

    public required Label eventTimeText { get; set; }

    protected override void SetEnableData() =>
        eventTimeText.Text = Lang.FORMAT("OPEN_EVENT_PUSH_TIME",
            [.. post.Select(hour => (object)TimeUtil.ConverterUTCToTimeDatetime(hour, 0, 0).ToString("HH:mm", CultureInfo.InvariantCulture))]);
}
