using System.Runtime.InteropServices;

namespace Fablemarch.Tools;

/// <summary>
/// Counts how often the blows and skills of a battle reach a target: with damage, or with the effects that they give.
/// </summary>
sealed class HitRateObserver
{
    readonly Dictionary<(int Unit, int Slot), (int Used, int Reached)> skills = [];

    public IEnumerable<BattleResult.Skill> Skills =>
        skills.Select(pair =>
            new BattleResult.Skill(pair.Key.Unit, pair.Key.Slot, pair.Value.Used, pair.Value.Reached));

    public void OnCommand(SceneObject unit, Command.Type type, CommandParameters said)
    {
        if (type <= Command.Type.commandPlaySkill4) unit.GetOrAdd<AttackRecorder>().Begin(type, skills);
        else if (type == Command.Type.commandDoDamageEvent
            && DamageCommand.Read(said) is { IsPlain: false, IsChain: false } command)
        {
            CommandManager.Instance.getTarget(command.Attacker)?.Get<AttackRecorder>()?.CountReached();
        }
    }

    /// <summary>Counts the attacks of one unit. Added to the unit when it first strikes.</summary>
    sealed class AttackRecorder : Component
    {
        readonly List<SceneObject> blessed = [];
        StageAnimationHandler acts = null!;
        Use now = new(), before = new();

        public void Begin(Command.Type type, Dictionary<(int, int), (int, int)> skills)
        {
            acts = Object.Get<StageAnimationHandler>()!;
            int slot = type == Command.Type.commandPlaySkill4
                ? acts.herodata.GetAdditionalSkillIndexWithDef()
                : (int)type;
            (before, now) = (now, before);
            now.Begin(skills, (acts.script.id, slot), acts.script.GetSkill(slot));
        }

        /// <summary>
        /// Records that an attack has reached a target. This can still be the previous attack, if its shot was flying.
        /// </summary>
        public void CountReached() => (before.IsFlying && !HasStruck() ? before : now).CountReached();

        protected override void OnClipEvent(ClipEvent moment)
        {
            if (!now.HasBegun || !IsStroke(moment)) return;
            now.Count(isFlying: IsShot(moment));
            if (now.Row.Damage > 0) return;
            blessed.Clear();
            acts.aihandler.getSkillTarget(now.Row, blessed, isIncludeHide: true);
            if (blessed.Count > 0) now.CountReached();
        }

        static bool IsStroke(ClipEvent moment) => moment.Name is "Buff" or "DamageEvent" || IsShot(moment);

        static bool IsShot(ClipEvent moment) => moment.Name.StartsWith("Throw", StringComparison.Ordinal);

        /// <summary>
        /// Whether the current blow has been struck. The units that it hits are reported before the clip's event.
        /// </summary>
        bool HasStruck()
        {
            if (now.IsCounted || acts.GetCurrentSkillAnimation() is not { } clip) return now.IsCounted;
            foreach (var moment in clip.Clip.Events)
                if (IsStroke(moment)) return moment.Time <= clip.Time;
            return false;
        }
    }

    /// <summary>One use of a skill. It counts only once the unit has struck: it may be interrupted before.</summary>
    sealed class Use
    {
        Dictionary<(int, int), (int Used, int Reached)>? skills;
        (int, int) skill;
        bool hasMet;

        public bool HasBegun => skills != null;

        public HeroSkill Row { get; private set; } = null!;

        public bool IsCounted { get; private set; }

        /// <summary>Whether the attack is a shot that is still flying.</summary>
        public bool IsFlying { get; private set; }

        ref (int Used, int Reached) Sum => ref CollectionsMarshal.GetValueRefOrAddDefault(skills!, skill, out _);

        public void Begin(Dictionary<(int, int), (int, int)> skills, (int, int) skill, HeroSkill row)
        {
            this.skills = skills;
            this.skill = skill;
            Row = row;
            hasMet = false;
            IsCounted = false;
            IsFlying = false;
        }

        public void Count(bool isFlying)
        {
            if (!IsCounted) Sum.Used++;
            (IsCounted, IsFlying) = (true, isFlying && !hasMet);
        }

        public void CountReached()
        {
            if (hasMet || !HasBegun) return;
            hasMet = true;
            Count(isFlying: false);
            Sum.Reached++;
        }
    }
}
