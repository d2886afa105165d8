using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Screen with three pages: notices, mails, and a list of everything that the player has received.</summary>
public sealed class MessageView : Screen
{
    public enum View { None = -1, Notice, Message, Record }

    /// <summary>
    /// Keys of the titles, by page. Each page is called like the button of the lobby's main screen that opens it.
    /// </summary>
    static readonly IReadOnlyList<string> titles = ["HUB_NOTICE", "VIEW_message", "MAIL_TAB_RECORD"];

    View selectedView = View.None;

    public required NoticeView Notices { get; set; }
    public required MailList Letters { get; set; }
    public required SceneObject Received { get; set; }
    public required SceneObject Tabs { get; set; }
    public required TitleBar TopBar { get; set; }

    SceneObject[] Pages => [Notices.Object, Letters.Object, Received];

    public void ChangeView(View view, string notice = "")
    {
        if (view == selectedView && notice == "") return;
        var before = selectedView == View.None || view == selectedView
            ? null
            : Interface.Capture(Pages[(int)selectedView]);
        selectedView = view;
        TopBar.Title.Key = titles[(int)view];
        for (int i = 0; i < Pages.Length; i++)
        {
            // When the player changes the page, the next one is there at once, so that no empty room is seen.
            Pages[i].Get<TweenPlayer>()!.First = before != null ? "turn" : "on";
            Pages[i].Active = i == (int)view;
            Tab((View)i).Part("Select").Active = i == (int)view;
        }
        if (before != null) Afterimage.FadeInFrontOf(Pages[(int)view], before);
        if (view == View.Notice) Notices.Open(notice, ShowMarks);
        if (view == View.Message) Letters.Load();
        ShowMarks();
    }

    protected override void OnCreate()
    {
        var shown = Object.Get<UIView>()!;
        (shown.InitAction, shown.ReturnAction) = (Open, static () => { });
        for (var view = View.Notice; view <= View.Record; view++)
        {
            var chosen = view;
            Tab(view).Get<Button>()!.Tapped = () => ChangeView(chosen);
        }
    }

    protected override void OnShow()
    {
        UIDataManager.MessageCountChangeEvent += ShowMarks;
        ShowMarks();
    }

    protected override void OnHide() => UIDataManager.MessageCountChangeEvent -= ShowMarks;

    internal static bool IsNoticeNew => RecordManager.Instance.GetNoticeDataList().Exists(notice => !notice.read);

    SceneObject Tab(View view) => Tabs.Part($"Row/{view}");

    /// <summary>Opens the page with mails or notices.</summary>
    /// <param name="data">Name of a page, and for notices also a number after a comma. If it is empty, the view opens
    /// where something is new.</param>
    void Open(string? data)
    {
        selectedView = View.None;
        string[] words = (data ?? "").Split(',');
        switch (words[0])
        {
            case "" when IsNoticeNew: ChangeView(View.Notice); break;
            case "": ChangeView(UIDataManager.Instance.messageCount > 0 ? View.Message : View.Record); break;
            case "notice": ChangeView(View.Notice, words.ElementAtOrDefault(1) ?? ""); break;
            case "message": ChangeView(View.Message); break;
            case "record": ChangeView(View.Record); break;
        }
    }

    void ShowMarks()
    {
        Tab(View.Notice).Part("New").Active = IsNoticeNew;
        Tab(View.Message).Part("New").Active = UIDataManager.Instance.messageCount > 0;
    }
}
