using System.Collections;
using System.Xml.Linq;

namespace Thornmaw.Engine;

/// <summary>Writes objects as a file that reads back equal. Fields that have their class's own values are left out.</summary>
public static class ObjectWriter
{
    /// <summary>The text of a template with everything below it, or of a data asset.</summary>
    public static string Write(EngineObject root)
    {
        if (root is DataAsset asset)
        {
            var element = new XElement(ClassNames.NameOf(asset.GetType()), new XAttribute("Name", asset.Name));
            WriteMembers(element, asset, (DataAsset)Activator.CreateInstance(asset.GetType())!, null);
            return element.ToString();
        }
        var template = root as SceneObject ?? ((Component)root).SceneObject;
        return WriteObject("Template", template, new([template], isScene: false)).ToString();
    }

    private static XElement WriteObject(string name, SceneObject source, ObjectPath paths)
    {
        var element = new XElement(name, new XAttribute("Name", source.Name));
        if (!source.ActiveSelf)
            element.Add(new XAttribute("Active", "false"));
        if (source.Tag != "")
            element.Add(new XAttribute("Tag", source.Tag));
        if (source.Layer != 0)
            element.Add(new XAttribute("Layer", source.Layer));
        foreach (var component in source.Components)
        {
            var type = component.GetType();
            var written = new XElement(ClassNames.NameOf(type));
            WriteMembers(written, component, Fresh(type), paths);
            element.Add(written);
        }
        foreach (var child in source.Transform.Children)
            if (!child.SceneObject.IsHidden)
                element.Add(WriteObject("Object", child.SceneObject, paths));
        return element;
    }

    private static Component Fresh(Type type)
    {
        var isTransform = typeof(Transform).IsAssignableFrom(type);
        var owner = new SceneObject(isTransform ? (Transform)Activator.CreateInstance(type)! : new RectTransform());
        return isTransform ? owner.Transform : owner.AddComponent(type)!;
    }

    private static void WriteMembers(XElement element, object source, object fresh, ObjectPath? paths)
    {
        (source as IStorageCallbacks)?.OnBeforeSerialize();
        (fresh as IStorageCallbacks)?.OnBeforeSerialize();
        foreach (var member in StoredType.Of(source.GetType()).Members)
        {
            var written = WriteMember(member.Name, member.Form, member.Get(source), paths);
            if (!XNode.DeepEquals(written, WriteMember(member.Name, member.Form, member.Get(fresh), paths)))
                element.Add(IsShort(member.Form, written) ? new XAttribute(member.Name, written.Attribute("Value")!.Value) : written);
        }
    }

    private static bool IsShort(StoredForm form, XElement written) =>
        form.Kind is StoredKind.Value or StoredKind.Reference && written.Attribute("Value") is not null;

    private static XElement WriteMember(string name, StoredForm form, object? value, ObjectPath? paths)
    {
        var element = new XElement(name);
        if (value is null || form.Kind == StoredKind.Reference && (!value.IsAlive() || IsLeftOut(value)))
        {
            element.Add(form.Kind == StoredKind.Reference ? new XAttribute("Value", "") : new XAttribute("Null", "true"));
            return element;
        }
        switch (form.Kind)
        {
            case StoredKind.Value:
                element.Add(new XAttribute("Value", ValueText.Write(value)));
                break;
            case StoredKind.Reference:
                element.Add(new XAttribute("Value", Refer((EngineObject)value, paths)));
                break;
            case StoredKind.Nested:
                WriteMembers(element, value, Activator.CreateInstance(value.GetType(), nonPublic: true)!, paths);
                break;
            default:
                foreach (var item in (IList)value)
                    element.Add(WriteMember("Item", form.Item!, item, paths));
                break;
        }
        return element;
    }

    private static bool IsLeftOut(object target)
    {
        for (var node = (target as SceneObject)?.Transform ?? (target as Component)?.Transform; node is not null; node = node.Parent)
            if (node.SceneObject.IsHidden)
                return true;
        return false;
    }

    private static string Refer(EngineObject target, ObjectPath? paths) =>
        paths?.Describe(target) ?? Resources.PathOf(target) ?? throw new InvalidOperationException(
            $"{target} cannot be referred to from a file: it is neither part of the same template nor a loaded asset.");
}
