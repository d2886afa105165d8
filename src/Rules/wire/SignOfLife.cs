namespace Fablemarch.Rules;

public static class SignOfLife
{
    /// <summary>In seconds. An open game lets the server hear from it at least so often, also when nobody touches it.</summary>
    public const double Every = 1200;
}
