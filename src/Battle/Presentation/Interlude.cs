namespace Fablemarch.Battle;

/// <summary>
/// Small scene of the heroes between two sections or waves: they draw together, drink, tell each other something, or
/// care for their weapons. Then the enemies make a gesture when they enter. Only the figures take part. The battle
/// itself isn't changed.
/// </summary>
public sealed class Interlude : Component
{
    const string Story = "tell", Laughter = "laugh"; // Clips of two heroes who talk.

    /// <summary>
    /// Gestures that any hero can make while he stands (AtRest) and while he runs (OnTheWay), and those of enemies who
    /// enter (Threats).
    /// </summary>
    static readonly string[] AtRest = ["stretch", "mop", "polish", "pick", Laughter],
        OnTheWay = ["mop", "urge", Laughter], Threats = ["brag", "urge", Laughter];

    readonly List<GesturingUnit> heroes = new(8), row = new(8);
    readonly List<GesturingUnit> absent = new(32), foes = new(32); // Enemies who are still to enter, and the others.
    readonly List<SceneObject> units = new(32);
    Vector3 middle; // Place around which the heroes draw together.
    VisualDice? dice;

    /// <summary>Whether the heroes rest now, or run to the next section.</summary>
    public bool IsOn { get; private set; }

    /// <summary>Whether a unit is making a gesture now.</summary>
    public static bool IsBusy(SceneObject unit) =>
        unit.Loop.View.HasWindow && unit.Get<ClipPlayer>()?.PlayingOn(GesturingUnit.Layer) != null;

    protected override void OnFrame()
    {
        // PERF: without a window, gestures aren't drawn.
        if (!Loop.View.HasWindow || !BattleContext.IsOpen || !HasInterludes) return;
        if (BattleContext.Controller is not { isStart: true } course) return;
        if (dice == null) Assemble();
        float secondsLeft = BattleContext.Units.SecondsToNextEnemy;
        bool wasOn = IsOn, isQuiet = !course.isOver && !course.isEvent && !HasEnemies();
        IsOn = isQuiet && secondsLeft is > 0 and < float.MaxValue;
        if (IsOn && !wasOn) Begin();
        if (IsOn) AssignPlaces(course.isScroll);
        foreach (var one in heroes) Update(one, secondsLeft, course.isScroll);
        ReceiveEnemies();
        foreach (var one in foes)
            if (one.Unit != null) one.Continue(one.IsFree);
    }

    static bool HasInterludes => !BattleMode.Current.IsDuel && !BattleMode.Current.IsDefence;

    /// <summary>Prepares all units and the things that they hold, because this allocates memory.</summary>
    void Assemble()
    {
        foreach (var hero in BattleContext.Heroes.heros)
            if (hero != null && GesturingUnit.CanBe(hero)) heroes.Add(new(hero, [Story, .. AtRest, .. OnTheWay]));
        foreach (var unit in BattleContext.Units.Placed)
            if (unit.Get<StageAIHandler>()!.IsRedTeam() && GesturingUnit.CanBe(unit)) absent.Add(new(unit, Threats));
        Shake();
    }

    /// <summary>
    /// Creates the dice from the places of the heroes. So each pause differs, but a repeated battle shows the same.
    /// </summary>
    void Shake()
    {
        float places = 0;
        foreach (var one in heroes)
            if (one.Unit != null) places += one.Unit.Transform.Position.Length();
        dice = new((ulong)(places * 1000));
    }

    bool HasEnemies()
    {
        foreach (var unit in BattleContext.Units.GetCast(units))
            if (unit.Get<StageAIHandler>()?.IsRedTeam() == true) return true;
        return false;
    }

    /// <summary>Lets some of the enemies who have just entered make a gesture.</summary>
    void ReceiveEnemies()
    {
        const float Share = 0.6f; // Probability of a gesture.
        for (int i = absent.Count - 1; i >= 0; i--)
        {
            var one = absent[i];
            if (one.Unit != null && !one.Unit.Get<StageAIHandler>()!.isStart()) continue;
            absent.RemoveAt(i);
            if (one.Unit == null || !one.IsFree || dice!.Next() > Share) continue;
            one.Start(dice.Pick(Threats));
            foes.Add(one);
        }
    }

    /// <summary>Chooses when each hero makes the first gesture.</summary>
    void Begin()
    {
        const float Earliest = 0.15f, Latest = 1;
        Shake();
        foreach (var one in heroes) (one.Next, one.Detour) = (Clock.Now + dice!.Between(Earliest, Latest), default);
    }

    /// <summary>
    /// Gives each hero a place in a loose group around their middle. They keep their order from left to right.
    /// </summary>
    void AssignPlaces(bool isRunning)
    {
        const float Gap = 1.9f, RunningGap = 2.4f; // Metres from one hero to the next.
        const float Depth = 0.9f; // Metres by which every second hero stands in front of the middle or behind it.
        row.Clear();
        middle = Vector3.Zero;
        foreach (var one in heroes)
        {
            if (one.Unit == null || !one.IsFree) continue;
            var real = one.Unit.Transform.Position;
            int place = row.Count;
            while (place > 0 && row[place - 1].Unit.Transform.Position.X > real.X) place--;
            row.Insert(place, one);
            middle += real;
        }
        middle /= Math.Max(1, row.Count);
        if (row.Count == 1) row[0].Place = middle;
        else for (int i = 0; i < row.Count; i++)
        {
            float aside = (i - (row.Count - 1) / 2f) * (isRunning ? RunningGap : Gap);
            float behind = i % 2 == 0 ? -Depth : Depth;
            row[i].Place = middle + new Vector3(aside, 0, behind) + row[i].Detour;
        }
    }

    /// <param name="isWay">Whether the heroes run to the next section.</param>
    void Update(GesturingUnit one, float secondsLeft, bool isWay)
    {
        const float LastSeconds = 0.35f; // Seconds without gestures before the next fight.
        if (one.Unit == null) return;
        bool isFree = IsOn && one.IsFree && one.IsRunning == isWay;
        one.Stroll(isFree ? secondsLeft : 0);
        isFree &= secondsLeft > LastSeconds && !one.IsStrolling;
        if (!one.Continue(isFree) && isFree && Clock.Now >= one.Next) Choose(one, secondsLeft);
    }

    /// <summary>Starts the next gesture of a hero.</summary>
    void Choose(GesturingUnit one, float secondsLeft)
    {
        const float WalkShare = 0.5f; // Probability that a standing hero walks a few steps instead.
        const float TalkShare = 0.4f, OwnShare = 0.5f; // Probabilities of a talk and of the hero's own pastime.
        const float ListeningSeconds = 1.1f; // Seconds until the other hero laughs.
        const float ShortestPause = 0.3f, LongestPause = 1.2f; // Seconds between two gestures.
        string clip = one.Answer;
        one.Answer = "";
        if (clip == "" && !one.IsRunning)
        {
            if (dice!.Next() < WalkShare)
            {
                Walk(one);
                return;
            }
            one.LookAside(isRight: dice.Next() < 0.5f);
        }
        if (clip == "" && dice!.Next() < TalkShare && FindListener(one) is { } listener)
        {
            clip = Story;
            one.LookAt(listener);
            listener.LookAt(one);
            if (!one.IsRunning) GainAttention(one);
            (listener.Answer, listener.Next) = (Laughter, Clock.Now + ListeningSeconds);
        }
        if (clip == "" && dice!.Next() < OwnShare) clip = one.Pastime;
        for (int i = 0; i < 5 && (clip == "" || IsTaken(clip)); i++)
            clip = dice!.Pick(one.IsRunning ? OnTheWay : AtRest);
        if (!one.HasTimeFor(clip, secondsLeft))
        {
            one.Next = double.MaxValue; // Until the next pause.
            return;
        }
        one.Start(clip);
        one.Next = Clock.Now + one.Length + dice!.Between(ShortestPause, LongestPause);
    }

    /// <summary>Turns the heroes who make no gesture to the one who tells something.</summary>
    void GainAttention(GesturingUnit speaker)
    {
        foreach (var one in heroes)
            if (one != speaker && one.Unit != null && one.IsFree && one.Clip == "") one.LookAt(speaker);
    }

    /// <summary>Sends a hero a few steps to the front or to the back.</summary>
    void Walk(GesturingUnit one)
    {
        const float Side = 0.2f, Least = 0.3f, Most = 1.2f; // Metres from the middle of the group.
        const float Seconds = 0.8f; // Time until the next gesture.
        float now = one.Place.Z - middle.Z, next = dice!.Between(Least, Most);
        if (now > 0) next = -next;
        one.Detour = new(dice.Between(-Side, Side), 0, one.Detour.Z + next - now);
        one.Next = Clock.Now + Seconds;
    }

    /// <summary>Whether another hero makes this gesture now. Any number of heroes can talk and laugh.</summary>
    bool IsTaken(string clip)
    {
        if (clip is Laughter or Story) return false;
        foreach (var one in heroes)
            if (one.Clip == clip) return true;
        return false;
    }

    GesturingUnit? FindListener(GesturingUnit speaker)
    {
        const float Farthest = 7; // Largest distance in metres at which heroes talk.
        GesturingUnit? nearest = null;
        float least = Farthest;
        foreach (var one in heroes)
        {
            if (one == speaker || one.Unit == null || !one.IsFree || one.Clip != "") continue;
            float distance = Vector3.Distance(one.DrawnPlace, speaker.DrawnPlace);
            if (distance < least) (nearest, least) = (one, distance);
        }
        return nearest;
    }
}
