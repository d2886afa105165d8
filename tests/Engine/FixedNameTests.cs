/*
 * Compiles small sources in memory and counts what FixedNameAnalyzer reports on them. The same
 * caller is compiled once in a project of its own, where nothing may be reported, and once
 * together with Unit, where the use of a member marked FixedName counts. Compile makes sure that
 * the sources are valid, and Refused runs the analyzer on the result.
 */
using System.Collections.Immutable;
using Fablemarch.Analyzers;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Fablemarch.Engine.Tests;

public sealed class FixedNameTests
{
    /// <summary>
    /// Declares the attribute itself, so the sources need no other project. Old() calls the marked
    /// Old(int), yet the expected counts include only the line of the caller: a marked member may
    /// use another one.
    /// </summary>
    const string Unit = """
        public class FixedNameAttribute : System.Attribute { }
        public class Unit
        {
            [FixedName] public void Old() => Old(1);
            [FixedName] public void Old(int count) => Work();
            [FixedName] public int OldHealth => Health;
            public void Work() { }
            public int Health => 1;
        }
        """;

    /// <summary>
    /// The core library is enough, because the sources use only basic types such as
    /// System.Attribute and System.Action.
    /// </summary>
    static readonly MetadataReference[] references = [MetadataReference.CreateFromFile(
        typeof(object).Assembly.Location)];

    /// <summary>
    /// Covers a call, a property that is read and a method that is passed on without a call. The
    /// last case uses only unmarked members.
    /// </summary>
    [TestCase("unit.Old();", ExpectedResult = 1)]
    [TestCase("var health = unit.OldHealth;", ExpectedResult = 1)]
    [TestCase("System.Action later = unit.Old;", ExpectedResult = 1)]
    [TestCase("unit.Work(); var health = unit.Health;", ExpectedResult = 0)]
    public int Fixed_name_is_refused_in_its_own_project_only(string line)
    {
        // With two dollar signs, single braces belong to the C# text and only {{line}} is
        // replaced.
        string caller = $$"""public class Caller { void Call(Unit unit) { {{line}} } }""";
        var project = Compile("Unit", [Unit], references);
        // The other project sees Unit through a reference to the compilation, so no assembly has
        // to be written to disk.
        Assert.That(Refused(Compile("Other", [caller], [.. references, project.ToMetadataReference()])), Is.Zero);
        return Refused(Compile("Unit", [Unit, caller], references));
    }

    /// <summary>
    /// Stops at compile errors, because a line that doesn't compile could give a count of 0 that
    /// says nothing about the analyzer.
    /// </summary>
    static CSharpCompilation Compile(string name, string[] files, MetadataReference[] references)
    {
        var compilation = CSharpCompilation.Create(name, files.Select(file => CSharpSyntaxTree.ParseText(file)),
            references, new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary));
        Assert.That(compilation.GetDiagnostics().Where(diagnostic => diagnostic.Severity == DiagnosticSeverity.Error),
            Is.Empty);
        return compilation;
    }

    /// <summary>
    /// Counts only the diagnostics of the analyzer. Warnings of the compiler aren't among them.
    /// </summary>
    static int Refused(CSharpCompilation project) =>
        project.WithAnalyzers(ImmutableArray.Create<DiagnosticAnalyzer>(new FixedNameAnalyzer()))
            .GetAnalyzerDiagnosticsAsync().Result.Length;
}
