using static Fablemarch.Rules.Unravelling;

namespace Fablemarch.Game.Net.Http;

public sealed class ItemToChip() : ToChip(Kind.Item);
