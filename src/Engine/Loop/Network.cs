namespace Fablemarch.Engine;

/// <summary>How the machine reaches others: not at all, by cable or wireless at home, or by a mobile carrier.</summary>
public enum Network { None, Local, Mobile }
