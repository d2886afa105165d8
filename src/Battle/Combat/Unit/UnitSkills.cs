using System.Globalization;

namespace Fablemarch.Battle;

/// <summary>
/// Manages the attacks and skills of a unit: which are ready, how they start, and the state of the current one.
/// </summary>
sealed class UnitSkills
{
    // Id for no target. The first unit placed has this id too; FindTarget tells them apart.
    const string NoTarget = "0";
    // Number of shots after which a ranged unit may step back from enemies that are too near.
    const int ShotsBeforeEscape = 3;

    readonly StageAnimationHandler unit;
    readonly PooledCoroutine<bool> voicing, changing;
    readonly List<SceneObject> enemies = new(8);
    int lastNormal = -1;

    public UnitSkills(StageAnimationHandler unit)
    {
        this.unit = unit;
        voicing = new(PlayVoice);
        changing = new(Change);
    }

    /// <summary>Whether a skill has begun and isn't over yet.</summary>
    public bool IsOn { get; set; }

    /// <summary>Whether the unit uses its skill together with another hero's.</summary>
    public bool IsJoint { get; set; }

    /// <summary>
    /// Whether the unit has joined the skill of a hero whom its own skill names as partner. The skill's buffs then last
    /// twice as long.
    /// </summary>
    public bool IsLinked { get; set; }

    /// <summary>Whether another skill follows directly after the current one.</summary>
    public bool IsChanging { get; private set; }

    public bool IsLooping { get; set; }

    /// <summary>Whether the repeating skill ends after its current repetition.</summary>
    public bool IsLastRound { get; private set; }

    /// <summary>The unit that the skill was aimed at.</summary>
    public SceneObject? Target { get; set; }

    public SceneObject? JoinTarget { get; private set; }

    /// <summary>
    /// Number of ranged attacks since the unit last stepped back. From the third on, it may step back from its target.
    /// </summary>
    public int Shots { get; set; }

    /// <summary>Speed factor of the unit's normal attacks.</summary>
    public float Pace => unit.battleData.GetBaseATKSpeed() * unit.buffHandler.GetChanceAtkSpeed();

    /// <summary>Slot of the skill that is playing. Null for none.</summary>
    public int? Slot => unit.NowActorState switch
    {
        ActorState.SKILL0 => 0,
        ActorState.SKILL1 => 1,
        ActorState.SKILL2 => 2,
        ActorState.SKILL_FIX => SkillSlot.Fixed,
        ActorState.SKILL_SELECT => unit.herodata.GetAdditionalSkillIndexWithDef(),
        ActorState.SKILL_CHAIN => SkillSlot.Chain,
        _ => null,
    };

    /// <summary>Whether the skill strikes only the unit that it was aimed at.</summary>
    public static bool IsAimed(HeroSkill skill) =>
        skill is { Type: HeroSkill.TYPE.NORMAL,
            Target: HeroSkill.TARGET.ENEMY or HeroSkill.TARGET.TEAM_LOW_HP_ENEMY_ONE };

    public HeroSkill GetChargedSkill(bool isFix) =>
        isFix ? unit.herodata.GetFixedSkill() : unit.herodata.GetSelectedSkill();

    /// <summary>Clip of a charged skill. Null if the unit has none.</summary>
    public ClipState? ClipOf(bool isFix)
    {
        int slot = isFix ? SkillSlot.Fixed : unit.herodata.GetAdditionalSkillIndexWithDef();
        return slot < unit.Clips.Skills.Count ? unit.Clips.Skills[slot] : null;
    }

    public bool IsReady(bool isFix)
    {
        if (ClipOf(isFix) == null) return false;
        if (isFix) return unit.Gauges.Fixed.IsFull;
        bool needsRank = unit.script.kind is Unit.KIND.HERO or Unit.KIND.NPC;
        if (needsRank && unit.herodata.Rank < StageUnitScript.REQ_RANK_ADDITIONAL_SKILL1) return false;
        return unit.Gauges.Chosen.IsFull;
    }

    public int ChooseNormalAttack()
    {
        var normal = unit.Clips.Normal;
        int position;
        if (unit.script.IsSequenceAttack()) position = lastNormal = lastNormal + 1 < normal.Count ? lastNormal + 1 : 0;
        else position = CommandDice.Below(normal.Count);
        return position < normal.Count ? normal[position] : 0;
    }

    /// <summary>Starts a normal attack and returns the seconds that it takes.</summary>
    public float PlayNormal(int slot, SceneObject? target)
    {
        float pace = Pace;
        Command.send(unit.Object, (Command.Type)slot,
            new SkillCommand(unit.Transform.Position, CommandName.IdOf(target, NoTarget), CommandDice.Percent()));
        return (unit.Clips.NormalOf(slot)?.Length ?? 0) / pace;
    }

    public float PlayHard(SceneObject? target)
    {
        Send(Command.Type.commandPlaySkillHard, target);
        return (unit.aniSkillHard?.Length ?? 0) / unit.battleData.GetBaseATKSpeed();
    }

    /// <summary>
    /// Starts the unit's part in a chain attack and returns the seconds that it takes. 0 without a clip for it.
    /// </summary>
    public float PlayChainAttack(CommandParameters parameters)
    {
        if (unit.Clips.Skills[SkillSlot.Chain] is not { } clip) return 0;
        unit.SetState(ActorState.SKILL_CHAIN, parameters);
        return clip.Length;
    }

    public void Play(bool isFix, bool isLink = false)
    {
        if (ClipOf(isFix) == null) return;
        unit.status.UpdateStat(UnitStat.SKILL_USE_COUNT, 1);
        var target = unit.aihandler.Targeting.Target;
        if (unit.aihandler.IsMostFarTargetSkill(GetChargedSkill(isFix)))
        {
            target = unit.aihandler.Targeting.FindFarthest();
            if (target == null)
            {
                IsJoint = false;
                return;
            }
        }
        IsLinked |= isLink; // Lasts until the skill ends, for whatever reason.
        Send(isFix ? Command.Type.commandPlaySkill3 : Command.Type.commandPlaySkill4, target);
    }

    public void PlayAlone(bool isFix)
    {
        IsJoint = false;
        Play(isFix);
    }

    public void Join(bool isFix, SceneObject leader, List<SceneObject> candidates)
    {
        if (!unit.CanUpateAIInState()) return;
        IsJoint = true;
        JoinTarget = candidates.Count > 0 ? candidates[CommandDice.Below(candidates.Count)] : null;
        Play(isFix, BelongsTo(leader, isFix));
    }

    public bool BelongsTo(SceneObject leader, bool isFix) =>
        leader.Get<StageUnitStatus>() is { } other
        && GetChargedSkill(isFix).LinkUnits.Contains(other.getUnit().id.ToString(CultureInfo.InvariantCulture));

    public void ChangeTo(bool isFix)
    {
        IsChanging = true;
        unit.Start(changing.With(isFix));
    }

    public void Send(Command.Type type, SceneObject? target) =>
        Command.send(unit.Object, type, new SkillCommand(unit.Transform.Position, CommandName.IdOf(target, NoTarget)));

    public void StartState(ActorState state, CommandParameters parameters, bool isAttack)
    {
        var use = SkillCommand.Read(parameters, isAttack);
        if (isAttack) IsJoint = false;
        unit.SetState(state, use);
    }

    /// <summary>
    /// Ends the repeating skill after its current repetition. Does nothing if no such skill is playing.
    /// </summary>
    public void EndLoop() => IsLastRound |= IsLooping;

    public void End() => IsOn = IsLinked = false;

    /// <summary>Resets the number of ranged attacks and the state of a repeating skill.</summary>
    public void Reset()
    {
        IsLooping = false;
        Shots = 0;
    }

    public void ResetLoop() => IsLooping = IsLastRound = false;

    /// <summary>Adds points to the skill gauges, because an attack has ended.</summary>
    public void EndAttack()
    {
        if (ClipOf(true) != null || ClipOf(false) != null) unit.Gauges.Add(1);
        if (!unit.script.IsMelee()) CountShot();
    }

    public void CountShot()
    {
        Shots++;
        if (WantsEscape()) unit.SetState(ActorState.ESCAPE, []);
    }

    /// <summary>
    /// Whether a ranged unit wants to step back: it has attacked often enough, stands too near its target and has room
    /// behind it.
    /// </summary>
    public bool WantsEscape()
    {
        if (unit.script.IsMelee() || unit.script.hero_move_speed == 0 || Shots < ShotsBeforeEscape) return false;
        if (!unit.Object.ActiveInScene || unit.status.isDie() || unit.CrowdControl.Pins != 0) return false;
        if (unit.CheckPlayingAttackAndSkill()) return false;
        if (unit.aihandler.Targeting.Target is not { } target) return false;
        var (here, there) = (unit.Transform.Position, target.Transform.Position);
        float missing = unit.script.GetAttackRange() - SceneExtensions.Distance2D(here, there);
        if (missing < 0.1f) return false;
        float free = unit.aihandler.Movement.MeasureFreeWay(AttackReach.Direction(there, here), missing);
        return MathF.Min(free / unit.getMovingDistance(), 3) >= 0.1f;
    }

    /// <summary>Plays the voice of the current skill, repeatedly for a looping skill.</summary>
    public IEnumerator<Wait> PlayVoice(bool isLoop) => voicing.With(isLoop);

    /// <summary>
    /// Informs all enemies that the unit has used a skill. Some buffs add points to the enemies' skill gauges for it.
    /// </summary>
    public void NotifyEnemies()
    {
        enemies.Clear();
        BattleContext.Targets.getEnemyTeam(unit.Object, enemies);
        foreach (var enemy in enemies)
            if (enemy != null) enemy.Get<StageBuffHandler>()?.CheckGetCountEnemy();
    }

    /// <summary>
    /// Returns the unit with this command ID. ID 0 can also mean "no target", so its unit is returned only if the skill
    /// can aim at it.
    /// </summary>
    public SceneObject? FindTarget(string id, HeroSkill.TARGET aim = HeroSkill.TARGET.ENEMY)
    {
        var target = CommandManager.Instance.getTarget(id);
        bool isMeant = id != NoTarget || aim == HeroSkill.TARGET.TEAM_LOW_HP_ENEMY_ONE
            || BattleContext.Targets.isEnemy(unit.Object, target);
        return isMeant ? target : null;
    }

    IEnumerable<Wait> Change(CoroutineArguments<bool> isFix)
    {
        while (unit.CheckPlayingAttackAndSkill()) yield return Wait.Frame;
        PlayAlone(isFix.Value);
        IsChanging = false;
    }

    IEnumerable<Wait> PlayVoice(CoroutineArguments<bool> isLoop)
    {
        int slot = Slot ?? 0;
        do
        {
            float length = unit.soundHandler.Skill(unit.herodata, slot);
            if (length <= 0 || !isLoop.Value) yield break;
            yield return Wait.Seconds(length);
        }
        while (IsOn);
    }
}
