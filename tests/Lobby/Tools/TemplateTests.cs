/*
 * Loads the XML templates of the content folder one by one, and looks more closely at a unit and
 * at the battle display. Templates turns file paths into asset names, and each name becomes a test
 * case of its own. The other two tests use Resources.Load, which takes a short name without a
 * folder.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Every template can be loaded with its components, settings, pictures and references.</summary>
public sealed class TemplateTests : GameBed
{
    /// <summary>
    /// Static because NUnit reads it before a test object exists. A file "units/a.xml" becomes
    /// "units/a", with forward slashes on each platform.
    /// </summary>
    static IEnumerable<string> Templates
    {
        get
        {
            string content = FolderFiles.Find("content");
            return from folder in new[] { "templates", "units", "scenes", "screens", "kit" }
                   from file in Directory.EnumerateFiles(Path.Combine(content, folder), "*.xml",
                       SearchOption.AllDirectories)
                   orderby file
                   select Path.GetRelativePath(content, file)[..^".xml".Length].Replace('\\', '/');
        }
    }

    [TestCaseSource(nameof(Templates))]
    public void Template_is_readable(string name) => Assert.That(Loop.Assets.Load<SceneObject>(name), Is.Not.Null);

    [Test]
    public void Unit_template_has_its_components_in_order()
    {
        var unit = Resources.Load<SceneObject>("joan")!.Copy();
        Component?[] parts = [unit.Get<StageAIHandler>(), unit.Get<StageBuffHandler>(),
            unit.Get<ConditionBuffManager>(), unit.Get<StageAnimationHandler>(),
            unit.Get<StageUnitStatus>(), unit.Get<HeroBattleData>()];
        // Must come before the check of the order, which reads the Id of each part.
        Assert.That(parts, Has.None.Null);
        Assert.That(parts.Select(part => part!.Id), Is.Ordered, "they are created in this order");
        // Also checks that a copied unit starts inactive and that an unknown name gives null
        // instead of an exception.
        Assert.That((unit.Get<Figure>()!.Model, unit.Active, Resources.Load<SceneObject>("nobody")),
            Is.EqualTo((Loop.Assets.Load<Model>("joan"), false, (SceneObject?)null)));
    }

    [Test]
    public void Battle_display_template_has_all_required_parts()
    {
        var root = Resources.Load<SceneObject>("BattleManager")!;
        for (int i = 0; i < 5; i++)
            Assert.That(root.FindInChildrenWithName("BottomBar")!.Get<BattleSlot>($"BattleSlot{i}"), Is.Not.Null);
        Assert.That(root.FindInChildrenWithName<ChainAttackResultUI>("ChainAttackResultUI"), Is.Not.Null);
        Assert.That(root.FindInChildrenWithName<Button>("CloseInfoButton"), Is.Not.Null);
        Assert.That(
            root.Get<BattleActors>("BattleActors") != null && root.FindInChildren<BattleMenu>() != null
                && root.FindInChildren<BattleTitle>() != null);
    }
}
