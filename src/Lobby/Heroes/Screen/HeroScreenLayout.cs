namespace Fablemarch.Lobby;

/// <summary>
/// Shows only those parts of the hero screen that belong to the current <see cref="Scene"/>. The others fade out.
/// </summary>
public sealed class HeroScreenLayout : Widget
{
    const float FadeSeconds = 0.15f; // Real seconds in which parts of the screen appear or disappear.
    static Vector2 Near => new(760, 580);

    static Vector2 Afar => new(560, 462);

    const Scene Trial = Scene.Breath | Scene.Won | Scene.Lost, All = (Scene)int.MaxValue;

    static readonly IReadOnlyList<(string Part, Scene Seen)> cast =
    [
        ("Left", All & ~Trial), ("Left/Facts", Scene.Rest), ("Left/SlotsPanel", Scene.Rest),
        ("Left/Friend", Scene.Rest),
        ("MenusPanel", Scene.Rest),
        ("Right", Scene.Rest | Scene.Raise | Scene.Wind), ("UpgradePanel", Scene.Raise | Scene.Wind),
        ("SkinPanel", Scene.Skin), ("SprayPanel", Scene.Spray),
        ("Dusk", Scene.Wind | Trial), ("HeroViewer/Halo", Scene.Wind | Trial), ("HeroViewer/Floor", Scene.Wind | Trial),
        ("HeroViewer/Key", Scene.Wind | Trial),
        ("HeroViewer/Talk", Scene.Rest), ("Luck", Scene.Wind), ("Odds", Scene.Breath), ("Try", Scene.Won | Scene.Lost),
    ];

    readonly List<(Group Part, bool Seen)> moving = [];
    Scene now = Scene.Rest;
    bool hasList = true;

    /// <summary>
    /// States of the hero screen: overview, upgrade, choice of an overclock, wait for its result, success, failure,
    /// choice of a skin, and choice of a spray.
    /// </summary>
    [Flags]
    public enum Scene { Rest = 1, Raise = 2, Wind = 4, Breath = 8, Won = 16, Lost = 32, Skin = 64, Spray = 128 }

    /// <summary>Fades the parts of the screen in and out that a scene needs.</summary>
    /// <param name="hasList">Whether the list of heroes is visible, so that the player can select another.</param>
    public void Play(Scene scene, bool hasList)
    {
        if (hasList != this.hasList) FadePart(Object.Part("HeroList"), this.hasList = hasList);
        if (scene == now) return;
        foreach (var (path, seen) in cast)
            if (seen.HasFlag(scene) != seen.HasFlag(now)) FadePart(Object.Find(path)!, seen.HasFlag(scene));
        now = scene;
        Place(scene is Scene.Skin or Scene.Spray);
        var tweens = Object.Get<TweenPlayer>()!;
        tweens.Reset();
        tweens.Play(
            scene switch
            {
                Scene.Wind => "wound",
                Scene.Breath => "breath",
                Scene.Won => "won",
                Scene.Lost => "lost",
                _ => "",
            });
    }

    /// <summary>Shows the overview without a fade, because the screen is opened again.</summary>
    public void Restart()
    {
        if (now == Scene.Rest && hasList && moving.Count == 0) return;
        Play(Scene.Rest, hasList: true);
        foreach (var (part, isSeen) in moving) (part.Alpha, part.Object.Active) = (isSeen ? 1 : 0, isSeen);
        moving.Clear();
        var tweens = Object.Get<TweenPlayer>()!;
        tweens.Play(tweens.First); // Play has ended the movement with which the screen appears.
    }

    protected override void OnFrame()
    {
        bool isCaptionLeaving = moving.Exists(static one => !one.Seen && IsCaption(one.Part));
        for (int i = moving.Count - 1; i >= 0; i--)
        {
            var (part, isSeen) = moving[i];
            if (isSeen && isCaptionLeaving && IsCaption(part)) continue;
            part.Alpha = Math.Clamp(part.Alpha + (isSeen ? 1 : -1) * Clock.RealDelta / FadeSeconds, 0, 1);
            if (part.Alpha != (isSeen ? 1 : 0)) continue;
            part.Object.Active = isSeen;
            moving.RemoveAt(i);
        }
    }

    /// <summary>
    /// Whether a part is one of the texts below the hero. They have the same place, so each appears only after the
    /// previous one has gone.
    /// </summary>
    static bool IsCaption(Group part) => part.Object.Name is "Luck" or "Odds" or "Try";

    /// <summary>Enlarges the hero's portrait while he tries on skins or sprays.</summary>
    void Place(bool isNear)
    {
        var hero = Object.Part<Portrait>("HeroViewer/HeroPlace");
        if (isNear == hero.Rect.Size.X > Afar.X) return;
        var before = Interface.Capture(hero.Object);
        hero.Rect.AnchorTo(Anchor.Top, new(0, -88), isNear ? Near : Afar);
        hero.Fit();
        Afterimage.FadeInFrontOf(hero.Object, before);
    }

    void FadePart(SceneObject part, bool isSeen)
    {
        var group = part.GetOrAdd<Group>();
        if (isSeen && !part.Active) (group.Alpha, part.Active) = (0, true);
        group.Touchable = isSeen;
        moving.RemoveAll(one => one.Part == group);
        moving.Add((group, isSeen));
    }
}
