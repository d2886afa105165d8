/*
 * Runs a stage on which one model at a time is tried out beside a dummy, with controls for angle,
 * speed, light and effects. Open has to come first: it creates the two managers and connects the
 * controls. After that, the buttons and the arrow keys change the model through Show, which brings
 * angle, camera, labels, clips and weapon panel into line with it. Models is shared with the code
 * for buffs and weapons.
 */
namespace Fablemarch.Lobby;

/// <summary>The toy theatre: somebody on the turntable, a dummy opposite, and all that can be tried on both.</summary>
public sealed partial class SceneShowRoom : Screen
{
    /// <summary>
    /// The model stands at 12 - 2.2 = 9.8 and the dummy at 14.2, so the camera, aimed at 12, has
    /// both at the same distance from its middle.
    /// </summary>
    const float Middle = 12, Aside = 2.2f, Depth = 7.5f, Colossal = 2;

    StringComboBox dummies = null!;
    ObjectComboBox<StageDataScript?> hours = null!;
    /// <summary>
    /// Outlives the model, so that the next one is seen from the same side.
    /// </summary>
    float turned = 90;

    public required Label UnitTitle { get; set; }
    public required Image FacePicture { get; set; }
    public required ShowRoomInfo Info { get; set; }
    public required DropDown Dummy { get; set; }
    public required DropDown Hour { get; set; }
    public required Toggle Effects { get; set; }
    public required SceneObject Turn { get; set; }
    public required SceneObject Speed { get; set; }

    [NotCopied]
    public ModelManager Models { get; private set; } = null!;

    [NotCopied]
    public TargetManager Targets { get; private set; } = null!;

    static Camera Camera => Battle.Camera.getMainCamera()!;

    /// <summary>Opens the theatre with somebody on its stage.</summary>
    public void Open(Arena arena, int unit)
    {
        Battle.Camera.cameraNotUpdate = true; // It would look for a fight.
        Camera.FieldOfView = 36;
        Models = new(arena, new(Middle - Aside, Depth));
        Targets = new(arena, new(Middle + Aside, Depth));
        Targets.ChangeModel(0);
        // The index is passed on as it is, so the list must keep the order of
        // TargetManager.Dummies.
        dummies = new(Dummy) { Chosen = _ => Targets.ChangeModel(dummies.SelectedItemIndex) };
        dummies.setList([.. TargetManager.Dummies.Select(dummy => $"unit_name_{dummy}")]);
        hours = new(Hour, static tale => tale == null ? "MAKING_LIGHT_OWN" : $"{tale.ID}. {tale.Name}") { Chosen = setLight };
        // The empty entry stands for the room's own light: setLight loads "showroom" for it, and
        // "showroom@stage_3" for tale 3.
        hours.setList([null, .. StageDataScript.GET_LIST()]);
        Effects.Changed = isOn => arena.Controller.isBuffOff = !isOn;
        Slide(Turn, 0, 360, turned, "MAKING_TURN", value => Rotate(value));
        // Even at the slider's 0 the clock goes on at a hundredth of its speed, and the scale
        // never becomes zero.
        Slide(Speed, 0, 2, 1, "MAKING_SPEED", value => Clock.Scale = MathF.Max(0.01f, value));
        ShowBuffs();
        Show(Models.IndexOf(unit));
    }

    public void GoBack() => Gallery.Start(Loop).Leave();

    public void NextModel() => Show(Models.IndexOfNext(1));

    public void PrevModel() => Show(Models.IndexOfNext(-1));

    /// <summary>
    /// Must stay paired with OnHide: otherwise the arrow keys would still change models behind
    /// another screen, and twice as fast after a second showing.
    /// </summary>
    protected override void OnShow() => Interface.KeyPressed += Hear;

    protected override void OnHide() => Interface.KeyPressed -= Hear;

    void Hear(Key key)
    {
        if (key == Key.Right) NextModel();
        else if (key == Key.Left) PrevModel();
    }

    void Show(int index)
    {
        StopSkillCamera();
        Models.Show(index);
        // Only after Models.Show, since Rotate turns whatever model is current; the new one would
        // otherwise not match the slider.
        Rotate(turned);
        var (unit, skin) = (Models.Script, Models.Skin);
        StepBack(unit.kind == Unit.KIND.SUPERMONSTER ? Colossal : 1);
        UnitTitle.Text = skin == null ? unit.name : $"{unit.name}: {skin.Name}";
        // A skin's own face goes first; without a skin, or when it names no face, the unit's
        // template is used.
        FacePicture.Sprite = Resources.Load<Sprite>($"face/f_{skin?.GetFace() ?? unit.template}");
        Info.SetCharacter(Models.Model.Get<Figure>()!.Model);
        ShowClips();
        heroSelect();
    }

    /// <summary>So many times as far as for a hero.</summary>
    static void StepBack(float times)
    {
        // Height and distance grow together, which keeps the angle of view. A hero is seen from
        // (12, 3.1, -4.6), a super monster, at 2, from (12, 6.2, -16.7).
        var middle = new Vector3(Middle, 1.25f * times, Depth);
        Camera.Transform.Position = middle + new Vector3(0, 1.85f, -12.1f) * times;
        Camera.LookAt(middle);
    }

    /// <summary>Shows the stage as it would lie in a tale's light.</summary>
    void setLight(StageDataScript? tale) =>
        Loop.Scenes.Get<StageView>()!.Stage = Loop.Assets.Load<Stage>(tale == null ? "showroom" : $"showroom@stage_{tale.ID}");

    void Rotate(float degrees)
    {
        turned = degrees;
        Models.Model.Transform.Euler = new(0, degrees, 0);
    }

    /// <summary>A slider with its name and the number that holds.</summary>
    static void Slide(SceneObject row, float from, float to, float value, string key, Action<float> turn)
    {
        var slider = row.Part<Slider>("Slider");
        row.Part<Label>("Name").Key = key;
        (slider.From, slider.To, slider.Value) = (from, to, value);
        // The range decides the form: up to 360 shows whole degrees, up to 2 shows as many as two
        // decimals.
        void Say() => row.Part<Label>("Value").Show(slider.Value, to > 10 ? "0" : "0.##");
        slider.Changed = now =>
        {
            turn(now);
            Say();
        };
        Say();
    }
}
