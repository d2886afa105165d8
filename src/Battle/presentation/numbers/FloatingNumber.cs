namespace Fablemarch.Battle;

/// <summary>A number that follows a unit over the screen for a while and then goes back to the pool.</summary>
public abstract class FloatingNumber : Component
{
    const float Life = 2;

    /// <summary>Of a digit at its usual size.</summary>
    static Vector2 Digit => new(19, 27);

    SceneObject? target;
    double startTime;
    bool isShow;

    /// <summary>Small wounds and small comforts are written small.</summary>
    protected static float SizeOf(int number) => number < 50 ? 0.7f : 1;

    /// <summary>Shows it for that unit from now on; its template's movement plays.</summary>
    /// <param name="digits">With its sign.</param>
    /// <param name="size">Of its digits.</param>
    protected void Begin(SceneObject unit, int digits, float size, float speed)
    {
        (target, startTime, isShow) = (unit, Clock.Now, true);
        Transform.LocalScale = Vector3.One;
        Object.Get<Rect>()!.Size = Digit * new Vector2(digits + 0.5f, 1) * size;
        Object.Active = true;
        var animator = Object.Get<TweenPlayer>()!;
        animator.Speed = speed;
        animator.Play("On");
    }

    protected override void OnLate()
    {
        if (!isShow || target != null && Clock.Now - startTime <= Life) return;
        isShow = false;
        ObjectPool.Instance.doDestroy(Object);
    }
}
