using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The steps that a newcomer is led along, and the first visits, as the game's own table has them.</summary>
sealed class TutorialSteps
{
    readonly Dictionary<int, Step> steps;

    public TutorialSteps(Dictionary<int, Step> steps)
    {
        this.steps = steps;
        Day = [.. steps.Values.Where(step => step.Group == Step.FirstDay).OrderBy(step => step.Id)];
        Groups = [.. steps.Values.Select(step => step.Group).Distinct()];
    }

    /// <summary>The first day in its order: its numbers rise.</summary>
    public IReadOnlyList<Step> Day { get; }

    public IReadOnlyList<int> Groups { get; }

    public int First => Day[0].Id;

    /// <summary>Says that the day is over.</summary>
    public int Last => Day[^1].Id;

    public Step? Find(int id) => steps.GetValueOrDefault(id);

    /// <summary>The next one, from this on, that only the player can answer, and be it by his first match; else the last.</summary>
    public int NextQuestion(int from) =>
        Day.FirstOrDefault(step => step.Id >= from && (step.IsPair || step.IsMatch || step.Select == Step.Question))?.Id ?? Last;

    /// <param name="Replay">Where somebody goes on who was cut off here, because this one has no screen of its own.</param>
    /// <param name="Group">Those that are explained together.</param>
    /// <param name="Select">What its touch does.</param>
    /// <param name="Left">One of two heroes to choose from; 0 for none.</param>
    /// <param name="Right">The other.</param>
    public sealed record Step(int Id, int Next, int Replay, int Group, int Kind, int Select, int Left, int Right)
    {
        /// <summary>A group, and the kind of all those that explain a place once.</summary>
        public const int FirstDay = 1, FirstVisit = 2;

        /// <summary>What a touch does: Marigold asks whether to go on, the five set out and come home, a hero is raised, a ball unrolled.</summary>
        public const int Question = 105;
        const int March = 201, Match = 400, HomeFromMarch = 202, HomeFromMatch = 203, Raise = 307, Unroll = 502;

        public bool IsPair => Left > 0;

        public bool IsMatch => Select == Match;

        public static Step Read(TableReader row) => new(row.Id, row.Int("next"), row.Int("replay_id"), row.Int("sort"), row.Int("kind"), row.Int("select"),
            row.Int("left_hero"), row.Int("right_hero"));

        /// <summary>Whether what it waits for has been counted, though the game has not told so any more.</summary>
        public bool IsBehind(Account account) => Select switch
        {
            March or HomeFromMarch => account.Records.TotalWorld > 0,
            Match or HomeFromMatch => account.Records.TotalLeague > 0,
            Raise => account.Heroes.Exists(hero => hero.r > 1),
            Unroll => account.School.BallSuperOpen > 0,
            _ => false,
        };
    }
}
