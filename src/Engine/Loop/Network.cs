namespace Fablemarch.Engine;

/// <summary>Kind of network connection: none, cable or wireless, or a mobile carrier.</summary>
public enum Network { None, Local, Mobile }
