namespace Fablemarch.Battle;

/// <summary>
/// Effect that drops arrows at random positions around its object, a few at a time. It returns to the object pool
/// together with them.
/// </summary>
public sealed class RandomCreaeter : Component
{
    readonly List<SceneObject> created = [];

    /// <summary>Number of times at which new arrows are created.</summary>
    public int createCount { get; set; }

    /// <summary>
    /// Upper limit, itself excluded, for the number of arrows created at one time. At least one is created.
    /// </summary>
    public int maxOnceCount { get; set; }

    public SceneObject? arrow { get; set; }

    /// <summary>Seconds within which all arrows are created.</summary>
    public float createTime { get; set; }

    public float totalTime { get; set; }

    /// <summary>Size of the area in which the arrows fall.</summary>
    public Vector3 size { get; set; }

    /// <summary>Lower limits for the random angles of an arrow, in degrees.</summary>
    public Vector3 leastTurn { get; set; }

    public Vector3 mostTurn { get; set; }

    protected override void OnShow()
    {
        Start(End());
        Start(Create());
    }

    IEnumerator<Wait> End()
    {
        yield return Wait.Seconds(totalTime);
        foreach (var item in created) ObjectPool.Instance.doDestroyImmediate(item);
        created.Clear();
        ObjectPool.Instance.doDestroyImmediate(Object);
    }

    IEnumerator<Wait> Create()
    {
        var dice = Loop.VisualDice;
        for (int i = 0; i < createCount; i++)
        {
            yield return Wait.Seconds(createTime / createCount * dice.Between(0.5f, 1));
            for (int left = maxOnceCount > 1 ? 1 + dice.Below(maxOnceCount - 1) : 1; left > 0; left--)
            {
                if (ObjectPool.Instance.doInstantiate(arrow) is not { } item) yield break;
                created.Add(item);
                item.SetParent(Object);
                item.SetLayerBelow(Object.Layer);
                var scatter = new Vector3(dice.Between(-0.3f, 0.3f), dice.Between(-0.7f, 0.3f),
                    dice.Between(-0.3f, 0.3f));
                item.Transform.Position = Transform.Position + size * scatter - Vector3.UnitY;
                item.Transform.LocalEuler = new(dice.Between(leastTurn.X, mostTurn.X),
                    dice.Between(leastTurn.Y, mostTurn.Y), dice.Between(leastTurn.Z, mostTurn.Z));
            }
        }
    }
}
