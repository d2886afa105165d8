/*
 * Reports each line of a syntax tree that stays over the limit after the characters of its string
 * literals are subtracted. The compiler calls Initialize, which registers Check for each tree;
 * Check measures the lines and asks TextWithin how much to subtract. Nothing is kept between
 * trees, so they can be checked concurrently.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Text;

namespace Fablemarch.Analyzers;

/// <summary>Limits the length of lines, so that each can be read at a glance. Text literals don't count.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class LineLengthAnalyzer : DiagnosticAnalyzer
{
    const int Most = 120;

    static readonly DiagnosticDescriptor Rule = new(
        "FM002", "A line is too long to be read at once",
        "{0} letters are more than {1}: give its parts lines of their own", "House", DiagnosticSeverity.Error,
        isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [Rule];

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterSyntaxTreeAction(Check);
    }

    static void Check(SyntaxTreeAnalysisContext context)
    {
        // The full length is tested first, so that the tree is searched only for lines that could
        // fail. A line of 150 characters with a literal of 40 counts as 110 and passes.
        foreach (var line in context.Tree.GetText(context.CancellationToken).Lines)
            if (line.Span.Length > Most && line.Span.Length - TextWithin(context.Tree, line.Span) is var length
                && length > Most)
            {
                context.ReportDiagnostic(
                    Diagnostic.Create(Rule, Location.Create(context.Tree, line.Span), length, Most));
            }
    }

    /// <summary>
    /// Interpolated strings aren't entered: they count whole, holes included, and a literal inside
    /// a hole would otherwise be subtracted twice. The intersection limits a literal of several
    /// lines to its share of this one.
    /// </summary>
    static int TextWithin(SyntaxTree tree, TextSpan line) =>
        tree.GetRoot().DescendantNodes(line, static node => node is not InterpolatedStringExpressionSyntax)
            .Where(static node => node.IsKind(SyntaxKind.StringLiteralExpression)
                || node.IsKind(SyntaxKind.Utf8StringLiteralExpression) || node is InterpolatedStringExpressionSyntax)
            .Sum(text => text.Span.Intersection(line)?.Length ?? 0);
}
