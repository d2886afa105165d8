namespace Fablemarch.Lobby;

/// <summary>Row for a notice. A red pin marks it as unread.</summary>
public sealed class Notice : Component
{
    public required Label Title { get; set; }
    public required Label Date { get; set; }
    public required SceneObject New { get; set; }

    public void SetData(RecordManager.NoticeData notice, Action open)
    {
        Title.Text = notice.title;
        Date.Text = notice.date.ToString("d", Lang.Notation);
        New.Active = !notice.read;
        Object.Get<Button>()!.Tapped = open;
    }
}
