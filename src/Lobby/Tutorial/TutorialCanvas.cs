using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Shows a tutorial step above a screen: the text with its speaker, the highlighted element, and the touch that leads
/// to the next step.
/// </summary>
public sealed class TutorialCanvas : Screen
{
    /// <summary>
    /// Seconds at the beginning of a step in which touches are ignored: they were meant for what was shown before.
    /// </summary>
    const float CLICK_TIME = 0.55f;

    const float HideSeconds = 0.5f; // Seconds in which the talk box disappears.
    const float SkipButtonDelay = 0.6f; // Seconds until the button that skips the tutorial appears.

    /// <summary>
    /// Seconds to wait for an element that can't be tapped yet (LongestSearch), and between two checks (BetweenLooks).
    /// After that, any tap leads to the next step.
    /// </summary>
    const float LongestSearch = 5, BetweenLooks = 0.1f;

    /// <summary>Screen width to which the positions in the tutorial's table refer.</summary>
    const float ReferenceWidth = 1280;

    /// <summary>
    /// Height of the talk box (TalkHeight), and how far it reaches from the middle of the screen to the left (TalkLeft)
    /// and to the right (TalkRight).
    /// </summary>
    const float TalkHeight = 178, TalkLeft = 540, TalkRight = 610;

    /// <summary>
    /// Distance of the text from the middle of the talk box to the right while the speaker's portrait is shown.
    /// </summary>
    const float TextBesideSpeaker = 108;

    /// <summary>
    /// Upper edge of the speaker's portrait (SpeakerHeight), and the distances of its left and right edges to the left
    /// of the screen's middle (SpeakerLeft, SpeakerRight).
    /// </summary>
    const float SpeakerHeight = 215, SpeakerLeft = 500, SpeakerRight = 300;

    /// <summary>
    /// Distance by which the talk box is raised if it would otherwise hide the highlighted element. RaiseAboveElement:
    /// just above an element whose upper edge is between <see cref="LowButtons"/> and <see cref="MiddleEdge"/>, because
    /// the upper half then often shows numbers that the element changes. RaiseBelowRewards: on the result page.
    /// RaiseAboveAll: for all others.
    /// </summary>
    const float RaiseAboveAll = 439, RaiseAboveElement = 214, RaiseBelowRewards = 186;

    /// <summary>
    /// LowButtons: height of the area for buttons at the lower edge of the screen. MiddleEdge: lower edge of the talk
    /// box when it is raised by <see cref="RaiseAboveElement"/>.
    /// </summary>
    const float LowButtons = 120, MiddleEdge = 222;

    /// <summary>
    /// Position of the skip button: on the upper edge of the talk box (SkipOnPaper), or in the corner of the dark
    /// scene, which has no talk box (SkipInDark).
    /// </summary>
    static readonly Vector2 SkipOnPaper = new(498, 132), SkipInDark = new(20, 20);

    float startTime;
    bool isComplete, isReading;
    Coroutine presenting;
    TalkEvent? speaking;

    public required TutorialSpotlight Light { get; set; }

    /// <summary>Touch area that receives every tap beside the highlighted element.</summary>
    public required TouchArea FocusArea { get; set; }

    public required TouchArea ClickPoint { get; set; }
    public required Button SkipButtion { get; set; }
    public required VariableScreen PopupSupassDesc { get; set; }

    /// <summary>
    /// Talk box with a speaker. In the dark scene <see cref="Whisper"/> replaces it, which shows only the text.
    /// </summary>
    public required TalkEvent Voice { get; set; }

    public required TalkEvent Whisper { get; set; }

    /// <summary>Whether the step is completely shown and a touch leads to the next one.</summary>
    public bool IsReady => Object.Active && !isComplete && !Manager.isPlay && startTime >= CLICK_TIME;

    /// <summary>
    /// Whether the speaker's portrait is hidden: in the dark scene, in the hero selection, or where it would cover the
    /// highlighted element.
    /// </summary>
    public bool IsOnlyHeard { get; private set; }

    static TutorialManager Manager => TutorialManager.Instance;

    /// <summary>Whether the tutorial's hero selection is open. It leaves no room for the speaker's portrait.</summary>
    static bool IsOverBook => UIViewManager.IsOpen && UIViewManager.Instance.NowView() == View.tutorialHeroSelect;

    /// <summary>Shows a step as soon as the element that it asks for can be touched.</summary>
    /// <param name="words">Values for the placeholders in the text.</param>
    public void setTutorial(TutorialScript row, string[]? words)
    {
        presenting.Stop();
        presenting = Start(Present(row, words));
    }

    /// <summary>
    /// Gives the player time to look at what has just appeared, before the guide speaks. A touch ends the wait.
    /// </summary>
    /// <param name="isNewPage">Whether no touch can be meant for what was shown before. Otherwise touches are ignored
    /// at the beginning.</param>
    public IEnumerator<Wait> LetRead(float seconds, bool isNewPage)
    {
        float read = isNewPage ? 0 : CLICK_TIME;
        if (!isNewPage) yield return Wait.Seconds(read);
        for (isReading = true; isReading && read < seconds; read += Clock.Delta) yield return Wait.Frame;
        isReading = false;
    }

    /// <summary>Handles a touch beside the highlighted element.</summary>
    public void clickCanvas()
    {
        if (isReading) isReading = false;
        else if (!ClickPoint.Object.Active) HandleTouch();
    }

    /// <summary>Handles a touch on the highlighted element.</summary>
    public void clickLight() => HandleTouch();

    public void OnClickSkipButton()
    {
        if (isComplete) return;
        SkipButtion.Object.Active = false;
        isComplete = Manager.goSkip();
    }

    /// <summary>Shows a panel that explains the super pass.</summary>
    public void ShowPass()
    {
        SoundManager.instance.PlayUISound(SoundManager.UISound.superpass_get);
        PopupSupassDesc.Object.Active = true;
    }

    /// <summary>Hides what the last step has shown.</summary>
    /// <param name="staysDark">Whether the next step highlights something, too.</param>
    public void Clear(bool staysDark)
    {
        presenting.Stop();
        isReading = false;
        Cancel(hide);
        Light.Fade(staysDark);
        // Between two lines the button stays with the talk box.
        if (speaking == null || !CanSkip(Manager.tutorialScript)) SkipButtion.Object.Active = false;
        Cancel(ShowSkipButton);
    }

    public void close(bool immediately)
    {
        Clear(staysDark: false);
        if (immediately) hide();
        else
        {
            EndSpeech();
            After(HideSeconds, hide);
        }
    }

    protected override void OnCreate()
    {
        FocusArea.Tapped = pointer =>
        {
            if (isReading && Manager.tutorialScript is { } row
                && BoxOf(TutorialActions.ControlOf(row)?.Invoke()).Contains(pointer.At))
            {
                Manager.goNext();
            }
            // The player has found the right button himself.
            else clickCanvas();
        };
        ClickPoint.Tapped = _ => clickLight();
        foreach (var talk in (ReadOnlySpan<TalkEvent>)[Voice, Whisper])
        {
            talk.SetKind(TalkEvent.KIND.TUTORIAL);
            talk.LineEnded += () => Manager.isPlay = false;
        }
    }

    protected override void OnFrame() => startTime += Clock.Delta;

    IEnumerator<Wait> Present(TutorialScript row, string[]? words)
    {
        isComplete = true; // Ignores touches until there is something to touch.
        var control = TutorialActions.ControlOf(row);
        if ((control?.Invoke()).OrNull() is { } meant) meant.GetAbove<ScrollArea>()?.Show(meant.Get<Rect>()!);
        for (float waited = 0; control != null && waited < LongestSearch
            && !CanPress(control()); waited += BetweenLooks)
            yield return Wait.Seconds(BetweenLooks);

        (startTime, isComplete) = (0, false);
        if (control != null && CanPress(control())) Light.Highlight(() => BoxOf(control()), asksForTouch: true);
        else if (control == null && row.IsAlhaPanel()) Light.Highlight(() => BoxOf(row), row.select != SELECT.NO_EVENT);
        else Light.Fade(staysDark: false);
        float rise = Light.IsOn ? RiseAbove(Light.Place, row) : 0;
        PlaceSkip(rise);
        if (CanSkip(row)) After(SkipButtonDelay, ShowSkipButton);
        if (row.position == POSITION.STAGE_BOTTOM) StartTalkEvent(row, words, rise);
        else
        {
            EndSpeech();
            yield return Wait.Seconds(HideSeconds);
            Manager.isPlay = false;
        }
    }

    void StartTalkEvent(TutorialScript row, string[]? words, float rise)
    {
        var talk = LanternScene.IsOn ? Whisper : Voice;
        if (speaking != null && speaking != talk) EndSpeech();
        speaking = talk;
        talk.Object.Part<TweenPlayer>("TalkGroup")
            .Play(rise switch
            {
                RaiseAboveAll => "high",
                RaiseAboveElement => "middle",
                RaiseBelowRewards => "result",
                _ => "low"
            });
        // The arrow means "touch anywhere", which is wrong while something is highlighted.
        talk.Object.Part("Hint").Active = !Light.IsOn;
        string text = row.description;
        if (words is { Length: > 0 })
        {
            try
            {
                text = KoreanParticles.InsertParticles(string.Format(Lang.Notation, text, words));
            }
            catch (FormatException fault)
            {
                Loop.Log.Warn($"Row {row.tutorial_Id}: {fault.Message}", this);
            }
        }
        bool isLightHidden = rise == 0 && Light.IsOn && HidesBehindSpeaker(Light.Place);
        IsOnlyHeard = talk == Whisper || IsOverBook || isLightHidden;
        string left = IsOnlyHeard ? TalkEvent.SpeakerWithoutPicture : row.character_left;
        var place = talk.ChatTxt!.Rect;
        place.Offset = place.Offset with { X = IsOnlyHeard ? 0 : TextBesideSpeaker };
        talk.StartTalk(left, row.character_right, (int)row.character_left_alpha, (int)row.character_right_alpha,
            getName(row.character_left, row.character_left_name),
            getName(row.character_right, row.character_right_name), row.description_type, text);
    }

    /// <summary>
    /// Returns the name of a speaker. The player is called by his own name, in the colour that the table gives.
    /// </summary>
    static string getName(string who, string name)
    {
        if (who != TalkEvent.Player) return name;
        string own = UserData.Instance.Nickname ?? "";
        int at = name.IndexOf('#');
        return at >= 0 && name.Length >= at + 7 ? $"<color=#{name.Substring(at + 1, 6)}>{own}</color>" : own;
    }

    void HandleTouch()
    {
        if (isComplete) return;
        if (speaking is { Destroyed: false, textTyper.isTyping: true })
        {
            speaking.textTyper.SetFullText();
            return;
        }
        if (Manager.isPlay || startTime < CLICK_TIME) return;
        isComplete = true;
        bool isMeant = Light.IsOn;
        Clear(Manager.IsNextAlphaPanel());
        // Lets the player see the light or the result of his touch first.
        if (isMeant && (speaking == Whisper || Manager.IsNextLater())) EndSpeech();
        Manager.goNext();
    }

    void hide()
    {
        speaking = null;
        SkipButtion.Object.Active = false;
        foreach (var talk in (ReadOnlySpan<TalkEvent>)[Voice, Whisper])
        {
            talk.clear(); // The next text fades in again.
            talk.Object.Active = false;
        }
        Object.Active = false;
        Manager.goEventTutorial();
    }

    void EndSpeech()
    {
        if (speaking is { Destroyed: false, Object.ActiveInScene: true }) Start(speaking.Deactive());
        speaking = null;
        SkipButtion.Object.Active = false;
    }

    static bool CanSkip(TutorialScript? row) =>
        row is { skip: SKIP.PASS, background_Number: not BACKGROUND.HERO_SELECT };

    void PlaceSkip(float rise)
    {
        if (LanternScene.IsOn) SkipButtion.Rect.AnchorTo(Anchor.BottomLeft, SkipInDark, SkipButtion.Rect.Size);
        else SkipButtion.Rect.AnchorTo(Anchor.Bottom, SkipOnPaper + new Vector2(0, rise), SkipButtion.Rect.Size);
    }

    void ShowSkipButton() => SkipButtion.Object.Active = true;

    /// <summary>Whether the player could touch the element if no tutorial lay above it.</summary>
    bool CanPress(SceneObject? control)
    {
        if (control is not { Destroyed: false, ActiveInScene: true } || control.Get<Button>() is { Usable: false })
            return false;
        var shade = Object.GetOrAdd<Group>();
        shade.Touchable = false;
        var under = Interface.At(BoxOf(control).Center);
        shade.Touchable = true;
        return under != null && (under == control || under.IsBelow(control));
    }

    /// <summary>Whether the text would cover a highlighted area.</summary>
    bool Hides(Box lit)
    {
        float middle = Interface.Size.X / 2;
        return lit.Bottom < TalkHeight && lit.Right > middle - TalkLeft && lit.Left < middle + TalkRight;
    }

    /// <summary>Returns how far the text must rise so that it doesn't hide the lit part of the screen.</summary>
    float RiseAbove(Box lit, TutorialScript row)
    {
        if (!Hides(lit)) return 0;
        if (row.select is SELECT.BATTLE_RESULT_MAIN or SELECT.BATTLE_RESULT_EXIT) return RaiseBelowRewards;
        return lit.Top is > LowButtons and < MiddleEdge ? RaiseAboveElement : RaiseAboveAll;
    }

    /// <summary>Whether the speaker would cover a highlighted area.</summary>
    bool HidesBehindSpeaker(Box lit)
    {
        float middle = Interface.Size.X / 2;
        return lit.Bottom < SpeakerHeight && lit.Right > middle - SpeakerLeft && lit.Left < middle - SpeakerRight;
    }

    static Box BoxOf(SceneObject? control) =>
        control is { Destroyed: false } ? control.Get<Rect>()!.ScreenBox() : default;

    /// <summary>Returns the area of the screen that the table highlights.</summary>
    internal Box BoxOf(TutorialScript row)
    {
        float wide = Interface.Size.X;
        float X(float x) =>
            row.anchor_x switch
            {
                ANCHOR_X.LEFT => x,
                ANCHOR_X.RIGHT => wide - ReferenceWidth + x,
                _ => (wide - ReferenceWidth) / 2 + x,
            };
        static float Y(float y) => Interface.Height - y;
        float left = row.light_url_x, bottom = row.light_under_url_y;
        float right = row.light_under_url_x, top = row.light_url_y;
        if (row.light_range > 0) // A square around a point, instead of two corners.
        {
            left = row.light_url_x - row.light_range;
            right = row.light_url_x + row.light_range;
            top = row.light_url_y - row.light_range;
            bottom = row.light_url_y + row.light_range;
        }
        return new(X(left), Y(bottom), X(right), Y(top));
    }
}
