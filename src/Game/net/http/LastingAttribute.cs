namespace Fablemarch.Game.Net.Http;

/// <summary>On what an answer does to the account itself: it happens in whatever scene the answer arrives, unlike what it tells to who has asked.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class LastingAttribute : Attribute;
