namespace Fablemarch.Engine;

public enum TweenProperty { X, Y, Scale, Turn, Alpha, Amount }
