namespace Fablemarch.Lobby;

/// <summary>Shows a visual effect within a live portrait, at the position of its figure.</summary>
public sealed class PortraitEffect : Widget
{
    /// <summary>Name of the effect's template.</summary>
    public string Effect { get; set; } = "";

    /// <summary>Seconds from the appearance of the figure until the effect starts.</summary>
    public float Later { get; set; }

    public static SceneObject Show(Figure figure, string name)
    {
        var effect = Resources.Load<SceneObject>(name)!.Copy(figure.Object.Parent);
        effect.Transform.Position = figure.Transform.Position;
        effect.SetLayerBelow(figure.Object.Layer);
        effect.Active = true;
        return effect;
    }

    protected override void OnShow() => Start(Come());

    IEnumerator<Wait> Come()
    {
        var portrait = Object.Get<Portrait>();
        yield return Wait.Until(() => portrait.OrNull()?.Model != null);
        if (Later > 0) yield return Wait.Seconds(Later);
        Show(portrait!.Model!, Effect);
    }
}
