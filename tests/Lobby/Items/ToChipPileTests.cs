/*
 * Tests the selection of things to be turned into chips, without a server or a scene. Lay builds a
 * selection from a few shared stacks, and each test then adds, filters or keeps some and compares
 * the chips, the visible rows and the stacks that are ready. The stacks hold their chosen number
 * themselves and are shared by the tests, so Lay has to reset it each time.
 */
using Fablemarch.Rules;

namespace Fablemarch.Lobby.Tests;

public sealed class ToChipPileTests
{
    /// <summary>
    /// The arguments are id, rank and number owned: three and ten of rank 0, four of rank 1.
    /// </summary>
    static readonly SelectedStack few = new(1, 0, 3), many = new(2, 0, 10), rare = new(3, 1, 4);

    /// <summary>
    /// Id 3, which is rare, is kept for research, and id 1, which is few, for clan research.
    /// </summary>
    static ToChipSelection Lay(ToChipYield.Kind kind, params SelectedStack[] offered)
    {
        foreach (var stack in offered) stack.Chosen = 0;
        return new(kind, offered, [3], [1]);
    }

    [Test]
    public void Chips_depend_on_the_rank_and_items_kept_for_research_give_none()
    {
        var pile = Lay(ToChipYield.Kind.Item, few, rare);
        pile.Add(few);
        pile.AddAll(rare);
        // One piece of rank 0 gives 1 chip and four of rank 1 give 8 each: 1 + 32 = 33.
        Assert.That(pile.Buttons, Is.EqualTo(33));
        pile.KeepsForResearch = true;
        Assert.That((pile.Buttons, pile.Ready), Is.EqualTo((1, new[] { few })));
        pile.KeepsForResearch = false;
        Assert.That(pile.Buttons, Is.EqualTo(33), "selected items stay selected");
        pile.KeepsForClanResearch = true;
        // Keeping few back leaves the 32 chips of rare, but both rows stay visible.
        Assert.That((pile.Buttons, pile.Ready, pile.Shown), Is.EqualTo((32, new[] { rare }, new[] { few, rare })),
            "no row moves");
        Assert.That(
            new[] { ToChipYield.ChipsFor(ToChipYield.Kind.Item, 2), ToChipYield.ChipsFor(ToChipYield.Kind.Mod, 3),
                ToChipYield.ChipsFor(ToChipYield.Kind.Mod, 2) },
            Is.EqualTo(new[] { 0, 0, 20 }));
    }

    [Test]
    public void Others_stay_in_their_places_after_things_were_taken_apart()
    {
        var pile = Lay(ToChipYield.Kind.Mod, rare, many, few);
        pile.Press(0);
        pile.KeepsForClanResearch = true;
        SelectedStack less = new(2, 0, 1), found = new(4, 0, 20);
        var left = pile.Continue([found, rare, few, less]);
        // Stacks are matched by id: less has id 2 and takes the place of many, few follows, and
        // the unknown id 4 goes to the end. The filter on rank 0 still hides rare.
        Assert.That((left.Filter, left.Shown), Is.EqualTo((0, new[] { less, few, found })));
        Assert.That((left.KeepsForResearch, left.KeepsForClanResearch), Is.EqualTo((false, true)));
        Assert.That(left.Continue([rare]).Shown, Is.EqualTo(new[] { rare }), "a filter without things ends");
    }

    [Test]
    public void Some_of_each_kind_are_kept_but_never_everything()
    {
        var pile = Lay(ToChipYield.Kind.Mod, few, many);
        pile.KeepMore();
        Assert.That(pile.Keep, Is.Zero, "nothing is selected");
        pile.AddAll(few);
        pile.AddAll(many);
        for (int i = 0; i < 3; i++) pile.KeepMore();
        // Keeping three uses up all of few, so only many is ready, with 10 - 3 = 7. It still
        // counts as fully selected.
        Assert.That((pile.Keep, pile.Ready, pile.CountSelected(many), pile.IsAll(many)),
            Is.EqualTo((3, new[] { many }, 7, true)));
        for (int i = 0; i < 20; i++) pile.KeepMore();
        // Keep stops at 9, where the largest selected stack of ten still gives one piece.
        Assert.That((pile.Keep, pile.CountSelected(many)), Is.EqualTo((9, 1)));
        pile.Remove(many);
        Assert.That((pile.Keep, few.Chosen, pile.Ready.Count), Is.EqualTo((0, 0, 0)),
            "kept items aren't selected automatically");
    }

    [Test]
    public void Taps_on_a_rank_filter_then_select_then_deselect()
    {
        var pile = Lay(ToChipYield.Kind.Mod, few, many, rare);
        pile.Press(0);
        Assert.That((pile.Shown, pile.Ready.Count), Is.EqualTo((new[] { few, many }, 0)));
        pile.Press(0);
        // The second tap selects the whole rank, 3 + 10 = 13 pieces, and nothing of rank 1.
        Assert.That((pile.Of(0), pile.Of(1)), Is.EqualTo(((13, true), (0, false))));
        Assert.That(pile.Ready, Is.EqualTo(new[] { many, few }), "the newest first");
        pile.Press(0);
        // The third tap clears both the selection and the filter, which completes the cycle.
        Assert.That((pile.Filter, pile.Ready.Count), Is.EqualTo((ToChipSelection.AllRanks, 0)));
    }
}
