namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Base class of requests that link the player's account to an account of a sign-in platform. The game then restarts
/// and signs in through the platform.
/// </summary>
public abstract class AccountLinkRequest : HttpHandler
{
    public string change_time { get; set; } = "";

    protected override string[] Needed => ["change_time"];

    public override void Succeed()
    {
        var settings = SettingManager.Instance;
        settings.settingData.GuestID = "";
        Remember(settings.settingData);
        settings.SaveSetting();
        GameEnd.DestorySingletonAndGameStart(true);
    }

    public override void Failed()
    {
        // If the platform's account already has data here, the player is asked which data to keep.
        if (E != ErrorCode.ProofOfAnother) Warn();
    }

    protected abstract void Remember(SettingManager.SettingData settings);
}
