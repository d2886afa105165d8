namespace Fablemarch.Game;

/// <summary>One reward on the result. It appears, and then glows if a hero could use it.</summary>
public sealed class ResultRow : Widget
{
    Color glow;

    public ResultUIManager.Reward Reward { get; set; }

    public Label Text { get; set; } = null!;

    /// <summary>Where the won thing lies.</summary>
    public SceneObject? Container { get; set; }

    public Image? Glow { get; set; }

    public ResultRow With(string text)
    {
        Text.Text = text;
        return this;
    }

    /// <param name="glow">None for what nobody needs.</param>
    public ResultRow With<T>(string template, Action<T> fill, Color glow) where T : Component
    {
        this.glow = glow;
        if (Resources.Load<SceneObject>(template) is not { } thing) return this;
        while (Container!.Children.Count > 0) Container.Children[0].DestroyNow();
        var copy = thing.Copy(Container);
        copy.Active = true;
        fill(copy.Get<T>()!);
        return this;
    }

    public void Praise()
    {
        if (Glow == null || glow == Color.None) return;
        (Glow.Color, Glow.Object.Active) = (glow, true);
    }
}
