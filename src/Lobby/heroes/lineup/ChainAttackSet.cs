/*
 * Fills one choice of chain attack from what SetData is given, and keeps only the used flag and
 * the callback for a later tap. Until SetData has run, a tap does nothing.
 */
namespace Fablemarch.Lobby;

/// <summary>One three-part ending: who begins, carries on and ends it, and what each of them does.</summary>
public sealed class ChainAttackSet : Screen
{
    Action apply = () => { };
    bool isUsed;

    public required SceneObject Heroes { get; set; }
    public required SceneObject Deeds { get; set; }
    public required SceneObject Used { get; set; }

    /// <summary>
    /// Attacker i goes to child i of both Heroes and Deeds, so each needs at least as many children
    /// as there are attackers.
    /// </summary>
    public void SetData(HeroData?[] attackers, bool isUsed, Action apply)
    {
        (this.isUsed, this.apply) = (isUsed, apply);
        Used.Active = isUsed;
        Object.Get<Image>()!.Sprite = Resources.Load<Sprite>(isUsed ? "room/booth_on" : "room/booth");
        for (int i = 0; i < attackers.Length; i++)
        {
            Heroes.Children[i].Get<Portrait>()!.Figure = attackers[i]?.GetFace() ?? "";
            Deeds.Children[i].Part<Label>("Desc").Text = attackers[i] is { } hero ? GetSkillDesc(hero) : $"<color=ink3>{Lang.MSG("ENDING_FREE")}</color>";
        }
    }

    public void OnClick()
    {
        // The flag changes only through SetData, so after applying, the mark moves only when that
        // is called again.
        if (!isUsed) apply();
    }

    static string GetSkillDesc(HeroData hero)
    {
        var skill = hero.GetChainSkill();
        // Buff1 goes before MyBuff, which is always shown with target 1; without either, the
        // target is not used.
        var (buff, target) = skill.Buff1 != null ? (skill.Buff1, (int)skill.Target) : (skill.MyBuff, 1);
        string[] parts = [buff == null ? "" : Lang.MSG($"CHAIN_ATTACK_TARGET_{target}"), buff?.BuffToString() ?? "",
            skill.Damage > 0 ? $"<color=redD>{Lang.FILLED("CHAIN_ATTACK_TOTAL_DAMAGE", skill.Damage)}</color>" : ""];
        return string.Join(Lang.GET_COMMA_WITH_SPACE(), parts.Where(part => part != ""));
    }
}
