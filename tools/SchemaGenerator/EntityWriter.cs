using Microsoft.CodeAnalysis;
using static Thornmaw.SchemaGenerator.Symbols;

namespace Thornmaw.SchemaGenerator;

/// <summary>Writes an entity kind's typed handle, its operations on the frame and its two signals.</summary>
internal static class EntityWriter
{
    public static string Write(GeneratorAttributeSyntaxContext marked)
    {
        var kind = marked.TargetSymbol.Name;
        var attribute = marked.Attributes[0];
        var capacity = attribute.ConstructorArguments[0].Value;
        var plural = attribute.Named("Plural", kind + "s");
        var seed = attribute.Named("HashSeed", 17);
        var destroy = attribute.Named("Permanent", false)
            ? ""
            : $$"""

                /// <summary>Destroys the record at the end of the tick; until then it stays readable.</summary>
                public void Destroy{{kind}}({{kind}}* record) => Destroy((Entity*)record);

            """;

        return Header + $$"""
            namespace Thornmaw.Simulation;

            unsafe partial struct {{kind}} : IEntityRecord<{{kind}}>
            {
                public const int Capacity = {{capacity}};

                public readonly EntityRef EntityRef => _entity._ref;

                static EntityTypes IEntityRecord<{{kind}}>.Kind => EntityTypes.{{kind}};
                static int IEntityRecord<{{kind}}>.Slots => Capacity;
                static void IEntityRecord<{{kind}}>.Created(FrameSignals signals, {{kind}}* record) => signals.On{{kind}}Created(record);
                static void IEntityRecord<{{kind}}>.Destroyed(FrameSignals signals, {{kind}}* record) => signals.On{{kind}}Destroy(record);
            }

            /// <summary>A handle to one <see cref="{{kind}}"/>; it resolves to nothing once that entity is gone.</summary>
            public struct EntityRef{{kind}} : System.IEquatable<EntityRef{{kind}}>
            {
                public int _index;
                public int _version;

                public static EntityRef{{kind}} None => default;

                public static implicit operator EntityRef{{kind}}(EntityRef reference)
                {
                    if (reference._type == 0)
                        return None;
                    if (reference._type != EntityTypes.{{kind}})
                        throw new System.InvalidCastException($"entity_ref can't be converted to EntityRef{{kind}}, it has type {reference._type}");
                    return new EntityRef{{kind}} { _index = reference._index, _version = reference._version };
                }

                public static implicit operator EntityRef(EntityRef{{kind}} reference) =>
                    new() { _index = reference._index, _version = reference._version, _type = EntityTypes.{{kind}} };

                public static implicit operator EntityRefContainer(EntityRef{{kind}} reference) => (EntityRef)reference;

                public static bool operator ==(EntityRef{{kind}} a, EntityRef{{kind}} b) => a.Equals(b);
                public static bool operator !=(EntityRef{{kind}} a, EntityRef{{kind}} b) => !a.Equals(b);
                public readonly bool Equals(EntityRef{{kind}} other) => _index == other._index && _version == other._version;
                public override readonly bool Equals(object? other) => other is EntityRef{{kind}} reference && Equals(reference);
                public override readonly int GetHashCode() => unchecked(({{seed}} * 31 + _index) * 31 + _version);
                public override readonly string ToString() => $"{{kind}} {_index} v{_version}";
            }

            unsafe partial class Frame
            {
                /// <summary>A new record in the first free slot, or null when all {{capacity}} are taken.</summary>
                public {{kind}}* Create{{kind}}() => Create<{{kind}}>();
            {{destroy}}
                /// <summary>The record that the handle names, or null when it is gone.</summary>
                public {{kind}}* Get{{kind}}(EntityRef{{kind}} reference) => Get<{{kind}}>(reference._index, reference._version);

                /// <inheritdoc cref="Get{{kind}}(EntityRef{{kind}})"/>
                public {{kind}}* Get{{kind}}(EntityRef reference) =>
                    reference._type == EntityTypes.{{kind}} ? Get<{{kind}}>(reference._index, reference._version) : null;

                /// <inheritdoc cref="Get{{kind}}(EntityRef{{kind}})"/>
                public {{kind}}* Get{{kind}}(EntityRefContainer reference) => reference.IsNull ? null : Get{{kind}}(reference.Ref);

                /// <summary>Walks all active records in slot order.</summary>
                public EntityIterator<{{kind}}> GetAll{{plural}}() => GetAll<{{kind}}>();
            }

            /// <summary>Hears of every new <see cref="{{kind}}"/>, before its creator fills it in.</summary>
            public unsafe interface ISignalOn{{kind}}Created : ISignal
            {
                void On{{kind}}Created(Frame frame, {{kind}}* record);
            }

            /// <summary>Hears of every destroyed <see cref="{{kind}}"/>, while its record can still be read.</summary>
            public unsafe interface ISignalOn{{kind}}Destroy : ISignal
            {
                void On{{kind}}Destroy(Frame frame, {{kind}}* record);
            }

            {{SignalWriter.Raiser($"On{kind}Created", $"{kind}* record", "record")}}
            {{SignalWriter.Raiser($"On{kind}Destroy", $"{kind}* record", "record")}}
            """;
    }
}
