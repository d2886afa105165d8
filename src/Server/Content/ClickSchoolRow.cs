using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Table row: a lesson.</summary>
/// <param name="Sort">Category of the lesson. The lessons of category 1 explain the game.</param>
sealed record ClickSchoolRow(int Sort, Requirements Requirements, int Gold, int Chip, int Ball, int BallSuper)
{
    public static ClickSchoolRow Read(TableReader row) => new(row.Int("sort"), Requirements.OfClickSchool(row),
        row.Int("reward_gold"), row.Int("reward_chip"), row.Int("reward_ball"), row.Int("reward_ball_super"));
}
