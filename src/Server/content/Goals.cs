namespace Fablemarch.Server;

/// <summary>What there is to do each day and each week, by the names of content/world/goals.json.</summary>
sealed record Goals(Goals.Mission[] missions, Goals.WorldMission[] world_missions, Goals.ClickSchoolGoal[] click_school, Goals.ClanMissionGoal[] clan_missions)
{
    /// <param name="from_stage">The first stage after which it is given.</param>
    public sealed record Mission(int id, int slot, int kind, int goal, int gold, int from_stage = 0);

    /// <param name="super_pass_days">What no table has: a diploma also brings a travel pass.</param>
    public sealed record ClickSchoolGoal(int id, int super_pass_days = 0);

    /// <summary>For a whole company: so many battles of one kind.</summary>
    public sealed record ClanMissionGoal(int id, int total_world, int total_league, int total_defence, int total_summon);

    /// <param name="type">What counts; <paramref name="type_value"/> says of which kind.</param>
    public sealed record WorldMission(int id, int npc, int count, int type, string type_value);
}
