namespace Fablemarch.Tools;

/// <summary>
/// Show room for developers: presents a unit and a target, on which clips, skills, buffs and weapons can be tried out.
/// </summary>
public sealed partial class SceneShowRoom : Screen
{
    /// <summary>First ID of the buffs that belong to cards and events.</summary>
    const int FirstCardBuffId = 4000;

    const float MiddleX = 12; // Position between the unit and its target along the x axis, in metres.
    // Metres between MiddleX and the unit at the left, and between MiddleX and the target at the right.
    const float UnitOffset = 2.2f;
    const float UnitZ = 7.5f; // Position of the unit and its target along the z axis, in metres.
    const float SuperMonsterFactor = 2; // Factor for the camera's distance from a super monster.

    StringComboBox dummies = null!;
    ObjectComboBox<StageDataScript?> hours = null!;
    SceneShowRoomItem? item;
    float turned = 90;

    public required Label UnitTitle { get; set; }
    public required Image FacePicture { get; set; }
    public required ShowRoomInfo Info { get; set; }
    public required DropDown Dummy { get; set; }
    public required DropDown Hour { get; set; }
    public required Toggle Effects { get; set; }
    public required SceneObject Turn { get; set; }
    public required SceneObject Speed { get; set; }
    public required ScrollList BuffList { get; set; }
    public required Label BuffCount { get; set; }
    public required ScrollList ItemSelect { get; set; }
    public required ToolSettingPanel ItemDials { get; set; }
    public required SceneObject notHero { get; set; }

    [NotCopied]
    public ModelManager Models { get; private set; } = null!;

    [NotCopied]
    public TargetManager Targets { get; private set; } = null!;


    static Camera Camera => BattleContext.Camera.getMainCamera()!;

    /// <summary>Opens the show room with a unit.</summary>
    public void Open(TestBattle battle, int unit)
    {
        BattleContext.Camera.cameraNotUpdate = true; // The battle camera would otherwise search for a battle.
        Camera.FieldOfView = 36;
        Models = new(battle, new(MiddleX - UnitOffset, UnitZ));
        Targets = new(battle, new(MiddleX + UnitOffset, UnitZ));
        Targets.ChangeModel(0);
        dummies = new(Dummy) { Chosen = _ => Targets.ChangeModel(dummies.SelectedItemIndex) };
        dummies.setList([.. TargetManager.Dummies.Select(dummy => $"unit_name_{dummy}")]);
        hours = new(Hour,
            static stage => stage == null ? "MAKING_LIGHT_OWN" : $"{stage.ID}. {stage.Name}") { Chosen = setLight };
        hours.setList([null, .. StageDataScript.GET_LIST()]);
        Effects.Changed = isOn => battle.Controller.IsBuffOff = !isOn;
        Slide(Turn, 0, 360, turned, "MAKING_TURN", value => Rotate(value));
        Slide(Speed, 0, 2, 1, "MAKING_SPEED", value => Clock.Scale = MathF.Max(0.01f, value));
        ShowBuffs();
        Show(Models.IndexOf(unit));
    }

    public void GoBack() => Gallery.Start(Loop).Leave();

    public void NextModel() => Show(Models.IndexOfNext(1));

    public void PrevModel() => Show(Models.IndexOfNext(-1));

    protected override void OnShow() => Interface.KeyPressed += HandleKey;

    protected override void OnHide() => Interface.KeyPressed -= HandleKey;

    void HandleKey(Key key)
    {
        if (key == Key.Right) NextModel();
        else if (key == Key.Left) PrevModel();
    }

    void Show(int index)
    {
        StopSkillCamera();
        Models.Show(index);
        Rotate(turned);
        var (unit, skin) = (Models.Script, Models.Skin);
        StepBack(unit.kind == Unit.KIND.SUPERMONSTER ? SuperMonsterFactor : 1);
        UnitTitle.Text = skin == null ? unit.name : $"{unit.name}: {skin.Name}";
        FacePicture.Sprite = Resources.Load<Sprite>($"face/f_{skin?.GetFace() ?? unit.template}");
        Info.SetCharacter(Models.Model.Get<Figure>()!.Model);
        ShowClips();
        heroSelect();
    }

    /// <summary>Sets the distance of the camera: 1 is the distance for a hero, 2 is twice as far.</summary>
    static void StepBack(float times)
    {
        var middle = new Vector3(MiddleX, 1.25f * times, UnitZ);
        Camera.Transform.Position = middle + new Vector3(0, 1.85f, -12.1f) * times;
        Camera.LookAt(middle);
    }

    /// <summary>Sets the light of a stage; null for the show room's own light.</summary>
    void setLight(StageDataScript? stage) =>
        Loop.Scenes.Get<StageView>()!.Stage =
            Loop.Assets.Load<Stage>(stage == null ? "showroom" : $"showroom@stage_{stage.ID}");

    void Rotate(float degrees)
    {
        turned = degrees;
        Models.Model.Transform.Euler = new(0, degrees, 0);
    }

    /// <summary>Sets up a slider with its name and its value.</summary>
    static void Slide(SceneObject row, float from, float to, float value, string key, Action<float> turn)
    {
        var slider = row.Part<Slider>("Slider");
        row.Part<Label>("Name").Key = key;
        slider.From = from;
        slider.To = to;
        slider.Value = value;
        void Say() => row.Part<Label>("Value").Show(slider.Value, to > 10 ? "0" : "0.##");
        slider.Changed = now =>
        {
            turn(now);
            Say();
        };
        Say();
    }

    // Adding any buff to the unit on show.
    public static IReadOnlyList<BuffScript> Buffs =>
        [.. BuffScript.GET_LIST().Where(buff => buff.ID < FirstCardBuffId)];

    public void buffEffect(int id) => Models.addBuff(id);

    public void removeAllBuff() => Models.removeAllBuff();

    protected override void OnFrame() => BuffCount.Show(Models.Buffs.buffList.Count);

    void ShowBuffs() => BuffList.Show(Buffs, (row, buff) =>
    {
        row.Name = $"Buff{buff.ID}";
        row.Part<Label>("Name").Text = BuffString.GET(buff.Kind)?.parameter ?? $"{buff.Kind}";
        row.Part<Label>("About").Show(buff.ID, "0");
        row.Get<Button>()!.Tapped = () => buffEffect(buff.ID);
    });

    // The weapon of the unit on show, and its place in the hand.
    /// <summary>Saves how the unit holds its weapon, and where the weapon glows.</summary>
    public void clickSave()
    {
        if (item?.Save(EditorFiles.Of(Loop)) == true)
            PopupMessage.MSG(null, Lang.MSG("MAKING"), Lang.Format("MAKING_SAVED", Models.Script.name), modal: true,
                null);
    }

    void heroSelect()
    {
        item = SceneShowRoomItem.Of(Models);
        notHero.Active = item == null;
        (ItemSelect.Object.Active, ItemDials.Object.Active) = (item != null, item != null);
        if (item == null) return;
        ItemDials.Show(Dials());
        ShowItems();
    }

    void ShowItems() => ItemSelect.Show(item!.Items, (cell, weapon) =>
    {
        cell.Name = $"Item{weapon.ID}";
        cell.Part<Image>("Picture").Sprite = weapon.GetImage();
        cell.Part("Select").Active = weapon == item!.Chosen;
        cell.Get<Button>()!.Tapped = () =>
        {
            item!.changeItem(weapon);
            ShowItems();
        };
    }, keepPlace: true);

    List<ToolSetting> Dials()
    {
        ToolSetting Axis(string key, int axis) =>
            new(key, () => item!.Values[axis], now => item!.changeValue(axis, now)) { Step = 0.05f, From = -360,
                To = 360 };
        var movable = item!.Movable;
        var settings = new List<ToolSetting>
        {
            Axis("MAKING_X", 0), Axis("MAKING_Y", 1), Axis("MAKING_Z", 2),
            new("MAKING_GLOW", () => item!.Glow, now => item!.SetGlow((int)now)) { To = 3 },
        };
        if (movable.Count > 0)
        {
            var thing = ToolSetting.Choice("MAKING_THING", [.. movable.Select(part => $"MAKING_THING_{part}")],
                () => movable.ToList().IndexOf(item!.Moves), chosen => item!.Moves = movable[chosen]);
            var how = ToolSetting.Choice("MAKING_HOW", ["MAKING_HOW_MOVE", "MAKING_HOW_TURN", "MAKING_HOW_SIZE"],
                () => (int)item!.How, chosen => item!.How = (SceneShowRoomItem.EditMode)chosen);
            settings.InsertRange(0, [thing, how]);
        }
        if (movable.Contains(SceneShowRoomItem.Part.Weapon))
            settings.Insert(0,
                ToolSetting.Choice("MAKING_HAND", ["MAKING_HAND_LEFT", "MAKING_HAND_RIGHT", "MAKING_HAND_BONE"],
                    () => (int)item!.Hand - 1, chosen => item!.equipHand((ItemTransfromScript.Part)(chosen + 1))));
        return settings;
    }
}
