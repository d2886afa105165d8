namespace Fablemarch.Lobby;

/// <summary>
/// The street scene on the lobby's main screen. It shows one of the player's heroes, who changes regularly, and a guide
/// who greets the player.
/// </summary>
public sealed class LobbyStreetScene : Component
{
    const float HeroInterval = 20; // Seconds until the next hero appears.
    const float HideSeconds = 0.22f; // Seconds in which a figure shrinks behind an effect until it is gone.
    const float AppearSeconds = 0.25f; // Seconds in which the next hero grows.

    const float StepBackSeconds = 0.5f; // Time in which the camera moves when a notification appears or leaves.

    const float StepBackPitch = 6; // In degrees.

    /// <summary>
    /// Movement of the camera while a notification covers the lower third of the street, so that all people on the
    /// street are visible above the notification.
    /// </summary>
    static readonly Vector3 stepBackDistance = new(0.05f, 0.4f, -2.8f);

    /// <summary>
    /// Names of the figures of the guides. The guide at an index speaks the greeting with the same index.
    /// </summary>
    static readonly IReadOnlyList<string> guides = ["marigold", "saffron", "rubadub", "tallow", "bobbin", "colophon"];

    /// <summary>Name of the figure of the letter carrier, whose portrait is on all notifications.</summary>
    const string Carrier = "bobbin";

    HeroData? hero;
    (string Name, Model? Model) figure;
    int textureIndex;
    int greeting = -1;

    /// <summary>
    /// Whether the letter carrier stays away from the street until the next visit, because he brings a notification.
    /// </summary>
    bool isCarrierAway;

    Coroutine carrierLeaving;

    /// <summary>How far the camera has moved to make room for a notification, from 0 to 1.</summary>
    float stepBack;

    /// <summary>Name of the figure of the guide who walks past. He is never the guide who greets the player.</summary>
    string passer = "";

    public required ScenePreview Street { get; set; }
    public required Label Words { get; set; }

    protected override void OnCreate()
    {
        // Don't begin with the same guide and hero each time.
        int minute = (int)(Clock.Utc - DateTime.UnixEpoch).TotalMinutes;
        (greeting, textureIndex) = (minute % guides.Count, minute);
        Street.Preparing = ShowFigures;
    }

    protected override void OnShow()
    {
        stepBack = 0;
        isCarrierAway = PopupAlarmManager.Instance.HasNews;
        // Each visit to the lobby shows the next greeting.
        greeting = NextGuide(greeting);
        passer = guides[NextGuide(greeting)];
        Words.Text = Lang.MSG($"HUB_GREETING_{greeting}");
        Start(Change());
    }

    /// <summary>Hides the greeting during tutorials, and guides who appear elsewhere on the screen.</summary>
    protected override void OnFrame()
    {
        if (!isCarrierAway && carrierLeaving.Ended && PopupGuide.Is(Carrier))
            carrierLeaving = Start(SendCarrierAway());
        Words.Object.Parent!.Active = !TutorialManager.Instance.isPlayTutorial() && IsFree(guides[greeting]);
        if (Street.Place.OrNull() is not { } place) return;
        place.Part("Guide").Active = IsFree(guides[greeting]);
        place.Part("Passer").Active = IsFree(passer);
        MoveCamera(place.Part("Eye/Camera").Transform);

        bool IsFree(string who)
        {
            if (TutorialManager.Instance.Shows(who)) return false;
            return who == Carrier ? !isCarrierAway : !PopupGuide.Is(who);
        }
    }

    void MoveCamera(Transform camera)
    {
        float step = Clock.Delta / StepBackSeconds;
        stepBack = Math.Clamp(stepBack + (PopupGuide.Is(Carrier) ? step : -step), 0, 1);
        float share = Ease.Soft.At(stepBack);
        camera.LocalPosition = stepBackDistance * share;
        camera.LocalEuler = new(StepBackPitch * share, 0, 0);
    }

    /// <summary>Returns the index of the next guide who is not away.</summary>
    int NextGuide(int guide)
    {
        int next = (guide + 1) % guides.Count;
        return isCarrierAway && guides[next] == Carrier ? (next + 1) % guides.Count : next;
    }

    /// <summary>Hides the letter carrier, because a notification has appeared while he is in the street.</summary>
    IEnumerator<Wait> SendCarrierAway()
    {
        if (Street.Place.OrNull() is { } place)
        {
            if (passer == Carrier) Start(Hide(place.Part("Passer")));
            if (guides[greeting] == Carrier) Start(Hide(place.Part("Guide")));
        }
        var bubble = Words.Object.Parent!;
        var ink = bubble.GetOrAdd<Group>();
        try
        {
            yield return Wait.Over(HideSeconds, share => ink.Alpha = guides[greeting] == Carrier ? 1 - share : 1);
            isCarrierAway = true;
            bubble.Active = guides[greeting] != Carrier;
        }
        finally
        {
            ink.Alpha = 1; // Also if the player leaves meanwhile.
        }
    }

    /// <summary>Lets a figure shrink behind an effect, and hides it.</summary>
    static IEnumerator<Wait> Hide(SceneObject figure)
    {
        var flurry = new SceneObject("Flurry", figure.Parent) { Layer = figure.Layer };
        flurry.Transform.LocalPosition = figure.Transform.LocalPosition;
        flurry.Add<ScrapsEffect>().Size = 0.8f;
        var size = figure.Transform.LocalScale;
        try
        {
            yield return Wait.Over(HideSeconds, share => Resize(figure, size * (1 - share)), Ease.In);
            if (figure != null) figure.Active = false;
        }
        finally
        {
            Resize(figure, size);
        }
    }

    static IEnumerator<Wait> Appear(SceneObject figure)
    {
        var size = figure.Transform.LocalScale;
        try
        {
            yield return Wait.Over(AppearSeconds, share => Resize(figure, size * share), Ease.Back);
        }
        finally
        {
            Resize(figure, size);
        }
    }

    /// <summary>Does nothing if the street was left, and with it the figure.</summary>
    static void Resize(SceneObject? figure, Vector3 size)
    {
        // Nothing can be drawn in no size.
        if (figure != null) figure.Transform.LocalScale = Vector3.Max(size, new(0.01f));
    }

    void ShowFigures(SceneObject place)
    {
        place.Part<Figure>("Guide").Model = Loop.Assets.Load<Model>(guides[greeting] + "/near");
        place.Part<Figure>("Passer").Model = Loop.Assets.Load<Model>(passer);
        hero ??= Next();
        if (hero != null && GetDetailedModel(hero) is var name && name != figure.Name)
        {
            figure = (name, Loop.Assets.Load<Model>(name));
            Loop.Assets.Forget<Model>(name); // The hero is replaced soon. His mesh must be freed then.
        }
        HeroFigureSetup.Show(place.Part("hero1"), hero, figure.Model);
    }

    IEnumerator<Wait> Change()
    {
        while (true)
        {
            yield return Wait.Seconds(HeroInterval);
            if (Next() is not { } next) continue;
            Model? coming = null;
            string name = GetDetailedModel(next);
            Loop.Meshes.Build(name, model => coming = model);
            yield return Wait.Until(() => coming != null);
            if (Street.Place.OrNull() is not { } place || coming == figure.Model) continue;
            var stand = place.Part("hero1");
            yield return Wait.For(Hide(stand));
            if (stand == null) continue;
            (hero, figure) = (next, (name, coming));
            HeroFigureSetup.Show(stand, hero, coming);
            yield return Wait.For(Appear(stand));
        }
    }

    /// <summary>Returns the next of the player's heroes, in turn. Null if he has none.</summary>
    HeroData? Next()
    {
        HeroData[] own = [.. HeroData.HEROES_LIST.Where(hero => hero.IsOwn)];
        return own.Length == 0 ? null : own[textureIndex++ % own.Length];
    }

    static string GetDetailedModel(HeroData hero) => Outfit.From(hero).Figure + "/near";
}
