/*
 * Checks on which layer an effect is put, how layers and health bars are hidden, and how an effect
 * fades. The manager of the layers is asked to change something, and the result is read elsewhere:
 * from the layer of the object, from what the main camera sees, or from the opacity of a group.
 * The fading test needs no layers; it lets time pass and compares the opacity with its schedule.
 */
using static Fablemarch.Battle.EffectLayerManager;

namespace Fablemarch.Game.Tests;

public sealed class LayerTests : BattleBed
{
    static EffectLayerManager Layers => getInstance();

    /// <summary>
    /// The state matters only if the default layer is asked for: in SKILL1 this becomes
    /// attack_skill_effect, while buff_debuff_effect stays as it is.
    /// </summary>
    [TestCase(ActorState.IDLE, LAYER.default_effect, LAYER.default_effect)]
    [TestCase(ActorState.SKILL1, LAYER.default_effect, LAYER.attack_skill_effect)]
    [TestCase(ActorState.SKILL_CHAIN, LAYER.default_effect, LAYER.chain_attack)]
    [TestCase(ActorState.SKILL1, LAYER.buff_debuff_effect, LAYER.buff_debuff_effect)]
    public void Layer_of_an_effect_depends_on_the_state_of_its_owner(ActorState state, LAYER asked, LAYER expected)
    {
        var (unit, foe) = (Place(3, isBlue: true, 6, 7), Place(1, isBlue: false, 7, 7));
        Seconds(0.1f);
        var at = unit.Transform.Position;
        // The first three values are the unit's own position, and the fourth is the id of the foe.
        unit.Get<StageAnimationHandler>()!.SetState(state, [at.X, at.Y, at.Z, foe.Get<CommandName>()!.id, 0]);
        var effect = new SceneObject("Effect");
        // Only the parent is passed to setLayer, so the spark shows whether children get the layer
        // too.
        var spark = new SceneObject("Spark", effect);
        Layers.setLayer(unit, effect, asked);
        Assert.That((Loop.Layers.NameOf(effect.Layer), Loop.Layers.NameOf(spark.Layer)),
            Is.EqualTo(($"{expected}", $"{expected}")));
    }

    [Test]
    public void One_layer_or_the_health_bars_of_one_side_can_be_hidden()
    {
        var eye = BattleContext.Camera.mainCameraObject!.Get<Camera>()!;
        var (blow, death) = (new SceneObject("Blow"), new SceneObject("Death"));
        Layers.setLayer(blow, LAYER.attack_skill_effect);
        Layers.setLayer(death, LAYER.death_effect);
        Layers.toggleLayer(LAYER.attack_skill_effect, false);
        Assert.That((eye.Sees(blow), eye.Sees(death)), Is.EqualTo((false, true)));
        // Must also bring back a layer that was hidden on its own.
        Layers.toggleAll(true);
        Assert.That(eye.Sees(blow), Is.True);

        Layers.toggleHPGaugeLayer(isBlue: false, isOn: false);
        Assert.That(
            (Field.getHeroHPCanvasParent(true)!.Get<Group>()!.Alpha,
                Field.getHeroHPCanvasParent(false)!.Get<Group>()!.Alpha), Is.EqualTo((1f, 0f)));
    }

    [Test]
    public void Effect_fades_step_by_step()
    {
        var effect = new SceneObject("Effect").Add<BurstEffect>();
        effect.Length = 0;
        var fader = effect.Object.Add<EffactAlphFader>();
        // Seconds that each step takes; the array below holds the opacity at its end. The effect
        // is at 0 at once, rises to 1 within a second, stays there until 1.5 s, and is back at 0
        // after 2.5 s.
        fader.timeArray = [0, 1, 0.5f, 1];
        fader.tintColorArray = [0, 1, 1, 0];
        fader.startAlpha = 0.3f;
        // The start value must be applied before the fading is started.
        Seconds(FrameTime);
        Assert.That(effect.Opacity, Is.EqualTo(0.3f));
        var fading = fader.Start(fader.FadeTintColor());
        var seen = new List<float>();
        for (int i = 0; i < 3; i++)
        {
            // Looks at 0.5, 1.3 and 2.1 s. The last moment is 0.6 s into the final step, hence 1 -
            // 0.6 = 0.4. The tolerance allows for a delay of some frames.
            Seconds(i == 0 ? 0.5f : 0.8f);
            seen.Add(effect.Opacity);
        }
        Assert.That(seen, Is.EqualTo(new[] { 0.5f, 1, 0.4f }).Within(0.12f));
        Seconds(1);
        Assert.That((fading.Ended, effect.Opacity), Is.EqualTo((true, 0f)));
    }
}
