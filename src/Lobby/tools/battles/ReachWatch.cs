namespace Fablemarch.Lobby;

/// <summary>Counts how often the blows and skills of a battle reach somebody: with a wound, or with what they give to those for whom they are meant.</summary>
sealed class ReachWatch
{
    readonly Dictionary<(int Unit, int Slot), BattleResult.Skill> skills = [];

    public IReadOnlyCollection<BattleResult.Skill> Skills => skills.Values;

    public void Hear(SceneObject unit, Command.Type type, Parameters said)
    {
        if (type <= Command.Type.commandPlaySkill4) unit.GetOrAdd<Striker>().Begin(type, skills);
        else if (type == Command.Type.commandDoDamageEvent && Blow.Read(said) is { IsPlain: false, IsChain: false } blow)
            CommandManager.Instance.getTarget(blow.Attacker)?.Get<Striker>()?.Meet();
    }

    /// <summary>On each fighter who has struck.</summary>
    sealed class Striker : Component
    {
        readonly List<SceneObject> blessed = [];
        StageAnimationHandler acts = null!;
        Use? now, before;

        public void Begin(Command.Type type, Dictionary<(int, int), BattleResult.Skill> skills)
        {
            acts = Object.Get<StageAnimationHandler>()!;
            int slot = type == Command.Type.commandPlaySkill4 ? acts.herodata.GetAdditionalSkillIndexWithDef() : (int)type;
            if (!skills.TryGetValue((acts.script.id, slot), out var skill)) skills[(acts.script.id, slot)] = skill = new(acts.script.id, slot);
            (before, now) = (now, new(skill));
        }

        /// <summary>A shot may still fly while he draws again.</summary>
        public void Meet() => (before is { IsFlying: true } && !HasStruck() ? before : now)?.Meet();

        protected override void OnClipEvent(ClipEvent moment)
        {
            if (!IsStroke(moment)) return;
            now?.Count(isFlying: IsShot(moment));
            if (acts.GetCurrentSkill() is not { Damage: 0 } skill) return;
            blessed.Clear();
            acts.aihandler.getSkillTarget(skill, blessed, isIncludeHide: true);
            if (blessed.Count > 0) now?.Meet();
        }

        static bool IsStroke(ClipEvent moment) => moment.Name is "Buff" or "DamageEvent" || IsShot(moment);

        static bool IsShot(ClipEvent moment) => moment.Name.StartsWith("Throw", StringComparison.Ordinal);

        /// <summary>Those whom a stroke meets are told of before the stroke itself.</summary>
        bool HasStruck() => now is { IsCounted: true }
            || (acts.GetCurrentSkillAnimation() is { } clip && clip.Clip.Events.FirstOrDefault(IsStroke)?.Time <= clip.Time);
    }

    /// <summary>Whoever is stopped before he strikes has used nothing.</summary>
    sealed class Use(BattleResult.Skill skill)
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

        public void Meet()
        {
            if (hasMet) return;
            hasMet = true;
            Count(isFlying: false);
            skill.Reached++;
        }
    }
}
