namespace Fablemarch.Battle;

public sealed partial class SkillMessage
{
    const float ShownSeconds = 2; // Seconds for which a message is visible.
    const float ReadingSeconds = 0.6f; // Least number of seconds for which the skill's name is visible.
    const float AnimationSpeed = 0.5f; // Speed of the animation with which a message appears (1: normal).
    const int InitialCapacity = 24; // Number of messages that are created in advance.

    /// <summary>
    /// BesideName: width of a label in addition to the skill's name. Narrowest and Widest limit the label's whole
    /// width.
    /// </summary>
    const float BesideName = 62, Narrowest = 104, Widest = 240;

    readonly List<SkillMsg> skillMsgs = new(InitialCapacity);
    readonly Stack<SkillMsg> spare = new(Enumerable.Range(0, InitialCapacity).Select(static _ => new SkillMsg()));

    public Sprite? redskill { get; set; }
    public Sprite? blueskill { get; set; }
    public Sprite? greenskill { get; set; }

    SceneObject? skillmsgTemplate;

    public void init()
    {
        skillmsgTemplate = Resources.Load<SceneObject>("skill_msg");
    }

    /// <summary>Shows a label with the unit's face and the name of its skill above the unit.</summary>
    public void makeMsg(SceneObject? unit, string skillname)
    {
        if (unit == null || !unit.Loop.View.HasWindow) return;
        if (unit.Get<StageAIHandler>() is not { } mind || unit.Get<StageUnitStatus>() is not { } status) return;
        if (ObjectPool.Instance.doInstantiate(skillmsgTemplate) is not { } msg) return;
        if (msg.Find("thumbnail") is not { } face || msg.Find("skill") is not { } label)
        {
            ObjectPool.Instance.doDestroy(msg);
            return;
        }
        bool isOwn = mind.IsBlueTeam();
        var script = status.getUnit();
        var sign = msg.Get<Sign>()!;
        face.GetOrAdd<Portrait>().Figure = script.template;
        var color = Paint(label.GetOrAdd<Image>(), script, isOwn);
        sign.Tail!.Object.Get<Image>()!.Color = color;
        if (label.GetBelow<Label>(hiddenToo: true) is { } text) Write(text, skillname, isOwn, msg.Get<Rect>()!);
        msg.SetParent(BattleContext.Field.getEffect2dSkillParent(isOwn));
        msg.SiblingIndex = 0; // Newer labels rise above earlier ones, so their threads must be drawn behind them.
        msg.Transform.LocalScale = Vector3.One;
        Remember(unit, msg, isOwn);
        sign.Weight = isOwn ? 1 : 0;
        if (script.kind is Unit.KIND.BOSS or Unit.KIND.SUPERMONSTER) sign.Weight = 2;
        Animate(msg, "on", AnimationSpeed);
        sign.Follow(unit); // Ends the animation at once if there are too many names.
        PlaySound(SoundManager.UISound.skill_use);
    }

    /// <summary>
    /// Paints the label in the colour of the unit's race. Enemies may have the same race, or be the same hero, so their
    /// labels are dark.
    /// </summary>
    Color Paint(Image image, StageUnitScript unit, bool isOwn)
    {
        image.Sprite = unit.race switch
        {
            Unit.RACE.HISTORY => redskill,
            Unit.RACE.MYTHOLOGY => blueskill,
            _ => greenskill,
        };
        return image.Color = isOwn ? unit.RaceLight : unit.RaceDark;
    }

    /// <summary>Writes the skill's name, and makes the whole message as wide as it needs.</summary>
    void Write(Label text, string skill, bool isOwn, Rect message)
    {
        text.Text = skill;
        text.Color = Interface.Get(Loop).Palette[isOwn ? "ink" : "cream"];
        message.Size = message.Size with { X = Math.Clamp(text.Measure().X + BesideName, Narrowest, Widest) };
    }

    /// <summary>Adds a message. Earlier ones of the team disappear as soon as they have been read.</summary>
    void Remember(SceneObject unit, SceneObject msg, bool isOwn)
    {
        foreach (var earlier in skillMsgs)
            if (earlier.IsOwn == isOwn) earlier.IsEarlier = true;
        var shown = spare.TryPop(out var used) ? used : new();
        shown.unit = unit;
        (shown.msg, shown.sign) = (msg, msg.Get<Sign>()!);
        shown.remainTime = ShownSeconds;
        shown.IsOwn = isOwn;
        shown.IsEarlier = false;
        skillMsgs.Add(shown);
    }

    public void SetSkillMsgPosition(float dt)
    {
        for (int i = skillMsgs.Count - 1; i >= 0; i--)
        {
            var shown = skillMsgs[i];
            shown.SetPosition();
            if (shown.SetTime(dt) <= 0) RemoveSkillMsg(shown);
        }
    }

    public void RemoveSkillMsg(SkillMsg msg)
    {
        ObjectPool.Instance.doDestroy(msg.msg);
        if (skillMsgs.Remove(msg)) spare.Push(msg);
    }

    protected override void OnFirstFrame() => init();

    protected override void OnLate()
    {
        if (skillMsgs.Count > 0) SetSkillMsgPosition(Clock.Delta);
    }

    internal static void PlaySound(SoundManager.UISound sound)
    {
        if (BattleContext.Field.soundMananger is { Destroyed: false } sounds) sounds.PlayUISound(sound);
    }

    static TweenPlayer? Animate(SceneObject shown, string state, float speed)
    {
        if (shown.GetBelow<TweenPlayer>(hiddenToo: true) is not { } player) return null;
        player.Speed = speed;
        player.Play(state);
        return player;
    }

    /// <summary>One label above a unit, with the unit's face and the name of its skill.</summary>
    public sealed class SkillMsg
    {
        public SceneObject unit { get; set; } = null!;
        public SceneObject msg { get; set; } = null!;
        public Sign sign { get; set; } = null!;
        public float remainTime { get; set; }

        /// <summary>Whether the unit belongs to the player's team.</summary>
        public bool IsOwn { get; set; }

        /// <summary>
        /// Whether a newer label of the team has appeared. This one then disappears as soon as the player has had time
        /// to read the name.
        /// </summary>
        public bool IsEarlier { get; set; }

        /// <summary>
        /// Removes the label if its unit has left the battle. Doesn't move the label: its <see cref="Sign"/> component
        /// follows the unit.
        /// </summary>
        public void SetPosition()
        {
            if (unit is not { Destroyed: false, ActiveInScene: true }) remainTime = 0;
            if (IsEarlier && remainTime < ShownSeconds - ReadingSeconds) sign.Replace();
        }

        /// <summary>Subtracts time from the label's remaining seconds and returns them.</summary>
        public float SetTime(float t) => remainTime -= t;
    }
}
