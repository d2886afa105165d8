using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests by which the game reports progress in the tutorial. The reply names the step after the reported one, even
/// if another is due, so a repeated report is harmless.
/// </summary>
static class TutorialRequests
{
    /// <summary>
    /// Nickname of the opponent in the first League match: the bot whose lineup is the easiest for any heroes of a new
    /// player.
    /// </summary>
    const string FirstRival = "MossyKettle";

    /// <summary>
    /// Ranks of the first opponent's heroes. Two have a rank with an additional skill, which makes the match a
    /// challenge that can still be won in time.
    /// </summary>
    static readonly IReadOnlyList<int> rivalRanks = [1, 10, 1, 10, 1];

    internal static void Begin(Account account, GameContent content)
    {
        account.DueStep = content.TutorialSteps.First;
        account.Explained = [];
        account.Heroes = [];
        account.Lineups = AccountFactory.Lineups("0,0,0,0,0", LoginLineupInfo.FirstFormation, "0,0,0");
    }

    public static object TutorialPlay(RequestContext context)
    {
        var (account, steps) = (context.Account, context.Content.TutorialSteps);
        return new { play_id = GetNext(context, steps.Find(context.Int("play_id"))),
            r_super_pass = MessageTime.ToSeconds(account.PassEnd) };
    }

    public static object TutorialSkip(RequestContext context)
    {
        var (account, steps) = (context.Account, context.Content.TutorialSteps);
        if (steps.Find(context.Int("play_id")) is not { Group: TutorialSteps.Step.FirstDay } step)
            return new { play_id = GetNext(context, steps.FindLastSkipped(context.Int("play_id"))) };
        int to = steps.NextQuestion(step.IsPair ? step.Id : step.Id + 1);
        if (account.DueStep > 0 && to > account.DueStep)
            Advance(account, steps, Math.Min(to, steps.NextQuestion(account.DueStep)));
        return new { play_id = to };
    }

    /// <summary>
    /// The first League opponent, with heroes slightly stronger than the player's. Null if the first match is over or
    /// not due yet.
    /// </summary>
    internal static Account? CreateFirstRival(RequestContext context)
    {
        if (!IsFirstMatchDue(context)) return null;
        var rival = context.Content.Bots.Find(FirstRival)!;
        rival.Heroes = [.. rival.GetLineup(LineupKind.League).Zip(rivalRanks,
            (hero, rank) => new HeroInfo { id = hero.id, r = rank, t = 1, i = context.Content.Heroes[hero.id].Item })];
        return rival;
    }

    /// <summary>
    /// Whether the player is at the step of the tutorial that contains the first League match. If he leaves the match,
    /// the game leads him back.
    /// </summary>
    internal static bool IsFirstMatchDue(RequestContext context)
    {
        var account = context.Account;
        var match = context.Content.TutorialSteps.Day.FirstOrDefault(step => step.IsMatch);
        return match != null && !match.IsDoneBy(account)
            && (account.DueStep == match.Id || account.DueStep == match.Next);
    }

    internal static object CreateReply(RequestContext context)
    {
        var (account, steps) = (context.Account, context.Content.TutorialSteps);
        int next = FindResumeStep(account, steps);
        IEnumerable<int> complete = account.Explained ?? steps.Groups;
        return new { tutorial = new { play_tutorial = next > 0 ? (int[])[next] : [],
            complete_tutorial = next > 0 ? complete : complete.Append(TutorialSteps.Step.FirstDay).Distinct() } };
    }

    /// <summary>
    /// Finds the step at which an interrupted tutorial continues. Completed steps are skipped, and a step without a
    /// screen of its own restarts at an earlier one.
    /// </summary>
    static int FindResumeStep(Account account, TutorialSteps steps)
    {
        if (account.DueStep == 0) return 0;
        while (steps.Find(account.DueStep) is { } due && due.IsDoneBy(account)) Advance(account, steps, due.Next);
        int from = account.DueStep;
        while (steps.Find(from) is { Replay: > 0 } step) from = step.Replay;
        return from;
    }

    static int GetNext(RequestContext context, TutorialSteps.Step? step)
    {
        var (account, steps) = (context.Account, context.Content.TutorialSteps);
        if (step == null) return 0;
        if (step.Group != TutorialSteps.Step.FirstDay)
        {
            if (step is { Kind: TutorialSteps.Step.FirstVisit, Next: 0 }
                && account.Explained?.Contains(step.Group) == false)
            {
                account.Explained.Add(step.Group);
            }
            return step.Next;
        }
        if (step.Id == steps.Last)
        {
            // The tutorial can't end before the player has chosen all heroes.
            if (!steps.Day.Any(other => other.IsPair && other.Id >= account.DueStep)) account.DueStep = 0;
            return 0;
        }
        if (account.DueStep != step.Id) return step.Next;
        if (step.IsPair && !ChooseStarterHero(context, step)) return step.Id;
        Advance(account, steps, step.Next);
        return step.Next;
    }

    /// <summary>
    /// Sets the next step. The last step only marks the end, so the tutorial is over as soon as it is reached.
    /// </summary>
    static void Advance(Account account, TutorialSteps steps, int to) => account.DueStep = to == steps.Last ? 0 : to;

    static bool ChooseStarterHero(RequestContext context, TutorialSteps.Step pair)
    {
        if (!context.HasField("select")
            || context.Int("select") is var chosen && chosen != pair.Left && chosen != pair.Right)
        {
            return false;
        }
        var account = context.Account;
        account.AddHero(chosen, context.Content);
        foreach (var lineup in account.Lineups)
            for (int slot = 0; slot < lineup.line_up.Length; slot++)
            {
                int[] heroes = RequestContext.Numbers(lineup.line_up[slot], PlayerLimits.LineupSize);
                if (Array.IndexOf(heroes, 0) is not (>= 0 and var free)) continue;
                heroes[free] = chosen;
                lineup.line_up[slot] = string.Join(',', heroes);
            }
        return true;
    }
}
