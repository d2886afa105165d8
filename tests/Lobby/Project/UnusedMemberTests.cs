/*
 * Looks for unused public members by counting words, not by analysing calls. It first counts the
 * words in the .cs and .xml files of four folders, without build output and line comments, then
 * walks the public members of the assemblies by reflection and reports names with a count of
 * exactly one, the declaration itself. The tests folder isn't counted, so a member that only tests
 * use can be reported too.
 */
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

public sealed partial class UnusedMemberTests
{
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public
        | BindingFlags.DeclaredOnly;

    /// <summary>
    /// A member whose name occurs only once in all sources is unused. Unused members that share their name aren't
    /// found.
    /// </summary>
    [Test]
    public void Public_member_without_use_is_marked_as_a_fixed_name()
    {
        string root = Path.GetDirectoryName(FolderFiles.Find("content"))!;
        // Templates may write the name of a member in lower case.
        var uses = new Dictionary<string, int>(StringComparer.OrdinalIgnoreCase);
        foreach (string folder in (string[])["src", "tools", "bench", "content"])
            foreach (string file in Directory.EnumerateFiles(Path.Combine(root, folder), "*",
                SearchOption.AllDirectories))
                if (Path.GetExtension(file) is ".cs" or ".xml" && !Output().IsMatch(file))
                    foreach (Match word in Word().Matches(Comment().Replace(File.ReadAllText(file), "")))
                        uses[word.Value] = uses.GetValueOrDefault(word.Value) + 1;

        // A method that implements a library's interface, such as Dispose, may be named just once
        // in the sources though it is called through the interface, so implementations are left
        // out. GetInterfaceMap throws for interface types, hence the first filter. Accessors and
        // operators have special names and are skipped, and a property is examined only if it has
        // no public setter.
        var unused =
            from type in ((Type[])[typeof(UserRecord), typeof(GameMaster), typeof(Boot), typeof(Gallery)]).SelectMany(
                one => one.Assembly.GetTypes())
                         where !type.IsInterface
                         let promised = type.GetInterfaces().SelectMany(one => type.GetInterfaceMap(one).TargetMethods)
                             .ToList()
                         from member in type.GetMembers(Own)
                         where member is MethodInfo { IsSpecialName: false }
                             or PropertyInfo { SetMethod: null or { IsPublic: false } }
                             && !member.IsDefined(typeof(CompilerGeneratedAttribute))
                             && !member.IsDefined(typeof(FixedNameAttribute))
                             && uses.GetValueOrDefault(member.Name) == 1
                             && !promised.Contains(member as MethodInfo ?? ((PropertyInfo)member).GetMethod!)
                         select $"{type.FullName}.{member.Name}";
        Assert.That(unused, Is.Empty, "delete them, or mark them with [FixedName]");
    }

    [GeneratedRegex(@"[\\/](bin|obj|built)[\\/]")]
    private static partial Regex Output();

    [GeneratedRegex("//.*")]
    private static partial Regex Comment();

    [GeneratedRegex(@"\w+")]
    private static partial Regex Word();
}
