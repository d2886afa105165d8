namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A player spends evenings in the lobby, opens nearly everything, uses it and comes back to it. The files beside this
/// one list the steps. Below each stands what the player sees after it, compared with a similar screen before,
/// what was sent to the server, and what changed in the player's data. So a test fails if a screen keeps an old value,
/// misses a new one, or stays open. <see cref="Recording"/> tells how to record them again.
/// </summary>
public sealed class RecordedEveningTests : EveningBed
{
    [TestCase("heroes")]
    [TestCase("battles")]
    [TestCase("people")]
    [TestCase("map")]
    [TestCase("apart")]
    [TestCase("giving")]
    [TestCase("letters")]
    [TestCase("stages")]
    [TestCase("tries")]
    [TestCase("ship")]
    [TestCase("wardrobe")]
    [TestCase("days")]
    [TestCase("opinions")]
    [TestCase("asks")]
    [TestCase("green")]
    [TestCase("company")]
    [TestCase("studies")]
    [TestCase("quilt")]
    [TestCase("fair")]
    [TestCase("hunt")]
    [TestCase("yarn")]
    [TestCase("marches")]
    [TestCase("prizes")]
    [TestCase("newcomer")]
    [TestCase("parties")]
    [TestCase("notes")]
    [TestCase("stall")]
    [TestCase("gossip")]
    [TestCase("camp")]
    [TestCase("slow")]
    [TestCase("friends")]
    [TestCase("chips")]
    [TestCase("sails")]
    [TestCase("wins")]
    [TestCase("scrolls")]
    [TestCase("drops")]
    [TestCase("guests")]
    [TestCase("errands")]
    [TestCase("languages")]
    [TestCase("shortage")]
    [TestCase("tokyo")]
    [TestCase("veteran")]
    [TestCase("hills")]
    [TestCase("news")]
    [TestCase("receipts")]
    [TestCase("calls")]
    public async Task Each_step_shows_and_changes_what_is_recorded(string name)
    {
        await BeginEvening();
        Check(new($"{name}.txt"));
    }
}
