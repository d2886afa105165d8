/*
 * Pays one step of a ladder of rewards once enough heroes are equipped for it, and keeps the step
 * in ErrandsPaid, which the reply to the login reports.
 */
namespace Fablemarch.Server;

/// <summary>Pays whoever equips his heroes: five with any bookmark, then with better ones. Rubadub asks for it.</summary>
[Answers("Game")]
static class Advisor
{
    const int Heroes = 5;

    public static object DazoMissionReward(Call call)
    {
        var (account, pay) = (call.Account, call.World.Economy.advisor);
        int id = call.Int("id"), rank = id - 1;
        // Steps go strictly in order: after 2 only 3 passes, so none is paid twice.
        if (id != account.ErrandsPaid + 1 || id > pay.Length) throw new Refusal(ErrorCode.Unclear);
        // A hero counts once, however many fitting mods he has.
        if (account.Heroes.Count(hero => Equipment.Mods(hero).Any(mod => call.World.ModRanks.TryGetValue(mod, out int its) && its >= rank)) < Heroes)
            throw new Refusal(ErrorCode.Missing);
        account.ErrandsPaid = id;
        account.Gold += pay[rank][0];
        account.Chip += pay[rank][1];
        return call.WithTotals(new { r_gold = pay[rank][0], r_chip = pay[rank][1] });
    }

    [AddsTo("Login")]
    static object Paid(Call call) => new { dazo_mission_recv_id = call.Account.ErrandsPaid };
}
