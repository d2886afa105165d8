using Fablemarch.Game.Net;
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game;

/// <summary>Initialises the Game project before the first scene, at every start and restart of the game.</summary>
public static class GameStartup
{
    static Action begin = delegate { };

    /// <summary>Starts the game for the first time, and remembers how to do it again.</summary>
    /// <param name="begin">Resets and registers all projects. Every restart calls it again.</param>
    public static void Begin(Action begin)
    {
        GameStartup.begin = begin;
        begin();
    }

    internal static void Restart() => begin();

    /// <summary>
    /// Resets all static fields of this project to their initial values for a restart, except those that <c>Boot</c>
    /// sets. A test finds fields that are missing here.
    /// </summary>
    public static void Reset()
    {
        ClanChat.ResetStatics();
        NormalChat.ResetStatics();
        ClanData.ResetStatics();
        ConquestFight.ResetStatics();
        ConquestJoin.ResetStatics();
        CommandDice.ResetStatics();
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
        ServerIdentity.ResetStatics();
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
        UnconfirmedMessages.ResetStatics();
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
        UnseenStarts.Register();
    }
}
