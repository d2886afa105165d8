namespace Fablemarch.Battle;

/// <summary>Icon above an interaction object that shows which buff the object gives.</summary>
public sealed class PickupSign : Component
{
    /// <summary>
    /// Distance from the top of the object to the middle of the icon. Leaves room for the object's health bar.
    /// </summary>
    const float IconHeight = 44;

    InteractionHandler thing = null!;
    SceneObject? icon;

    public void Show(InteractionHandler thing)
    {
        this.thing = thing;
        if (icon == null)
            icon = Resources.Load<SceneObject>("PickupSign")!.Copy(
                BattleContext.Field.getHeroHPCanvasParent(isBlue: false));
        icon.ResetTransform();
        icon.Get<Image>()!.Sprite =
            Resources.Load<Sprite>(Loop.StringCache.Get($"icons/defence/d_buff_{thing.Effect}"));
    }

    protected override void OnLate()
    {
        if (icon == null) return;
        icon.Active = BattleContext.Controller is { isOver: false } && !thing.IsDie()
            && InteractionManager.IsHere(thing);
        if (!icon.Active) return;
        icon.Transform.Position = new(BattleContext.Camera.OverHead(Object) + new Vector2(0, IconHeight), 0);
        float opacity = Object.Get<Pickup>()!.SignOpacity;
        var group = icon.Get<Group>()!;
        if (group.Alpha == opacity) return;
        group.Alpha = opacity;
        thing.SetAuraOpacity(opacity);
    }

    protected override void OnHide()
    {
        if (icon != null) icon.Active = false;
    }

    protected override void OnDestroy()
    {
        if (icon != null) icon.Destroy();
    }
}
