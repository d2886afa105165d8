namespace Fablemarch.Battle;

/// <summary>The way into a scene, behind a loading screen.</summary>
public sealed class SceneTransition : Component
{
    /// <summary>So many battles in a row are played with the same pool.</summary>
    const int SamePoolLoads = 30;

    /// <summary>The lobby of the first day, with an arena in it.</summary>
    public const string FirstDay = "TutorialFlow";

    /// <summary>All of a battlefield but its ground.</summary>
    const string Field = "Field";

    /// <summary>A battle that is not set up by then never will be. In real seconds.</summary>
    const float LongestSetUp = 60;

    /// <summary>Faces and places are painted meanwhile; nobody waits longer for them.</summary>
    const float LeastSettling = 0.5f, LongestSettling = 2;

    /// <summary>What comes next on the bridge is read for so long, unless somebody touches it away or nobody looks.</summary>
    const float Reading = 4;

    /// <summary>How softly what was seen goes dark, and a loading screen comes and leaves.</summary>
    const float DarkTime = 0.16f, FadeTime = 0.5f;

    SceneObject? battleResource;
    SceneRequest? loading, next;
    bool isLobbyOpen;
    int sameSceneLoadCount;
    double shown;

    public SceneObject? Panel { get; private set; }

    public SceneObject? Dark { get; private set; }

    /// <summary>False from the start of a load until its scene is ready.</summary>
    public bool IsReady { get; set; } = true;

    /// <summary>The battle cannot be set up.</summary>
    public bool IsFailed { get; set; }

    /// <summary>From 0 to 1.</summary>
    public float Gauge { get; set; }

    static GameMaster Master => GameMaster.Instance;

    public event Action<GameMaster.SceneType> Started = delegate { };

    public event Action<GameMaster.SceneType> Ended = delegate { };

    public void Load(SceneRequest wish)
    {
        next = wish;
        if (loading == null) Start(LoadWishes());
    }

    IEnumerator<Wait> LoadWishes()
    {
        while (next is { } wish)
        {
            (loading, next) = (wish, null);
            try
            {
                yield return Wait.For(Begin(wish));
                yield return Wait.For(EndLoading()); // Also when something went wrong on the way.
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
        Dark = RenewPanel(Dark, "LoadingDark");
        yield return Wait.For(Fade(Dark, isIn: true, DarkTime));
        if (battleResource != null) battleResource.Active = false;
        Panel = RenewPanel(Panel, wish.Type == GameMaster.SceneType.UIFLOW ? "LoadingScene" : "BattleLoadingScene");
        yield return Wait.For(Fade(Panel, isIn: true));

        shown = Clock.RealNow;
        if (Dark != null) Dark.Active = false;
        BatterySavingManager.Instance.ResetMode(isBridgeLoad: false);
        Gauge = 0.1f;
        ObjectPool.Instance.init();
        ObjectPool.Instance.isPooling = false;
        ForgetGround();
        Gauge = 0.2f;
        if (wish.Arena == ArenaChoice.Within) (Loop.Scenes.Find("UI")!.Active, Loop.Scenes.Find("LeagueScene/League")!.Active) = (false, true);
        else
        {
            var scene = Loop.Scenes.Load(wish.Scene);
            while (!scene.Done) yield return Wait.FrameEnd;
        }
        Gauge = 0.4f;
        PoolManager.Instance.Report();
        PoolManager.Instance.Dispose();
        ObjectPool.Instance.isPooling = true;
        yield return Wait.For(wish.Type == GameMaster.SceneType.UIFLOW ? OpenLobby(wish) : OpenBattle());
    }

    /// <summary>Each section of a tale takes a megabyte, and who comes back to it has to wait for its fighters anyway.</summary>
    void ForgetGround()
    {
        string left = Loop.Scenes.Current.Name;
        if (left != GameMaster.GetSceneName(GameMaster.SceneType.UIFLOW)) Loop.Assets.Forget<SceneObject>($"scenes/{left}");
        Loop.Assets.ForgetAll<Stage>();
        Loop.Assets.UnloadUnused("units/");
        Loop.Meshes.FreeUnused();
    }

    /// <summary>The next battle in the same place: the ground stays, everything on it is made anew.</summary>
    IEnumerator<Wait> CallSceneLoadSame()
    {
        if (Dark != null) Dark.Active = false;
        if (Panel != null) Panel.Active = true;
        yield return Wait.For(Fade(Panel, isIn: true, DarkTime));
        BatterySavingManager.Instance.ResetModeReload();
        if (sameSceneLoadCount >= SamePoolLoads)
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
        if (battleResource != null) battleResource.DestroyNow();
        battleResource = Resources.Load<SceneObject>("BattleManager")!.Copy();
        double end = Clock.RealNow + LongestSetUp;
        battleResource.Get<BattleManager>()!.Load(BattleMode.Current.CreateLoader());
        yield return Wait.Until(() => (IsReady && !Loop.Meshes.IsBuilding) || IsFailed || Clock.RealNow > end);
        if (!IsReady) yield break;

        if (loading!.Arena == ArenaChoice.New && !Master.isAutoPlaying && !IBattleState.Current.IsPowerSaving)
        {
            Gauge = 1;
            var pointer = Interface.Get(Loop).Pointer;
            yield return Wait.Until(() => Clock.RealNow >= shown + Reading || pointer.Pressed);
        }
        yield return Wait.RealSeconds(0.1f); // Who pauses through the loading screen is not held behind it.
        Command.send(Command.KIND.START_DIRECTION, BattleContext.Controller!.Object, Command.Type.commandStartDirection, []);
        CommandManager.Instance.startDirectionLog();
        if (Master.LoadedScene == GameMaster.SceneType.WARISLAND_SUMMON) yield return Wait.RealSeconds(0.1f);
        BatterySavingManager.Instance.SetMode();
    }

    IEnumerator<Wait> OpenLobby(SceneRequest wish)
    {
        if (battleResource != null) battleResource.DestroyNow(); // All who fought last hang on it.
        battleResource = null;
        BattleContext.Forget();
        ILobby.Current.OpenView(wish.View, wish.InitData);
        Clock.Scale = 1;
        Gauge = 0.6f;
        double begun = Clock.Now;
        yield return Wait.Seconds(LeastSettling);
        yield return Wait.Until(() => (Interface.Get(Loop).PictureAtlas.Undrawn == 0 && !Loop.Meshes.IsBuilding) || Clock.Now - begun > LongestSettling);
        DefenceManager.Instance.Leave();
        Loop.Meshes.FreeUnused(left: 0); // Of all who fought.
        Gauge = 0.9f;
        isLobbyOpen = true;
    }

    IEnumerator<Wait> EndLoading()
    {
        Gauge = 1;
        yield return Wait.For(Fade(Panel, isIn: false));
        if (Panel != null) Panel.Active = false;
        if (IsReady || isLobbyOpen)
        {
            IsReady = true; // Of the lobby only now: what it announces must not happen behind the panel.
            if (Master.LoadedScene == GameMaster.SceneType.UIFLOW && ITutorial.Current.IsDue) SoundManager.instance.StartBGMForTutorial();
            else SoundManager.instance.StartBGM();
            ObjectPool.Instance.IsInit = true;
            Ended(Master.LoadedScene);
        }
        else
        {
            IsReady = true;
            PopupMessage.MSG_TOP_PARENT("", Lang.MSG("BATTLE_SETUP_FAILED"), modal: true, () => Master.SceneToUIFlow(View.main));
        }
    }

    IEnumerator<Wait> Fade(SceneObject? panel, bool isIn, float seconds = FadeTime)
    {
        for (float t = 0; ; t += (isIn ? Clock.StepLength : Clock.RealDelta) / seconds)
        {
            if (panel != null) panel.GetOrAdd<Group>().Alpha = isIn ? MathF.Min(t, 1) : 1 - MathF.Min(t, 1);
            if (t >= 1) yield break;
            yield return isIn ? Wait.Step : Wait.Frame;
        }
    }

    SceneObject? RenewPanel(SceneObject? before, string template)
    {
        if (before != null) before.DestroyNow();
        if (Resources.Load<SceneObject>(template) is not { } fresh) return null;
        var panel = fresh.Copy(Object);
        panel.Active = true;
        return panel;
    }

    /// <summary>Any that fits, a new one, or the arena that lies ready within the scene of the first day.</summary>
    public enum ArenaChoice { Any, New, Within }

    public sealed record SceneRequest(GameMaster.SceneType Type, View View, string? InitData, CommandManager.Mode Mode, string Scene,
        ArenaChoice Arena = ArenaChoice.Any);
}
