namespace Fablemarch.Server;

/// <summary>Marks a handler whose replies are long and are sent compressed, including refusals.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class CompressedReplyAttribute : Attribute;
