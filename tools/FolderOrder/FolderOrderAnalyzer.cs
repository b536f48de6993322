using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Thornmaw.FolderOrder;

/// <summary>Fails the build of a project whose folders use each other in another order than its <c>Folders.txt</c> says.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class FolderOrderAnalyzer : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor Rule = new("FOLDERS", "Folders use only those before them",
        "'{0}' stands in {1}, which {2} may not use: see Folders.txt beside the project", "Design", DiagnosticSeverity.Warning, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [Rule];

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterCompilationStartAction(static start =>
        {
            var file = start.Options.AdditionalFiles.FirstOrDefault(static file => Path.GetFileName(file.Path) == "Folders.txt");
            if (file?.GetText(start.CancellationToken) is not { } text)
                return;
            var folders = new Folders(Path.GetDirectoryName(file.Path)!, text.Lines.Select(static line => line.ToString()));
            start.RegisterSyntaxNodeAction(node => Check(node, folders), SyntaxKind.IdentifierName, SyntaxKind.GenericName);
        });
    }

    private static void Check(SyntaxNodeAnalysisContext context, Folders folders)
    {
        // A name in a comment uses nothing.
        if (context.Node.IsPartOfStructuredTrivia() || context.Node.FirstAncestorOrSelf<UsingDirectiveSyntax>() != null)
            return;
        var symbol = context.SemanticModel.GetSymbolInfo(context.Node, context.CancellationToken).Symbol?.OriginalDefinition;
        symbol = (symbol as IMethodSymbol)?.ReducedFrom ?? symbol;
        if (symbol is not (INamedTypeSymbol or IMethodSymbol or IPropertySymbol or IFieldSymbol or IEventSymbol))
            return;
        // Other projects have no order here, although the format check loads their sources too.
        if (!SymbolEqualityComparer.Default.Equals(symbol.ContainingAssembly, context.Compilation.Assembly))
            return;
        var user = folders.PathOf(context.Node.SyntaxTree);
        // A class may have parts in several folders: the first of them counts.
        var used = symbol.DeclaringSyntaxReferences.Select(part => folders.PathOf(part.SyntaxTree)).OrderBy(folders.RankOf).FirstOrDefault();
        if (used != null && !folders.MayUse(user, used))
            context.ReportDiagnostic(Diagnostic.Create(Rule, context.Node.GetLocation(), symbol.Name, Folders.FolderOf(used), user));
    }
}
