using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Fablemarch.Analyzers;

/// <summary>
/// Refuses two kinds of statements in which readers must count: assignments of long tuples, and conditional expressions
/// within others.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class StatementShapeAnalyzer : DiagnosticAnalyzer
{
    /// <summary>A tuple with two members may be assigned if the assignment isn't longer than this.</summary>
    const int LongestPair = 100;

    static readonly DiagnosticDescriptor LongTuple = new(
        "FM005", "An assignment of a tuple is too long", "Assign each value in a statement of its own", "House",
        DiagnosticSeverity.Error, isEnabledByDefault: true);

    static readonly DiagnosticDescriptor NestedCondition = new(
        "FM006", "A conditional expression contains another",
        "Use a switch, return early, or make the inner condition a method or variable with a name", "House",
        DiagnosticSeverity.Error, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [LongTuple, NestedCondition];

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterSyntaxNodeAction(CheckAssignment, SyntaxKind.SimpleAssignmentExpression);
        context.RegisterSyntaxNodeAction(CheckCondition, SyntaxKind.ConditionalExpression);
    }

    static void CheckAssignment(SyntaxNodeAnalysisContext context)
    {
        var assignment = (AssignmentExpressionSyntax)context.Node;
        if (assignment.Right is not TupleExpressionSyntax values) return;
        if (assignment.Left is not (TupleExpressionSyntax or DeclarationExpressionSyntax)) return;
        if (assignment.Left is TupleExpressionSyntax targets && IsExchange(targets, values)) return;
        if (values.Arguments.Count > 2 || assignment.Span.Length > LongestPair)
            context.ReportDiagnostic(Diagnostic.Create(LongTuple, assignment.GetLocation()));
    }

    static void CheckCondition(SyntaxNodeAnalysisContext context)
    {
        bool isNested = context.Node.Ancestors().TakeWhile(static above => above is ExpressionSyntax)
            .Any(static above => above is ConditionalExpressionSyntax);
        if (isNested) context.ReportDiagnostic(Diagnostic.Create(NestedCondition, context.Node.GetLocation()));
    }

    /// <summary>
    /// Whether a value reads a target that stands before its own, as in <c>(a, b) = (b, a)</c>. Single statements would
    /// need a copy.
    /// </summary>
    static bool IsExchange(TupleExpressionSyntax targets, TupleExpressionSyntax values)
    {
        var assigned = new HashSet<string>();
        foreach (var (target, value) in targets.Arguments.Zip(values.Arguments))
        {
            if (value.DescendantNodes().Any(IsAssigned)) return true;
            assigned.Add(target.ToString());
        }
        return false;

        bool IsAssigned(SyntaxNode node) => assigned.Contains(node.ToString()) && !IsMemberOfOther(node);
    }

    /// <summary>Whether a name stands behind a dot, like <c>a</c> in <c>other.a</c>.</summary>
    static bool IsMemberOfOther(SyntaxNode name) =>
        name.Parent is MemberAccessExpressionSyntax access && access.Name == name;
}
