namespace Fablemarch.Lobby;

/// <summary>Row for one chain attack: its heroes in their order, and what each of them does.</summary>
public sealed class ChainAttackSet : Screen
{
    Action apply = () => { };
    bool isUsed;

    /// <summary>Shown if this chain attack is not in use.</summary>
    public required SceneObject Other { get; set; }

    /// <summary>Shown if this chain attack is in use.</summary>
    public required SceneObject Used { get; set; }

    public void SetData(HeroData?[] attackers, bool isUsed, Action apply)
    {
        (this.isUsed, this.apply) = (isUsed, apply);
        (Used.Active, Other.Active) = (isUsed, !isUsed);
        var booth = isUsed ? Used : Other;
        for (int i = 0; i < attackers.Length; i++)
        {
            booth.Part<Portrait>($"Heroes/{i}").Figure = attackers[i]?.GetFace() ?? "";
            ShowSkill(booth.Part($"Deeds/{i}"), attackers[i]);
        }
    }

    public void OnClick()
    {
        if (!isUsed) apply();
    }

    static void ShowSkill(SceneObject place, HeroData? hero)
    {
        var deed = place.Part("Deed");
        (deed.Active, place.Part("Free").Active) = (hero != null, hero == null);
        if (hero == null) return;
        deed.Part<Label>("Strike/Damage").Text =
            string.Create(Lang.Notation, $"{hero.GetChainSkill().Damage}{Lang.PERCENT}");
        deed.Part<Label>("Desc").Text = GetSkillDesc(hero);
    }

    /// <summary>
    /// The buff that the hero's part of the chain attack gives besides its damage: to whom, what and for how long.
    /// </summary>
    static string GetSkillDesc(HeroData hero)
    {
        var skill = hero.GetChainSkill();
        var (buff, target) = skill.Buff1 != null ? (skill.Buff1, (int)skill.Target) : (skill.MyBuff, 1);
        return buff == null
            ? ""
            : Lang.MSG($"CHAIN_ATTACK_TARGET_{target}") + Lang.GET_COMMA_WITH_SPACE() + buff.BuffToString();
    }
}
