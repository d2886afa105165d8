using System.Globalization;

namespace Fablemarch.Engine;

/// <summary>
/// Registers the interface's attributes, value types and asset loaders, so that templates can use them.
/// </summary>
sealed class InterfaceTemplateSetup(Interface ui)
{
    readonly Dictionary<string, FontFile> fonts = [];

    public void Register(Loop loop)
    {
        loop.Assets.RegisterLoader(ui.PictureAtlas.Find);
        loop.Assets.RegisterLoader(name => Typeface.Load(ui, loop.Assets, name, fonts));
        loop.Assets.RegisterLoader(name => Tweens.Load(loop, name));

        var templates = loop.Templates;
        templates.ValueParser.RegisterReader(text => ui.Palette[text]);
        templates.ValueParser.RegisterReader(Frame);
        templates.Attributes["text"] = (target, text) =>
            (target.GetBelow<Label>(hiddenToo: true) ?? target.Add<Label>()).Key = text;
        templates.Attributes["sprite"] = (target, text) =>
            target.GetOrAdd<Image>().Sprite = loop.Assets.Load<Sprite>(text)
                ?? throw new FormatException("there is no picture of that name");
        templates.Attributes["tap"] = (target, text) => target.GetOrAdd<Button>().Calls = text;
    }

    /// <summary>
    /// Reads left, top, right and bottom. One number stands for all, two stand for the sides and for above and below.
    /// </summary>
    static Vector4 Frame(string text)
    {
        float[] n = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(part => float.Parse(part, CultureInfo.InvariantCulture))];
        return n switch
        {
            [var all] => new(all),
            [var sides, var ends] => new(sides, ends, sides, ends),
            [var left, var top, var right, var bottom] => new(left, top, right, bottom),
            _ => throw new FormatException("it should be 1, 2 or 4 numbers with spaces between"),
        };
    }
}
