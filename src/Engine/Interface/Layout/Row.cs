/*
 * Sets its children out through LinearLayout, with down switched off.
 */
namespace Fablemarch.Engine;

public sealed class Row() : LinearLayout(down: false);
