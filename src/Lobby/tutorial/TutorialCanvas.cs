using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>What a lesson lays over a screen: somebody who speaks, a light on what he means, and the one touch that leads on.</summary>
public sealed class TutorialCanvas : Screen
{
    /// <summary>A touch that comes sooner was meant for what was there before.</summary>
    const float CLICK_TIME = 0.55f;

    const float hidePlayTime = 0.5f, SkipAfter = 0.6f;

    /// <summary>What cannot be pressed by then will not be: any touch leads on.</summary>
    const float LongestSearch = 5, BetweenLooks = 0.1f;

    /// <summary>A first look at a result. Who does not know how to go on from there shall not wait for him who does.</summary>
    const float LongestReading = 2;

    /// <summary>Reference pixels of the table, from the upper left corner.</summary>
    const float Wide = 1280;

    /// <summary>So high reaches the talk box, and so far from the middle to either side.</summary>
    const float TalkHeight = 178, TalkLeft = 540, TalkRight = 610;

    /// <summary>Where whoever speaks from the low talk box stands: so high, and so far left of the middle.</summary>
    const float SpeakerHeight = 350, SpeakerLeft = 480, SpeakerRight = 270;

    /// <summary>So much higher stands the talk box that would hide what is lit.</summary>
    const float Risen = 425;

    /// <summary>On the upper edge of the paper, where no button of a screen lies; from the corner in the dark, which has no paper.</summary>
    static readonly Vector2 SkipOnPaper = new(498, 132), SkipInDark = new(20, 20);

    float startTime;
    bool isComplete, isReading;
    Coroutine presenting;
    TalkEvent? speaking;

    public required TutorialSpotlight Light { get; set; }

    /// <summary>Takes every touch that is not meant for the light.</summary>
    public required TouchArea FocusArea { get; set; }

    public required TouchArea ClickPoint { get; set; }
    public required Button SkipButtion { get; set; }
    public required VariableScreen PopupSupassDesc { get; set; }

    /// <summary>Who speaks on paper, and who is only heard in the dark.</summary>
    public required TalkEvent Voice { get; set; }

    public required TalkEvent Whisper { get; set; }

    /// <summary>The row is presented, and a touch leads on.</summary>
    public bool IsReady => Object.Active && !isComplete && !Manager.isPlay && startTime >= CLICK_TIME;

    /// <summary>In the dark, over the open book, or where he would stand before what he means.</summary>
    public bool IsOnlyHeard { get; private set; }

    static TutorialManager Manager => TutorialManager.Instance;

    /// <summary>There names stand where he would.</summary>
    static bool IsOverBook => UIViewManager.IsOpen && UIViewManager.Instance.NowView() == View.tutorialHeroSelect;

    /// <summary>Presents a row as soon as what it asks for can be touched.</summary>
    /// <param name="words">What stands in the places of its text.</param>
    public void setTutorial(TutorialScript row, string[]? words)
    {
        presenting.Stop();
        presenting = Start(Present(row, words));
    }

    /// <summary>What has just come is read before anybody speaks over it: the first touch calls him.</summary>
    public IEnumerator<Wait> LetRead()
    {
        isReading = true;
        for (float read = 0; isReading && read < LongestReading; read += Clock.Delta) yield return Wait.Frame;
        isReading = false;
    }

    /// <summary>A touch anywhere.</summary>
    public void clickCanvas()
    {
        if (isReading) isReading = false;
        else if (!ClickPoint.Object.Active) Accept();
    }

    /// <summary>A touch on what is lit.</summary>
    public void clickLight() => Accept();

    public void OnClickSkipButton()
    {
        if (isComplete) return;
        SkipButtion.Object.Active = false;
        isComplete = Manager.goSkip();
    }

    /// <summary>What a travel pass is good for.</summary>
    public void ShowPass()
    {
        SoundManager.instance.PlayUISound(SoundManager.UISound.superpass_get);
        PopupSupassDesc.Object.Active = true;
    }

    /// <param name="staysDark">Something is lit next.</param>
    public void Clear(bool staysDark)
    {
        presenting.Stop();
        isReading = false;
        Cancel(hide);
        Light.Fade(staysDark);
        SkipButtion.Object.Active = false;
        Cancel(ShowSkipButton);
    }

    public void close(bool immediately)
    {
        Clear(staysDark: false);
        if (immediately) hide();
        else
        {
            Silence();
            After(hidePlayTime, hide);
        }
    }

    protected override void OnCreate()
    {
        FocusArea.Tapped = pointer =>
        {
            if (isReading && Manager.tutorialScript is { } row && BoxOf(TutorialActions.ControlOf(row)?.Invoke()).Contains(pointer.At))
                Manager.goNext(); // He knows the way already.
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
        isComplete = true; // Until there is something to touch.
        var control = TutorialActions.ControlOf(row);
        if ((control?.Invoke()).OrNull() is { } meant) meant.GetAbove<ScrollArea>()?.Show(meant.Get<Rect>()!);
        for (float waited = 0; control != null && waited < LongestSearch && !CanPress(control()); waited += BetweenLooks)
            yield return Wait.Seconds(BetweenLooks);

        (startTime, isComplete) = (0, false);
        if (control != null && CanPress(control())) Light.Highlight(() => BoxOf(control()), asksForTouch: true);
        else if (control == null && row.IsAlhaPanel()) Light.Highlight(() => BoxOf(row), row.select != SELECT.NO_EVENT);
        else Light.Fade(staysDark: false);
        bool isHigh = Light.IsOn && Hides(Light.Place);
        PlaceSkip(isHigh);
        if (row is { skip: SKIP.PASS, background_Number: not BACKGROUND.HERO_SELECT }) After(SkipAfter, ShowSkipButton);
        if (row.position == POSITION.STAGE_BOTTOM) StartTalkEvent(row, words, isHigh);
        else
        {
            Silence();
            yield return Wait.Seconds(hidePlayTime);
            Manager.isPlay = false;
        }
    }

    void StartTalkEvent(TutorialScript row, string[]? words, bool isHigh)
    {
        var talk = LanternScene.IsOn ? Whisper : Voice;
        if (speaking != null && speaking != talk) Silence();
        speaking = talk;
        talk.Object.Part<TweenPlayer>("TalkGroup").Play(isHigh ? "high" : "low");
        talk.Object.Part("Hint").Active = !Light.IsOn; // Its arrow says "touch anywhere"; a light says where.
        string text = row.description;
        if (words is { Length: > 0 })
        {
            try
            {
                text = KoreanParticles.Fit(string.Format(Lang.Notation, text, words));
            }
            catch (FormatException fault)
            {
                Loop.Log.Warn($"Row {row.tutorial_Id}: {fault.Message}", this);
            }
        }
        IsOnlyHeard = talk == Whisper || IsOverBook || !isHigh && Light.IsOn && HidesBehindSpeaker(Light.Place);
        string left = IsOnlyHeard ? TalkEvent.Unseen : row.character_left;
        talk.StartTalk(left, row.character_right, (int)row.character_left_alpha, (int)row.character_right_alpha,
            getName(row.character_left, row.character_left_name), getName(row.character_right, row.character_right_name), row.description_type, text);
    }

    /// <summary>The player's own name, in the colour that the table gives it.</summary>
    static string getName(string who, string name)
    {
        if (who != TalkEvent.Player) return name;
        string own = UserData.Instance.Nickname ?? "";
        int at = name.IndexOf('#');
        return at >= 0 && name.Length >= at + 7 ? $"<color=#{name.Substring(at + 1, 6)}>{own}</color>" : own;
    }

    void Accept()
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
        if (isMeant && (speaking == Whisper || Manager.IsNextLater())) Silence(); // There will be light, or something to see.
        Manager.goNext();
    }

    void hide()
    {
        speaking = null;
        (Voice.Object.Active, Whisper.Object.Active) = (false, false);
        Object.Active = false;
        Manager.goEventTutorial();
    }

    void Silence()
    {
        if (speaking is { Destroyed: false, Object.ActiveInScene: true }) Start(speaking.Deactive());
        speaking = null;
    }

    void PlaceSkip(bool isHigh)
    {
        if (LanternScene.IsOn) SkipButtion.Rect.AnchorTo(Anchor.BottomLeft, SkipInDark, SkipButtion.Rect.Size);
        else SkipButtion.Rect.AnchorTo(Anchor.Bottom, SkipOnPaper + new Vector2(0, isHigh ? Risen : 0), SkipButtion.Rect.Size);
    }

    void ShowSkipButton() => SkipButtion.Object.Active = true;

    /// <summary>Whether a finger could press it now, were it not for the lesson.</summary>
    bool CanPress(SceneObject? control)
    {
        if (control is not { Destroyed: false, ActiveInScene: true } || control.Get<Button>() is { Usable: false }) return false;
        var shade = Object.GetOrAdd<Group>();
        shade.Touchable = false;
        var under = Interface.At(BoxOf(control).Center);
        shade.Touchable = true;
        return under != null && (under == control || under.IsBelow(control));
    }

    bool Hides(Box lit) => lit.Bottom < TalkHeight && lit.Right > Interface.Size.X / 2 - TalkLeft && lit.Left < Interface.Size.X / 2 + TalkRight;

    bool HidesBehindSpeaker(Box lit) =>
        lit.Bottom < SpeakerHeight && lit.Right > Interface.Size.X / 2 - SpeakerLeft && lit.Left < Interface.Size.X / 2 - SpeakerRight;

    static Box BoxOf(SceneObject? control) => control is { Destroyed: false } ? control.Get<Rect>()!.ScreenBox() : default;

    /// <summary>Where the table says that it is.</summary>
    internal Box BoxOf(TutorialScript row)
    {
        float wide = Interface.Size.X;
        float X(float x) => row.anchor_x switch { ANCHOR_X.LEFT => x, ANCHOR_X.RIGHT => wide - Wide + x, _ => (wide - Wide) / 2 + x };
        static float Y(float y) => Interface.Height - y;
        int r = row.light_range;
        return r > 0
            ? new(X(row.light_url_x - r), Y(row.light_url_y + r), X(row.light_url_x + r), Y(row.light_url_y - r))
            : new(X(row.light_url_x), Y(row.light_under_url_y), X(row.light_under_url_x), Y(row.light_url_y));
    }
}
