namespace Fablemarch.Lobby;

/// <summary>Counts how often the blows and skills of a battle reach somebody: with a wound, or with a buff for whom they are meant.</summary>
sealed class ReachWatch
{
    readonly Dictionary<(int Unit, int Slot), BattleResult.Skill> skills = [];

    public IReadOnlyCollection<BattleResult.Skill> Skills => skills.Values;

    public void Hear(SceneObject unit, Command.Type type, Parameters said)
    {
        switch (type)
        {
            case >= Command.Type.commandPlaySkill0 and <= Command.Type.commandPlaySkill4:
                unit.GetOrAdd<Striker>().Begin(type, skills);
                break;
            case Command.Type.commandDoDamageEvent when Blow.Read(said) is { IsPlain: false, IsChain: false } blow:
                StrikerOf(blow.Attacker)?.Meet(unit);
                break;
            case Command.Type.commandAddActiveBuff:
                StrikerOf(BuffGift.Read(said).Giver)?.Meet(unit);
                break;
        }
    }

    static Striker? StrikerOf(string id) => CommandManager.Instance.getTarget(id)?.Get<Striker>();

    /// <summary>On each fighter who has struck.</summary>
    sealed class Striker : Component
    {
        Use? now, before;

        public void Begin(Command.Type type, Dictionary<(int, int), BattleResult.Skill> skills)
        {
            var status = Object.Get<StageUnitStatus>()!;
            int unit = status.getUnit().id;
            int slot = type == Command.Type.commandPlaySkill4 ? status.GetHeroData().GetAdditionalSkillIndexWithDef() : (int)type;
            if (!skills.TryGetValue((unit, slot), out var skill)) skills[(unit, slot)] = skill = new(unit, slot);
            (before, now) = (now, new(skill, status.getUnit().GetSkill(slot).Target));
        }

        /// <summary>A shot may still fly while he draws again.</summary>
        public void Meet(SceneObject other) => (before is { IsFlying: true } && !HasStruck() ? before : now)?.Meet(other == Object);

        protected override void OnClipEvent(ClipEvent moment)
        {
            if (IsStroke(moment)) now?.Count(isFlying: IsShot(moment));
        }

        static bool IsStroke(ClipEvent moment) => moment.Name is "Buff" or "DamageEvent" || IsShot(moment);

        static bool IsShot(ClipEvent moment) => moment.Name.StartsWith("Throw", StringComparison.Ordinal);

        /// <summary>Those whom a stroke meets are told of before the stroke itself.</summary>
        bool HasStruck() => now is { IsCounted: true }
            || (Object.Get<StageAnimationHandler>()!.GetCurrentSkillAnimation() is { } clip && clip.Clip.Events.FirstOrDefault(IsStroke)?.Time <= clip.Time);
    }

    /// <summary>Whoever is stopped before he strikes has used nothing.</summary>
    sealed class Use(BattleResult.Skill skill, HeroSkill.TARGET target)
    {
        bool hasMet;

        public bool IsCounted { get; private set; }

        /// <summary>On its way to somebody.</summary>
        public bool IsFlying { get; private set; }

        public void Count(bool isFlying)
        {
            if (!IsCounted) skill.Used++;
            (IsCounted, IsFlying) = (true, isFlying && !hasMet);
        }

        public void Meet(bool isHimself)
        {
            if (hasMet || (isHimself && target is not (HeroSkill.TARGET.SELF or HeroSkill.TARGET.SELF_AND_TEAM or HeroSkill.TARGET.TEAM_LOW_HP))) return;
            hasMet = true;
            Count(isFlying: false);
            skill.Reached++;
        }
    }
}
