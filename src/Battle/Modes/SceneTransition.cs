namespace Fablemarch.Battle;

/// <summary>Loads scenes and shows a loading screen meanwhile.</summary>
public sealed class SceneTransition : Component
{
    /// <summary>Number of loads of the same battle scene after which the pool of reusable objects is emptied.</summary>
    const int LoadsUntilPoolIsEmptied = 30;

    /// <summary>Name of the tutorial's lobby scene, which also contains a battlefield for a league match.</summary>
    public const string FirstDay = "TutorialFlow";

    /// <summary>Name of the object that contains the whole battlefield except its ground.</summary>
    const string Field = "Field";

    /// <summary>Real seconds after which preparing a battle is considered failed.</summary>
    const float SetUpTimeout = 60;

    /// <summary>
    /// Longest time in seconds for which the loading screen stays while the portraits of the lobby are drawn.
    /// </summary>
    const float MaxPortraitSeconds = 2;

    /// <summary>Number of pictures after which the lobby has asked for all portraits that it shows.</summary>
    const int PicturesToSettle = 2;

    /// <summary>
    /// Real seconds for which the loading screen shows the next round of a defence. A tap ends this time.
    /// </summary>
    const float NextRoundSeconds = 4;

    /// <summary>
    /// Shortest time in real seconds for which a loading screen stays, so that a player can look at it. A tap ends it.
    /// </summary>
    const float PageSeconds = 1.4f;

    /// <summary>
    /// Real seconds after which a loading screen with a tip appears on the way to the lobby. Usually, the lobby is
    /// ready before, and the screen is only dark for a moment.
    /// </summary>
    const float QuickLobbySeconds = 0.8f;

    /// <summary>Seconds in which the old scene is covered, and in which the new one appears.</summary>
    const float CoverTime = 0.16f, FadeTime = 0.35f;

    const string Darkness = "LoadingDark", LobbyPanel = "LoadingScene";

    SceneObject? battleResource;
    SceneRequest? loading, next;
    bool isLobbyOpen;
    Coroutine slowLobby;
    int sameSceneLoadCount;
    double shown;

    /// <summary>Names of the templates that cover the screen while the lobby is loaded.</summary>
    public static IReadOnlyList<string> LobbyPanels { get; } = [Darkness, LobbyPanel];

    public SceneObject? Panel { get; private set; }

    public SceneObject? Dark { get; private set; }

    /// <summary>False from the start of loading until the scene is ready.</summary>
    public bool IsReady { get; set; } = true;

    /// <summary>Whether the battle can't be set up.</summary>
    public bool IsFailed { get; set; }

    /// <summary>Progress of loading, from 0 to 1.</summary>
    public float Gauge { get; set; }

    static GameMaster Master => GameMaster.Instance;

    public event Action<GameMaster.SceneType> Started = delegate { };

    public event Action<GameMaster.SceneType> Ended = delegate { };

    public void Load(SceneRequest wish)
    {
        next = wish;
        if (loading == null) Start(LoadRequested());
    }

    protected override void OnDestroy() => Loop.View.IsCovered = false; // The game may restart while it loads a scene.

    IEnumerator<Wait> LoadRequested()
    {
        while (next is { } wish)
        {
            (loading, next) = (wish, null);
            try
            {
                yield return Wait.For(Begin(wish));
                yield return Wait.For(EndLoading()); // Also after an error.
            }
            finally
            {
                loading = null;
            }
        }
    }

    IEnumerator<Wait> Begin(SceneRequest wish)
    {
        var before = Master.LoadedScene;
        (Master.LoadedScene, Master.Mode) = (wish.Type, wish.Mode);
        bool isSame = wish.Type == before && wish.Type != GameMaster.SceneType.UIFLOW && wish.Arena == ArenaChoice.Any
            && Loop.Scenes.Current.Name == wish.Scene;
        if (wish.Type == GameMaster.SceneType.UIFLOW) Master.DecRetry();
        SettingManager.Instance.setFps();
        PopupManager.Instance.RemoveAll();
        GameEnd.Withdraw(); // The start goes on while the question is shown. It would lie over the next scene.
        IsReady = false;
        IsFailed = false;
        isLobbyOpen = false;
        Gauge = 0;
        if (BattleContext.IsOpen) BattleContext.Clock.Leave();
        Clock.Scale = 1;
        Started(wish.Type);
        SoundManager.instance.EndBGM();
        SoundManager.instance.EndBGE();
        return isSame ? CallSceneLoadSame() : CallSceneLoad(wish);
    }

    IEnumerator<Wait> CallSceneLoad(SceneRequest wish)
    {
        sameSceneLoadCount = 0;
        if (wish.Type == GameMaster.SceneType.UIFLOW)
        {
            Dark = RenewPanel(Dark, Darkness);
            yield return Wait.For(Fade(Dark, isIn: true, CoverTime));
            if (Loop.View.HasWindow) slowLobby = Start(ShowTipIfSlow());
        }
        else yield return Wait.For(ShowPage("BattleLoadingScene"));
        if (battleResource != null) battleResource.Active = false;
        Loop.View.IsCovered = true;
        BatterySavingManager.Instance.ResetMode(isBridgeLoad: wish.Arena == ArenaChoice.New);
        Gauge = 0.1f;
        ObjectPool.Instance.init();
        ObjectPool.Instance.isPooling = false;
        ForgetGround();
        Gauge = 0.2f;
        if (wish.Arena == ArenaChoice.Within)
            (Loop.Scenes.Find("UI")!.Active, Loop.Scenes.Find("LeagueScene/League")!.Active) = (false, true);
        else
        {
            var scene = Loop.Scenes.Load(wish.Scene);
            while (!scene.Done) yield return Wait.FrameEnd;
        }
        Gauge = 0.4f;
        PoolManager.Instance.Dispose();
        ObjectPool.Instance.isPooling = true;
        yield return Wait.For(wish.Type == GameMaster.SceneType.UIFLOW ? OpenLobby(wish) : OpenBattle());
    }

    /// <summary>Covers the screen with a new loading screen.</summary>
    IEnumerator<Wait> ShowPage(string template)
    {
        Panel = RenewPanel(Panel, template);
        shown = Clock.RealNow;
        return Fade(Panel, isIn: true, CoverTime);
    }

    IEnumerator<Wait> ShowTipIfSlow()
    {
        yield return Wait.RealSeconds(QuickLobbySeconds);
        yield return Wait.For(ShowPage(LobbyPanel));
    }

    /// <summary>Waits until the player has seen the loading screen for some seconds, or taps.</summary>
    IEnumerator<Wait> LetRead(float seconds)
    {
        var pointer = Interface.Get(Loop).Pointer;
        yield return Wait.Until(() => Clock.RealNow >= shown + seconds || pointer.Pressed);
    }

    /// <summary>Frees the memory of the ground and other data of the scene that is being left.</summary>
    void ForgetGround()
    {
        string left = Loop.Scenes.Current.Name;
        if (left != GameMaster.GetSceneName(GameMaster.SceneType.UIFLOW))
            Loop.Assets.Forget<SceneObject>($"scenes/{left}");
        Loop.Assets.ForgetAll<Stage>();
        Loop.Assets.UnloadUnused("units/");
        Loop.Meshes.FreeUnused();
    }

    /// <summary>Loads another battle in the same scene. Keeps the ground and creates all other objects again.</summary>
    IEnumerator<Wait> CallSceneLoadSame()
    {
        if (Dark != null) Dark.Active = false;
        if (Panel != null) Panel.Active = true;
        shown = Clock.RealNow;
        yield return Wait.For(Fade(Panel, isIn: true, CoverTime));
        Loop.View.IsCovered = true;
        BatterySavingManager.Instance.ResetModeReload();
        if (sameSceneLoadCount >= LoadsUntilPoolIsEmptied)
        {
            ObjectPool.Instance.init();
            sameSceneLoadCount = 0;
        }
        else
        {
            ObjectPool.Instance.ClearReuse();
            sameSceneLoadCount++;
        }
        Gauge = 0.4f;
        var field = Loop.Scenes.Find(Field)!;
        var place = field.Parent;
        field.DestroyNow();
        Resources.Load<SceneObject>("battle/field")!.Copy(place).Name = Field;
        yield return Wait.For(OpenBattle());
    }

    IEnumerator<Wait> OpenBattle()
    {
        // The battle is created afterwards, so that its units always wait for the same time.
        if (Loop.View.HasWindow && loading!.Arena != ArenaChoice.New && !Master.isAutoPlaying
            && !IBattleState.Current.IsPowerSaving)
        {
            yield return Wait.For(LetRead(PageSeconds));
        }
        if (battleResource != null) battleResource.DestroyNow();
        battleResource = Resources.Load<SceneObject>("BattleManager")!.Copy();
        double end = Clock.RealNow + SetUpTimeout;
        battleResource.Get<BattleManager>()!.Load(BattleMode.Current.CreateLoader());
        yield return Wait.Until(() => (IsReady && !Loop.Meshes.IsBuilding) || IsFailed || Clock.RealNow > end);
        Loop.View.IsCovered = false;
        if (!IsReady) yield break;

        if (loading!.Arena == ArenaChoice.New && !Master.isAutoPlaying && !IBattleState.Current.IsPowerSaving)
        {
            Gauge = 1;
            yield return Wait.For(LetRead(NextRoundSeconds));
        }
        yield return Wait.RealSeconds(0.1f); // If the player pauses during loading, the loading screen still closes.
        BattleContext.Units.RestartTimers();
        Command.send(Command.KIND.START_DIRECTION, BattleContext.Controller!.Object, Command.Type.commandStartDirection,
            []);
        CommandManager.Instance.startDirectionLog();
        if (Master.LoadedScene == GameMaster.SceneType.WARISLAND_SUMMON) yield return Wait.RealSeconds(0.1f);
        BatterySavingManager.Instance.SetMode();
    }

    IEnumerator<Wait> OpenLobby(SceneRequest wish)
    {
        if (battleResource != null) battleResource.DestroyNow(); // The units of the last battle are below it.
        battleResource = null;
        BattleContext.Forget();
        ILobby.Current.OpenView(wish.View, wish.InitData);
        Clock.Scale = 1;
        Gauge = 0.6f;
        double begun = Clock.Now;
        var ui = Interface.Get(Loop);
        int settled = ui.DrawCount + PicturesToSettle;
        yield return Wait.Until(() => AreAllDrawn() || Clock.Now - begun > MaxPortraitSeconds);
        DefenceManager.Instance.Leave();
        Loop.Meshes.FreeUnused(left: 0); // Frees the meshes of the last battle's units.
        Gauge = 0.9f;
        isLobbyOpen = true;

        bool AreAllDrawn() =>
            (ui.DrawCount >= settled || !Loop.View.HasWindow) && ui.PictureAtlas.Undrawn == 0
            && !Loop.Meshes.IsBuilding;
    }

    IEnumerator<Wait> EndLoading()
    {
        Loop.View.IsCovered = false;
        bool hasPage = Panel != null && Panel.Active;
        if (isLobbyOpen && hasPage) yield return Wait.For(LetRead(PageSeconds));
        slowLobby.Stop(); // A tap may come while the page is still fading in.
        Gauge = 1;
        if (hasPage && Dark != null) Dark.Active = false;
        yield return Wait.For(Fade(hasPage ? Panel : Dark, isIn: false));
        if (Panel != null) Panel.Active = false;
        if (Dark != null) Dark.Active = false;
        if (IsReady || isLobbyOpen)
        {
            // The lobby isn't ready before: popups that wait for it must not open behind the loading screen.
            IsReady = true;
            if (Master.LoadedScene == GameMaster.SceneType.UIFLOW && ITutorial.Current.IsDue)
                SoundManager.instance.StartBGMForTutorial();
            else SoundManager.instance.StartBGM();
            ObjectPool.Instance.IsInit = true;
            Ended(Master.LoadedScene);
        }
        else
        {
            IsReady = true;
            PopupMessage.MSG_TOP_PARENT("", Lang.MSG("BATTLE_SETUP_FAILED"), modal: true,
                () => Master.SceneToUIFlow(View.main));
        }
    }

    IEnumerator<Wait> Fade(SceneObject? panel, bool isIn, float seconds = FadeTime)
    {
        var page = isIn || panel == null ? null : panel.Find("Page");
        for (float t = 0; ; t += (isIn ? Clock.StepLength : Clock.RealDelta) / seconds)
        {
            float left = 1 - MathF.Min(t, 1);
            // The page of the book becomes narrower towards its left edge, as if it were turned.
            if (page != null) page.Transform.LocalScale = new(MathF.Max(left * left, 0.001f), 1, 1);
            else if (panel != null) panel.GetOrAdd<Group>().Alpha = isIn ? 1 - left : left;
            if (t >= 1) yield break;
            yield return isIn ? Wait.Step : Wait.Frame;
        }
    }

    /// <summary>Replaces the loading screen.</summary>
    SceneObject? RenewPanel(SceneObject? before, string template)
    {
        if (before != null) before.DestroyNow();
        if (Resources.Load<SceneObject>(template) is not { } fresh) return null;
        var panel = fresh.Copy(Object);
        panel.Active = true;
        return panel;
    }

    /// <summary>
    /// Which battlefield to use: the current one if it fits, a new one, or the one that the tutorial's lobby contains.
    /// </summary>
    public enum ArenaChoice { Any, New, Within }

    public sealed record SceneRequest(GameMaster.SceneType Type, View View, string? InitData, CommandManager.Mode Mode,
        string Scene, ArenaChoice Arena = ArenaChoice.Any);
}
