namespace Fablemarch.Game;

/// <summary>
/// Standard message box of the game, with text, buttons and optionally a price. Each call creates a new box.
/// </summary>
public sealed partial class PopupMessage : MessageBox
{

    Action? OkFunc, YesFunc, NoFunc;
    Action<string>? YesInputFunc;
    string PopupId = "", lack = "";

    public Button? YesButton { get; set; }

    public Button? NoButton { get; set; }

    public Button? OkButton { get; set; }

    public Label? Title { get; set; }

    public Label? Desc { get; set; }

    public TextInput? InputField { get; set; }

    /// <summary>Rows of the box that show the price in each resource, by <see cref="ResourceType"/>.</summary>
    public List<SceneObject> Resource { get; set; } = [];

    public List<Label> ResourcePrice { get; set; } = [];

    /// <summary>Checkbox with which the player switches the question off for today.</summary>
    public Toggle? TodayWatch { get; set; }

    /// <summary>Colour of a price that the player can pay.</summary>
    public static Color NORMAL_COLOR => new(238, 225, 189);

    /// <summary>Colour of a price that the player can't pay.</summary>
    public static Color NOT_ENOUGH_COLOR => new(238, 138, 114);

    public PopupMessage setLabel(string ok)
    {
        Write(OkButton, ok);
        return this;
    }

    public PopupMessage setLabel(string yes, string no)
    {
        Write(YesButton, yes);
        Write(NoButton, no);
        return this;
    }

    public PopupMessage SetButtonType(ButtonType type)
    {
        OkButton.OrNull()?.Object.Active = type == ButtonType.Ok;
        YesButton.OrNull()?.Object.Active = type == ButtonType.YesAndNo;
        NoButton.OrNull()?.Object.Active = type == ButtonType.YesAndNo;
        return this;
    }

    /// <summary>Opens the box with an OK button.</summary>
    public PopupMessage makeOK(SceneObject? parent, string title, string text, bool modal, Action? ok)
    {
        OkFunc = ok;
        return SetButtonType(ButtonType.Ok).Open(parent, title, text, modal, clickOk);
    }

    /// <summary>Opens the box with a price and the question whether the player wants to pay it.</summary>
    public PopupMessage makeResouce(SceneObject? parent, string text1, string text2, bool modal, Action? yes,
        Action? no = null)
    {
        string text = Joined(text1, text2);
        return Ask(parent, "", text == lack ? text : Joined(text, lack), modal, yes, no);
    }

    /// <summary>
    /// Adds an amount of a resource to the shown price. If the player can't pay it, the yes button is disabled and a
    /// text tells how to get more.
    /// </summary>
    public PopupMessage addResource(ResourceType kind, int amount)
    {
        var user = UserData.Instance;
        bool isEnough = amount <= kind switch
        {
            ResourceType.gold => user.Gold,
            ResourceType.chip => user.Chip,
            ResourceType.ball => user.Ball,
            _ => user.BallSuper,
        };
        YesButton.OrNull()?.Costs = true;
        Resource[(int)kind].Active = true;
        var price = ResourcePrice[(int)kind];
        price.Text = amount.ToString("N0", Lang.Notation);
        price.Color = isEnough ? NORMAL_COLOR : NOT_ENOUGH_COLOR;
        if (isEnough || YesButton == null) return this;
        YesButton.Usable = false;
        lack = Lang.ERROR_MSG(kind switch
        {
            ResourceType.gold => ErrorCode.TooLittleGold,
            ResourceType.chip => ErrorCode.TooFewChips,
            ResourceType.ball => ErrorCode.TooFewBalls,
            _ => ErrorCode.TooFewBallSuper,
        });
        return this;
    }

    public void clickOk()
    {
        if (Answer()) OkFunc?.Invoke();
    }

    public void clickYes()
    {
        if (!Answer()) return;
        // Only a yes is remembered: a no is not meant for the rest of the day.
        if (PopupId != "" && TodayWatch!.On) SettingManager.Instance.setPopupToday(PopupId);
        YesFunc?.Invoke();
        YesInputFunc?.Invoke(InputField!.Text);
    }

    public void clickNo()
    {
        if (Answer()) NoFunc?.Invoke();
    }

    /// <summary>Closes the box without running any of its answer actions.</summary>
    public void clickClose() => Answer();

    static bool IsSilencedToday(string popupId) =>
        popupId != ""
            && SettingManager.Instance.settingData.popupToday.TryGetValue(popupId, out long day)
            && Loop.Current.Clock.Utc.Ticks - day < TimeSpan.TicksPerDay;

    static void Write(Button? button, string text)
    {
        if (button == null) return;
        var label = button.Object.GetBelow<Label>(hiddenToo: true)!;
        (label.Key, label.Text) = ("", text);
    }

    PopupMessage Ask(SceneObject? parent, string title, string text, bool modal, Action? yes, Action? no)
    {
        (YesFunc, NoFunc) = (yes, no);
        YesButton.OrNull()?.Purpose = this; // A quick second click must not answer the next question.
        return SetButtonType(ButtonType.YesAndNo).Open(parent, title, text, modal, clickNo);
    }

    PopupMessage Open(SceneObject? parent, string title, string text, bool modal, Action backKey)
    {
        setActiveText(Title!, title == "" ? Lang.MSG("NOTICE") : title);
        setActiveText(Desc!, UIColor.OnPaper(text));
        Open(parent, modal, backKey);
        return this;
    }

    static void setActiveText(Label label, string text)
    {
        label.Object.Active = text != "";
        label.Text = text;
    }

    public enum ResourceType { gold, chip, ball, ball_super }

    public enum ButtonType { None, Ok, YesAndNo }
}
