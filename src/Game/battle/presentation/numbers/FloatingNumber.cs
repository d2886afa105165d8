namespace Fablemarch.Game;

/// <summary>A number that follows a unit over the screen for a while and then goes back to the pool.</summary>
public abstract class FloatingNumber : Component
{
    /// <summary>So many units of the interface stand for one of the world.</summary>
    protected const float Unit = 110;

    const float Life = 2;

    SceneObject? target;
    double startTime;
    bool isShow;

    /// <summary>Still where it began.</summary>
    protected bool IsFresh => isShow && Clock.Now - startTime < 0.4f;

    /// <summary>Follows that unit from now on; its template's movement plays.</summary>
    protected void Follow(SceneObject unit, float speed)
    {
        (target, startTime, isShow) = (unit, Clock.Now, true);
        Transform.LocalScale = Vector3.One;
        Place();
        Object.Active = true;
        var animator = Object.Get<TweenPlayer>()!;
        animator.Speed = speed;
        animator.Play("On");
    }

    /// <summary>Where it belongs now, in units of the interface.</summary>
    protected abstract Vector3 Point();

    protected override void OnLate()
    {
        if (!isShow) return;
        if (target != null && Clock.Now - startTime <= Life) Place();
        else
        {
            isShow = false;
            ObjectPool.Instance.doDestroy(Object);
        }
    }

    void Place() => Transform.Position = Point();
}
