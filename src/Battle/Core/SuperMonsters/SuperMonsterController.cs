namespace Fablemarch.Battle;

/// <summary>
/// Connects the core of a super monster (giant boss made of parts) with its parts, and knows which part performs which
/// skill.
/// </summary>
public sealed class SuperMonsterController : Component
{
    readonly Dictionary<int, SceneObject> skillParts = [];
    StageAnimationHandler? anihandler;
    SummonScript? summonScript;
    bool isPlaySpecialSkill;

    public SceneObject corePart { get; set; } = null!;
    public List<SceneObject> subParts { get; set; } = [];

    /// <summary>Angle in degrees between the monster's viewing direction and the skill of each part.</summary>
    public List<float> subPartsRotationYs { get; set; } = [];

    /// <summary>Index of the part that can only be hit during the special skill. -1 if there is none.</summary>
    public int specialPartIndex { get; set; } = -1;

    /// <summary>
    /// Numbers, from 1, of the parts that stay on the figure when they are destroyed and only lose their colour. The
    /// monster couldn't stand or see without them.
    /// </summary>
    public List<int> keptParts { get; set; } = [];

    /// <summary>Destructible objects around the monster.</summary>
    public List<SceneObject> destructionObjs { get; } = [];

    /// <summary>Parts of the monster, without the empty entries of its table row.</summary>
    public IReadOnlyList<SummonPartInfo> Parts { get; private set; } = [];

    StageAnimationHandler Acts => anihandler = anihandler.OrNull() ?? Object.Get<StageAnimationHandler>()!;

    /// <summary>Loads the monster's table row and its list of parts.</summary>
    public void Describe(int summonId)
    {
        summonScript = SummonScript.GET(summonId);
        Parts = summonScript?.partsInfos.Where(part => part.partId != 0).ToArray() ?? [];
    }

    public void Init(int summonId)
    {
        Describe(summonId);
        corePart = Object;
        Object.Get<StageBuffHandler>()!.Effects.IsOn = false;
        foreach (var part in subParts)
        {
            if (part.Get<Collider>() is { } body) body.Enabled = true;
            if (part.Get<Agent>() is { } agent) agent.Enabled = false;
            part.Get<StageAIHandler>()!.isSuperMonsterPart = true;
            part.Get<StageBuffHandler>()!.Effects.IsOn = false;
        }
        skillParts.Clear();
        for (int i = 0; i < Math.Min(Parts.Count, subParts.Count); i++)
            if (Parts[i].skillIndex > 0) skillParts[Parts[i].skillIndex] = subParts[i];
        if (Special is { Destroyed: false } special && special.Get<Collider>() is { } hidden) hidden.Enabled = false;
        destructionObjs.Clear();
        if (Loop.Scenes.Current.FindBelow("DestructionObjects") is not { } ruins) return;
        foreach (var thing in ruins.Children) destructionObjs.Add(thing);
    }

    public void StartPartsAI()
    {
        foreach (var part in subParts) part.Get<StageAIHandler>()?.startAI();
        SetHP(); // Units get full health when their AI starts. Here the remaining health is restored.
    }

    /// <summary>
    /// Restores the health that the core and the parts had left after the previous battle against this monster: all of
    /// it if there was none.
    /// </summary>
    public void SetHP()
    {
        if (GameMaster.Instance.SelectedBattle.SummonTarget is not { } target) return;
        Restore(Object, 0);
        for (int i = 0; i < subParts.Count; i++) Restore(subParts[i], i + 1);

        void Restore(SceneObject part, int index)
        {
            var status = part.Get<StageUnitStatus>()!;
            status.SetHP(target.Health.Count > 0 ? target.Health.ElementAtOrDefault(index) : status.GetBaseHP());
        }
    }

    public void SetDeathParts()
    {
        for (int i = 0; i < subParts.Count; i++)
            if (GameMaster.Instance.SelectedBattle.SummonTarget?.HasLost(i) == true)
                subParts[i].Get<PartsAnimationHandler>()!.SetDeathDirection();
    }

    public SceneObject GetSkillPart(int skillIndex) => skillParts.GetValueOrDefault(skillIndex).OrNull() ?? Object;

    public bool IsSKiilPartOK(int skillIndex) => !GetSkillPart(skillIndex).Get<StageUnitStatus>()!.isDie();

    public float GetSkillPartRotationY(int skillIndex)
    {
        for (int i = 0; i < Parts.Count; i++)
            if (Parts[i].skillIndex == skillIndex) return i < subPartsRotationYs.Count ? subPartsRotationYs[i] : 0;
        return 0;
    }

    public SummonScript.PATTERN GetCurrentPattern(int index) =>
        summonScript!.patterns[index % summonScript.patterns.Length];

    public SummonScript.BATTLE_TYPE GetBattleType() => summonScript?.kind ?? SummonScript.BATTLE_TYPE.COMMON_TYPE;

    public SceneObject? GetSpecialPart() =>
        Special is { Destroyed: false } part && !part.Get<StageUnitStatus>()!.isDie() ? part : null;

    public bool IsPlaySpecialSkill() =>
        isPlaySpecialSkill && Acts.herodata.GetAdditionalSkillIndexWithDef() == SkillSlot.FirstChoice;

    /// <summary>
    /// Makes the special part a possible target when its skill starts, and no longer one when the skill ends.
    /// </summary>
    public void SetSpecialPartCollider(bool isStart)
    {
        isPlaySpecialSkill = isStart;
        if (GetSpecialPart() is not { } part) return;
        if (part.Get<Collider>() is { } body) body.Enabled = isStart;
        Retargeting();
    }

    public void Retargeting()
    {
        var enemies = new List<SceneObject>();
        BattleContext.Targets.getEnemyTeam(Object, enemies);
        foreach (var enemy in enemies)
            if (enemy != null) enemy.Get<StageAIHandler>()?.retargeting();
    }

    public void AddActiveBuffAtAllParts(SceneObject source, SceneObject? attacker, BuffScript buff, bool isLoop)
    {
        foreach (var part in Others(source))
            part.Get<StageBuffHandler>()?.Actives.Send(buff.ID, attacker, isLoop, isForAllParts: false);
    }

    public void AddPassiveBuffAtAllParts(SceneObject source, BuffManager.Buff buff, bool isFirstStart)
    {
        foreach (var part in Others(source))
            part.Get<StageBuffHandler>()?.Passives.Send(buff, false, isFirstStart, false);
    }

    [FixedName] public void InitPartsRotationY(List<float> angles) => subPartsRotationYs = angles;

    [FixedName] public void SetSpecialPart(List<bool> special)
    {
        specialPartIndex = special.LastIndexOf(true);
        for (int i = 0; i < special.Count; i++)
            if (special[i] && subParts[i].Get<Collider>() is { } body) body.Enabled = false;
    }

    SceneObject? Special =>
        specialPartIndex >= 0 && specialPartIndex < subParts.Count ? subParts[specialPartIndex].OrNull() : null;

    /// <summary>Returns a copied list of the core and all parts, without the given one.</summary>
    SceneObject[] Others(SceneObject source) =>
        [.. subParts.Prepend(Object).Where(part => part != null && part != source)];
}
