/*
 * Signs in, sends the game to the chosen lobby view and waits for SceneLoaded before Show opens
 * what the settings name. Show handles popup, next view, news and present independently, so
 * several can appear together.
 */
namespace Fablemarch.Tools;

/// <summary>Development scene that shows the lobby, in which any screen, popup or message can be opened.</summary>
public sealed class LobbyExhibit : Exhibit
{
    public override string About =>
        "the lobby and all of its screens: view=mission, data=TEXT, popup=BALL, news=WEEKLY_REWARD, present=2017, then=mission, tap=Signs/RankList,Content/Row1";

    public override float Moment => 6;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings) => ExhibitSignIn.Enter(() =>
    {
        // An empty data text is passed on as null.
        GameMaster.Instance.SceneToUIFlow(settings.Choice("view", View.main),
            settings.Text("data") is { Length: > 0 } data ? data : null);
        GameMaster.Instance.SceneLoaded += _ => ExhibitSignIn.RunOrQuit(() => Show(settings));
        ScriptedTaps.Follow(loop, settings);
    });

    static void Show(Settings settings)
    {
        // TryParse is case-sensitive here: BALL opens a popup, while ball or a missing setting
        // opens nothing.
        if (Enum.TryParse(settings.Text("popup"), out UIPopupManager.POP_UP_KIND popup))
            UIPopupManager.GET_POPUP(popup)?.Active = true;
        if (Enum.TryParse(settings.Text("then"), out View next)) UIViewManager.Instance.PushView(next);
        // The setting is a text key: WEEKLY_REWARD becomes the title, and
        // WEEKLY_REWARD_NOTICE_MESSAGE the body.
        if (settings.Text("news") is { Length: > 0 } news)
            PopupAlarm.SHOW(null, Lang.MSG(news), Lang.MSG($"{news}_NOTICE_MESSAGE"), isOkButton: true, () => { });
        if (settings.Number("present", 0) is > 0 and var item)
            PopupPanelAlarm.SHOW(null, Lang.MSG("WEEKLY_REWARD"), Lang.MSG("WEEKLY_REWARD_NOTICE_MESSAGE"),
                PopupPanelAlarm.KIND.item, (int)item, modal: true, 0, null);
    }
}
