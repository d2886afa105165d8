namespace Fablemarch.Battle;

/// <summary>Animation clips of a unit, their layers, and the number of hits and buffs in each skill's clip.</summary>
sealed class UnitClips(StageAnimationHandler unit)
{
    const int SkillSlots = 8; // Number of entries in Skills, including the empty one and the chain attack.
    // Seconds for units without a clip for a flinch. They show the beginning of their death clip.
    const float DefaultFlinchSeconds = 1 / 6f;

    // Seconds in which a blow changes the pose of a unit.
    const float BlowSeconds = 0.05f;

    // Seconds in which a unit that is knocked down begins to fall. The clip alone may take less for the whole fall.
    const float FallSeconds = 0.2f;

    readonly int[] hits = new int[SkillSlots], buffs = new int[SkillSlots];

    public ClipPlayer? Player { get; private set; }

    /// <summary>Clips by skill slot. 0 to 5: "skill0" to "skill5"; 6: none; 7: "chain".</summary>
    public List<ClipState?> Skills { get; } = [];

    /// <summary>Slots of normal attacks (0 to 2) that have a clip.</summary>
    public List<int> Normal { get; } = [];

    public ClipState? Idle { get; private set; }
    public ClipState? Move { get; private set; }
    public ClipState? Down { get; private set; }
    public ClipState? Flinch { get; private set; }
    public ClipState? Death { get; private set; }
    public ClipState? Cheer { get; private set; }
    public ClipState? Come { get; private set; }
    public ClipState? Search { get; private set; }
    public ClipState? Fail { get; private set; }
    public ClipState? ChainReady { get; private set; }
    public List<ClipState?> LeftTurns { get; } = [];
    public List<ClipState?> RightTurns { get; } = [];

    /// <summary>Bone above which attack clips are applied while the legs walk on. Null for none.</summary>
    public string? CenterBone { get; private set; }

    /// <summary>Seconds for which the unit shows that it was hit.</summary>
    public float FlinchLength { get; private set; }

    /// <summary>
    /// Playing speed of the walking clip for a speed factor. Above 1 it grows more slowly than the unit's speed.
    /// </summary>
    public static float WalkingPace(float speed) => speed > 1 ? MathF.Max(1, speed * 0.75f) : speed;

    public void LoadClips()
    {
        Player = unit.Object.Get<ClipPlayer>();
        Skills.Clear();
        foreach (string? name in (string?[])["skill0", "skill1", "skill2", "skill3", "skill4", "skill5", null, "chain"])
            Skills.Add(name == null ? null : Player.OrNull()?[name]);
        foreach (var clip in Skills) SetLayer(clip, 2, Wrap.Once);
        if (Player == null) return;
        var all = Player;
        Idle = all["idle"];
        Move = all["move"];
        Flinch = all["damage"];
        Death = all["death"];
        Down = all[$"down_{unit.Object.Get<Figure>()?.Model?.Falls}"] ?? all["down"];
        Cheer = all["cheer"];
        Come = all["come"];
        Search = all["search"];
        Fail = all["fail"];
        ChainReady = all["chain_ready"];
        if (Idle != null) Idle.Wrap = Wrap.Loop;
        foreach (var blow in (ClipState?[])[Flinch, Death])
            if (blow != null) blow.EaseSeconds = BlowSeconds;
        if (Down != null) Down.EaseSeconds = FallSeconds;
        if (Come != null) Come.EaseSeconds = 0; // This clip begins with the unit high above the ground.
    }

    /// <summary>Finds the clips with which the unit turns on the spot.</summary>
    public void FindTurns()
    {
        if (Player == null) return;
        foreach (string name in (string[])["left_45", "left_90", "left_135"]) LeftTurns.Add(Player[name]);
        foreach (string name in (string[])["right_45", "right_90", "right_135", "right_180"])
            RightTurns.Add(Player[name]);
    }

    /// <summary>Sets the layers and wrap modes of the clips. Requires the unit's table row.</summary>
    public void SetUp()
    {
        CenterBone = FindCenterBone();
        if (Player == null) return;
        Normal.Clear();
        for (int slot = 0; slot < 3; slot++)
            if (Skills[slot] != null) Normal.Add(slot);
        if (CenterBone != null && unit.script.GetSkill(0).Moving == HeroSkill.MOVING.MOVE_MELEE)
            foreach (var clip in Skills)
                if (clip != null) clip.MixFrom = CenterBone;
        FlinchLength = Flinch?.Length ?? (Death != null ? DefaultFlinchSeconds : 0);
        for (int slot = 0; slot < SkillSlots; slot++) CountHitsAndBuffs(slot);
        if (CenterBone == null) return;
        foreach (var clip in (ClipState?[])[Move, Idle]) SetLayer(clip, 0, Wrap.Loop);
        foreach (var clip in (ClipState?[])[Cheer, Death, Flinch, Come, Fail]) SetLayer(clip, 1, Wrap.Once);
        foreach (var clip in (ClipState?[])[Down, Search]) SetLayer(clip, 0, Wrap.Once);
        if ((Flinch ?? Death) is { } flinch) flinch.MixFrom = CenterBone;
        BattleContext.Units.FindBattleUnit(unit.Object)?.SetChainKind();
    }

    /// <summary>
    /// End of the names of clips in which a unit falls with the head to the right, as the player sees it.
    /// </summary>
    const string HeadToRight = "_right";

    /// <summary>
    /// Returns the death clip for a close-up. The unit falls away from its opponent, and its face stays visible.
    /// </summary>
    public static ClipState? FindFallOfBoss(ClipPlayer clips)
    {
        string fall = $"death_{WayOfFall(clips)}";
        var toRight = BattleContext.Camera.CloseUps.IsWinnerAtRight ? null : clips[fall + HeadToRight];
        return toRight ?? clips[fall] ?? clips["death"];
    }

    /// <summary>
    /// Returns how a unit falls in a close-up. Most enemies sit down, because hats would hide their faces if they lay
    /// on their backs.
    /// </summary>
    static string WayOfFall(ClipPlayer clips)
    {
        if (clips.Object.Get<Figure>()?.Model?.Falls is { Length: > 0 } own) return own;
        return clips.Object.Get<StageAIHandler>()?.IsRedTeam() == true ? "sits" : "back";
    }

    /// <summary>
    /// Selects the death clip. A unit that lies on the ground gets its own one, so that it stays there, if it has such
    /// a clip.
    /// </summary>
    public void SelectDeath()
    {
        if (Player == null || Death == null) return;
        bool hasCloseUp = unit.CorpseRemoval.IsBoss || BattleContext.Camera.CloseUps.Fallen == unit.Object
            || BattleContext.Controller?.Ending.LastHero == unit.Object;
        var selected = IsLying() ? FindDeathOnGround(Player, hasCloseUp ? WayOfFall(Player) : "") : null;
        selected ??= hasCloseUp ? FindFallOfBoss(Player) : Player["death"];
        selected ??= Death;
        (selected.Layer, selected.EaseSeconds) = (Death.Layer, BlowSeconds);
        Death = selected;
    }

    /// <summary>
    /// Returns the death clip of a unit that lies on the ground. There are two clips for units that are knocked down,
    /// with different poses on the ground. The death clip begins with the same pose.
    /// </summary>
    ClipState? FindDeathOnGround(ClipPlayer clips, string way) =>
        clips[$"death_{way}_{Down!.Name}"] ?? clips[$"death_{way}_down"] ?? clips["death_down"];

    /// <summary>Whether the unit lies on the ground after it was knocked down.</summary>
    bool IsLying()
    {
        const float LyingFrom = 0.18f; // Share of the clip "down" from which the unit lies on the ground.
        const float LyingUntil = 0.7f; // Share of the clip "down" at which the unit begins to get up.
        if (Down == null || Down.Time <= Down.Length * LyingFrom || Down.Time >= Down.Length * LyingUntil) return false;
        if (unit.PrevActorState == ActorState.CHAINKNOCKDOWN) return true;
        // The last boss falls once more, so that the player sees its face during the last blow.
        bool isLastBoss = BattleContext.Controller?.Ending.LastBoss == unit.Object;
        return unit.PrevActorState == ActorState.KNOCKDOWN && !isLastBoss;
    }

    public int HitsOf(int slot) => hits[slot];

    public int BuffsOf(int slot) => buffs[slot];

    /// <summary>Clip of a normal attack. If the unit doesn't have it, returns the clip of the first attack.</summary>
    public ClipState? NormalOf(int slot)
    {
        var clip = slot < SkillSlot.Fixed ? Skills.ElementAtOrDefault(slot) : null;
        return clip ?? Skills.FirstOrDefault();
    }

    /// <summary>Plays a clip at the given speed. Does nothing for a dead unit, unless it is its death clip.</summary>
    public void Change(ClipState? clip, StopMode mode, float speed)
    {
        if (clip == null || unit.aihandler.isSuperMonsterPart) return;
        if (unit.status != null && unit.status.isDie())
        {
            if (clip != Death) return;
            clip.Wrap = Wrap.Hold;
        }
        clip.Speed = clip == Move ? WalkingPace(speed) : speed;
        unit.PlayAnimation(clip, mode);
    }

    /// <summary>Lets units that start together walk out of step.</summary>
    public void SetFirstStep(ClipState next)
    {
        // Metres between two units that would run in step, if they started together.
        const float InStep = 1.7f;
        if (next == Move && !next.On) next.Time = MathF.Abs(unit.Transform.Position.Z) / InStep % 1 * next.Length;
    }

    public void ResetSpeeds()
    {
        if (Idle != null) Idle.Speed = 1;
        if ((Flinch ?? Death) is { } flinch) flinch.Speed = 1;
    }

    /// <summary>Plays a clip from its beginning, even if it's already playing.</summary>
    public void PlayAnew(ClipState clip, float speed)
    {
        if (clip == Cheer && clip.On && LastFall.IsVictor(unit)) return; // The winner goes on cheering.
        (clip.Speed, clip.Time) = (speed, 0);
        unit.PlayAnimation(clip, StopMode.All);
    }

    public static void SetLayer(ClipState? clip, int layer, Wrap wrap)
    {
        if (clip != null) (clip.Layer, clip.Wrap) = (layer, wrap);
    }

    string? FindCenterBone()
    {
        var model = unit.Object.Get<Figure>()?.Model;
        foreach (string bone in (string[])["chest", "hips"])
            if (model?.HasBone(bone) == true || unit.Object.FindBelow(bone) != null) return bone;
        return null;
    }

    void CountHitsAndBuffs(int slot)
    {
        int blows = 0, blessings = 0;
        foreach (var moment in Skills[slot]?.Clip.Events ?? [])
        {
            if (moment.Name is "DamageEvent" or "ThrowEvent" or "ThrowBuffEvent" or "ThrowAheadEvent"
                or "ThrowAheadBuffEvent")
            {
                blows++;
            }
            if (moment.Name == "Buff") blessings++;
        }
        if (unit.script.GetSkill(slot) is { Loop: > 0 } skill) blows *= (int)skill.Loop;
        (hits[slot], buffs[slot]) = (Math.Max(1, blows), blessings);
    }
}
