namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A new player follows the guide through the first day. <see cref="RecordedEveningTests"/> tells what is recorded.
/// </summary>
public sealed class RecordedFirstDayTests : EveningBed
{
    [Test]
    public async Task Each_step_shows_and_changes_what_is_recorded()
    {
        await BeginFirstDay();
        Check(new("firstday.txt"));
    }
}
