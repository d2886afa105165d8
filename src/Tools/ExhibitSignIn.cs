using System.Security.Cryptography;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Tools;

/// <summary>
/// Signs in as this device's guest, or by the name of <c>--set as=NAME</c>, for scenes that need an account.
/// </summary>
public static class ExhibitSignIn
{
    const string GuestName = "Reader";

    /// <summary>
    /// Runs an action once a player is signed in, which may be at once. Ends the program if the action refuses an
    /// option.
    /// </summary>
    public static void Enter(Action entered)
    {
        if (!ScriptManager.IsCoreLoaded) UIDataManager.Instance.Init();
        if (HttpAgent.SESSION.Count > 0)
        {
            entered();
            return;
        }
        ContentManager.SET_SERVER_URL("GAME1");
        // The reply with the time also contains the missions of the week.
        TestLogin.succeedCallback = () =>
            TimeUpdate.Request(Loop.Current.Scenes.Current.WhileAlive((TimeUpdate _) => RunOrQuit(entered)));
        LogInHandler.ReadOptions(Gallery.Start(Loop.Current).Settings);
        PlatformService.ReadOptions(Gallery.Start(Loop.Current).Settings);
        ReqKey.Request(LogInHandler.Developer == "" ? "" : ReqKey.DeveloperVersion,
            Loop.Current.Scenes.Current.WhileAlive((ReqKey reply) =>
            {
                if (!reply.IsSucceed() || LogInHandler.EnterByName()) return;
                if (SettingManager.Instance.settingData.GuestID == "") Register();
                else new GuestLoginHandler().login("", OnRefused, IsAskLoginUI: false);
            }));
    }

    /// <summary>Runs an action of an open scene. Ends the program if the action refuses an option.</summary>
    public static void RunOrQuit(Action action)
    {
        try
        {
            action();
        }
        catch (OptionException fault)
        {
            Loop.Current.Log.Write(LogKind.Fault, fault.Message);
            Loop.Current.Quit();
        }
    }

    static void OnRefused(ErrorCode code)
    {
        if (code == ErrorCode.NoAccount) Register(); // The server no longer has this guest's account.
        else PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(code), modal: true, null);
    }

    static void Register() => new GuestLoginHandler().register(GuestName + RandomNumberGenerator.GetHexString(6));
}
