using System.Xml;
using System.Xml.Linq;

namespace Thornmaw.Engine;

/// <summary>
/// Builds objects from a file. First all objects and components are made, then their fields are filled, so that references may
/// point forwards. No life-cycle hooks run meanwhile, because the objects are in no running scene yet.
/// </summary>
internal sealed class ObjectReader
{
    private static readonly string[] ObjectAttributes = ["Name", "Active", "Tag", "Layer", "Template"];
    private static readonly HashSet<string> Reading = [];
    private static readonly HashSet<SceneObject> Unfinished = [];
    private readonly ContentFaults _faults;
    private readonly List<(Component Component, XElement Element)> _unfilled = [];

    private ObjectReader(string file) => _faults = new(file);

    /// <summary>Reads a template or a data asset, whichever the root element names.</summary>
    public static EngineObject ReadAsset(string file)
    {
        var root = Open(file);
        var reader = new ObjectReader(file);
        if (root.Name == "Template")
            return reader.ReadTemplate(root, file);
        if (root.Name == "Scene")
            throw reader.Refuse(root, "a scene is opened with Scenes.Load, not as an asset");
        return reader.ReadDataAsset(root, file);
    }

    /// <summary>Reads the root objects of a scene without adding them to one.</summary>
    public static List<SceneObject> ReadScene(string file)
    {
        var root = Open(file);
        var reader = new ObjectReader(file);
        if (root.Name != "Scene")
            throw reader.Refuse(root, "the root of a scene file is <Scene>");
        var roots = new List<SceneObject>();
        foreach (var element in root.Elements())
        {
            if (element.Name == "Object")
                roots.Add(reader.Build(element, null));
            else
                reader._faults.Add(element, null, "a scene holds only <Object> elements; components stand inside these");
        }
        reader.Fill(new(roots, isScene: true));
        return roots;
    }

    /// <summary>The templates that a file names, in its order.</summary>
    public static IEnumerable<string> TemplatesOf(string file) =>
        Open(file).Descendants().Select(static element => element.Attribute("Template")?.Value).OfType<string>().Distinct();

    private static XElement Open(string file)
    {
        try
        {
            // Files from bundles are not ours: definitions in them could refer to other files or grow without end.
            using var reader = XmlReader.Create(file, new() { DtdProcessing = DtdProcessing.Prohibit, IgnoreWhitespace = true });
            return XDocument.Load(reader, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException exception)
        {
            var faults = new ContentFaults(file);
            faults.Add(exception.LineNumber, exception.Message);
            faults.ThrowIfAny();
            throw;
        }
    }

    private ContentException Refuse(XElement element, string fault)
    {
        _faults.Add(element, null, fault);
        try
        {
            _faults.ThrowIfAny();
        }
        catch (ContentException exception)
        {
            return exception;
        }
        throw new InvalidOperationException(fault);
    }

    private SceneObject ReadTemplate(XElement element, string file)
    {
        if (!Reading.Add(file))
            throw Refuse(element, "this template contains itself");
        SceneObject? template = null;
        try
        {
            template = Build(element, null);
            if (template.Name == "")
                template.Name = Path.GetFileNameWithoutExtension(file);
            template.Transform.SetScene(Scene.Templates);
            // From here on, other files may refer to it, but not contain it.
            Unfinished.Add(template);
            Resources.Announce(file, template);
            Fill(new([template], isScene: false));
            return template;
        }
        finally
        {
            Reading.Remove(file);
            Unfinished.Remove(template!);
        }
    }

    private DataAsset ReadDataAsset(XElement element, string file)
    {
        DataAsset asset;
        try
        {
            asset = (DataAsset)Activator.CreateInstance(ClassNames.Find(element.Name.LocalName, typeof(DataAsset)))!;
        }
        catch (FormatException exception)
        {
            throw Refuse(element, exception.Message);
        }
        asset.Name = element.Attribute("Name")?.Value ?? Path.GetFileNameWithoutExtension(file);
        Resources.Announce(file, asset);
        var members = new MemberReader(null, _faults);
        members.Fill(asset, element, null);
        _faults.ThrowIfAny();
        members.TellFilled();
        asset.OnLoaded();
        return asset;
    }

    private void Fill(ObjectPath paths)
    {
        _faults.ThrowIfOthers();
        var members = new MemberReader(paths, _faults);
        foreach (var (component, element) in _unfilled)
            members.Fill(component, element, component.SceneObject);
        _faults.ThrowIfAny();
        members.TellFilled();
    }

    private SceneObject Build(XElement element, Transform? parent)
    {
        var built = element.Attribute("Template") is { } template ? CopyOf(template.Value, element) : null;
        if (built is null)
        {
            built = new SceneObject(IsRectangle(element, parent) ? new RectTransform() : new Transform());
            built.SetActiveLoose(true);
        }
        if (parent is not null)
            built.Transform.PutBelow(parent);
        Describe(built, element);
        return built;
    }

    private SceneObject? CopyOf(string path, XElement element)
    {
        try
        {
            if (Resources.Load<SceneObject>(path) is not { } template)
                _faults.Add(element, "Template", $"there is no template '{path}' in the content folder");
            else if (Unfinished.Contains(template))
                _faults.Add(element, "Template", $"'{path}' refers to this file, so this file cannot contain it");
            else
                return (SceneObject)ObjectCopier.Copy(template);
        }
        catch (ContentException exception)
        {
            _faults.Add(exception);
        }
        return null;
    }

    // What came with a template is changed in place; everything else is added.
    private void Describe(SceneObject target, XElement element)
    {
        ReadAttributes(target, element);
        var inherited = target.Components.ToList();
        var children = target.Transform.Children.Select(child => child.SceneObject).ToList();
        foreach (var child in element.Elements())
        {
            if (child.Name != "Object")
            {
                AddComponent(target, child, inherited);
                continue;
            }
            var present = child.Attribute("Template") is null
                ? children.Find(found => found.Name == child.Attribute("Name")?.Value) : null;
            if (present is null)
                Build(child, target.Transform);
            else
                Describe(present, child);
            children.Remove(present!);
        }
    }

    private void ReadAttributes(SceneObject target, XElement element)
    {
        foreach (var attribute in element.Attributes())
        {
            var name = attribute.Name.LocalName;
            try
            {
                switch (name)
                {
                    case "Name":
                        target.Name = attribute.Value;
                        break;
                    case "Tag":
                        target.Tag = attribute.Value;
                        break;
                    case "Active":
                        target.SetActiveLoose((bool)ValueText.Read(typeof(bool), attribute.Value)!);
                        break;
                    case "Layer":
                        target.Layer = (int)ValueText.Read(typeof(int), attribute.Value)!;
                        break;
                    case "Template":
                        break;
                    default:
                        throw new FormatException($"an object has only {string.Join(", ", ObjectAttributes)}");
                }
            }
            catch (FormatException exception)
            {
                _faults.Add(element, name, exception.Message);
            }
        }
    }

    private void AddComponent(SceneObject target, XElement element, List<Component> inherited)
    {
        try
        {
            var type = ClassNames.Find(element.Name.LocalName, typeof(Component));
            var component = typeof(Transform).IsAssignableFrom(type)
                ? target.Transform
                : inherited.Find(part => part.GetType() == type) ?? target.AddComponent(type)!;
            inherited.Remove(component);
            _unfilled.Add((component, element));
        }
        catch (FormatException exception)
        {
            _faults.Add(element, null, exception.Message);
        }
    }

    // An object inside a rectangle gets a RectTransform too, unless its element names a plain Transform.
    private static bool IsRectangle(XElement element, Transform? parent) =>
        element.Element(nameof(RectTransform)) is not null
        || parent is RectTransform && element.Element(nameof(Transform)) is null;
}
