using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Leads a newcomer through his first day, one step after another, and remembers what was explained to him. Each answer names the
/// step after the one that was told of, whichever is due: so the same may be told twice.
/// </summary>
[Answers("Game")]
static class FirstDay
{
    /// <summary>Whom he meets first on the Long Green: nobody else's five are as easy to beat with any of those he may have chosen.</summary>
    const string FirstRival = "MossyKettle";

    /// <summary>Two of them are ahead, where second skills wake: a newcomer feels that, and wins in good time.</summary>
    static readonly IReadOnlyList<int> rivalRanks = [1, 10, 1, 10, 1];

    internal static void Begin(Account account, World world)
    {
        (account.DueStep, account.Explained, account.Heroes) = (world.Guidance.First, [], []);
        account.Lineups = NewAccount.Lineups("0,0,0,0,0", LoginLineupInfo.FirstFormation, "0,0,0");
    }

    public static object TutorialPlay(Call call)
    {
        var (account, guidance) = (call.Account, call.World.Guidance);
        return new { play_id = After(call, guidance.Find(call.Int("play_id"))), r_super_pass = Day.Seconds(account.PassEnd) };
    }

    public static object TutorialSkip(Call call)
    {
        var (account, guidance) = (call.Account, call.World.Guidance);
        if (guidance.Find(call.Int("play_id")) is not { Group: Guidance.Step.FirstDay } step)
            return new { play_id = After(call, guidance.Find(call.Int("play_id"))) };
        int to = guidance.NextQuestion(step.IsPair ? step.Id : step.Id + 1);
        if (account.DueStep > 0 && to > account.DueStep) Advance(account, guidance, Math.Min(to, guidance.NextQuestion(account.DueStep)));
        return new { play_id = to };
    }

    /// <summary>Who waits for a newcomer, with five who are a little ahead of his own; null once the first match lies behind him.</summary>
    internal static Account? Rival(Call call)
    {
        var match = call.World.Guidance.Day.FirstOrDefault(step => step.IsMatch);
        if (match == null || match.IsBehind(call.Account) || (call.Account.DueStep != match.Id && call.Account.DueStep != match.Next)) return null;
        var rival = call.World.People.Find(FirstRival)!;
        rival.Heroes = [.. rival.Lineup(LineupKind.League).Zip(rivalRanks,
            (hero, rank) => new HeroInfo { id = hero.id, r = rank, t = 1, i = call.World.Heroes[hero.id].Item })];
        return rival;
    }

    [AddsTo("Login")]
    static object Tutorial(Call call)
    {
        var (account, guidance) = (call.Account, call.World.Guidance);
        int next = TakeUp(account, guidance);
        IEnumerable<int> complete = account.Explained ?? guidance.Groups;
        return new { tutorial = new { play_tutorial = next > 0 ? (int[])[next] : [],
            complete_tutorial = next > 0 ? complete : complete.Append(Guidance.Step.FirstDay).Distinct() } };
    }

    /// <summary>Where somebody goes on who was cut off: what lies behind him is not asked for again, and
    /// what has no screen of its own begins a little earlier.</summary>
    static int TakeUp(Account account, Guidance guidance)
    {
        if (account.DueStep == 0) return 0;
        while (guidance.Find(account.DueStep) is { } due && due.IsBehind(account)) Advance(account, guidance, due.Next);
        int from = account.DueStep;
        while (guidance.Find(from) is { Replay: > 0 } step) from = step.Replay;
        return from;
    }

    static int After(Call call, Guidance.Step? step)
    {
        var (account, guidance) = (call.Account, call.World.Guidance);
        if (step == null) return 0;
        if (step.Group != Guidance.Step.FirstDay)
        {
            if (step is { Kind: Guidance.Step.FirstVisit, Next: 0 } && account.Explained?.Contains(step.Group) == false) account.Explained.Add(step.Group);
            return step.Next;
        }
        if (step.Id == guidance.Last)
        {
            if (!guidance.Day.Any(other => other.IsPair && other.Id >= account.DueStep)) account.DueStep = 0; // Nobody sets out alone.
            return 0;
        }
        if (account.DueStep != step.Id) return step.Next;
        if (step.IsPair && !Choose(call, step)) return step.Id;
        Advance(account, guidance, step.Next);
        return step.Next;
    }

    /// <summary>The last step is none to wait at: whoever hears of it has his day behind him.</summary>
    static void Advance(Account account, Guidance guidance, int to) => account.DueStep = to == guidance.Last ? 0 : to;

    static bool Choose(Call call, Guidance.Step pair)
    {
        if (!call.Says("select") || call.Int("select") is var chosen && chosen != pair.Left && chosen != pair.Right) return false;
        var account = call.Account;
        account.Join(chosen, call.World);
        foreach (var lineup in account.Lineups)
            for (int slot = 0; slot < lineup.line_up.Length; slot++)
            {
                int[] five = Call.Numbers(lineup.line_up[slot], Account.Slots);
                if (Array.IndexOf(five, 0) is not (>= 0 and var free)) continue;
                five[free] = chosen;
                lineup.line_up[slot] = string.Join(',', five);
            }
        return true;
    }
}
