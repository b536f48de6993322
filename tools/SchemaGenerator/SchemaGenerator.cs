using Microsoft.CodeAnalysis;

namespace Thornmaw.SchemaGenerator;

/// <summary>Writes the code that every entity kind, asset class, event and signal of the simulation has in common.</summary>
[Generator]
public sealed class SchemaGenerator : IIncrementalGenerator
{
    private const string AttributeNamespace = "Thornmaw.Simulation.";

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        SourceFingerprint.Write(context,
        [
            Write("EntityRecordAttribute", EntityWriter.Write),
            Write("AssetRefAttribute", AssetWriter.WriteRef),
            Write("AssetLinkAttribute", AssetWriter.WriteLink),
            Write("EventAttribute", EventWriter.Write),
            Write("SignalAttribute", SignalWriter.Write),
        ]);

        // The written text itself passes through the pipeline: equal text means that nothing has to be compiled again.
        IncrementalValuesProvider<string> Write(string attribute, Func<GeneratorAttributeSyntaxContext, string> write)
        {
            var files = context.SyntaxProvider.ForAttributeWithMetadataName(
                AttributeNamespace + attribute,
                (_, _) => true,
                (marked, _) => (Name: attribute + "." + marked.TargetSymbol.Name, Text: write(marked)));
            context.RegisterSourceOutput(files, (output, file) => output.AddSource(file.Name + ".g.cs", file.Text));
            return files.Select((file, _) => file.Text);
        }
    }
}
