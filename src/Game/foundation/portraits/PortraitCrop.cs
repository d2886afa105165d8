namespace Fablemarch.Game;

/// <summary>How much of a figure a portrait shows.</summary>
public enum PortraitCrop { Face, Bust, Half, Whole }
