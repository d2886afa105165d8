using Fablemarch.Rules;
namespace Fablemarch.Server;

/// <summary>
/// Requests for the rewards of Dazo's missions, which ask the player to equip five heroes with mods. Later missions
/// demand higher ranks.
/// </summary>
static class DazoMissionRequests
{
    public static object DazoMissionReward(RequestContext context)
    {
        var (account, pay) = (context.Account, context.Content.Economy.advisor);
        int id = context.Int("id"), rank = id - 1;
        if (id != account.MissionsPaid + 1 || id > pay.Length) throw new RequestRefusedException(ErrorCode.Unclear);
        if (account.Heroes.Count(HasMod) < PlayerLimits.HeroesForAdvisorMission)
            throw new RequestRefusedException(ErrorCode.Missing);
        account.MissionsPaid = id;
        account.Earn(pay[rank][0], pay[rank][1]);
        return context.WithTotals(new { r_gold = pay[rank][0], r_chip = pay[rank][1] });

        bool HasMod(HeroInfo hero) => EquipmentRequests.GetMods(hero)
            .Any(mod => context.Content.ModRanks.TryGetValue(mod, out int its) && its >= rank);
    }

    /// <summary>Creates the part of the login's reply about these missions.</summary>
    internal static object CreateReply(RequestContext context) =>
        new { dazo_mission_recv_id = context.Account.MissionsPaid };
}
