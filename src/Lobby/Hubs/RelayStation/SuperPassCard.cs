namespace Fablemarch.Lobby;

/// <summary>Page that explains the super pass and shows how long the player's pass is valid.</summary>
public sealed class SuperPassCard : Screen
{
    public required Label PassLeft { get; set; }

    internal static string LeftText() => UserData.Instance.GetSuperPassRemainTime() is > 0 and var left
        ? UIDefine.COUNTDOWN_STRING(left, addText: true, onlyDay: false) : Lang.MSG("PASS_NONE");

    public void Leave() => Object.Active = false;

    protected override void OnCreate() => Object.GetOrAdd<Popup>();

    protected override void OnFrame() => PassLeft.Text = LeftText();
}
