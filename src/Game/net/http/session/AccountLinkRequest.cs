namespace Fablemarch.Game.Net.Http;

/// <summary>The player is known by another proof from now on, and comes in anew by it.</summary>
public abstract class AccountLinkRequest : HttpHandler
{
    /// <summary>The platform's account has a journey of its own: the player is asked which one goes on.</summary>
    public const string BelongsToAnother = "1003";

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
        if (E != BelongsToAnother) Warn();
    }

    protected abstract void Remember(SettingManager.SettingData settings);
}
