namespace Fablemarch.Engine;

/// <summary>How the machine is connected: not at all, by cable or a wireless network, or by a mobile carrier.</summary>
public enum Network { None, Local, Mobile }
