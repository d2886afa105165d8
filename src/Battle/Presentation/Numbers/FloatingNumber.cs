namespace Fablemarch.Battle;

/// <summary>Base class for numbers that follow a unit for a while and then return to the pool.</summary>
public abstract class FloatingNumber : Component
{
    const float ShownSeconds = 2; // Seconds after which the number returns to the pool.

    /// <summary>Size of a digit at normal scale.</summary>
    static Vector2 Digit => new(19, 27);

    SceneObject? target;
    double startTime;
    bool isShow;

    /// <summary>Returns the scale for a number. Small numbers are shown smaller.</summary>
    protected static float SizeOf(int number) => number < 50 ? 0.7f : 1;

    /// <summary>Returns the size of a number on the screen.</summary>
    /// <param name="digits">Number of digits, including the sign.</param>
    /// <param name="scale">Scale of the digits.</param>
    protected static Vector2 Measure(int digits, float scale) => Digit * new Vector2(digits + 0.5f, 1) * scale;

    /// <summary>Shows the number at a unit and plays an animation of its template object.</summary>
    /// <param name="size">Size of the area that must stay free for it.</param>
    protected void Begin(SceneObject unit, Vector2 size, float speed = 1, string animation = "on")
    {
        target = unit;
        startTime = Clock.Now;
        isShow = true;
        Transform.LocalScale = Vector3.One;
        Object.Get<Rect>()!.Size = size;
        Object.Active = true;
        var animator = Object.Get<TweenPlayer>()!;
        animator.Speed = speed;
        animator.Play(animation);
    }

    /// <summary>Replaces the commas between the digits by the sign that the player's language uses.</summary>
    protected override void OnCreate()
    {
        var labels = new List<Label>();
        Object.CollectBelow(labels, hiddenToo: true);
        foreach (var label in labels)
            if (label.Object.Name == "Comma") label.Text = Lang.Notation.GroupSeparator;
    }

    protected override void OnLate()
    {
        if (!isShow || target != null && Clock.Now - startTime <= ShownSeconds) return;
        isShow = false;
        ObjectPool.Instance.doDestroy(Object);
    }
}
