/*
 * Shows one gift in a message box that appears after a delay. SHOW makes the panel, fills it
 * through setResource and opens it; OnShow then starts Appear, which keeps the panel invisible and
 * untouchable until the delay is over. Both buttons end in Answer, but only clickYes goes on to
 * run the caller's action.
 */
namespace Fablemarch.Lobby;

/// <summary>Message box that shows one gift, with a title and a text.</summary>
public sealed class PopupPanelAlarm : MessageBox
{
    public enum KIND { gold, chip, super_ball, mod, item, spray, hero, skin, etc, banner }

    /// <summary>
    /// Indexed by the number of an item's rank, so the order must match that enum: rank 2 gives
    /// "cell/legendary". A rank above 3 would throw.
    /// </summary>
    static readonly IReadOnlyList<string> Cells = ["cell/normal", "cell/rare", "cell/legendary", "cell/super"];

    Action? YesFunc;

    /// <summary>Real seconds until the message box appears.</summary>
    public float waitTime { get; set; } = 1;

    public required Label TitleText { get; set; }
    public required Label DescText { get; set; }
    public required Label nameAndCountText { get; set; }
    public required SceneObject gold { get; set; }
    public required SceneObject chip { get; set; }
    public required SceneObject superBall { get; set; }
    public required SceneObject item { get; set; }
    public required Image BorderImage { get; set; }
    public required Image iconImage { get; set; }

    /// <summary>Shows a message box with a gift that the player has got.</summary>
    /// <param name="data">The amount, or the ID of the gift.</param>
    public static PopupPanelAlarm SHOW(SceneObject? parent, string title, string text, KIND kind, int data, bool modal,
        float delaytime, Action? action)
    {
        // Everything is set before Open, because Appear reads waitTime once the panel is shown.
        var panel = Make<PopupPanelAlarm>("PopupPanelAlarm");
        panel.waitTime = delaytime;
        panel.YesFunc = action;
        panel.TitleText.Text = title;
        panel.DescText.Text = text;
        panel.setResource(kind, data);
        panel.Open(parent, modal, panel.clickClose);
        return panel;
    }

    public void clickYes()
    {
        // The action runs only if Answer returns true. Closing the panel never runs it.
        if (Answer()) YesFunc?.Invoke();
    }

    public void clickClose() => Answer();

    /// <summary>
    /// Chooses which of the four gift objects is visible, then sets name, picture and frame. The
    /// meaning of data depends on kind: an ID for those with a script, otherwise an amount.
    /// </summary>
    public void setResource(KIND kind, int data)
    {
        gold.Active = kind == KIND.gold;
        chip.Active = kind == KIND.chip;
        superBall.Active = kind is KIND.super_ball or KIND.etc;
        // Takes every kind that has no object of its own, except banner, which leaves all four
        // hidden.
        item.Active = !(gold.Active || chip.Active || superBall.Active || kind == KIND.banner);
        switch (kind)
        {
            case KIND.mod when ModScript.GET(data) is { } mod:
                ShowGift(mod.GetNameWithColor(), mod.GetImage(), "cell/empty");
                break;
            case KIND.item when ItemScript.GET(data) is { } thing:
                ShowGift(thing.GetNameWithColor(), thing.GetImage(), Cells[(int)thing.Rank]);
                break;
            case KIND.spray when SprayScript.GET(data) is { } spray:
                ShowGift(Lang.MSG("SPRAY"), spray.GetRankIcon(), "cell/normal");
                break;
            case KIND.hero when StageUnitScript.GET(data) is { } hero:
                ShowGift(hero.name, hero.GetHeroImage(0));
                break;
            case KIND.skin when SkinScript.GET(data) is { } skin:
                ShowGift(skin.GetNameWithColor(), Resources.Load<Sprite>($"hero/{skin.GetFace()}"));
                break;
            case KIND.banner: ShowGift("", null); break;
            // Reached by gold, chip, super_ball and etc, whose amount becomes the text, and also
            // by an ID that has no script: the ID itself is then shown as a number, without a
            // picture.
            default: ShowGift(data.ToString(Notation.Times, Lang.Notation), null); break;
        }
    }

    /// <param name="frame">Name of the sprite behind the picture; empty for none.</param>
    void ShowGift(string name, Sprite? picture, string frame = "")
    {
        nameAndCountText.Text = name;
        // Set on each call, so a frame from an earlier gift doesn't stay visible behind one that
        // has none.
        BorderImage.Object.Active = frame != "";
        if (frame != "") BorderImage.Sprite = Resources.Load<Sprite>(frame);
        iconImage.Sprite = picture;
    }

    protected override void OnShow()
    {
        base.OnShow();
        Start(Appear());
    }

    IEnumerator<Wait> Appear()
    {
        // Alpha alone would leave an invisible panel that still takes touches, so both are
        // switched together, here and after the wait.
        var group = Object.GetOrAdd<Group>();
        (group.Alpha, group.Touchable) = (0, false);
        yield return Wait.RealSeconds(waitTime);
        (group.Alpha, group.Touchable) = (1, true);
        base.OnShow(); // The background turns dark only now.
        Object.Get<TweenPlayer>()!.Play("on");
    }
}
