namespace Fablemarch.Battle;

/// <summary>Text for which a close-up at the end of a battle leaves room.</summary>
public enum CloseUpText
{
    None,
    Banner,

    /// <summary>A single line at the lower edge, which tells why the battle is lost.</summary>
    Line,

    /// <summary>The text of a story scene, in the lower part of the picture.</summary>
    Talk
}
