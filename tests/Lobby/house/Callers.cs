/*
 * Collects the names of all methods that compiled assemblies refer to in their code. Read walks
 * through the method bodies of one file, Tokens picks the method tokens out of the instructions,
 * and NameOf and TypeName turn them into text. Names from several files add up in one set, so all
 * files have to be read before Has is asked.
 */
using System.Reflection;
using System.Reflection.Emit;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;

namespace Fablemarch.Lobby.Tests;

/// <summary>Whom anybody calls, read from what was compiled.</summary>
sealed class Callers
{
    /// <summary>
    /// Tells how long the operand of each instruction is. The cast to ushort turns the negative
    /// values of two-byte codes into 0xFE00 and above, the form in which Tokens looks them up.
    /// </summary>
    static readonly Dictionary<ushort, OperandType> Operands =
        typeof(OpCodes).GetFields().Select(field => field.GetValue(null)).OfType<OpCode>().ToDictionary(code => (ushort)code.Value, code => code.OperandType);

    /// <summary>As "Namespace.Type.Method". Whoever calls himself is not called.</summary>
    readonly HashSet<string> called = [];

    public void Read(string file)
    {
        using var image = new PEReader(File.OpenRead(file));
        var meta = image.GetMetadataReader();
        foreach (var handle in meta.MethodDefinitions)
        {
            var method = meta.GetMethodDefinition(handle);
            // Abstract and external methods have no body to read.
            if (method.RelativeVirtualAddress == 0) continue;
            string? self = NameOf(meta, handle);
            // Overloads share one name here, so a method that calls its own overload counts as
            // calling itself.
            foreach (var token in Tokens(image.GetMethodBody(method.RelativeVirtualAddress).GetILReader()))
                if (NameOf(meta, token) is { } name && name != self) called.Add(name);
        }
    }

    /// <summary>
    /// Matches by type and name without parameters: a call to one overload counts for all of them.
    /// </summary>
    public bool Has(MethodInfo method) => called.Contains($"{method.DeclaringType!.FullName}.{method.Name}");

    /// <summary>
    /// Each operand must be skipped by its exact length. One byte too few or too many, and the rest
    /// of the body would be read as wrong instructions.
    /// </summary>
    static List<EntityHandle> Tokens(BlobReader code)
    {
        var tokens = new List<EntityHandle>();
        while (code.RemainingBytes > 0)
        {
            ushort op = code.ReadByte();
            // 0xFE announces a code of two bytes: FE followed by 06 becomes 0xFE06.
            if (op == 0xFE) op = (ushort)(0xFE00 | code.ReadByte());
            switch (Operands[op])
            {
                // Taking a method's address has such an operand too, so a method handed over as a
                // delegate counts as called. Tokens of types are collected as well and dropped
                // later by NameOf.
                case OperandType.InlineMethod or OperandType.InlineTok: tokens.Add(MetadataTokens.EntityHandle(code.ReadInt32())); break;
                case OperandType.InlineNone: break;
                case OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar: code.ReadByte(); break;
                case OperandType.InlineVar: code.ReadInt16(); break;
                case OperandType.InlineI8 or OperandType.InlineR: code.ReadInt64(); break;
                case OperandType.InlineSwitch:
                    // A count comes first, then a jump target of four bytes for each way: three
                    // ways mean 12 bytes to skip.
                    int ways = code.ReadInt32();
                    code.Offset += 4 * ways;
                    break;
                // The operands that are left, such as strings, fields, types and long jumps, take
                // four bytes each.
                default: code.ReadInt32(); break;
            }
        }
        return tokens;
    }

    /// <summary>
    /// A generic method's instance is traced back to its definition. What is neither a method nor a
    /// member reference gives null.
    /// </summary>
    static string? NameOf(MetadataReader meta, EntityHandle handle) => handle.Kind switch
    {
        HandleKind.MethodDefinition when meta.GetMethodDefinition((MethodDefinitionHandle)handle) is var method =>
            $"{TypeName(meta, method.GetDeclaringType())}.{meta.GetString(method.Name)}",
        HandleKind.MethodSpecification => NameOf(meta, meta.GetMethodSpecification((MethodSpecificationHandle)handle).Method),
        HandleKind.MemberReference when meta.GetMemberReference((MemberReferenceHandle)handle) is var member =>
            $"{TypeName(meta, member.Parent)}.{meta.GetString(member.Name)}",
        _ => null,
    };

    static string TypeName(MetadataReader meta, EntityHandle handle)
    {
        switch (handle.Kind)
        {
            case HandleKind.TypeDefinition:
            {
                var type = meta.GetTypeDefinition((TypeDefinitionHandle)handle);
                string name = meta.GetString(type.Name);
                // Nested types are joined to the outer one with +, as in Type.FullName, which Has
                // compares with.
                return type.GetDeclaringType() is { IsNil: false } outer ? $"{TypeName(meta, outer)}+{name}" : $"{meta.GetString(type.Namespace)}.{name}";
            }
            case HandleKind.TypeReference:
            {
                var type = meta.GetTypeReference((TypeReferenceHandle)handle);
                string name = meta.GetString(type.Name);
                return type.ResolutionScope.Kind == HandleKind.TypeReference
                    ? $"{TypeName(meta, type.ResolutionScope)}+{name}"
                    : $"{meta.GetString(type.Namespace)}.{name}";
            }
            case HandleKind.TypeSpecification:
            {
                var blob = meta.GetBlobReader(meta.GetTypeSpecification((TypeSpecificationHandle)handle).Signature);
                // For a constructed generic type the name of its definition is taken, so List<int>
                // becomes System.Collections.Generic.List`1. Arrays and other signatures have no
                // such name and give "?".
                if (blob.ReadByte() != (byte)SignatureTypeCode.GenericTypeInstance) return "?";
                // Skips the byte that tells class from value type, which stands before the type's
                // handle.
                blob.ReadByte();
                return TypeName(meta, blob.ReadTypeHandle());
            }
            default: return "?";
        }
    }
}
