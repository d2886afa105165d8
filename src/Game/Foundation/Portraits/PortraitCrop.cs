namespace Fablemarch.Game;

/// <summary>Part of a figure that a portrait shows, such as the upper half.</summary>
public enum PortraitCrop { Face, Bust, Half, Whole }
