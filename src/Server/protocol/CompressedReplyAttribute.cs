namespace Fablemarch.Server;

/// <summary>On a method whose reply is long and travels compressed, its refusals too.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class CompressedReplyAttribute : Attribute;
