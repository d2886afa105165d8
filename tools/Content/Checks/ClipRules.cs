/*
 * Reads the JSON of the folders clips and figures and judges the times of the clips in it. Walk
 * descends only through members named clips or weapons and through the entries of weapons. It
 * hands the clips of each group to Times, which reports through Need.
 */
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Checks the times of clips: the poses follow each other from 0 to the clip's length, and its events lie between them.
/// </summary>
public sealed class ClipRules(World world, Faults faults) : RuleBook(world, faults)
{
    public override void Check()
    {
        foreach (string folder in (string[])["clips", "figures"])
            foreach (string file in World.Names(folder, "*.json")) Walk(World.Look($"{folder}/{file}"));
    }

    void Walk(Node at)
    {
        if (at.Kind == NodeKind.Group)
            foreach (var clip in at["clips"].Inside.Where(clip => clip.Kind == NodeKind.Group)) Times(clip);
        foreach (var one in at.Inside.Where(one => one.Name is "clips" or "weapons" || at.Name == "weapons")) Walk(one);
    }

    void Times(Node clip)
    {
        // Item 0 of a pose or event is its time. Poses at 0, 0.4 and 1 fit the length 1. Without a
        // length only the start at 0 and the order are checked; equal times may follow each other.
        var (keys, length) = (clip["keys"].Items, clip["length"]);
        if (keys.Count == 0) return;
        Need(keys[0]["0"].Number == 0 && (!length.Exists || keys[^1]["0"].Number == length.Number), clip,
            $"clip {clip.Name}: its poses last from {keys[0]["0"].Value} to {keys[^1]["0"].Value}, but its length is {length.Value}");
        foreach (var (before, after) in keys.Zip(keys.Skip(1)))
            Need(before["0"].Number <= after["0"].Number, after,
                $"clip {clip.Name}: the pose at {after["0"].Value} comes after that at {before["0"].Value}");
        foreach (var one in clip["events"].Items)
            Need(!length.Exists || one["0"].Number <= length.Number, one,
                $"clip {clip.Name} is over at {length.Value}, before its event at {one["0"].Value}");
    }
}
