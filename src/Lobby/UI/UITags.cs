/*
 * Holds one string constant, which the compiler copies into the code using it.
 */
namespace Fablemarch.Lobby;

public sealed class UITags : Component
{
    public const string Canvas = "Canvas";
}
