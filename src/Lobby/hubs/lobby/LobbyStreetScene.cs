namespace Fablemarch.Lobby;

/// <summary>The street past the corner of the house: one of the player's heroes takes the morning air until
/// another one comes, and a guide has a word for whoever arrives.</summary>
public sealed class LobbyStreetScene : Component
{
    const float Stay = 20;
    const float Hidden = 0.22f; // So long after its start the flurry covers whoever changes in it.

    /// <summary>Who says which of the greetings.</summary>
    static readonly IReadOnlyList<string> guides = ["marigold", "saffron", "rubadub", "tallow", "bobbin", "colophon"];

    HeroData? hero;
    (string Name, Model? Model) figure;
    int textureIndex;
    int greeting = -1;

    /// <summary>Another one than the greeter, and never Marigold.</summary>
    string Passer => guides[greeting % (guides.Count - 1) + 1];

    public required ScenePreview Street { get; set; }
    public required Label Words { get; set; }

    protected override void OnCreate()
    {
        int minute = (int)(Clock.Utc - DateTime.UnixEpoch).TotalMinutes; // Whoever stands here, it is not the same people every morning.
        (greeting, textureIndex) = (minute % guides.Count, minute);
        Street.Preparing = Furnish;
    }

    protected override void OnShow()
    {
        greeting = (greeting + 1) % guides.Count; // Whoever comes home ten times in an evening is not told the same ten times.
        Words.Text = Lang.MSG($"HUB_GREETING_{greeting}");
        Start(Change());
    }

    /// <summary>One voice at a time, and whoever explains something stands nowhere else.</summary>
    protected override void OnFrame()
    {
        Words.Object.Parent!.Active = !TutorialManager.Instance.isPlayTutorial() && IsFree(guides[greeting]);
        if (Street.Place.OrNull() is not { } place) return;
        place.Part("Guide").Active = IsFree(guides[greeting]);
        place.Part("Passer").Active = IsFree(Passer);

        static bool IsFree(string who) => !TutorialManager.Instance.Shows(who) && !PopupGuide.Is(who);
    }

    void Furnish(SceneObject place)
    {
        place.Part<Figure>("Guide").Model = Loop.Assets.Load<Model>(guides[greeting] + "/near");
        place.Part<Figure>("Passer").Model = Loop.Assets.Load<Model>(Passer);
        hero ??= Next();
        if (hero != null && Finest(hero) is var name && name != figure.Name)
        {
            figure = (name, Loop.Assets.Load<Model>(name));
            Loop.Assets.Forget<Model>(name); // He goes in a while, and takes his mesh with him.
        }
        HeroFigureSetup.Show(place.Part("hero1"), hero, figure.Model);
    }

    IEnumerator<Wait> Change()
    {
        while (true)
        {
            yield return Wait.Seconds(Stay);
            if (Next() is not { } next) continue;
            Model? coming = null;
            string name = Finest(next);
            Loop.Meshes.Build(name, model => coming = model);
            yield return Wait.Until(() => coming != null);
            if (Street.Place.OrNull() is not { } place || coming == figure.Model) continue;
            var stand = place.Part("hero1");
            var flurry = new SceneObject("Flurry", place) { Layer = place.Layer };
            flurry.Transform.LocalPosition = stand.Transform.LocalPosition;
            flurry.Add<ScrapsEffect>().Size = 0.8f;
            yield return Wait.Seconds(Hidden);
            if (stand == null) continue;
            stand.Active = false;
            (hero, figure) = (next, (name, coming));
            HeroFigureSetup.Show(stand, hero, coming);
        }
    }

    /// <summary>In turn; null where nobody has joined yet.</summary>
    HeroData? Next()
    {
        HeroData[] own = [.. HeroData.HEROES_LIST.Where(hero => hero.IsOwn)];
        return own.Length == 0 ? null : own[textureIndex++ % own.Length];
    }

    static string Finest(HeroData hero) => Outfit.From(hero).Figure + "/near";
}
