/*
 * Fills one row of the mail list and keeps its remaining time up to date. MailList calls SetData
 * whenever it draws the row, which may by then stand for another mail. State that can change, such
 * as usable buttons and the taken effect, is set on each call, while texts and gifts are rebuilt
 * only for a different mail. The buttons run the action handed over last, and a loop started in
 * OnShow rewrites the time from the same mail field.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Row for one mail: where it comes from, its gifts, and how long it is kept.</summary>
public sealed class Message : Component
{
    const float RefreshInterval = 60; // Real seconds after which the text about the remaining time is updated.

    /// <summary>Number of gifts that fit side by side. If there are more, all are drawn smaller.</summary>
    const int GiftsInRow = 3;

    MessageData? mail;
    Action take = delegate { };

    public required Image Kind { get; set; }
    public required Label Title { get; set; }
    public required Label Description { get; set; }
    public required Label Time { get; set; }
    public required SceneObject Gifts { get; set; }
    public required Button GetButton { get; set; }
    public required Button ShowButton { get; set; }
    public required SceneObject ReceiveEffect { get; set; }

    public void SetData(MessageData data, bool isResting, bool isTaken, Action taken)
    {
        take = taken;
        var hop = Object.Get<TweenPlayer>()!;
        // ReceiveEffect still holds the state of the previous call here, so the animation starts
        // once and later refreshes don't restart it. It must be read before it is set below.
        if (!isTaken) hop.Reset();
        else if (!ReceiveEffect.Active) hop.Play("taken");
        GetButton.Usable = !isResting;
        ShowButton.Usable = !isResting;
        ReceiveEffect.Active = isTaken;
        if (mail == data) return;
        mail = data;
        Kind.Sprite = Record.GET_PLACE_SPRITE(data.Place);
        Title.Text = data.IsWritten ? data.subject : Record.GET_PLACE_TITLE(data.Place, data.Words);
        Description.Text = data.IsWritten ? data.sender : Record.GET_PLACE_DESC(data.Place, data.Words);
        (GetButton.Object.Active, ShowButton.Object.Active) = (!data.IsWritten, data.IsWritten);
        Time.Text = UIDefine.COUNTDOWN_STRING(data.remain_time, addText: true, onlyDay: false);
        ShowGifts(data);
    }

    protected override void OnCreate()
    {
        GetButton.Tapped = () => take();
        ShowButton.Tapped = () => PopupMessageGM.SHOW(null, mail!, true, () => take(), true);
    }

    protected override void OnShow() => Start(CountDown());

    void ShowGifts(MessageData data)
    {
        var pattern = Gifts.Children[0];
        // Child 0 is the pattern for the copies and has to survive. Counting down keeps the lower
        // indexes valid while children go.
        for (int i = Gifts.Children.Count - 1; i > 0; i--) Gifts.Children[i].Destroy();
        var gifts = RecordManager.CREATE_GET_INFO(data.Place, data.Gifts(), default, "").itemInfo;
        foreach (var gift in gifts)
        {
            var cell = pattern.Copy(Gifts);
            cell.Get<RecordCell>()!.Show(gift);
            cell.Active = true;
        }
        // Three gifts or fewer keep full size, four give 3 / 4 = 0.75, six give 0.5. Without the
        // cast, the integer division would yield 0 for four.
        float size = MathF.Min(1, (float)GiftsInRow / Math.Max(1, gifts.Length));
        Gifts.Transform.LocalScale = new(size, size, 1);
    }

    IEnumerator<Wait> CountDown()
    {
        while (true)
        {
            double left = mail == null
                ? 0
                : (TimeUtil.ConverterServerTimeToDateTimeUTC(mail.delete_date).ToUniversalTime()
                    - ServerTime.Now).TotalSeconds;
            // Once the time is up, the last text stays.
            if (left > 0) Time.Text = UIDefine.COUNTDOWN_STRING(left, addText: true, onlyDay: false);
            yield return Wait.RealSeconds(RefreshInterval);
        }
    }
}
