namespace Fablemarch.Game;

/// <summary>
/// Several figures in one picture, sitting round something:
/// <c>&lt;Company figures="joan; hare" middle="campfire"/&gt;</c>. It costs as much as one live portrait.
/// </summary>
public sealed class Company : Widget
{
    static readonly Vector3 place = new(0, 0, -6000);

    SceneObject? camp;
    Routine? coming;

    /// <summary>From left to right.</summary>
    public List<string> Figures { get; set; } = [];

    /// <summary>What they sit round; empty for nothing.</summary>
    public string Middle { get; set; } = "campfire";

    /// <summary>The clip in which they sit, and the moment in it.</summary>
    public string Clip { get; set; } = "down";

    public float Moment { get; set; } = 1.85f;

    /// <summary>How wide the picture is, in the world.</summary>
    public float Wide { get; set; } = 8;

    protected override void OnShow() => coming = Start(Gather());

    protected override void OnHide()
    {
        coming?.Stop();
        if (camp != null) camp.Destroy();
        camp = null;
    }

    IEnumerator<Wait> Gather()
    {
        while (Clock.Frame < 2) yield return Wait.Frame; // The player's first picture does not wait for figures.
        List<string> names = [Middle, .. Figures];
        var models = new Model?[names.Count];
        int built = 0;
        for (int i = 0; i < names.Count; i++)
        {
            int seat = i;
            if (names[i] == "") built++;
            else Loop.Build(names[i], made => (models[seat], built) = (made, built + 1));
        }
        yield return Wait.Until(() => built == names.Count);

        camp = new SceneObject("Company", Loop.Scenes.Kept) { Layer = Loop.Layers["portrait"] };
        camp.Transform.Position = place;
        for (int i = 0; i < names.Count; i++)
            if (models[i] is { } model) Sit(camp, model, i - 1);
        Look(camp);
    }

    /// <param name="seat">Below 0 for what stands in the middle.</param>
    void Sit(SceneObject camp, Model model, int seat)
    {
        var sitter = new SceneObject(model.Name, camp);
        sitter.Add<Figure>().Model = model;
        var player = sitter.Add<ClipPlayer>();
        if (seat < 0)
        {
            sitter.Transform.LocalPosition = new(0, 0, -1.3f);
            _ = player.Play("idle");
            return;
        }
        // A wide half circle that is open towards the spectator; everybody looks at the fire, and a little at us.
        float share = Figures.Count > 1 ? seat / (Figures.Count - 1f) * 2 - 1 : 0, angle = share * 1.35f;
        sitter.Transform.LocalPosition = new(MathF.Sin(angle) * Wide * 0.37f, 0, MathF.Cos(angle) * 2.2f - 0.5f);
        sitter.Transform.Euler = new(0, 180 + share * 30, 0);
        if (player.Play(Clip) is not { } state) return;
        (state.Time, state.Speed) = (MathF.Min(Moment, state.Length), 0);
    }

    void Look(SceneObject camp)
    {
        var size = Rect.Size * MathF.Max(1, Interface.Density);
        var picture = new LivePicture((int)size.X, (int)size.Y);
        var camera = new SceneObject("Camera", camp).Add<Camera>();
        (camera.Layers, camera.FieldOfView, camera.Picture) = (Loop.Layers.Mask("portrait"), 30, picture);
        float high = Wide * picture.Height / picture.Width, away = high / 2 / MathF.Tan(15 * MathF.PI / 180);
        var aim = place + new Vector3(0, high * 0.2f, 0);
        camera.Transform.Position = aim + new Vector3(0, away * 0.36f, -away);
        camera.LookAt(aim);
        Object.GetOrAdd<Image>().Sprite = picture.Sprite;
    }
}
