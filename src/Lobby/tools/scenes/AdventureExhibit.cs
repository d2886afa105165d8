using System.Security.Cryptography;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>What a player does between the login and the square: he signs in as this device's guest and marches on.</summary>
public sealed class AdventureExhibit : Exhibit
{
    /// <summary>The server does not know this guest any more: he begins anew.</summary>
    const string NoAccount = "7";

    const string GuestName = "Reader";

    public override string About => "your own march: the next battle, and all that it brings is yours: stage=2";

    public override float Moment => 12;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings)
    {
        Enter(() => March(settings));
    }

    /// <summary>Signs in, unless somebody has.</summary>
    internal static void Enter(Action entered)
    {
        if (!ScriptManager.IsCoreLoaded) UIDataManager.Instance.Init();
        if (HttpAgent.SESSION.Count > 0)
        {
            entered();
            return;
        }
        ContentManager.SET_SERVER_URL("GAME1");
        TestLogin.succeedCallback = () => TimeUpdate.Request(_ => entered()); // The week's missions come with the time.
        ReqKey.Request("", reply =>
        {
            if (!reply.IsSucceed()) return;
            if (SettingManager.Instance.settingData.GuestID == "") Register();
            else new GuestLoginHandler().login("", Refused, IsAskLoginUI: false);
        });
    }

    static void Refused(string code)
    {
        if (code == NoAccount) Register();
        else PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(code), modal: true, null);
    }

    static void Register() => new GuestLoginHandler().register(GuestName + RandomNumberGenerator.GetHexString(6));

    /// <summary>To the first tale that is not told to its end.</summary>
    static void March(Settings settings)
    {
        var stages = StageDataScript.GET_LIST();
        int next = (stages.FirstOrDefault(stage => !UserData.Instance.IsCompletedStage(stage.ID)) ?? stages[^1]).ID;
        GameMaster.Instance.SetSelectedStage((int)settings.Number("stage", next));
        GameMaster.Instance.SceneToWorldWithQuestion();
    }
}
