/*
 * Reads the C# sources under three folders of the repository and fails with a list of the lines
 * that are too long. The main test finds the root from the path of this source file and hands the
 * text of each file to FindLongLines, which subtracts what CountLiterals measures in the syntax
 * tree. A second test sends single made-up lines down the same path.
 */
using System.Runtime.CompilerServices;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Text;

namespace Fablemarch.Engine.Tests;

/// <summary>Limits the length of lines, so that each can be read at a glance. Text literals don't count.</summary>
public sealed class LineLengthTests
{
    const int Most = 120;

    [Test]
    public void No_line_of_the_code_is_too_long()
    {
        string root = Path.GetFullPath("../..", Folder());
        var files = ((string[])["src", "tests", "tools"])
            .SelectMany(folder => Directory.EnumerateFiles(Path.Combine(root, folder), "*.cs",
                SearchOption.AllDirectories))
            .Where(file => !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}"))
            .Where(file => Path.GetFileName(file) != "GL.cs"); // There, the type of a function stands in one line.
        string[] wrong = [.. files.AsParallel().AsOrdered().SelectMany(file =>
            FindLongLines(File.ReadAllText(file)).Select(line => $"{Path.GetRelativePath(root, file)}:{line}"))];
        if (wrong.Length > 0)
            Assert.Fail($"These lines have more than {Most} characters. Break them:\n{string.Join('\n', wrong)}");
    }

    /// <summary>
    /// The first number is the length without the literal, the second that of the literal with its
    /// quotes: 130 and 300 make a line of 430, of which 130 count.
    /// </summary>
    [TestCase(120, 0, ExpectedResult = 0)]
    [TestCase(121, 0, ExpectedResult = 1)]
    [TestCase(100, 300, ExpectedResult = 0)]
    [TestCase(130, 300, ExpectedResult = 1)]
    public int Line_length_leaves_out_text_literals(int letters, int ofText)
    {
        string text = $"\"{new string('x', Math.Max(0, ofText - 2))}\"",
            code = $"var a = {(ofText > 0 ? text : "b")}; //";
        return FindLongLines(code.PadRight(letters + ofText, '/')).Count();
    }

    /// <summary>Describes each line of a file that is too long, with its number.</summary>
    static IEnumerable<string> FindLongLines(string code)
    {
        var text = SourceText.From(code);
        // A file without a long line returns here, before the slow step of parsing it.
        if (text.Lines.All(line => line.Span.Length <= Most)) return [];
        var root = CSharpSyntaxTree.ParseText(text).GetRoot();
        return text.Lines
            .Where(line => line.Span.Length > Most && line.Span.Length - CountLiterals(root, line.Span) > Most)
            .Select(line => $"{line.LineNumber + 1}: {line.ToString().Trim()}");
    }

    /// <summary>
    /// The walk does not enter interpolated strings, so a literal inside one is not subtracted
    /// twice. Of a text that spans several lines, only the part on this line counts.
    /// </summary>
    static int CountLiterals(SyntaxNode root, TextSpan line) =>
        root.DescendantNodes(line, static node => node is not InterpolatedStringExpressionSyntax)
            .Where(static node => node.IsKind(SyntaxKind.StringLiteralExpression)
                || node.IsKind(SyntaxKind.Utf8StringLiteralExpression) || node is InterpolatedStringExpressionSyntax)
            .Sum(text => text.Span.Intersection(line)?.Length ?? 0);

    static string Folder([CallerFilePath] string here = "") => Path.GetDirectoryName(here)!;
}
