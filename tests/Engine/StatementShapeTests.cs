/*
 * Runs StatementShapeAnalyzer over single statements and compares the IDs it reports with the
 * expected ones. Each statement is compiled as a small program of its own, and the IDs are joined
 * with spaces, so an empty string means that the statement is accepted.
 */
using System.Collections.Immutable;
using Fablemarch.Analyzers;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Fablemarch.Engine.Tests;

public sealed class StatementShapeTests
{
    /// <summary>
    /// Three targets are refused if the right side lists three values, but not if it only reorders
    /// the same names or is a single call.
    /// </summary>
    [TestCase("(a, b) = (1, 2);", ExpectedResult = "")]
    [TestCase("(a, b, c) = (1, 2, 3);", ExpectedResult = "FM005")]
    [TestCase("var (a, b, c) = (1, 2, 3);", ExpectedResult = "FM005")]
    [TestCase("(a, b, c) = (b, c, a);", ExpectedResult = "")]
    [TestCase("(a, b, c) = (d.a, d.b, d.c);", ExpectedResult = "FM005")]
    [TestCase("(a, b, c) = (a + 1, b + 1, c + 1);", ExpectedResult = "FM005")]
    [TestCase("var (a, b, c) = Read();", ExpectedResult = "")]
    [TestCase("a = (1, 2, 3);", ExpectedResult = "")]
    [TestCase("a = b ? 1 : 2;", ExpectedResult = "")]
    [TestCase("a = b ? 1 : c ? 2 : 3;", ExpectedResult = "FM006")]
    [TestCase("a = b ? Sum(c ? 2 : 3) : 1;", ExpectedResult = "")]
    public async Task<string> Statements_in_which_readers_must_count_are_refused(string statement)
    {
        // The compilation has no references and the names are undeclared. The resulting errors
        // don't matter, because only diagnostics from analyzers are collected below.
        var compilation = CSharpCompilation.Create("Try", [CSharpSyntaxTree.ParseText(statement)]);
        var refused = await compilation
            .WithAnalyzers(ImmutableArray.Create<DiagnosticAnalyzer>(new StatementShapeAnalyzer()))
            .GetAnalyzerDiagnosticsAsync();
        return string.Join(' ', refused.Select(static diagnostic => diagnostic.Id));
    }
}
