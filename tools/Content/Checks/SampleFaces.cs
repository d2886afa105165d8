using System.Text.RegularExpressions;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Refuses portraits of heroes and monsters in templates. The game draws a portrait as soon as a template with it is
/// loaded, even if the screen is hidden, and loading screens wait for it.
/// </summary>
public sealed partial class SampleFaces(World world, Faults faults) : RuleBook(world, faults)
{
    [GeneratedRegex("""\bsprite="(?:face/f_|hero/)""")]
    private static partial Regex Portrait();

    public override void Check()
    {
        foreach (string folder in (string[])["templates", "screens", "scenes", "kit"])
            foreach (var (file, template) in World.Files(folder, "*.xml"))
                foreach (Match portrait in Portrait().Matches(template))
                    Need(false, new(NodeKind.None, "", file, 1 + template.AsSpan(0, portrait.Index).Count('\n')),
                        "there is no portraits among the templates: the code of the screen sets them");
    }
}
