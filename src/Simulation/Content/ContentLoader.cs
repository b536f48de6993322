using System.Text.Json;
using System.Text.Json.Nodes;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>Turns the content's text files into the assets that a match plays with. Each file holds one asset.</summary>
public static class ContentLoader
{
    private static readonly Dictionary<string, Type> Kinds = typeof(ContentLoader).Assembly.GetTypes()
        .Concat(typeof(AssetObject).Assembly.GetTypes())
        .Where(type => type.IsSubclassOf(typeof(AssetObject)) && !type.IsAbstract)
        .ToDictionary(type => type.Name);

    /// <summary>Reads all files. An asset goes by its file's name, which is its GUID too.</summary>
    /// <exception cref="MatchContentException">Something is wrong; it lists every fault with file and field.</exception>
    public static AssetDatabase Load(IEnumerable<ContentFile> files)
    {
        var loading = new Loading(files);
        var assets = loading.ReadAll();
        return loading.Faults.Count == 0 ? new AssetDatabase(assets) : throw new MatchContentException(loading.Faults);
    }

    private sealed class Loading
    {
        public readonly List<ContentFault> Faults = [];
        private readonly Dictionary<string, ContentFile> _files = [];
        private readonly Dictionary<string, JsonObject> _texts = [];
        private readonly Dictionary<string, string> _bases = [];

        public Loading(IEnumerable<ContentFile> files)
        {
            foreach (var file in files)
            {
                if (!_files.TryAdd(file.Name, file))
                    Faults.Add(new ContentFault(file.Path, "", $"{_files[file.Name].Path} has the same name; links need names of their own"));
            }
        }

        public List<AssetObject> ReadAll()
        {
            var assets = new List<AssetObject>();
            foreach (var file in _files.Values)
            {
                if (Read(file) is { } asset)
                    assets.Add(asset);
            }

            // A fault in text that a file takes over from another is reported only for the file in which the text stands.
            var all = Faults.ToHashSet();
            Faults.RemoveAll(fault => _bases.TryGetValue(fault.File, out var basis) && all.Contains(fault with { File = basis }));

            assets.AddRange(Views(assets));
            return assets;
        }

        private AssetObject? Read(ContentFile file)
        {
            try
            {
                var text = Complete(file, []);
                var kind = text[ContentFormat.Kind]?.ToString();
                if (kind == null || !Kinds.TryGetValue(kind, out var type))
                    throw new JsonException($"'{kind}' is no kind of asset; there are {string.Join(", ", Kinds.Keys.Order())}");
                text.Remove(ContentFormat.Kind);
                var asset = Fill(text, type);
                asset.Name = asset.Guid = file.Name;
                return asset;
            }
            catch (JsonException mistake)
            {
                Faults.Add(ContentFault.Of(file.Path, mistake));
                return null;
            }
        }

        private static AssetObject Fill(JsonObject text, Type type)
        {
            try
            {
                return (AssetObject)text.Deserialize(type, ContentFormat.Options)!;
            }
            catch (JsonException mistake)
            {
                // The line number is left out: it would be one of the merged text, which nobody sees.
                throw new JsonException(mistake.Message, mistake.Path, null, null, mistake);
            }
        }

        /// <summary>The file's text together with what it takes over from others.</summary>
        private JsonObject Complete(ContentFile file, List<string> takers)
        {
            if (_texts.TryGetValue(file.Name, out var known))
                return known.DeepClone().AsObject();
            if (takers.Contains(file.Name))
                throw new JsonException($"'{file.Name}' is based on itself");
            takers.Add(file.Name);

            var text = JsonNode.Parse(file.Text, documentOptions: ContentFormat.Document) as JsonObject
                ?? throw new JsonException("the file must hold one object in braces");
            JsonObject? basis = null;
            if (text.Remove(ContentText.BasedOn, out var name))
            {
                if (!_files.TryGetValue(name?.ToString() ?? "", out var other))
                    throw new JsonException($"it is based on '{name}', which doesn't exist");
                if (other != file)
                    _bases[file.Path] = other.Path;
                basis = Complete(other, takers);
            }

            _texts[file.Name] = ContentText.Merge(basis, text);
            return _texts[file.Name].DeepClone().AsObject();
        }

        /// <summary>A match refers to the view of an entity by number. Each name that the content uses gets one here.</summary>
        private static IEnumerable<EntityPrefab> Views(List<AssetObject> assets) => assets
            .SelectMany(EntityPrefab.NamedBy)
            .Select(view => view.Name)
            .Distinct()
            .Select(name => new EntityPrefab { Name = name, Guid = "view/" + name })
            .ToList();
    }
}
