using System.Globalization;
using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.QuestionDefine;

namespace Fablemarch.Lobby;

/// <summary>Form for a question to the support.</summary>
public sealed class QuestionSendView : Component
{
    const int DateDigits = 6; // Number of digits of a date: two each for year, month and day.

    static readonly Letter empty = new(0, "", "", "", "", "", false);

    /// <summary>
    /// The letter that the player has begun and not sent yet. It is static, because a battle closes the lobby.
    /// </summary>
    static Letter draft = empty;

    public required DropDown Category { get; set; }
    public required Label Nickname { get; set; }
    public required Label OS { get; set; }
    public required Label Model { get; set; }
    public required TextInput Date { get; set; }
    public required TextInput Hour { get; set; }
    public required TextInput Minute { get; set; }
    public required TextInput Subject { get; set; }
    public required TextInput Contents { get; set; }
    public required Toggle Agree { get; set; }
    public required Button Submit { get; set; }
    public required Button Back { get; set; }

    Letter Written
    {
        get => new(Category.Chosen, Date.Text, Hour.Text, Minute.Text, Subject.Text, Contents.Text, Agree.On);
        set
        {
            Category.Chosen = value.Category;
            Date.Text = value.Date;
            Hour.Text = value.Hour;
            Minute.Text = value.Minute;
            Subject.Text = value.Subject;
            Contents.Text = value.Contents;
            Agree.On = Submit.Usable = value.IsAgreed;
        }
    }

    QuestionSort Sort => (QuestionSort)(Category.Chosen - 1);

    /// <summary>Whether the form asks when the problem happened. It doesn't for suggestions.</summary>
    bool HasTime => Sort is not (QuestionSort.Suggest or QuestionSort.Etc);

    protected override void OnCreate()
    {
        Category.Options = ["SELECT_SORT", .. Enum.GetNames<QuestionSort>()];
        Date.Ended = text => Leave(text, DateFault());
        Hour.Ended = text => Leave(text, HourFault());
        Minute.Ended = text => Leave(text, MinuteFault());
        Agree.Changed = on => Submit.Usable = on;
        Submit.Tapped = ClickSubmit;
        Back.Tapped = QuestionView.popView;
    }

    protected override void OnShow()
    {
        Written = draft;
        Nickname.ShowVerbatim(UserData.Instance.Nickname ?? "");
        Model.Text = string.Create(CultureInfo.InvariantCulture, $"{Loop.Device.Memory / 1024f:0} GB");
        OS.Text = GetSystemName();
    }

    protected override void OnHide() => draft = Written;

    static string GetSystemName()
    {
        if (OperatingSystem.IsWindows()) return "Windows";
        return OperatingSystem.IsMacOS() ? "macOS" : "Linux";
    }

    /// <summary>
    /// Called when the player leaves a text field. Shows a warning if the field has a fault, but allows an empty field
    /// until he sends the form.
    /// </summary>
    void Leave(string text, string? fault)
    {
        if (text != "") Check(fault);
    }

    void Check(string? fault)
    {
        if (fault != null && Object.ActiveInScene) PopupMessage.MSG_WARNING(null, Lang.MSG(fault), true, null);
    }

    string? DateFault()
    {
        if (Date.Text.Length != DateDigits || Number(Date.Text) < 0) return "INPUT_FORMAT_ERROR";
        if (Number(Date.Text[2..4]) is < 1 or > 12) return "INPUT_FORMAT_ERROR_MONTH";
        return Number(Date.Text[4..6]) is < 1 or > 31 ? "INPUT_FORMAT_ERROR_DAY" : null;
    }

    string? HourFault() => Number(Hour.Text) is < 0 or > 23 ? "INPUT_FORMAT_ERROR_HOUR" : null;

    string? MinuteFault() => Number(Minute.Text) is < 0 or > 59 ? "INPUT_FORMAT_ERROR_MINUTE" : null;

    /// <summary>Converts a text to a number. Returns -1 if the text is not a number.</summary>
    static int Number(string text) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int number) ? number : -1;

    /// <summary>Returns the key of a warning if the form can't be sent yet.</summary>
    string? FindFault()
    {
        if (HasTime && (DateFault() ?? HourFault() ?? MinuteFault()) != null) return "INPUT_FORMAT_ERROR_DATE";
        if (string.IsNullOrWhiteSpace(Subject.Text) || string.IsNullOrWhiteSpace(Contents.Text)) return "INPUT_TEXT";
        return Category.Chosen == 0 ? "SELECT_SORT_DESC" : null;
    }

    void ClickSubmit()
    {
        string? fault = FindFault();
        Check(fault);
        if (fault != null) return;
        string time = HasTime
            ? string.Create(CultureInfo.InvariantCulture,
                $"{Date.Text[..2]}-{Date.Text[2..4]}-{Date.Text[4..]} {Number(Hour.Text):D2}:{Number(Minute.Text):D2}:00")
            : "";
        CustomerWrite.Request(Subject.Text, Contents.Text, (int)Sort, Model.Text, OS.Text, time,
            WhileAlive((CustomerWrite reply) =>
            {
                if (!reply.IsSucceed()) return;
                Written = draft = empty;
                if (Object.ActiveInScene) QuestionView.popView();
            }));
    }

    internal static void ResetStatics() => draft = empty;

    /// <summary>Contents of the form.</summary>
    /// <param name="Category">Index of the chosen subject; 0 for none.</param>
    sealed record Letter(int Category, string Date, string Hour, string Minute, string Subject, string Contents,
        bool IsAgreed);
}
