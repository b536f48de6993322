using System.Xml;
using System.Xml.Linq;

namespace Thornmaw.Engine;

/// <summary>A content file has faults. The message names file, line, element and field of each.</summary>
public sealed class ContentException(IReadOnlyList<string> faults) : Exception(string.Join(Environment.NewLine, faults))
{
    public IReadOnlyList<string> Faults { get; } = faults;
}

/// <summary>Collects the faults of one file, so that its author sees all of them at once.</summary>
internal sealed class ContentFaults(string file)
{
    private readonly string _file = file.StartsWith(Content.Folder, StringComparison.Ordinal)
        ? Path.GetRelativePath(Content.Folder, file).Replace('\\', '/')
        : file;

    private readonly List<string> _faults = [];
    private readonly HashSet<string> _others = [];

    public void Add(XElement element, string? field, string fault)
    {
        var line = ((IXmlLineInfo)element).LineNumber;
        var end = fault[^1] is '.' or '?' ? "" : ".";
        _faults.Add($"{_file}({line}): <{element.Name.LocalName}>{(field is null ? "" : " " + field)}: {fault}{end}");
    }

    public void Add(int line, string fault) => _faults.Add($"{_file}({line}): {fault}");

    /// <summary>Takes over the faults of another file that this one refers to. They name that file and line themselves.</summary>
    public void Add(ContentException other) => _others.UnionWith(other.Faults);

    public void ThrowIfAny()
    {
        if (_faults.Count + _others.Count > 0)
            throw new ContentException([.. _faults, .. _others]);
    }

    /// <summary>Throws if a file that this one refers to is faulty, since all further faults may follow from that.</summary>
    public void ThrowIfOthers()
    {
        if (_others.Count > 0)
            ThrowIfAny();
    }
}
