/*
 * Checks how the result panel of a chain attack lays out its cards and reveals them in turn,
 * reading the horizontal offsets of the active cards.
 */
namespace Fablemarch.Game.Tests;

public sealed class ChainResultTests : GameBed
{
    [Test]
    public void Chain_attack_cards_appear_one_after_another_in_real_time()
    {
        ScriptManager.LoadAllScripts(true);
        var panel = Loop.Assets.Load<SceneObject>("templates/battle/hud/chain_result")!.Copy(
            new SceneObject("Screen").Add<Canvas>().Object);
        var result = panel.Get<ChainAttackResultUI>()!;
        float[] Shown() =>
            [.. Enumerable.Range(0, 3).Select(i => panel.Find($"Card{i}")!).Where(card => card.Active)
                .Select(card => card.Get<Rect>()!.Offset.X)];

        result.SetCount(1);
        Assert.That(Shown(), Is.EqualTo(new[] { 0f }));
        // Cards are centred as a group, 340 apart: one stands at 0, three at -340, 0 and 340.
        result.SetCount(3);
        Assert.That(Shown(), Is.EqualTo(new[] { -340f, 0, 340 }));

        // With the clock almost stopped, only real time can reveal two cards after 0.7 seconds and
        // all three after 1.2.
        Loop.Clock.Scale = 0.001f;
        for (int i = 0; i < 3; i++) result.SetFaceDelay(i, new HeroData(i + 1, 1, 1), i * 1000);
        Seconds(0.7f);
        Assert.That(Shown(), Is.EqualTo(new[] { -340f, 0 }));
        Seconds(0.5f);
        // The damage is 0, 1000 and 2000; zero leaves the label empty.
        Assert.That(Enumerable.Range(0, 3).Select(i => panel.Get<Label>($"Card{i}/Damage")!.Text),
            Is.EqualTo(
                new[] { "", UIColor.SetColorHtml(UIColor.Color.RED, "1,000 damage"),
                    UIColor.SetColorHtml(UIColor.Color.RED, "2,000 damage") }));
        Assert.That(panel.Get<Label>("Card0/Sort")!.Text,
            Does.Contain(new HeroData(1, 1, 1).GetChainSkill().Buff1!.BuffToString()));
    }
}
