namespace Fablemarch.Battle;

/// <summary>
/// Shows a small wooden sign beside an enemy who stands outside of the fight, to explain why the heroes don't
/// attack it.
/// </summary>
public sealed class ApartSign : Component
{
    SceneObject? sign;

    protected override void OnFirstFrame()
    {
        const float Aside = 1.3f, InFront = 0.7f; // Metres from the enemy.
        // PERF: without a window, the sign isn't drawn.
        if (!Loop.View.HasWindow) return;
        sign = new SceneObject("Apart", Object.Parent) { Layer = Object.Layer };
        var figure = sign.Add<Figure>();
        figure.Model = Loop.Assets.Load<Model>("sign_apart");
        sign.Transform.Position = Transform.Position + new Vector3(Aside, 0, -InFront);
        sign.Transform.Rotation = Angles.Yaw(180); // Faces the player.
    }

    protected override void OnLate()
    {
        if (sign == null) return;
        var mind = Object.Get<StageAIHandler>()!;
        sign.Active = mind.isStart() && !mind.status.isDie() && BattleContext.Controller is { isOver: false };
    }

    protected override void OnHide()
    {
        if (sign != null) sign.Active = false;
    }

    protected override void OnDestroy()
    {
        if (sign != null) sign.Destroy();
    }
}
