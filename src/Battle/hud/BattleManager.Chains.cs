/*
 * Fills and shows the panel with the damage of up to three attackers in a chain. Both ways of
 * showing it first drop the absent attackers through Present, so the faces stand without gaps.
 */
namespace Fablemarch.Game;

// What a chain attack has done, hero by hero.
public sealed partial class BattleManager
{
    [Named] public void ShowChainAttackResultUI(SceneObject? actor1, SceneObject? actor2, SceneObject? actor3, int damage1, int damage2, int damage3)
    {
        var present = Present((actor1, damage1), (actor2, damage2), (actor3, damage3));
        // With actor2 missing, actor3 takes place 1 and keeps its own damage.
        for (int i = 0; i < present.Count; i++) chainAttackResultUI.SetFace(i, present[i].Hero, present[i].Damage);
        chainAttackResultUI.SetCount(present.Count);
        chainAttackResultUI.Object.Active = true;
    }

    public void ShowChainAttackResultUISkip(SceneObject? actor1, SceneObject? actor2, SceneObject? actor3, int damage1, int damage2, int damage3)
    {
        var present = Present((actor1, damage1), (actor2, damage2), (actor3, damage3));
        // Here the count is set and the panel switched on before the faces are handed over through
        // SetFaceDelay; ShowChainAttackResultUI fills the faces first.
        chainAttackResultUI.SetCount(present.Count);
        chainAttackResultUI.Object.Active = true;
        for (int i = 0; i < present.Count; i++) chainAttackResultUI.SetFaceDelay(i, present[i].Hero, present[i].Damage);
    }

    [Named] public void SetDefaultSpeedAnimation() => chainAttackResultUI.SetDefaultSpeedAnimation();

    public void HideChainAttackResultUI() => chainAttackResultUI.Object.Active = false;

    [Named] public void SetChainAttackResultUILayer(string layer) => chainAttackResultUI.Object.Parent!.SetLayerBelow(Loop.Layers.Add(layer));

    /// <summary>
    /// Keeps the order of the attackers and leaves out null ones. Whoever is present must carry a
    /// StageUnitStatus; an empty result gives a count of 0.
    /// </summary>
    static List<(HeroData Hero, int Damage)> Present(params ReadOnlySpan<(SceneObject? Unit, int Damage)> attackers)
    {
        var present = new List<(HeroData, int)>();
        foreach (var (unit, damage) in attackers)
            if (unit != null) present.Add((unit.Get<StageUnitStatus>()!.herodata, damage));
        return present;
    }
}
