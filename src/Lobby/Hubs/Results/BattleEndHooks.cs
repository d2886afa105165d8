/*
 * Register finds three panels by name below the result screen, gives each of them the screen, and
 * fills the screen's events and callbacks with lambdas. The lambdas share the local list of
 * heroes, which ResultOpened replaces, so the two usefulness checks find nobody to improve until a
 * result has opened.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// Connects the result screen of every battle with the lobby's panels for advice, rewards and automatic equipping.
/// </summary>
static class BattleEndHooks
{
    internal static void Register(ResultUIManager result)
    {
        var advice = result.Object.Part<ResultUIDazoAdvice>("Campfire");
        var detail = result.Object.Part<ResultUIRewardDetail>("RewardDetail");
        var (heroes, dressing) = (new List<HeroData>(), result.Object.Part<ResultUIAutoEquip>("AutoEquip"));
        advice.Result = result;
        detail.Result = result;
        dressing.Result = result;
        result.ResultOpened += (fighters, _) => detail.Heroes = heroes = fighters;
        result.AdviceOpened += (record, fighters) => advice.InitUI(record, fighters, dressing);
        result.AdviceClosed += () => advice.Object.Active = false;
        result.RewardOpened += detail.ShowDetail;
        result.RewardClosed += () => detail.Object.Active = false;
        result.HasPanel = () => detail.Object.Active || dressing.Object.Active || advice.IsAsked;
        result.IsItemUseful = id =>
            ItemScript.GET(id) is { } item && heroes.Exists(hero => EquipmentAdvice.WouldImprove(hero, item));
        // PlaceFor returns a slot number from 0, or -1 if the mod improves nothing, so slot 0
        // counts as useful.
        result.IsModUseful = id =>
            ModScript.GET(id) is { } mod && heroes.Exists(hero => EquipmentAdvice.PlaceFor(hero, mod) >= 0);
    }
}
