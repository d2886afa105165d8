using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Fablemarch.Analyzers;

/// <summary>
/// Members marked [FixedName] are called from other projects only. Code of their own project calls the member that does
/// the work, so that "Find all references" shows every caller in one step.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class FixedNameAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor Rule = new(
        "FM004", "A fixed name is used within its own project",
        "'{0}' is a fixed name for other projects: call the member that does its work", "House",
        DiagnosticSeverity.Error, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [Rule];

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterOperationAction(Check, OperationKind.Invocation, OperationKind.PropertyReference,
            OperationKind.MethodReference);
    }

    static void Check(OperationAnalysisContext context)
    {
        ISymbol used = context.Operation switch
        {
            IInvocationOperation call => call.TargetMethod,
            IPropertyReferenceOperation property => property.Property,
            _ => ((IMethodReferenceOperation)context.Operation).Method,
        };
        if (SymbolEqualityComparer.Default.Equals(used.ContainingAssembly, context.Compilation.Assembly)
            && IsFixedName(used)
            && !IsFixedName(context.ContainingSymbol)) // An overload may call another, and itself.
            context.ReportDiagnostic(Diagnostic.Create(Rule, context.Operation.Syntax.GetLocation(), used.Name));
    }

    static bool IsFixedName(ISymbol member) =>
        member.GetAttributes().Any(static mark => mark.AttributeClass?.Name == "FixedNameAttribute");
}
