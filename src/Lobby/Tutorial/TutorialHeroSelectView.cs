using System.Text.Json;
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Tutorial screen on which the player chooses one of two heroes. They stand on the pages of an open book.
/// </summary>
public sealed class TutorialHeroSelectView : Screen, IEarlyLoader
{
    /// <summary>Number of backgrounds: one for each choice. A player who owns more heroes sees the last one.</summary>
    const int Sceneries = 5;

    /// <summary>
    /// Seconds that pass at least between the choice and its report to the server, so that the hero can speak.
    /// </summary>
    const float BeforeReport = 1;

    Coroutine laying;
    InitData initData = new(0, 0, 0, "", "");

    /// <summary>Whether the player has confirmed his choice. It can't be changed any more.</summary>
    public bool IsSendLock { get; private set; }

    public sealed record InitData(int tutorialId, int leftHeroId, int rightHeroId, string leftHeroDesc,
        string rightHeroDesc);

    public required StarterHeroPage LeftHero { get; set; }
    public required StarterHeroPage RightHero { get; set; }
    public required StageView Ground { get; set; }

    /// <summary>Frames for the heroes who were chosen so far and for the selected one.</summary>
    public required SceneObject Faces { get; set; }

    public required Label Question { get; set; }

    public required Button OkButton { get; set; }

    /// <summary>ID of the selected hero; 0 if none is selected.</summary>
    public int selectHeroId { get; private set; }

    /// <summary>Heroes who were chosen so far, in this order.</summary>
    static List<HeroData> Friends =>
        [.. LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: false)?.OfType<HeroData>() ?? []];

    public static string BuildInitData(TutorialScript row) => JsonSerializer.Serialize(DataOf(row));

    /// <summary>Returns the tutorial that introduces a hero.</summary>
    public static SORT getTutorialEventSort(int hero) => hero switch
    {
        2 => SORT.GUIDE_TUTORIAL_HERO_SELECT_SIEGFRIED,
        7 => SORT.GUIDE_TUTORIAL_HERO_SELECT_YETI,
        18 => SORT.GUIDE_TUTORIAL_HERO_SELECT_XIANGYU,
        42 => SORT.GUIDE_TUTORIAL_HERO_SELECT_VERDANDI,
        49 => SORT.GUIDE_TUTORIAL_HERO_SELECT_GILGAMESH,
        53 => SORT.GUIDE_TUTORIAL_HERO_SELECT_SLEEPYRABBIT,
        54 => SORT.GUIDE_TUTORIAL_HERO_SELECT_YANGGUIFEI,
        57 => SORT.GUIDE_TUTORIAL_HERO_SELECT_FRANKENSTEIN,
        58 => SORT.GUIDE_TUTORIAL_HERO_SELECT_ANNEBONNY,
        _ => SORT.GUIDE_TUTORIAL_HERO_SELECT_ALEXANDER,
    };

    public void initHero(TutorialScript row) => setHero(DataOf(row));

    public void clickLeftHero() => Choose(LeftHero, RightHero);

    public void clickrightHero() => Choose(RightHero, LeftHero);

    public void clickOk()
    {
        if (selectHeroId != 0 && !IsSendLock) Start(coSelectHero());
    }

    protected override void OnCreate()
    {
        Object.Get<UIView>()!.InitAction = text =>
        {
            if (!string.IsNullOrEmpty(text)) setHero(JsonSerializer.Deserialize<InitData>(text)!);
        };
        (LeftHero.Touch.Tapped, RightHero.Touch.Tapped) = (clickLeftHero, clickrightHero);
        OkButton.Refused = AskAgain;
    }

    /// <summary>Draws attention to the question and the two heroes, because the player hasn't chosen one yet.</summary>
    void AskAgain()
    {
        if (selectHeroId == 0 && Object.Get<TweenPlayer>() is { Ended: true } player) player.Play("asked");
    }

    /// <summary>Hides the top bar, because the player needs no currency on this screen.</summary>
    protected override void OnShow() => TopPanel.SetHidden(true);

    protected override void OnHide() => TopPanel.SetHidden(false);

    bool IEarlyLoader.IsLoaded(string? data) => Loop.Meshes.Prepare(FindBook());

    /// <summary>Returns the open book with the scenery for the next choice.</summary>
    Stage FindBook() => Loop.Assets.Load<Stage>($"book_{Math.Min(Friends.Count + 1, Sceneries)}")!;

    /// <summary>Shows the book for the next choice. The previous one stays visible until it can be drawn.</summary>
    IEnumerator<Wait> LayBook()
    {
        var book = FindBook();
        while (!Loop.Meshes.Prepare(book)) yield return Wait.Frame;
        Ground.Stage = book;
    }

    static InitData DataOf(TutorialScript row) =>
        new(row.tutorial_Id, row.left_hero, row.right_hero, row.left_hero_desc, row.right_hero_desc);

    void setHero(InitData pair)
    {
        TutorialManager.Instance.isPause = true;
        initData = pair;
        selectHeroId = 0;
        IsSendLock = false;
        var row = TutorialScript.GET(pair.tutorialId);
        LeftHero.ShowHero(StageUnitScript.GET(pair.leftHeroId)!, pair.leftHeroDesc, row?.left_hero_keyword ?? []);
        RightHero.ShowHero(StageUnitScript.GET(pair.rightHeroId)!, pair.rightHeroDesc, row?.right_hero_keyword ?? []);
        laying.Stop();
        laying = Start(LayBook());
        int friends = Friends.Count;
        bool isLast = friends == Faces.Children.Count - 1;
        Question.Key = isLast ? "TUTORIAL_HERO_CHOOSE_LAST" : "TUTORIAL_HERO_CHOOSE_NEXT";
        if (friends == 0) Question.Key = "TUTORIAL_HERO_CHOOSE";
        OkButton.Usable = false;
        ShowFriends(null);
        Object.Get<TweenPlayer>()?.Play("on");
    }

    void Choose(StarterHeroPage chosen, StarterHeroPage other)
    {
        if (chosen.IsChosen || IsSendLock) return;
        selectHeroId = chosen.Unit.id;
        other.ShowPicture(isPencil: true);
        chosen.StepOut();
        OkButton.Usable = true;
        ShowFriends(HeroData.GET(selectHeroId));
        SoundManager.instance.PlayUISound(SoundManager.UISound.tutorial_hero_select);
    }

    IEnumerator<Wait> coSelectHero()
    {
        IsSendLock = true;
        OkButton.Usable = false;
        // The guide's words would cover their lower half.
        LeftHero.KeyWords.Active = RightHero.KeyWords.Active = false;
        var (manager, sounds) = (TutorialManager.Instance, SoundManager.instance);
        manager.goGuideTutorialSort(getTutorialEventSort(selectHeroId));
        if (HeroData.GET(selectHeroId) is { } hero
            && sounds.GetHeroSound(hero, Loop.VisualDice.Pick([1, 2, 3])) is { } word)
        {
            SoundManager.PlayAudioClip(sounds.getUIAudioSource(), word, false);
        }
        sounds.PlayUISound(SoundManager.UISound.tutorial_hero_come);
        yield return Wait.Seconds(BeforeReport);
        yield return Wait.Until(() => !manager.isPlayingFistTutorialEvent());
        sounds.PlayUISound(SoundManager.UISound.tutorial_keyboard);
        TutorialPlay.Request(initData.tutorialId, selectHeroId, WhileAlive((TutorialPlay _) =>
        {
            LineupManager.Instance.SetLineupForTutorial(selectHeroId);
            manager.isPause = false;
        }));
    }

    /// <summary>Shows the player's heroes in the frames, followed by the selected one.</summary>
    void ShowFriends(HeroData? chosen)
    {
        var friends = Friends;
        int taken = friends.Count;
        if (chosen != null) friends.Add(chosen);
        for (int i = 0; i < Faces.Children.Count; i++)
        {
            var (frame, friend) = (Faces.Children[i], friends.ElementAtOrDefault(i));
            frame.Get<Image>()!.Sprite = Resources.Load<Sprite>($"cell/face_{(int)(friend?.UNIT_SCRIPT.race ?? 0)}");
            var face = frame.Part<Image>("Face");
            (face.Sprite, face.Color) = friend == null
                ? (null, default)
                : (HeroFace.GET_FACE_SPRITE(friend.GetFace()), Color.White);
            frame.Part("heroFaceEffect").Active = chosen != null && i == taken;
        }
    }
}
