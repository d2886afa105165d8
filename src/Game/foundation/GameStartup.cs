using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game;

/// <summary>What this project does before the first scene, at every start and restart of the game.</summary>
public static class GameStartup
{
    static Action begin = delegate { };

    /// <param name="begin">Resets and registers all projects. Every restart calls it again.</param>
    public static void Begin(Action begin)
    {
        GameStartup.begin = begin;
        begin();
    }

    internal static void Restart() => begin();

    /// <summary>
    /// Sets all static state of this project back to its first values. Only what <c>Boot</c> sets is kept by a restart. A test finds static fields
    /// that are missing here.
    /// </summary>
    public static void Reset()
    {
        ClanChat.ResetStatics();
        ClanData.ResetStatics();
        ConquestFight.ResetStatics();
        ConquestJoin.ResetStatics();
        ContentManager.ResetStatics();
        FacebookLogin.ResetStatics();
        FellowshipReward.ResetStatics();
        GameEnd.ResetStatics();
        GoogleLogin.ResetStatics();
        HeroData.ResetStatics();
        HeroPRT.ResetStatics();
        HttpAgent.ResetStatics();
        HttpHandler.ResetStatics();
        HttpWating.ResetStatics();
        IgnoreClicks.ResetStatics();
        ItemEffectTransfromScript.ResetStatics();
        ItemTransfromScript.ResetStatics();
        LocalJson.ResetStatics();
        Logger.ResetStatics();
        Mathfx.ResetStatics();
        MessageHandlers.ResetStatics();
        MessageRecv.ResetStatics();
        MessageRecvAll.ResetStatics();
        Nets.ResetStatics();
        NetworkChecker.ResetStatics();
        PoolManager.ResetStatics();
        ReqKey.ResetStatics();
        Resources.ResetStatics();
        ScriptManager.ResetStatics();
        ServerTime.ResetStatics();
        SettingManager.ResetStatics();
        SignInRequest.ResetStatics();
        Singletons.ResetStatics();
        SoundManager.ResetStatics();
        TestLogin.ResetStatics();
        TimeUpdate.ResetStatics();
        TooltipScript.ResetStatics();
        UIDataManager.ResetStatics();
        UIPopupManager.ResetStatics();
        UserData.ResetStatics();
        UserRecord.ResetStatics();
    }

    public static void Register(IBattleState battle, ITutorial tutorial)
    {
        (IBattleState.Current, ITutorial.Current) = (battle, tutorial);
        ClanData.Register();
        Nets.Register();
    }
}
