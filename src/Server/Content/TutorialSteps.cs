using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The steps of the tutorial and the explanations of new places, from the game's table.</summary>
sealed class TutorialSteps
{
    readonly Dictionary<int, Step> steps;

    public TutorialSteps(Dictionary<int, Step> steps)
    {
        this.steps = steps;
        Day = [.. steps.Values.Where(step => step.Group == Step.FirstDay).OrderBy(step => step.Id)];
        Groups = [.. steps.Values.Select(step => step.Group).Distinct()];
    }

    /// <summary>Steps of the tutorial on the first day, ordered by ID.</summary>
    public IReadOnlyList<Step> Day { get; }

    public IReadOnlyList<int> Groups { get; }

    public int First => Day[0].Id;

    /// <summary>ID of the step that ends the first day.</summary>
    public int Last => Day[^1].Id;

    public Step? Find(int id) => steps.GetValueOrDefault(id);

    /// <summary>
    /// ID of the next step, from a given one on, that needs a decision of the player or starts the first match;
    /// otherwise the last step.
    /// </summary>
    public int NextQuestion(int from) =>
        Day.FirstOrDefault(step => step.Id >= from && (step.IsPair || step.IsMatch || step.Select == Step.Question))?.Id
        ?? Last;

    /// <summary>
    /// Returns the last of the steps that are skipped together with a given one. Null if the given one doesn't exist.
    /// </summary>
    public Step? FindLastSkipped(int id)
    {
        var last = Find(id);
        while (last != null && Find(last.Next) is { CanSkip: true } next) last = next;
        return last;
    }

    /// <summary>Table row: a step of the tutorial.</summary>
    /// <param name="Replay">The step at which a player goes on who was cut off here, because this one has no screen of
    /// its own.</param>
    /// <param name="Group">Steps with the same group are explained together.</param>
    /// <param name="Select">Number of the effect that a tap in this step has.</param>
    /// <param name="Left">ID of the first of two heroes to choose from; 0 for none.</param>
    /// <param name="Right">ID of the second one.</param>
    /// <param name="CanSkip">Whether the player can skip this step.</param>
    public sealed record Step(int Id, int Next, int Replay, int Group, int Kind, int Select, int Left, int Right,
        bool CanSkip)
    {
        /// <summary>
        /// FirstDay: number of the group that contains the steps of the first day. FirstVisit: number of the kind of
        /// steps that explain a screen when it is first opened.
        /// </summary>
        public const int FirstDay = 1, FirstVisit = 2;

        /// <summary>
        /// Question: number of the steps in which the player answers a question. The numbers below stand for other
        /// actions, such as starting a battle or upgrading a hero.
        /// </summary>
        public const int Question = 105;
        const int StartStage = 201; // Value of the column "select" for starting a battle in a stage.
        const int StartLeague = 400; // Value of the column "select" for starting a League match.
        const int LeaveStage = 202; // Value of the column "select" for leaving the result of a stage.
        const int LeaveLeague = 203; // Value of the column "select" for leaving the result of a match.
        const int UpgradeHero = 307; // Value of the column "select" for upgrading a hero.
        const int OpenBallSuper = 502; // Value of the column "select" for opening a super ball.

        public bool IsPair => Left > 0;

        public bool IsMatch => Select == StartLeague;

        public static Step Read(TableReader row) =>
            new(row.Id, row.Int("next"), row.Int("replay_id"), row.Int("sort"), row.Int("kind"), row.Int("select"),
                row.Int("left_hero"), row.Int("right_hero"), row.Int("skip") == 0);

        /// <summary>
        /// Whether the player has already done what this step waits for, although the game hasn't reported the step
        /// yet.
        /// </summary>
        public bool IsDoneBy(Account account) => Select switch
        {
            StartStage or LeaveStage => account.Records.TotalWorld > 0,
            StartLeague or LeaveLeague => account.Records.TotalLeague > 0,
            UpgradeHero => account.Heroes.Exists(hero => hero.r > 1),
            OpenBallSuper => account.School.BallSuperOpen > 0,
            _ => false,
        };
    }
}
