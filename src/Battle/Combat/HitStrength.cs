namespace Fablemarch.Battle;

/// <summary>Steps in which the player sees how much a hit matters. Later ones are shown larger and longer.</summary>
public enum HitStrength { Plain, Heavy, Decisive }
