using System.Collections;
using System.Reflection;
using System.Xml.Linq;

namespace Thornmaw.Engine;

/// <summary>Fills the stored members of components, assets and the objects nested in them from an element.</summary>
internal sealed class MemberReader(ObjectPath? paths, ContentFaults faults)
{
    private readonly List<IStorageCallbacks> _filled = [];

    /// <summary>An attribute is a field; a child element a list, a nested object, a long value or a wired event.</summary>
    public void Fill(object owner, XElement element, SceneObject? origin)
    {
        using var filling = Filling.Begin();
        (owner as IStorageCallbacks)?.OnBeforeSerialize();
        // In the order of the class's members, not that of the file: a maximum must be set before the value that it limits.
        var type = StoredType.Of(owner.GetType());
        foreach (var setting in element.Attributes().Concat<XObject>(element.Elements()).OrderBy(setting => type.IndexOf(NameOf(setting))))
        {
            if (setting is XAttribute attribute)
            {
                if (owner is DataAsset && attribute.Name == "Name")
                    continue;
                Set(owner, element, NameOf(attribute), member => FromText(member.Form, attribute.Value, origin));
            }
            else if (setting is XElement child && child.Name != "Wire")
            {
                Set(owner, child, NameOf(child), member => FromElement(member.Form, child, member.Get(owner), origin));
            }
        }
        foreach (var wire in element.Elements("Wire"))
            Wire(owner, wire, origin);
        if (owner is IStorageCallbacks callbacks)
            _filled.Add(callbacks);
    }

    /// <summary>Tells all filled objects that their fields are complete, inner objects first.</summary>
    public void TellFilled()
    {
        foreach (var filled in _filled)
            Log.Guard(filled.OnAfterDeserialize, filled);
    }

    private static string NameOf(XObject setting) => (setting as XAttribute)?.Name.LocalName ?? ((XElement)setting).Name.LocalName;

    private void Set(object owner, XElement element, string name, Func<StoredMember, object?> read)
    {
        try
        {
            var type = StoredType.Of(owner.GetType());
            var member = type.Find(name) ?? throw new FormatException(Unknown(type));
            var value = read(member);
            if (member.NamesControl && value is string and not "" && Devices.Actions.Find((string)value) is null)
                throw new FormatException($"{InputActions.FileName} has no control '{value}'; there are {Devices.Actions.Names}");
            if (member.CanSet)
                member.Set(owner, value);
        }
        catch (ContentException exception)
        {
            faults.Add(exception);
        }
        catch (FormatException exception)
        {
            faults.Add(element, element.Name == name ? null : name, exception.Message);
        }
        catch (TargetInvocationException exception)
        {
            faults.Add(element, element.Name == name ? null : name, exception.InnerException!.Message);
        }
    }

    private static string Unknown(StoredType type) => type.Members.Count == 0
        ? $"{type.Type.Name} has no fields that files can set"
        : $"{type.Type.Name} has no such field; it has {string.Join(", ", type.Members.Select(member => member.Name))}";

    private object? FromText(StoredForm form, string text, SceneObject? origin) => form.Kind switch
    {
        StoredKind.Value => ValueText.Read(form.Type, text),
        StoredKind.Reference => Refer(form.Type, text, origin),
        StoredKind.List => ToList(form, text.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            .Select(item => FromText(form.Item!, item, origin))),
        _ => throw new FormatException($"a {form.Type.Name} has fields of its own: write it as an element inside this one"),
    };

    private object? FromElement(StoredForm form, XElement element, object? current, SceneObject? origin)
    {
        if (element.Attribute("Null")?.Value == "true")
            return null;
        switch (form.Kind)
        {
            case StoredKind.Value or StoredKind.Reference:
                return FromText(form, element.Attribute("Value")?.Value ?? element.Value, origin);
            case StoredKind.Nested:
                var nested = current ?? Activator.CreateInstance(form.Type, nonPublic: true)!;
                Fill(nested, element, origin);
                return nested;
            case StoredKind.List when !element.HasElements:
                return FromText(form, element.Value, origin);
            default:
                return ToList(form, element.Elements().Select(item => FromItem(form.Item!, item, origin)));
        }
    }

    // A faulty item must not hide the faults of the others.
    private object? FromItem(StoredForm form, XElement element, SceneObject? origin)
    {
        try
        {
            return FromElement(form, element, null, origin);
        }
        catch (ContentException exception)
        {
            faults.Add(exception);
        }
        catch (FormatException exception)
        {
            faults.Add(element, null, exception.Message);
        }
        return form.Type.IsValueType ? Activator.CreateInstance(form.Type) : null;
    }

    private static IList ToList(StoredForm form, IEnumerable<object?> items)
    {
        var all = items.ToArray();
        var list = form.Type.IsArray
            ? Array.CreateInstance(form.Item!.Type, all.Length)
            : (IList)Activator.CreateInstance(form.Type)!;
        for (var i = 0; i < all.Length; i++)
        {
            if (form.Type.IsArray)
                list[i] = all[i];
            else
                list.Add(all[i]);
        }
        return list;
    }

    public EngineObject? Refer(Type type, string text, SceneObject? origin)
    {
        if (text == "")
            return null;
        if (text[0] != '#')
            return Resources.Load(type, text) ?? throw new FormatException($"there is no {type.Name} '{text}' in the content folder");
        if (paths is null || origin is null)
            throw new FormatException("only objects of a scene or template can be referred to by '#'");
        return paths.Resolve(text, origin, type);
    }

    private void Wire(object owner, XElement element, SceneObject? origin)
    {
        try
        {
            WireReader.Read(owner, element, this, origin);
        }
        catch (ContentException exception)
        {
            faults.Add(exception);
        }
        catch (FormatException exception)
        {
            faults.Add(element, null, exception.Message);
        }
    }
}
