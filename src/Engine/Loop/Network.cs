namespace Fablemarch.Engine;

/// <summary>Kind of network connection. Mobile is that of a carrier.</summary>
public enum Network { None, Wireless, Mobile, Cable }
