/*
 * Compiles a piece of source in memory against the assemblies of the running test host and
 * collects what one analyzer reports about it.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Fablemarch.Engine.Tests;

static class CompilerFaults
{
    /// <summary>
    /// The runtime lists the paths of its own and the application's assemblies in this one string,
    /// which lets the snippets use the engine.
    /// </summary>
    static readonly MetadataReference[] References =
        [.. ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
            .Select(path => MetadataReference.CreateFromFile(path))];

    /// <summary>
    /// Compiles code that has no compiler errors and returns the ids of the diagnostics of an analyzer.
    /// </summary>
    public static async Task<string[]> Of(string code, DiagnosticAnalyzer analyzer)
    {
        var compilation = CSharpCompilation.Create("Try", [CSharpSyntaxTree.ParseText(code)], References,
            new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary,
                nullableContextOptions: NullableContextOptions.Enable));
        // Warnings fail as well, nullable ones included. Without this check, a snippet with a
        // typing error could give a result that says nothing about the analyzer.
        Assert.That(compilation.GetDiagnostics().Where(diagnostic => diagnostic.Severity >= DiagnosticSeverity.Warning),
            Is.Empty);
        var found = await compilation.WithAnalyzers(ImmutableArray.Create(analyzer)).GetAnalyzerDiagnosticsAsync();
        return [.. found.Select(diagnostic => diagnostic.Id)];
    }
}
