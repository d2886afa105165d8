using System.Collections.Immutable;
using Fablemarch.Analyzers;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Fablemarch.Engine.Tests;

public sealed class LineLengthTests
{
    [TestCase(120, 0, ExpectedResult = 0)]
    [TestCase(121, 0, ExpectedResult = 1)]
    [TestCase(100, 300, ExpectedResult = 0)] // A string literal counts as one character, however long it is.
    [TestCase(130, 300, ExpectedResult = 1)]
    public async Task<int> Line_length_counts_a_long_text_as_one_character(int letters, int ofText)
    {
        string text = $"\"{new string('x', Math.Max(0, ofText - 2))}\"",
            code = $"var a = {(ofText > 0 ? text : "b")}; //";
        code = code.PadRight(letters + ofText, '/');
        var compilation = CSharpCompilation.Create("Try", [CSharpSyntaxTree.ParseText(code)]);
        return (await compilation.WithAnalyzers(ImmutableArray.Create<DiagnosticAnalyzer>(new LineLengthAnalyzer()))
            .GetAnalyzerDiagnosticsAsync()).Length;
    }
}
