using System.Globalization;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Interrupts battles, rewards and the tutorial at random moments, and compares what the player has afterwards with an
/// undisturbed course. <c>MOMENTS=40 dotnet test tests/Lobby --filter InterruptionTests</c> tries 40 moments of each
/// course, <c>SEED=7</c> others, and <c>COURSE=league</c> those of one course.
/// </summary>
[InTimeZone("UTC")]
public sealed class InterruptionTests : InterruptionBed
{
    /// <summary>Moments in one run of a course.</summary>
    const int MomentsAtOnce = 5;

    /// <summary>Seconds after a turn of the course within which every other interruption comes.</summary>
    const float AfterTurn = 1.5f;

    /// <summary>
    /// Seconds within which the player closes the window after the last blow. The result appears within this time.
    /// </summary>
    const float UntilResult = 8;

    const int FramesUntilEntrance = 3;

    const int WaysToLeave = 3; // Number of ways in which the player leaves the last battle, see Exit.

    static readonly Course[] courses =
    [
        Fight("tale", "3-2", "stage 3"),
        Fight("last page", "3-3", "stage 3"),
        Fight("league", "8-3", "league"),
        Fight("friendly", "8-3", "friendly 0"),
        Fight("tombstone", "8-3", "tombstone"),
        Fight("conquest", "8-3", "conquest 1"),
        Fight("colossal", "8-3", "warisland_summon"),
        Fight("bridge", Weak, "warisland_defence"),
        Fight("tales", "8-3", "stage 2", count: 3),
        Fight("matches", "8-3", "league", count: 3),
        Fight("bridges", Weak, "warisland_defence", count: 2),
        new("gifts", "8-3", static player => ((InterruptionTests)player).OpenGifts()),
        new("first match", FirstDay, static player => ((InterruptionTests)player).Learn()),
        new("tutorial", "", static player => ((InterruptionTests)player).Learn()),
    ];

    /// <summary>
    /// Ends of the paths of values that depend on each blow of a battle. An interruption may change these, because
    /// units decide once per frame. A defeated super monster stays until the player opens its page again. On a busy
    /// machine, the account begins a moment later.
    /// </summary>
    static readonly string[] incidental =
        ["Ada.Begun", "Kill", "Death", "StagePoints", ".9998", "SummonRank", "SummonHP"];

    /// <summary>Interruptions that have caused most faults. They are chosen in half of all cases.</summary>
    static readonly Interruption[] severe =
        [Interruption.Escape, Interruption.LostReply, Interruption.Silence, Interruption.Outage];

    /// <summary>
    /// Beginnings of the paths of values that are compared after a defence. How many rounds it lasts, and what they
    /// bring, depends on the cards that are offered.
    /// </summary>
    static readonly string[] fixedOnBridge = ["Ada.Records.DailyDefencePlay", "Ada.Records.DefenceTry", "Ada.Heroes"];

    static readonly int seed = ReadOption("SEED", 1), moments = ReadOption("MOMENTS", 0);

    static readonly string? chosen = Environment.GetEnvironmentVariable("COURSE");

    /// <summary>All courses, or in a normal run only two.</summary>
    static IEnumerable<string> Names => courses.Select(static course => course.Name)
        .Where(static name => chosen == null ? moments > 0 || name is "last page" or "gifts" : name == chosen);

    [TestCaseSource(nameof(Names))]
    public async Task Interrupted_player_has_the_same_as_an_undisturbed_one(string name)
    {
        var course = Array.Find(courses, course => course.Name == name)!;
        var usual = await Follow(course, []);
        var (length, film) = (Passed, FilmBegin);
        int battle = BattleBegin;
        int[] turns = [.. Turns];
        var dice = new Random(seed);
        var faults = new List<string>();
        int runs = moments > 0 ? (moments + MomentsAtOnce - 1) / MomentsAtOnce : film > 0 ? WaysToLeave : 1;
        for (int run = 0; run < runs; run++)
        {
            var plan = Enumerable.Range(0, MomentsAtOnce).Select(_ => Choose()).ToArray();
            // The film waits behind the question, and its last blow can decide the battle soon after the answer.
            if (film > 0) plan[0] = new(film + GetFramesAfterTurn(), Interruption.Escape, 1);
            // When the loading screen disappears, the units have been placed, but have not entered.
            if (battle > 0) plan[1] = new(battle + dice.Next(FramesUntilEntrance), Interruption.Escape, 1);
            var interrupted = await Follow(course, plan, ChooseExit(run));
            string changes = StoredValues.DescribeChanges(Compared(usual, course), Compared(interrupted, course),
                "Ada", default);
            Note($"{name}, {length} and {Passed} frames: {changes}\n   {string.Join("\n   ", Done)}");
            if (changes != "") faults.Add($"{changes} after {string.Join("; ", Done)}");
        }
        Assert.That(faults, Is.Empty);

        Moment Choose()
        {
            var kinds = dice.Next(2) == 0 ? severe : Enum.GetValues<Interruption>();
            int frame = dice.Next(2) == 0 ? dice.Next(length) : turns[dice.Next(turns.Length)] + GetFramesAfterTurn();
            return new(frame, kinds[dice.Next(kinds.Length)], dice.NextSingle() * 2);
        }

        int GetFramesAfterTurn() => (int)(MathF.Pow(dice.NextSingle(), 3) * AfterTurn / FrameTime);

        Exit ChooseExit(int run) => (run % WaysToLeave) switch
        {
            0 => default,
            1 => new(0, IsUnsent: true),
            _ => new(1 + (int)(dice.NextSingle() * UntilResult / FrameTime), IsUnsent: false),
        };
    }

    static Dictionary<string, object> Compared(Dictionary<string, object> stored, Course course) => stored
        .Where(value => course.Reached == Weak
            ? fixedOnBridge.Any(value.Key.StartsWith)
            : !incidental.Any(value.Key.EndsWith)).ToDictionary();

    static Course Fight(string name, string reached, string battle, int count = 1) =>
        new(name, reached, player => ((InterruptionTests)player).Fight(battle, count));

    static int ReadOption(string name, int usual) =>
        int.TryParse(Environment.GetEnvironmentVariable(name), CultureInfo.InvariantCulture, out int number)
            ? number
            : usual;
}
