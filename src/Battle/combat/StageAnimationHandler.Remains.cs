/*
 * Removes a unit or an object from the field, with an effect, a fade or a fall. Units go through
 * setDeathEffect or, by command, through FadeOut, which burns the figure away before removing it.
 * Objects go through playObjectDeath, which either plays their death clip or bursts them and lets
 * Drop hand out what they held. Spawn serves these paths by placing a pooled effect where the unit
 * stands, so it has to run before the unit is destroyed.
 */
namespace Fablemarch.Game;

// What is left of a unit, and how it goes.
public partial class StageAnimationHandler
{
    const float BurnTime = 1;

    readonly IEnumerable<Wait> fadingOut;

    public void setDeathEffect()
    {
        var effect = Spawn("death_mob", null);
        if (effect != null)
        {
            // Without a matching node on the body, the effect stays where Spawn put it.
            if (Object.Get<ActorNode>() is { } nodes && effect.Get<FxEffect>() is { } about && nodes.GetTransformFromNode(about._node) is { } node) effect.Transform.Position = node.Position;
            effect.Transform.LocalScale = IsSuperMonster() ? new Vector3(Transform.LocalScale.X) : Vector3.One;
            EffectLayerManager.getInstance().setLayer(effect, EffectLayerManager.LAYER.death_effect);
        }
        destroySceneObject();
    }

    public void commandFadeoutMob(Parameters parameters)
    {
        if (Object.ActiveInScene) Start(fadingOut.GetEnumerator());
    }

    /// <summary>Falls over, or bursts when it holds something.</summary>
    /// <param name="attackerId">A command id, or null when nobody struck.</param>
    public void playObjectDeath(string? attackerId)
    {
        // Falling needs a death clip and both drop buffs at 0 or below; otherwise the object
        // bursts, even if it has a clip.
        if (aniDeath is { } death && script is { drop_buff: <= 0, solo_drop_buff: <= 0 })
        {
            var obstacles = new List<Obstacle>();
            Object.CollectBelow(obstacles);
            // Obstacles and collider go off at once, because the object stays in the scene until
            // its clip has ended and would block the way.
            foreach (var obstacle in obstacles) obstacle.Enabled = false;
            SetCollider(false);
            death.Wrap = Wrap.Hold;
            PlayAnimation(death, GiveWay.All);
            Object.DestroyAfter(death.Length);
            return;
        }
        if (Battle.Controller is { Destroyed: false } controller && controller.IsObjectDeathDamageAndBuffOK()) Drop(controller, attackerId);
        Spawn(script.drop_buff == StageUnitScript.SUPPLY_BOX_DROP_BUFF_ID ? "supplies_ef00_00" : "oakTong_ef00_00", null);
        Object.Loop.Scenes.Current.GetBelow<StageSoundManager>()?.StartBoxSound();
        Object.Destroy();
    }

    public void AddDropBuff(int buffId, List<SceneObject> targets)
    {
        if (BuffScript.GET(buffId) is not { } buff) return;
        // A division of 3 asks for item_buff03; if there is no such resource, item_buff00 is shown
        // instead.
        string own = $"item_buff0{(int)buff.Division}";
        Spawn(Resources.Load<SceneObject>(own) != null ? own : "item_buff00", null);
        foreach (var target in targets)
            if (target != null) target.Get<StageBuffHandler>()?.addActiveBuff(buffId, null, false, true, false);
    }

    /// <summary>Shows an effect where the unit stands.</summary>
    /// <param name="seconds">How long, or null for as long as the effect itself says.</param>
    internal SceneObject? Spawn(string name, float? seconds)
    {
        var effect = ObjectPool.Instance.doInstantiate(Resources.Load<SceneObject>(name));
        if (effect == null) return null;
        // The effect needs the same parent as the unit, since the local position copied next means
        // the same spot only under that parent.
        effect.SetParent(Object.Parent, keepPlace: false);
        (effect.Transform.LocalPosition, effect.Transform.LocalScale) = (Transform.LocalPosition, Vector3.One);
        // The length given by the caller wins, then the effect's own, then 0.
        ObjectPool.Instance.doDestroy(effect, seconds ?? effect.Get<FxEffect>()?._totalTime ?? 0);
        return effect;
    }

    void Drop(StagePlayController controller, string? attackerId)
    {
        // The order decides: the supply box id is caught before it could count as a buff, and a
        // solo buff is given only when there is no drop buff for the whole team.
        if (script.drop_buff == StageUnitScript.SUPPLY_BOX_DROP_BUFF_ID)
        {
            controller.OpenSupplyBox(Object);
        }
        else if (script.drop_buff > 0)
        {
            using var heroes = Loop.Borrow<SceneObject>();
            Battle.Units.GetBlueTeam(false, heroes);
            heroes.RemoveAll(static hero => !hero.ActiveInScene);
            AddDropBuff(script.drop_buff, heroes);
        }
        else if (script.solo_drop_buff > 0 && Dying.Killer(attackerId ?? "") is { } killer)
        {
            AddDropBuff(script.solo_drop_buff, [killer]);
        }
    }

    IEnumerable<Wait> FadeOut()
    {
        Object.Get<ShadowScript>()?.TurnOffShadow();
        // When this fails, nothing is waited for and the unit goes at once.
        if (script.bomb != Unit.BOMB.AVAILABLE && actorFxEvent != null)
        {
            var palette = Interface.Of(Loop).Palette;
            var glow = palette.Find(script.race.Name()) ?? palette["violet"];
            for (float burnt = 0; burnt < BurnTime; burnt += Clock.Delta)
            {
                // The material is replaced by a changed copy each frame, with Burn rising from 0
                // towards 1: after 0.25 seconds it is 0.25.
                foreach (var figure in actorFxEvent.charRenderer) figure.Material = figure.Material with { Burn = burnt / BurnTime, Glow = glow };
                yield return Wait.Frame;
            }
        }
        Battle.Units.RemoveDieUnit(Object);
        Object.Destroy();
    }
}
