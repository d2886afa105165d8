namespace Fablemarch.Battle;

/// <summary>Destroys objects of the stage, such as boxes, and gives the buffs that they drop to the heroes.</summary>
sealed class ObjectDestruction(StageAnimationHandler unit)
{
    /// <summary>
    /// Destroys an object: it falls over if it has a clip for this and drops nothing. Otherwise it bursts and gives its
    /// buff.
    /// </summary>
    /// <param name="attackerId">Command id of the attacker. Null without an attacker.</param>
    public void Break(string? attackerId)
    {
        var (thing, script) = (unit.Object, unit.script);
        if (unit.Clips.Death is { } death && script is { drop_buff: <= 0, solo_drop_buff: <= 0 })
        {
            var obstacles = new List<Obstacle>();
            thing.CollectBelow(obstacles);
            foreach (var obstacle in obstacles) obstacle.Enabled = false;
            unit.SetCollider(false);
            death.Wrap = Wrap.Hold;
            unit.PlayAnimation(death, StopMode.All);
            thing.DestroyAfter(death.Length);
            return;
        }
        if (BattleContext.Controller is { } controller && controller.IsObjectDeathDamageAndBuffOK())
            Drop(controller, attackerId);
        bool isSupplyBox = script.drop_buff == StageUnitScript.SUPPLY_BOX_DROP_BUFF_ID;
        unit.CorpseRemoval.Spawn(isSupplyBox ? "supplies_ef00_00" : "oakTong_ef00_00", null);
        thing.Loop.Scenes.Current.GetBelow<StageSoundManager>()?.StartBoxSound();
        thing.Destroy();
    }

    public void GiveBuff(int buffId, List<SceneObject> targets)
    {
        if (BuffScript.GET(buffId) is not { } buff) return;
        unit.CorpseRemoval.Spawn(EffectOf(buff), null);
        foreach (var target in targets)
            if (target != null) target.Get<StageBuffHandler>()?.Actives.Send(buffId, null);
    }

    /// <summary>Name of the effect shown when a box with this buff opens.</summary>
    public static string EffectOf(BuffScript buff)
    {
        string own = Loop.Current.StringCache.Get($"item_buff0{(int)buff.Division}");
        return Resources.Load<SceneObject>(own) != null ? own : "item_buff00";
    }

    void Drop(StagePlayController controller, string? attackerId)
    {
        var script = unit.script;
        if (script.drop_buff == StageUnitScript.SUPPLY_BOX_DROP_BUFF_ID)
        {
            controller.OpenSupplyBox(unit.Object);
        }
        else if (script.drop_buff > 0)
        {
            using var heroes = unit.Loop.RentList<SceneObject>();
            BattleContext.Units.GetBlueTeam(false, heroes);
            heroes.RemoveAll(static hero => !hero.ActiveInScene);
            GiveBuff(script.drop_buff, heroes);
        }
        else if (script.solo_drop_buff > 0 && DeathSteps.FindKiller(attackerId ?? "") is { } killer)
        {
            using var alone = unit.Loop.RentList<SceneObject>();
            alone.Add(killer);
            GiveBuff(script.solo_drop_buff, alone);
        }
    }
}
