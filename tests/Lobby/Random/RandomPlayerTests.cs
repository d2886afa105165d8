using System.Diagnostics;
using System.Globalization;
using NUnit.Framework.Internal;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Players who press at random, most of them shortly before midnight and with a slow server. Each seed gives another
/// player, and always the same one; only what players without plans press also depends on those before them.
/// <c>STEPS=30000 dotnet test tests/Lobby --filter RandomPlayerTests</c> makes 30,000 steps with new players;
/// <c>SEED=7</c> begins with this seed, and with <c>CLICKS=double</c> each click is a double or triple one.
/// </summary>
[InTimeZone("UTC")]
public sealed class RandomPlayerTests : RandomPlayerBed
{
    /// <summary>Steps of one player.</summary>
    const int StepsPerPlayer = 160;

    /// <summary>One in so many players has no plans, but presses what none of them has pressed yet.</summary>
    const int Explorers = 4;

    /// <summary>How many courses are tried to find a short one that breaks the same rule.</summary>
    const int MaxTries = 60;

    /// <summary>Seconds after which no further course is tried.</summary>
    const double MaxShortening = 60;

    static readonly int steps = ReadOption("STEPS", 4 * StepsPerPlayer), first = ReadOption("SEED", 1);

    static readonly bool isImpatient = Environment.GetEnvironmentVariable("CLICKS") == "double";

    /// <summary>File with a player and his steps, as a test has reported them.</summary>
    static readonly string? wayFile = Environment.GetEnvironmentVariable("WAY");

    [Test]
    public async Task Random_players_break_no_rule()
    {
        if (wayFile != null) await RepeatFile(wayFile);
        else await PlayAll(steps, isInterrupting: false);
    }

    /// <summary>
    /// These players press Escape, drag, sleep past midnight or close the window while the game still reacts to their
    /// last press: while a screen opens, a reward flies in, or a reply is awaited.
    /// </summary>
    [Test]
    public async Task Interruptions_break_no_rule()
    {
        if (wayFile == null) await PlayAll(steps / 2, isInterrupting: true);
    }

    /// <summary>
    /// These players meet two others, who write, invite, lead, leave and send off meanwhile. Connections break.
    /// </summary>
    [Test]
    public async Task Friends_break_no_rule()
    {
        if (wayFile == null) await PlayAll(steps / 2, isInterrupting: false, hasFriends: true);
    }

    async Task PlayAll(int steps, bool isInterrupting, bool hasFriends = false)
    {
        var memory = new PressMemory();
        var reports = new List<string>();
        int doubleClicks = 0;
        for (int made = 0, seed = first; made < steps; made += StepsPerPlayer, seed++)
        {
            var start = PlayerStart.From(seed, hasFriends);
            var way = new List<PlayerStep>();
            int before = RepeatedClicks;
            var result = await Play(start, way, isInterrupting, seed % Explorers == 0 ? memory : null);
            doubleClicks += RepeatedClicks - before;
            if (result is not { } broken) continue;
            way = await Shorten(way, async shorter => (await Repeat(start, shorter))?.Rule == broken.Rule);
            reports.Add($"{start}: {broken.Message}\n   {string.Join("\n   ", way)}");
            Note(reports[^1]);
            KnownFaults.Add(broken.Rule);
        }
        Note($"{doubleClicks} double and triple clicks; visited: {Visits}");
        Assert.That(reports, Is.Empty);
    }

    /// <summary>Lets a player make random steps until he breaks a rule.</summary>
    /// <param name="way">Receives the steps.</param>
    /// <param name="memory">See <see cref="RandomHand"/>.</param>
    Task<BrokenRuleException?> Play(PlayerStart start, List<PlayerStep> way, bool isInterrupting,
        PressMemory? memory) => Watch(start, () =>
    {
        var plans = start.HasFriends ? PlayerPlans.WithFriends : PlayerPlans.All;
        var hand = new RandomHand(start.Seed, Ui.Size, plans, isImpatient, isInterrupting, memory);
        var dice = new Random(start.Seed);
        while (way.Count < StepsPerPlayer)
        {
            if (start.HasFriends && dice.Next(3) == 0)
            {
                way.Add(NextOfFriends(dice));
                Do(way[^1]);
                continue;
            }
            var controls = ScreenReader.Controls().FindAll(static control => control.IsUsable);
            way.Add(hand.Next(controls, controls.FindAll(HasRead)));
            Do(way[^1]);
        }
    });

    /// <summary>Repeats steps from a file and notes what the screen shows after each of the last ones.</summary>
    async Task RepeatFile(string path)
    {
        string[] lines = File.ReadAllLines(path);
        var way = lines.Select(PlayerStep.Read).OfType<PlayerStep>().ToList();
        var broken = await Watch(PlayerStart.Parse(lines[0]), () =>
        {
            EndsAtBrokenRules = false;
            var before = new HashSet<string>();
            foreach (var step in way)
            {
                Do(step);
                var now = ScreenReader.Describe().ToHashSet();
                var changes = before.Except(now).Select(static line => $"   - {line}")
                    .Concat(now.Except(before).Select(static line => $"   + {line}"));
                Note($"{Loop.Clock.Utc:HH:mm:ss} {step}\n{string.Join('\n', changes.Take(90))}");
                before = now;
            }
        });
        Assert.That(broken, Is.Null);
    }

    Task<BrokenRuleException?> Repeat(PlayerStart start, List<PlayerStep> way) => Watch(start, () => way.ForEach(Do));

    /// <summary>Starts a game and plays. Returns the first broken rule, or null.</summary>
    async Task<BrokenRuleException?> Watch(PlayerStart start, Action play)
    {
        // A failed assertion ends the course, not the test.
        using var context = new TestExecutionContext.IsolatedContext();
        try
        {
            await Begin(start);
            play();
            return null;
        }
        catch (BrokenRuleException broken)
        {
            return broken;
        }
        catch (Exception stuck) when (stuck is AssertionException or InvalidOperationException)
        {
            return new($"stuck: {stuck.Message.Split(':')[0]}", stuck.Message);
        }
        finally
        {
            Faults.Clear();
            ServerLog.Clear();
        }
    }

    /// <summary>Leaves out steps, first many at once, as long as the rest still breaks the rule.</summary>
    static async Task<List<PlayerStep>> Shorten(List<PlayerStep> way, Func<List<PlayerStep>, Task<bool>> breaksRule)
    {
        int tries = 0;
        long start = Stopwatch.GetTimestamp();
        for (int size = way.Count / 2; size > 0; size /= 2)
            for (int from = 0; from < way.Count && tries < MaxTries
                && Stopwatch.GetElapsedTime(start).TotalSeconds < MaxShortening; tries++)
            {
                List<PlayerStep> shorter = [.. way[..from], .. way[Math.Min(from + size, way.Count)..]];
                if (await breaksRule(shorter)) way = shorter;
                else from += size;
            }
        return way;
    }

    static int ReadOption(string name, int usual) =>
        int.TryParse(Environment.GetEnvironmentVariable(name), CultureInfo.InvariantCulture, out int number)
            ? number
            : usual;
}
