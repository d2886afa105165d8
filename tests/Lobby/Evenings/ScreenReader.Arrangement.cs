namespace Fablemarch.Lobby.Tests;

// Tells what the interface's texts and pictures don't: where the game has moved something, and which figures it shows.
sealed partial class ScreenReader
{
    /// <summary>Distance by which an object must differ from its template.</summary>
    const float LeastMove = 0.1f;

    /// <summary>
    /// Names of objects that move all the time, whose place depends only on the length of a list, or that belong to a
    /// battle.
    /// </summary>
    static readonly HashSet<string> moving = ["EventBannerParent", "Thumb", "BattleManager", "TutorialCanvas",
        "Thread"];

    /// <summary>
    /// Lists the objects that aren't where their screen's template has put them, with their place and size, but not
    /// lists and their rows.
    /// </summary>
    public List<string> DescribeArrangement()
    {
        var all = new List<string>();
        foreach (var top in loop.Scenes.Root.Children) FindChanged(top, null, all);
        return all;
    }

    /// <summary>Names the figures in portraits and scenes, and what they hold.</summary>
    public string DescribeFigures()
    {
        var all = new List<string>();
        foreach (var figure in loop.View.Figures)
            if (figure.Model is { } model && !figure.Posing && figure.Opacity > 0.05f && IsSeen(figure))
                all.Add(model.Name);
        return string.Join(", ", all.Distinct());
    }

    bool IsSeen(Figure figure)
    {
        foreach (var camera in loop.View.Cameras)
            if (camera.Sees(figure.Object)) return true;
        return false;
    }

    /// <summary>Compares an object and all that is below it with the template of its screen.</summary>
    /// <param name="template">The object in the template from which this one was copied, or null outside of all
    /// screens.</param>
    void FindChanged(SceneObject at, SceneObject? template, List<string> all)
    {
        if (template == null && HasTemplate(at.Name)) template = loop.Assets.Load<SceneObject>($"templates/{at.Name}");
        bool isArranged = at.Get<Layout>() != null || at.Get<ScrollArea>() != null
            || at.Parent.OrNull()?.Get<ScrollArea>() != null;
        foreach (var child in at.Children)
        {
            if (!child.Active || moving.Contains(child.Name)
                || child.Get<Fablemarch.Engine.Group>() is { Alpha: <= 0.05f })
            {
                continue;
            }
            var like = template.OrNull()?.Find(child.Name);
            if (like != null && !isArranged && DescribeChange(child, like) is { Length: > 0 } change)
                all.Add($"{Control.PathOf(child)}/is: {change}");
            FindChanged(child, like, all);
        }
    }

    bool HasTemplate(string name)
    {
        using var file = loop.Assets.Files.Open($"templates/{name}.xml");
        return file != null;
    }

    /// <summary>Returns the differences to the template. "fixed" means that a button doesn't react.</summary>
    string DescribeChange(SceneObject at, SceneObject template)
    {
        var words = new List<string>();
        if (at.Get<Button>()?.Enabled != template.Get<Button>()?.Enabled)
            words.Add(at.Get<Button>()?.Enabled == true ? "open" : "fixed");
        if (at.Get<Rect>() is not { } now || template.Get<Rect>() is not { } before)
        {
            var place = at.Transform.LocalPosition;
            if (Vector3.Distance(place, template.Transform.LocalPosition) > LeastMove)
                words.Add($"at {place.X:0.#},{place.Y:0.#},{place.Z:0.#}");
        }
        else if (now.Size != Ui.Size)
        {
            if (Vector2.Distance(now.Offset, before.Offset) > LeastMove)
                words.Add($"at {now.Offset.X:0},{now.Offset.Y:0}");
            if (at.Get<FitToContent>() == null && Vector2.Distance(now.Extra, before.Extra) > LeastMove)
                words.Add($"{now.Size.X:0} x {now.Size.Y:0}");
        }
        return string.Join(' ', words);
    }
}
