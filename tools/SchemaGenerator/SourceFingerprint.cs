using System.Security.Cryptography;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Thornmaw.SchemaGenerator;

/// <summary>
/// Writes a hash of an assembly's source code into the assembly, generated code included. By these hashes, machines know
/// whether they compute the same matches: compiled code differs between systems, and comments and layout don't matter.
/// </summary>
internal static class SourceFingerprint
{
    public static void Write(IncrementalGeneratorInitializationContext context, IEnumerable<IncrementalValuesProvider<string>> generated)
    {
        var files = context.SyntaxProvider.CreateSyntaxProvider(
            // The compiler's own list of assembly attributes is left out, because it names the build configuration.
            static (node, _) => node is CompilationUnitSyntax && !node.SyntaxTree.FilePath.EndsWith("AssemblyInfo.cs", StringComparison.Ordinal),
            static (file, _) => HashOf(string.Join(" ", file.Node.DescendantTokens().Select(static token => token.Text))));
        var all = generated.Aggregate(files.Collect(), static (sum, texts) =>
            sum.Combine(texts.Select(static (text, _) => HashOf(text)).Collect()).Select(static (both, _) => both.Left.AddRange(both.Right)));
        context.RegisterSourceOutput(all, static (output, hashes) =>
        {
            var sum = HashOf(string.Join(" ", hashes.OrderBy(static hash => hash, StringComparer.Ordinal)));
            output.AddSource("SourceFingerprint.g.cs", $"[assembly: System.Reflection.AssemblyMetadata(\"SourceFingerprint\", \"{sum}\")]");
        });
    }

    private static string HashOf(string text)
    {
        using var algorithm = SHA256.Create();
        return Convert.ToBase64String(algorithm.ComputeHash(Encoding.UTF8.GetBytes(text.Replace("\r\n", "\n"))));
    }
}
