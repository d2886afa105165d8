using State = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<string, string>>;
using static Fablemarch.Lobby.Tests.StateComparison;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A screen that was used shows and remembers the same as before, and a game in which everything was used the same as
/// one that was just started. A difference means that a value was not reset or updated, or an event handler not
/// removed. <see cref="StateComparison"/> lists the exceptions.
/// </summary>
public sealed class SecondVisitTests : RevisitBed
{
    /// <summary>Controls that are pressed during a visit, each among those that the one before has revealed.</summary>
    const int MaxPresses = 3;

    [Test]
    public async Task Used_screen_shows_the_same_when_it_is_opened_again()
    {
        await Begin();
        PassWeek();
        var wrong = new List<string>();
        HashSet<string> bar = []; // Controls of the bar above all screens.
        foreach (var (_, name, open, top) in Places)
        {
            HashSet<string> pressed = [.. bar];
            for (int known = -1; pressed.Count > known;)
            {
                known = pressed.Count;
                var (way, account) = (name, ReadPlayer());
                var before = Visit(open, top);
                List<(string Control, State After)> steps = [];
                for (int i = 0; i < MaxPresses && First(pressed, top()) is { } next; i++)
                {
                    string control = $"{next}";
                    if (control.Contains("TopBar/", StringComparison.Ordinal)) bar.Add(control);
                    Use(next);
                    steps.Add((control, StateReader.Read(Loop.Scenes.Current)));
                }
                Scroll();
                Leave();
                // Where the player's data has changed, the screen may show something else.
                if (steps.Count == 0 || Differences(account, ReadPlayer()).Any()) continue;
                string use = string.Join(" > ", steps.Select(step => step.Control.Split('/')[^1]));
                Report(before, Visit(open, top), $"{name}, after {use}");
                foreach (var (control, state) in steps)
                {
                    way += $" > {control.Split('/')[^1]}";
                    if (ScreenReader.Find(control) is not { IsUsable: true } again) break;
                    Use(again);
                    Report(state, StateReader.Read(Loop.Scenes.Current), $"{way}, after {use}");
                }
                Leave();
            }
        }
        Assert.That(wrong, Is.Empty,
            "what a screen showed, and after the use of these controls:\n" + string.Join('\n', wrong));

        void Report(State before, State after, string way) =>
            wrong.AddRange(Differences(before, after).Select(line => $"{way}: {line}"));
    }

    [Test]
    public async Task Used_game_shows_the_same_as_a_new_one()
    {
        await Begin();
        PassWeek();
        foreach (var (_, _, open, top) in Places)
        {
            open();
            Seconds(1);
            HashSet<string> pressed = [];
            while (Next(pressed, top()) is { } next) Use(next);
            Leave();
        }
        LeaveClan("Button2");
        var used = ReadAll();
        StartAgain();
        SignInAnew(() => new GuestLoginHandler().login("", null, false));
        string[] wrong = [.. Differences(ReadAll(), used)];
        Assert.That(wrong, Is.Empty, "what the new game shows, and the used one:\n" + string.Join('\n', wrong));

        StartAgain();
        SignInAnew(() => new TestLoginHandler().login("OwlAtNoon", null, false));
        used = ReadAll();
        Start(); // On another device.
        SignInAnew(() => new TestLoginHandler().login("OwlAtNoon", null, false));
        wrong = [.. Differences(ReadAll(), used)];
        Assert.That(wrong, Is.Empty,
            "what another player sees on a new device, and on this one:\n" + string.Join('\n', wrong));
    }
}
