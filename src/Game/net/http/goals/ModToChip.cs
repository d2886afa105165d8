using static Fablemarch.Rules.Unravelling;

namespace Fablemarch.Game.Net.Http;

public sealed class ModToChip() : ToChip(Kind.Mod);
