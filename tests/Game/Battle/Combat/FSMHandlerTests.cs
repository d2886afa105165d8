/*
 * Checks the rules by which FSMHandler changes states, with days of the week as states. Each Day
 * writes its calls into the shared list heard, so the tests can compare the exact order of
 * leaving, entering and running the coroutine. The set-up clears that list and enters Monday
 * before each test, so the first entries always come from Monday.
 */
namespace Fablemarch.Game.Tests;

public class FSMHandlerTests : GameBed
{
    readonly List<string> heard = [];
    Machine machine = null!;

    [SetUp]
    public void Make()
    {
        heard.Clear();
        machine = new SceneObject("Unit").Add<Machine>();
        foreach (var day in (DayOfWeek[])[DayOfWeek.Monday, DayOfWeek.Tuesday, DayOfWeek.Wednesday])
            machine.AddState(new Day(day, this));
        machine.SetState(DayOfWeek.Monday, []);
    }

    [Test]
    public void State_change_stops_the_coroutine_of_the_old_state()
    {
        Assert.That(machine.IsTransition(DayOfWeek.Monday), Is.False, "the first state needs no permission");
        machine.SetState(DayOfWeek.Tuesday, ["late"]);
        Seconds(0.1f);
        // The coroutine of Monday began but was cut off at its first wait, so "end Monday" is
        // missing, while Tuesday runs to its end.
        Assert.That(heard,
            Is.EqualTo(
                (string[])["enter Monday", "begin Monday", "exit Monday", "enter Tuesday late", "begin Tuesday late",
                    "end Tuesday"]));
        Assert.That((machine.GetPrevState(), machine.GetNowState()), Is.EqualTo((DayOfWeek.Monday, DayOfWeek.Tuesday)));
    }

    [Test]
    public void Refused_or_unknown_state_changes_nothing()
    {
        machine.SetState(DayOfWeek.Monday, []);
        // Monday refuses itself through IsTransition, and Sunday was never added. Since "end
        // Monday" still comes, neither request disturbs the running coroutine.
        machine.SetState(DayOfWeek.Sunday, []);
        Seconds(0.1f);
        Assert.That(heard, Is.EqualTo((string[])["enter Monday", "begin Monday", "end Monday"]));
    }

    [Test]
    public void State_change_during_a_state_change_is_ignored()
    {
        // Tuesday asks for Wednesday while it is being entered, and that request is dropped, not
        // queued. The same request succeeds once the change is over.
        machine.SetState(DayOfWeek.Tuesday, ["restless"]);
        Assert.That(machine.GetNowState(), Is.EqualTo(DayOfWeek.Tuesday));
        machine.SetState(DayOfWeek.Wednesday, []);
        Assert.That(machine.GetNowState(), Is.EqualTo(DayOfWeek.Wednesday));
    }

    [Test]
    public void State_of_a_hidden_unit_changes_without_a_coroutine()
    {
        machine.Object.Active = false;
        machine.SetState(DayOfWeek.Tuesday, []);
        // The last entry is "enter Tuesday" and not "begin Tuesday", so Enter ran but OnEnter did
        // not.
        Assert.That((machine.GetNowState(), heard[^1]), Is.EqualTo((DayOfWeek.Tuesday, "enter Tuesday")));
    }

    sealed class Machine : FSMHandler<DayOfWeek>;

    /// <summary>
    /// A state that any other day may follow. With the parameter "restless" it requests the next state in each of its
    /// methods.
    /// </summary>
    sealed class Day(DayOfWeek day, FSMHandlerTests test) : IState<DayOfWeek>
    {
        public bool IsTransition(DayOfWeek target) => target != day;

        public DayOfWeek GetState() => day;

        public void Enter(CommandParameters parameters) => Hear("enter", parameters);

        public IEnumerator<Wait> OnEnter(CommandParameters parameters)
        {
            Hear("begin", parameters);
            yield return Wait.Frame;
            test.heard.Add($"end {day}");
        }

        public void OnExit() => Hear("exit", []);

        void Hear(string what, CommandParameters parameters)
        {
            test.heard.Add(string.Join(' ', [what, day, .. parameters]));
            // The pattern matches only a single parameter with this text.
            if (parameters is [{ Text: "restless" }]) test.machine.SetState(DayOfWeek.Wednesday, []);
        }
    }
}
