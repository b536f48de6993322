using Microsoft.CodeAnalysis;
using static Thornmaw.SchemaGenerator.Symbols;

namespace Thornmaw.SchemaGenerator;

/// <summary>Writes an event's class from the operation that raises it, and the common members of the abstract events.</summary>
internal static class EventWriter
{
    public static string Write(GeneratorAttributeSyntaxContext marked)
    {
        var attribute = marked.Attributes[0];
        var id = (int)attribute.ConstructorArguments[0].Value!;
        return marked.TargetSymbol is IMethodSymbol method
            ? Concrete(method, id, attribute)
            : Abstract(marked.TargetSymbol);
    }

    private static string Abstract(ISymbol type) => Header + $$"""
        namespace Thornmaw.Simulation;

        unsafe partial class {{type.Name}}
        {
        {{Callback(type.Name, "")}}
        }

        """;

    private static string Concrete(IMethodSymbol method, int id, AttributeData attribute)
    {
        var name = "Event" + method.Name;
        var parent = attribute.Named<INamedTypeSymbol?>("Base", null);
        var inherited = parent == null
            ? []
            : new[] { parent }.Concat(parent.BaseTypes()).SelectMany(t => t.GetMembers().OfType<IPropertySymbol>()).Select(p => p.Name).ToArray();
        var own = method.Parameters.Where(p => !inherited.Contains(p.Name)).ToArray();
        var properties = string.Concat(own.Select(p => $"    public {p.Type.FullName()} {p.Name} {{ get; internal set; }}\n"));
        var hash = string.Concat(method.Parameters.Select(p => $"            hash = hash * 31 + {p.Name}.GetHashCode();\n"));
        var fill = string.Concat(method.Parameters.Select(p => $"        raised.{p.Name} = {p.Name};\n"));
        var synced = attribute.Named("Synced", false) ? "true" : "false";

        return Header + $$"""
            namespace Thornmaw.Simulation;

            {{method.Summary()}}public sealed class {{name}} : {{parent?.Name ?? "Thornmaw.Lockstep.SimulationEvent"}}
            {
            {{properties}}
            {{Callback(name, parent == null ? "" : "new ")}}

                private readonly FrameEvents _owner;

                internal {{name}}(FrameEvents owner) => _owner = owner;

                public override int Id => {{id}};
                public override bool Synced => {{synced}};

                public override void Release() => _owner.Return(this);

                public override int GetHashCode()
                {
                    unchecked
                    {
                        var hash = 7919 + {{id}} * 104729;
            {{hash}}            return hash;
                    }
                }
            }

            unsafe partial class FrameEvents
            {
                public partial void {{method.Name}}({{method.Parameters()}})
                {
                    var raised = ({{name}}?)Reuse({{id}}) ?? new {{name}}(this);
            {{fill}}        _frame.AddEvent(raised);
                }
            }

            """;
    }

    private static string Callback(string name, string hiding) => $$"""
            /// <summary>What the client does when this event is delivered.</summary>
            public static {{hiding}}System.Action<{{name}}>? OnRaised;

            public override void Raise()
            {
                base.Raise();
                OnRaised?.Invoke(this);
            }
        """;
}
