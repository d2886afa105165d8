namespace Fablemarch.Game.Net.Http;

/// <summary>The player is known by another proof from now on, and comes in anew by it.</summary>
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
        // The platform's account has an account of its own here: the player is asked which one to keep.
        if (E != ErrorCode.ProofOfAnother) Warn();
    }

    protected abstract void Remember(SettingManager.SettingData settings);
}
