namespace Fablemarch.Server;

/// <summary>What there is to do each day and each week, by the names of content/world/goals.json.</summary>
sealed record Goals(Goals.Mission[] missions, Goals.WorldMission[] world_missions, Goals.Lesson[] click_school)
{
    /// <param name="from_stage">The first stage after which it is given.</param>
    public sealed record Mission(int id, int slot, int from_stage, int kind, int goal, int gold);

    /// <param name="super_pass_days">What no table has: a diploma also brings a travel pass.</param>
    public sealed record Lesson(int id, int super_pass_days);

    /// <param name="type">What counts; <paramref name="type_value"/> says of which kind.</param>
    public sealed record WorldMission(int id, int npc, int count, int type, string type_value);
}
