namespace Fablemarch.Battle;

/// <summary>Talk box of story scenes, with up to two speakers and a text that is typed letter by letter.</summary>
public sealed partial class TalkEvent : TalkStyle
{
    /// <summary>
    /// NoSpeaker: speaker name for a text without a speaker. Player: name for the player as speaker.
    /// SpeakerWithoutPicture: name for a speaker whose picture is not shown.
    /// </summary>
    public const string NoSpeaker = "0", Player = "1", SpeakerWithoutPicture = "2";

    const float FadeTime = 0.5f; // Seconds in which the talk box or the background fades out.
    const float BackTime = 0.6f; // Seconds in which the background fades in.
    const float PanelTime = 0.2f; // Seconds in which the talk box fades in.

    /// <summary>
    /// IgnoreTapsSeconds: seconds for which a completed text ignores taps. ReadingSeconds: seconds after that until the
    /// scene continues without a tap.
    /// </summary>
    const float IgnoreTapsSeconds = 0.55f, ReadingSeconds = 1.45f;

    /// <summary>
    /// FightTextSeconds: seconds after which a text is complete during a fight. It is equal for all texts, because the
    /// fight goes on meanwhile, and a chain attack may follow: a fight must not depend on the language.
    /// FightTypingSeconds: part of it in which the text is typed, after the talk box has appeared.
    /// </summary>
    const float FightTextSeconds = 2.3f, FightTypingSeconds = 1.1f;

    const double RoundingTolerance = 0.001; // Seconds. Sums of frame times differ by less.

    /// <summary>
    /// Reading time in seconds per character, for texts before the fight. Japanese, Chinese and Korean characters count
    /// twice.
    /// </summary>
    const float SecondsPerCharacter = 0.055f;

    const char FirstWide = '\u1100'; // From this character on, most characters are as wide as two Latin letters.

    TalkSpeaker left = null!, right = null!;
    TalkFade back = null!, panel = null!;
    TalkPanel? paper;
    Coroutine? prompt, closing, touches;
    bool isClick;

    /// <summary>Raised when a text of a tutorial is completely typed. From then on, a tap continues.</summary>
    public event Action? LineEnded;

    public Label? ChatTxt { get; set; }

    public Label? leftNameTxt { get; set; }

    public Label? rightNameTxt { get; set; }

    public Group? Char_left { get; set; }

    public Group? Char_right { get; set; }

    public Image? image_left { get; set; }

    public Image? image_right { get; set; }

    public Group? Back { get; set; }

    public Group? BottomBackground_buttonImage { get; set; }

    public SceneObject? TalkGroup { get; set; }

    public SceneObject? AlphaRectGroup { get; set; }

    public SceneObject? AlphaRectPanel { get; set; }

    public SceneObject? FocusRectAreaEffect { get; set; }

    public SceneObject? ArrowDirectionObject { get; set; }

    public KIND kind { get; set; }

    /// <summary>Whether the text is centred.</summary>
    public bool IsCentred { get; set; }

    /// <summary>Whether the talk box has its small form for texts during a fight.</summary>
    [NotCopied]
    public bool IsAside
    {
        get;
        set
        {
            field = value;
            paper ??= new(BottomBackground_buttonImage!.Rect, ChatTxt!, Char_left!.Rect, Char_right!.Rect);
            if (!value) paper.Open();
            Back!.Object.Get<Image>()!.Enabled = !value;
            var layout = TalkGroup!.Get<TweenPlayer>()!;
            layout.Play(value ? "aside" : "full");
            layout.Finish();
        }
    }

    /// <summary>
    /// Bar of the boss who speaks. It shows the boss's face and name, and the small form of the talk box stands beside
    /// it. Null for all other speakers.
    /// </summary>
    [NotCopied]
    public Rect? BossBar { get; set; }

    /// <summary>Whether the small form of the talk box stands above the hero cards, where fighters may be.</summary>
    public bool IsAboveCards => IsAside && BossBar == null;

    /// <summary>Whether typing starts only after the background of the talk box has appeared.</summary>
    public bool playBack { get; set; } = true;

    public TextTyper? textTyper { get; private set; }

    public void SetKind(KIND kind)
    {
        if (textTyper == null)
        {
            textTyper = Object.GetAbove<TextTyper>()!;
            textTyper.textComp = ChatTxt;
            left = new(Char_left!, image_left!, leftNameTxt!);
            right = new(Char_right!, image_right!, rightNameTxt!);
            (back, panel) = (new(Back!), new(BottomBackground_buttonImage!));
        }
        this.kind = textTyper.talkEventKind = kind;
        setTouch();
    }

    /// <summary>
    /// Shows a text with its speakers. Each speaker is a special name such as <see cref="NoSpeaker"/> or the name of a
    /// picture; an alpha of 1 darkens it.
    /// </summary>
    public void StartTalk(string character_left, string character_right, int character_left_alpha,
        int character_right_alpha, string character_left_name, string character_right_name, DESCRIPTION_TYPE desc_type,
        string description)
    {
        Object.Active = true;
        ArrowDeactive();
        // During a fight, each text has a box of its own size.
        bool isChanging = left.Expect(character_left_name) | right.Expect(character_right_name);
        if (isChanging && IsAside) panel.Hide();
        ChatTxt!.Text = "";
        closing?.Stop();
        prompt?.Stop(); // Only the last text is typed.
        var (text, isSystem) = desc_type switch
        {
            DESCRIPTION_TYPE.GENERAL => ($"\"{description}\"", false),
            DESCRIPTION_TYPE.USER => ($"({description})", false),
            DESCRIPTION_TYPE.SYSTEM => ($"[{description}]", true),
            _ => (description, false),
        };
        var align = ContentManager.IsRTL ? Anchor.TopRight : Anchor.TopLeft;
        if (IsCentred) align = Anchor.Center;
        else if (isSystem) align = Anchor.Top;
        var layout = SetText(character_left, character_right, character_left_alpha, character_right_alpha,
            character_left_name, character_right_name);
        prompt = Start(SetTextPrompt(textTyper!.play(layout, text, align, isSystem)));
    }

    /// <summary>Coroutine that shows the speakers, their names and the box before the text is typed.</summary>
    public IEnumerator<Wait> SetText(string character_left, string character_right, int character_left_alpha,
        int character_right_alpha, string character_left_name, string character_right_name)
    {
        ChatTxt!.Object.Active = false;
        Place(left, character_left, character_left_alpha);
        Place(right, character_right, character_right_alpha);
        bool isLeft = left.IsShown && character_left_alpha == 0, isRight = right.IsShown && character_right_alpha == 0;
        if (!isLeft && !isRight)
        {
            isLeft = character_left is Player or SpeakerWithoutPicture;
            isRight = character_right is Player or SpeakerWithoutPicture;
        }
        // The speakers appear at their final places.
        FitPanel();
        if (panel.IsShown) ShowNames();
        bool waitsForBox = kind != KIND.TUTORIAL; // In a tutorial, the text begins together with the box.
        if (waitsForBox) yield return Wait.For(Pause(FadeTime - PanelTime));

        panel.Come(PanelTime); // The box appears with the text, in its final size.
        ShowNames();
        FitPanel();
        if (waitsForBox) yield return Wait.For(Pause(PanelTime));
        ChatTxt.Object.Active = true;

        void FitPanel()
        {
            if (!IsAside) return;
            if (BossBar != null) paper!.FitBeside(BossBar.ScreenBox());
            else paper!.FitToText(isRight && !isLeft, MathF.Max(left.NameWidth, right.NameWidth));
        }

        void ShowNames()
        {
            left.SetName(isLeft || !isRight && kind == KIND.SYNOPSIS ? Told(character_left_name) : "");
            right.SetName(isRight && !isLeft ? Told(character_right_name) : "");
        }

        static void Place(TalkSpeaker side, string who, int alpha)
        {
            if (who is NoSpeaker or Player or SpeakerWithoutPicture) side.Leave();
            else side.Show(who, isListening: alpha == 1);
        }

        static string Told(string name) => name == NoSpeaker ? "" : name;
    }

    /// <summary>Adds the areas of the screen that the text and its speakers cover.</summary>
    internal void AddAreas(List<Box> areas)
    {
        foreach (var part in (ReadOnlySpan<Group?>)[Char_left, Char_right, BottomBackground_buttonImage])
            if (part!.Object.ActiveInScene) areas.Add(part.Rect.ScreenBox());
    }

    /// <summary>
    /// Middle of the part of the screen beside the text, as the distance from the middle of the screen in shares of
    /// half its width. 0 while no text is visible.
    /// </summary>
    internal float FindMiddleOfFreePart()
    {
        if (BossBar != null || !BottomBackground_buttonImage!.Object.ActiveInScene) return 0;
        var box = BottomBackground_buttonImage.Rect.ScreenBox();
        float width = Interface.Get(Loop).Size.X;
        return (box.Center.X > width / 2 ? box.Left : box.Right + width) / width - 1;
    }

    /// <summary>
    /// Returns how far the part of the screen beside the speaker's picture reaches to the left and to the right (0:
    /// middle, 1: edge). Null while no picture is visible.
    /// </summary>
    internal (float Left, float Right)? FindRoomBesideSpeaker()
    {
        const float Margin = 0.13f; // Empty part of the picture at each side, as a share of its width.
        float half = Interface.Get(Loop).Size.X / 2;
        var (first, last) = (Char_left!.Rect.ScreenBox(), Char_right!.Rect.ScreenBox());
        bool isLeft = Char_left.Object.ActiveInScene, isRight = Char_right.Object.ActiveInScene;
        if (!isLeft && !isRight) return null;
        return (isLeft ? 1 - (first.Right - Margin * first.Width) / half : 1,
            isRight ? (last.Left + Margin * last.Width) / half - 1 : 1);
    }

    /// <summary>Moves the talk box up to make room for the chain attack button.</summary>
    public void MakeRoom()
    {
        if (BossBar == null) TalkGroup!.Get<TweenPlayer>()!.Play("raised");
    }

    public void clear()
    {
        CloseAlphaPanel();
        left.Clear();
        right.Clear();
        panel.Hide();
        ArrowDeactive();
    }

    /// <summary>Fades the talk box out, then hides it.</summary>
    public IEnumerator<Wait> Deactive()
    {
        prompt?.Stop();
        if (closing is not { Ended: false }) closing = Start(Close());
        yield return closing.Value;

        IEnumerator<Wait> Close()
        {
            ArrowDeactive();
            left.Leave();
            right.Leave();
            // The text disappears with the panel, so that the panel is never empty.
            if (panel.Go(FadeTime) is { } leaving) yield return leaving;
            ChatTxt!.Text = "";
            left.SetName("");
            right.SetName("");
            if (back.Go(FadeTime) is { } fading) yield return fading;
            Object.Active = false;
        }
    }

    protected override void OnCreate()
    {
        if (textTyper == null) SetKind(kind); // Uses the kind that the template has set.
        CloseAlphaPanel();
    }

    protected override void OnShow() => setTouch();

    protected override void OnHide()
    {
        left.Settle();
        right.Settle();
        back.Settle();
        panel.Settle();
    }

    IEnumerator<Wait> SetTextPrompt(IEnumerator<Wait> line)
    {
        isClick = false;
        bool isFight = kind == KIND.EVENT_SCENE && BattleContext.Controller is { isStart: true, isOver: false };
        textTyper!.LongestSeconds = isFight ? FightTypingSeconds : float.MaxValue;
        double complete = Clock.Now + FightTextSeconds - RoundingTolerance;
        bool isNew = !back.IsShown;
        back.Come(BackTime);
        if (isNew && playBack) yield return Wait.For(Pause(BackTime));
        yield return Wait.For(line);
        while (isFight && Clock.Now < complete && !isClick) yield return Wait.Frame;
        if (kind == KIND.TUTORIAL)
        {
            LineEnded?.Invoke();
            ShowArrow();
        }
        if (kind != KIND.EVENT_SCENE) yield break;

        var story = Object.GetAbove<EventSceneHandler>();
        if (story is not { Destroyed: false, IsAskedNext: true })
        {
            yield return Wait.Seconds(IgnoreTapsSeconds);
            isClick = false;
            float reading = story is { Destroyed: false, IsBeforeMatch: true }
                ? MathF.Max(ReadingSeconds,
                    ChatTxt!.Text.Sum(static sign => sign < FirstWide ? 1 : 2) * SecondsPerCharacter)
                : ReadingSeconds;
            for (float read = 0; read < reading && !isClick; read += Clock.Delta) yield return Wait.Frame;
        }
        ContinueStory();
    }

    /// <summary>Waits for some seconds, or until the player taps.</summary>
    IEnumerator<Wait> Pause(float seconds)
    {
        for (double end = Clock.Now + seconds; Clock.Now < end && !isClick;) yield return Wait.Frame;
    }

    void ContinueStory()
    {
        if (Object.GetAbove<EventSceneHandler>() is not { } story) return;
        if (story.getNextDescriptionKind() != StageEventScript.DESCRIPTION_KIND.FADE_OUT || story.isExistNextEvent())
            story.PlayNextEvent();
        else story.Done();
    }
}
