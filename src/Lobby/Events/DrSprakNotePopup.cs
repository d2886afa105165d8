namespace Fablemarch.Lobby;

/// <summary>
/// Popup with the release notes of this version, presented by the character Professor Tallow. If there are none, a
/// message says so.
/// </summary>
public sealed class DrSprakNotePopup : Screen
{
    public required Label TalkText { get; set; }
    public required ScrollArea View { get; set; }
    public required Grid Content { get; set; }
    public required SceneObject NoneDesc { get; set; }

    public void Leave() => Object.Active = false;

    protected override void OnCreate()
    {
        Object.Add<Popup>().CloseAction = Leave;
        string note = Lang.MSG("DR_SPARK_NOTE_DESC");
        (NoneDesc.Active, View.Object.Active) = (note == "", note != "");
        TalkText.Key = note == "" ? "DR_SPARK_NOTE_TITLE2" : "DR_SPARK_NOTE_TITLE1";
        if (note != "") Content.Show(note.Split('\n'), (line, text) => line.Part<Label>("Text").Text = text);
    }

    protected override void OnShow()
    {
        View.Offset = default;
        RecordManager.Instance.ReadSparkNote();
        NotificationBadges.Refresh("SparkNote");
    }
}
