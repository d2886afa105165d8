namespace Fablemarch.Game;

/// <summary>Part of a figure that a portrait shows.</summary>
public enum PortraitCrop { Face, Bust, Half, Whole }
