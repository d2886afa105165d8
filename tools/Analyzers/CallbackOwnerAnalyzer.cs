using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Fablemarch.Analyzers;

/// <summary>
/// A callback for a reply of the server needs an owner, because a screen may be destroyed before the reply comes.
/// It has one if it comes from a method or parameter that is marked [Owned], or only passes the reply on to such a
/// parameter. Locals and fields are not followed.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class CallbackOwnerAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor Rule = new(
        "FM003", "A callback has no owner",
        "Whoever waits for {0} may be destroyed before it is called: {1}", "Engine", DiagnosticSeverity.Error,
        isEnabledByDefault: true);

    const string AddOwner = "pass WhileAlive(...) of the component that waits";

    static readonly SymbolDisplayFormat Short = SymbolDisplayFormat.MinimallyQualifiedFormat;

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [Rule];

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterOperationAction(Check, OperationKind.Argument);
    }

    static void Check(OperationAnalysisContext context)
    {
        var argument = (IArgumentOperation)context.Operation;
        if (NeedsOwner(argument.Parameter) && FaultOf(argument.Value) is { } fault)
            context.ReportDiagnostic(
                Diagnostic.Create(Rule, argument.Value.Syntax.GetLocation(),
                    argument.Parameter!.Type.ToDisplayString(Short), fault));
    }

    static string? FaultOf(IOperation callback) => callback switch
    {
        IConversionOperation conversion => FaultOf(conversion.Operand),
        IDelegateCreationOperation creation => FaultOf(creation.Target),
        IConditionalOperation either =>
            FaultOf(either.WhenTrue) ?? (either.WhenFalse == null ? null : FaultOf(either.WhenFalse)),
        IMethodReferenceOperation => AddOwner,
        IAnonymousFunctionOperation function => OnlyPassesOn(function) ? null : AddOwner,
        IInvocationOperation call =>
            IsMarked(call.TargetMethod.GetReturnTypeAttributes())
                ? null
                : $"mark what {call.TargetMethod.Name} returns with [return: Owned]",
        IParameterReferenceOperation taken =>
            NeedsOwner(taken.Parameter) ? null : $"mark the parameter {taken.Parameter.Name} with [Owned]",
        _ => null,
    };

    /// <summary>
    /// Whether a function calls an owned callback, and uses nothing else that may have been destroyed.
    /// </summary>
    static bool OnlyPassesOn(IAnonymousFunctionOperation function) =>
        function.Descendants().OfType<IParameterReferenceOperation>().Any(used => NeedsOwner(used.Parameter))
        && !function.Descendants().OfType<IInstanceReferenceOperation>().Any(used => IsA(used.Type, "Destroyable"));

    /// <summary>Whether a parameter or the one that it overrides is marked, or is an Action for a reply.</summary>
    static bool NeedsOwner(IParameterSymbol? parameter) =>
        parameter?.OriginalDefinition is { Type: INamedTypeSymbol { TypeKind: TypeKind.Delegate } type } one
        && (IsMarked(one.GetAttributes())
            || type.Name == "Action" && type.TypeArguments.Any(argument => IsA(argument, "HttpHandler"))
            || one.ContainingSymbol is IMethodSymbol { OverriddenMethod: { } overridden }
                && NeedsOwner(overridden.Parameters[one.Ordinal]));

    static bool IsMarked(ImmutableArray<AttributeData> attributes) =>
        attributes.Any(one => one.AttributeClass?.Name == "OwnedAttribute");

    static bool IsA(ITypeSymbol? type, string name)
    {
        if (type is ITypeParameterSymbol parameter) return parameter.ConstraintTypes.Any(one => IsA(one, name));
        for (; type != null; type = type.BaseType)
            if (type.Name == name) return true;
        return false;
    }
}
