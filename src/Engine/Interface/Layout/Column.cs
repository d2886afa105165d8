/*
 * Stacks children downwards: passing true makes LinearLayout add up heights, not widths.
 */
namespace Fablemarch.Engine;

public sealed class Column() : LinearLayout(down: true);
