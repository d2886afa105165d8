/*
 * Builds the ready-made variants of the box: notices, yes/no questions, text input, prices and
 * shortages. Each factory copies one of three templates, sets up what is special to its variant,
 * and ends in makeOK, Ask or makeResouce, which store the actions and open the box. The returned
 * box is already open, and its actions run later, after a click. Factories that use GET_TOP_PARENT
 * create a new canvas for each box, which is destroyed together with the box.
 */
namespace Fablemarch.Game;

public sealed partial class PopupMessage
{
    const string Message = "PopupPanelMsg", Price = "PopupPanelResource", Shortage = "PopupPanelResourceMsg";

    /// <summary>
    /// An empty title is replaced by the NOTICE text when the box opens.
    /// </summary>
    public static PopupMessage MSG(SceneObject? parent, string title, string text, bool modal, Action? ok) =>
        Make<PopupMessage>(Message).makeOK(parent, title, text, modal, ok);

    public static PopupMessage MSG_TOP_PARENT(string title, string text, bool modal, Action? ok) =>
        MSG(GET_TOP_PARENT(), title, text, modal, ok);

    /// <summary>
    /// Unlike MSG, a null parent leads to the top canvas here and not to GetParent.
    /// </summary>
    public static PopupMessage MSG_WARNING(SceneObject? parent, string text, bool modal, Action? ok) =>
        MSG(parent.OrNull() ?? GET_TOP_PARENT(), "", text, modal, ok);

    public static PopupMessage QUESTION(SceneObject? parent, string title, string text1, string text2, bool modal,
        Action? yes, Action? no) =>
        Make<PopupMessage>(Message).Ask(parent, title, Joined(text1, text2), modal, yes, no);

    public static PopupMessage QUESTION_TOP_PARENT(string title, string text1, string text2, bool modal, Action? yes,
        Action? no) =>
        QUESTION(GET_TOP_PARENT(), title, text1, text2, modal, yes, no);

    /// <summary>
    /// Shows a yes/no question that the player can switch off for today. If he has done so, the yes action runs
    /// immediately and the method returns null.
    /// </summary>
    public static PopupMessage? QUESTION_TODAY(SceneObject? parent, string popupId, string title, string text1,
        string text2, bool modal, Action? yes, Action? no)
    {
        // An empty popupId never counts as silenced, so such a question is always shown.
        if (IsSilencedToday(popupId))
        {
            // The yes action runs before this method returns, so callers must be ready for it and
            // for a null box.
            yes?.Invoke();
            return null;
        }
        var box = Make<PopupMessage>(Message);
        box.PopupId = popupId;
        box.TodayWatch!.Object.Active = true;
        return box.Ask(parent, title, Joined(text1, text2), modal, yes, no);
    }

    public static PopupMessage MSG_INPUT(SceneObject? parent, string title, string text, string prompt, bool modal,
        Action<string>? yes)
    {
        var box = Make<PopupMessage>(Message);
        // The typed text goes only to this action. Ask gets null for both of its own, so a no just
        // closes the box.
        box.YesInputFunc = yes;
        box.InputField!.Object.Active = true;
        box.InputField.Object.Part<Label>("Hint").Text = prompt;
        box.Ask(parent, title, text, modal, null, null);
        // Must follow Ask, because opening a modal box clears the keyboard focus.
        box.InputField.Offer();
        return box;
    }

    /// <summary>
    /// addResource has to come first, since makeResouce appends the shortage text that it leaves
    /// behind. With 300 gold and an amount of 500, the price gets NOT_ENOUGH_COLOR and the yes
    /// button is disabled.
    /// </summary>
    public static PopupMessage RESOURCE_GOLD(int amount, SceneObject? parent, string text1, string text2, bool modal,
        Action? yes, Action? no = null) =>
        Make<PopupMessage>(Price).addResource(ResourceType.gold, amount)
            .makeResouce(parent, text1, text2, modal, yes, no);

    [FixedName] public static PopupMessage RESOURCE_CHIP(int amount, SceneObject? parent, string text1, string text2,
        bool modal, Action? yes) =>
        Make<PopupMessage>(Price).addResource(ResourceType.chip, amount).makeResouce(parent, text1, text2, modal, yes);

    public static PopupMessage RESOURCE_BALL(int amount, SceneObject? parent, string text1, string text2, bool modal,
        Action? yes) =>
        Make<PopupMessage>(Price).addResource(ResourceType.ball, amount).makeResouce(parent, text1, text2, modal, yes);

    public static PopupMessage RESOURCE_SUPER_BALL(int amount, SceneObject? parent, string text1, string text2,
        bool modal, Action? yes) =>
        Make<PopupMessage>(Price).addResource(ResourceType.ball_super, amount)
            .makeResouce(parent, text1, text2, modal, yes);

    /// <summary>Tells the player that he has too little gold.</summary>
    /// <param name="gold">The full price.</param>
    public static void NOT_ENOUGH_GOLD(int gold) => NOT_ENOUGH_GOLD_CHIP(gold, 0);

    /// <summary>Tells the player that he has too few chips.</summary>
    /// <param name="chip">The full price.</param>
    public static void NOT_ENOUGH_CHIP(int chip) => NOT_ENOUGH_GOLD_CHIP(0, chip);

    /// <summary>
    /// Shows that the player can't pay a price in gold or chips. Pass the full price of each resource that he lacks,
    /// and 0 for the other.
    /// </summary>
    public static PopupMessage NOT_ENOUGH_GOLD_CHIP(int gold, int chip)
    {
        var box = Make<PopupMessage>(Shortage);
        if (gold > 0) box.addResource(ResourceType.gold, gold);
        if (chip > 0) box.addResource(ResourceType.chip, chip);
        // Prices of 500 and 0 give (true, false) and so the gold text. If neither is positive, the
        // text is empty and no price row is switched on.
        string text = (gold > 0, chip > 0) switch
        {
            (true, true) => Lang.MSG("NOT_ENOUGH_GOLD_AND_CHIP"),
            (true, _) => Lang.ERROR_MSG(ErrorCode.TooLittleGold),
            (_, true) => Lang.ERROR_MSG(ErrorCode.TooFewChips),
            _ => "",
        };
        return box.makeOK(GET_TOP_PARENT(), "", text, true, null);
    }

    /// <summary>
    /// "A" and "B" become two lines, while "A" and "" stay "A" without a trailing line break.
    /// </summary>
    static string Joined(string text1, string text2) => text2 == "" ? text1 : $"{text1}\n{text2}";
}
