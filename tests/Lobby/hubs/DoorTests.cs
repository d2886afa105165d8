/*
 * Walks through the Doors table in one signed-in session: it pushes each door's view, makes its
 * taps, then goes back a step at a time towards the main view. Before each step it reads the
 * screen, makes a detour to another view and back, and reads again; the two readings must agree.
 * What goes wrong on this walk is gathered and asserted at the end, so one bad door does not hide
 * the next. Two checks on the lineup and hero views follow in the same session.
 */
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>Each view of the lobby by each of its doors: one goes on from there, comes back, finds it as it was left, and leaves it a step at a time.</summary>
public sealed partial class DoorTests : DoorBed
{
    [Test]
    public void Whoever_comes_back_finds_a_view_as_he_left_it_and_leaves_it_step_by_step()
    {
        SignInAs("OwlAtNoon");
        Gallery.Open("lobby");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the square", step: 0.1f);
        CloseGreetings();
        Until(() => !PopupAlarm.IsAnyShown, "all news are told", step: 0.5f);
        // Nor does anybody greet him with the new season.
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK, (int)TimeUtil.GetUnixTimestamp());
        var wrong = new List<string>();
        foreach (var door in Doors)
        {
            Lobby.PushView(door.View, door.Data);
            Settle();
            foreach (string button in door.Taps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                if (new Eye(Loop).Find(button) is { } control) Ui.Click(Control.PathOf(control.Object));
                else wrong.Add($"{door}: no {button} among {string.Join(' ', new Eye(Loop).Controls())}");
                Settle();
            }
            int steps = 0;
            // Five steps bound the walk, so a view that cannot be left ends it too; GoMain then
            // gives the next door the same start.
            for (; steps < 5 && !Lobby.IsMain(); steps++)
            {
                string left = Read();
                // The detour must lead to a view other than the door's own: research for mission,
                // mission for the rest. GoBack undoes it, and the Back key afterwards is the step
                // that counts.
                Lobby.PushView(door.View == View.mission ? View.research : View.mission);
                Settle();
                GameMaster.Instance.GoBack();
                Settle();
                string found = Read();
                if (found != left) wrong.Add($"{door}: after {steps} steps back not as it was left:\n{Difference(left, found)}");
                Ui.Press(Key.Back);
                Settle();
            }
            if (steps != door.Steps) wrong.Add($"{door}: {steps} steps back, not {door.Steps}");
            if (Lobby.IsMain()) continue;
            Lobby.GoMain();
            Settle();
        }
        Assert.That(wrong, Is.Empty, string.Join('\n', wrong));

        Lobby.PushView(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD));
        Settle();
        Ui.Click("LineupView/Left/ToUpgrade");
        Settle();
        Ui.Press(Key.Back);
        Settle();
        Assert.That(Lobby.NowView(), Is.EqualTo(View.lineup), "from the camp to whom one raises and back is one step");
        Lobby.GoMain();
        Settle();
        Lobby.PushView(View.hero, HeroBookView.HubInitData);
        Settle();
        var heroes = Loop.Scenes.Get<HeroBookView>()!;
        Assert.That((heroes.SubPanel, heroes.HeroList.ShownLineup), Is.EqualTo((HeroScreenLayout.Scene.Rest, (LineupManager.KIND?)null)),
            "who comes from the square sees all his heroes");
    }

    /// <summary>All that can be read, but for what a clock counts.</summary>
    string Read() => Clocks().Replace(new Eye(Loop).Read(), "#:#");

    static string Difference(string left, string found)
    {
        // Except works on sets: a line that occurs twice counts once, and lines that merely change
        // places appear on neither side.
        string[] before = left.Split('\n'), after = found.Split('\n');
        return $"  gone: {string.Join(" | ", before.Except(after).Take(6))}\n  new: {string.Join(" | ", after.Except(before).Take(6))}";
    }

    /// <summary>
    /// Matches 4:59 or 12:03:59 whole, so a countdown that runs on during the detour reads the
    /// same; a bare 59 is still compared.
    /// </summary>
    [GeneratedRegex(@"\d+(:\d+)+")]
    private static partial Regex Clocks();
}
