/*
 * Wires hooks in Upstairs, TimeUpdate and GameMaster to lambdas that look up Instance or
 * BattleMode.Now on each call, so they answer for whichever is current then.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

// What the floor below asks, and tells.
public sealed partial class GameMaster
{
    [Attaches]
    static void AnswerBelow()
    {
        Upstairs.IsLobby = () => Instance.LoadedScene == SceneType.UIFLOW;
        Upstairs.IsOnStones = () => Instance.IsTombstone;
        Upstairs.IsDozing = () => BatterySavingManager.Instance.IsDark;
        Upstairs.IsTutorialComplete = lesson => Instance.IsTutorialComplete(lesson);
        Upstairs.Music = () => BattleMode.Now.Music;
        Upstairs.MusicEnded += turnDown => Loop.Current.Scenes.Get<StageSoundManager>()?.EndAllAudios(turnDown);
        TimeUpdate.LoggedIn += () => Instance.DecRetry();
        // Both functions are fields of a master, so each gets them as Made announces it;
        // GetBattleCost passes the mode's lineup to the first.
        Made += master =>
        {
            master.BattleCostDiscount = kind => ClanData.Instance.GetBattleCostDiscountValue(kind);
            master.ExtraRetries = kind => ClanData.Instance.GetSerialCountUpValue(kind);
        };
    }
}
