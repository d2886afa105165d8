/*
 * Compares the [FixedName] marks on public members with whether anybody uses them. Callers
 * supplies the calls found in the compiled assemblies, and the words of the XML content supply
 * members that are reached by name. Members narrows each type down to what can sensibly be asked
 * about, and the query reports both kinds of mismatch as lines of text.
 */
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>Whoever looks for what happens in the game must not lose his way among members that are there only for their name.</summary>
public sealed partial class NamedTests
{
    /// <summary>
    /// Inherited members are left out, so each is judged at the type that declares it.
    /// </summary>
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.DeclaredOnly;

    [Test]
    public void Whoever_has_no_caller_is_marked_and_nobody_else()
    {
        // The test assemblies are not read: a member used by tests alone has no caller.
        var callers = new Callers();
        foreach (string file in Directory.EnumerateFiles(AppContext.BaseDirectory, "Fablemarch*.dll"))
            if (!file.EndsWith(".Tests.dll", StringComparison.Ordinal)) callers.Read(file);
        // Letter case is ignored, and a word counts wherever it stands in a file, so a mere
        // coincidence of names also makes a member count as called.
        var templates = Directory.EnumerateFiles(FolderFiles.Find("content"), "*.xml", SearchOption.AllDirectories)
            .SelectMany(file => Word().Matches(File.ReadAllText(file))).Select(word => word.Value).ToHashSet(StringComparer.OrdinalIgnoreCase);

        // The two flags are equal in just the wrong cases: called and marked, or neither. Distinct
        // below merges overloads, which give the same line.
        var members = from floor in Gallery.Floors
                      from type in floor.GetTypes()
                      where type is { IsInterface: false, Namespace: { } space, FullName: { } name }
                          && !name.Contains('<')
                          && space.StartsWith("Fablemarch", StringComparison.Ordinal)
                          && !typeof(Delegate).IsAssignableFrom(type) && !type.IsDefined(typeof(CompilerGeneratedAttribute), false)
                      from member in Members(type)
                      let isCalled = callers.Has(member.Method) || templates.Contains(member.Named.Name)
                      where isCalled == member.Named.IsDefined(typeof(FixedNameAttribute))
                      select $"{type.FullName}.{member.Named.Name} {(isCalled ? "is called: it needs no [FixedName]" : "has no caller: delete it, or mark it as [FixedName]")}";
        Assert.That(string.Join('\n', members.Distinct()), Is.Empty);
    }

    /// <summary>What could be called by its name. Whoever overrides or fulfils something is called by that.</summary>
    static IEnumerable<(MemberInfo Named, MethodInfo Method)> Members(Type type)
    {
        // The compiler gives records a PrintMembers method, which serves here to recognise them.
        // Their Deconstruct and their properties are not checked.
        bool isRecord = type.GetMethod("PrintMembers", BindingFlags.Instance | BindingFlags.NonPublic) != null;
        var promised = type.GetInterfaces().SelectMany(one => type.GetInterfaceMap(one).TargetMethods).ToHashSet();
        foreach (var method in type.GetMethods(Own))
            if (!method.IsSpecialName && IsFree(method) && !(isRecord && method.Name == "Deconstruct")) yield return (method, method);
        if (isRecord) yield break;
        // Properties with a public setter are passed over; the others are judged by calls of their
        // getter.
        foreach (var property in type.GetProperties(Own))
            if (property is { GetMethod: { } getter, SetMethod: null or { IsPublic: false } } && IsFree(getter)) yield return (property, getter);

        // For an override, the base definition is another method, so it is not free. Neither is a
        // method that fulfils an interface.
        bool IsFree(MethodInfo method) =>
            method.GetBaseDefinition() == method && !promised.Contains(method) && !method.IsDefined(typeof(CompilerGeneratedAttribute), false);
    }

    /// <summary>
    /// Splits at dots and brackets too: "Hero.OnTap" gives Hero and OnTap.
    /// </summary>
    [GeneratedRegex(@"\w+")]
    private static partial Regex Word();
}
