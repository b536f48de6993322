using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Reads body files; assets/bodies/README.md describes them.</summary>
internal sealed class BodyReader
{
    public const int MostSwatches = 16;
    public const int MostBones = 64;

    private const string Right = ".R";
    private const string Left = ".L";

    private readonly BodyPlan _plan = new();
    private readonly HashSet<string> _used = [];
    private LineReader _in;
    private Swatch[]? _skin;
    private string _bone = "";
    private string _part = "";

    private BodyReader(string text, string file)
    {
        _in = new LineReader(text, file);
        _plan.Text = text;
    }

    public static BodyPlan Read(string text, string file) => new BodyReader(text, file).ReadAll();

    private BodyPlan ReadAll()
    {
        ReadStatements();
        if (_plan.Forms.TrueForAll(static form => form.Mode != FormMode.Add))
            throw _in.Mistake("the body has no solid form");
        return _plan;
    }

    private void ReadStatements()
    {
        while (_in.NextLine())
        {
            if (_in.Take("detail"))
                ReadDetail();
            else if (_in.Take("colour"))
                ReadColour();
            else if (_in.Take("skin"))
                ReadSkin();
            else if (_in.Take("use"))
                ReadUse();
            else if (_in.Take("on"))
                (_bone, _part) = (ReadKnownBone(), "");
            else if (_in.Take("part"))
                _part = _in.Word("the part's name");
            else if (_in.Take("drop"))
                ReadDrop();
            else if (_in.Take("eyes"))
                ReadEyes();
            else
                ReadSolid();
        }
    }

    // Takes over another body, for the lines below to paint and add to, but not its skins, which were made for it.
    private void ReadUse()
    {
        var name = _in.Word("the other body's name");
        if (_plan.Forms.Count > 0 || _plan.Swatches.Count > 0)
            throw _in.Mistake("'use' comes first, once");
        var path = Bodies.PathOf(name);
        if (!File.Exists(path))
            throw _in.Mistake($"there is no body '{name}'");
        if (!_used.Add(name))
            throw _in.Mistake($"'{name}' would use itself");
        var text = File.ReadAllText(path);
        var own = _in;
        _in = new LineReader(text, Path.GetFileName(path));
        ReadStatements();
        (_in, _skin, _plan.UsedSwatches) = (own, null, _plan.Swatches.Count);
        _plan.Skins.Clear();
        _plan.Text += text;
    }

    private string ReadKnownBone()
    {
        var name = _in.Word("the bone's name");
        Bone(name, Right);
        return name;
    }

    private void ReadDrop()
    {
        var part = _in.Word("the part's name");
        if (_plan.Forms.RemoveAll(form => form.Part == part) == 0)
            throw _in.Mistake($"there is no part '{part}' above this line");
    }

    private void ReadEyes()
    {
        var (place, normal) = OnSurface(ReadPoint("the place of the right eye"));
        var eye = new Eye(place, normal, new(Radius("half the eye's width"), Radius("half its height")));
        var (iris, skin) = (ReadSwatch(), ReadSwatch());
        while (!_in.AtLineEnd)
        {
            if (_in.Take("slit"))
                eye = eye with { IsSlit = true };
            else if (_in.Take("slant"))
                eye = eye with { Slant = _in.Number("the angle in degrees") };
            else if (_in.Take("iris"))
                eye = eye with { Iris = Radius("the size of the iris") };
            else if (_in.Take("ahead"))
                eye = eye with { Facing = Vector3.Normalize(Vector3.Lerp(normal, Vector3.UnitZ, _in.Number("how far it turns ahead"))) };
            else if (_in.Take("out"))
                eye = eye with { Centre = place + normal * _in.Number("how far it stands out") };
            else
                throw _in.Mistake($"'{_in.Peek}' is not understood: after the two colours come slit, slant, iris, ahead or out");
        }
        AddBone("lid" + Right, _bone, eye.LidHinge);
        AddBone("lid" + Left, _bone, eye.LidHinge * new Vector3(-1, 1, 1));
        AddPairs(eye.Ball(SwatchNamed("white"), iris, SwatchNamed("pupil")), _bone);
        AddPairs(eye.Lid(skin, SwatchNamed("pupil")), "lid");

        void AddPairs(IEnumerable<Form> pieces, string bone)
        {
            foreach (var piece in pieces)
            {
                _plan.Forms.Add(piece with { Part = _part, Bone = Bone(bone, Right) });
                _plan.Forms.Add(piece.Mirrored() with { Part = _part, Bone = Bone(bone, Left) });
            }
        }
    }

    private void ReadDetail()
    {
        var detail = _in.Number("the number of cells");
        if (detail is < 16 or > 160)
            throw _in.Mistake($"detail goes from 16 to 160 cells along the longest side, not {detail}");
        _plan.Detail = (int)detail;
    }

    private void ReadColour()
    {
        var name = _in.Word("the colour's name");
        var colour = _in.Colour();
        var finish = 0f;
        if (_in.Take("glow"))
            finish = Math.Clamp(_in.NumberOr(1), 0, 1);
        else if (_in.Take("gloss"))
            finish = -Math.Clamp(_in.NumberOr(1), 0, 1);
        var swatch = new Swatch(name, colour, finish);
        var index = _plan.Swatches.FindIndex(known => known.Name == name);
        if (_skin is not null)
        {
            if (index < 0)
                throw _in.Mistake($"the body has no colour '{name}' that a skin could change");
            _skin[index] = swatch;
        }
        else if (index >= 0 && index < _plan.UsedSwatches)
            _plan.Swatches[index] = swatch;
        else if (index >= 0)
            throw _in.Mistake($"there is a colour '{name}' already");
        else if (_plan.Swatches.Count == MostSwatches)
            throw _in.Mistake($"a body has at most {MostSwatches} colours");
        else
            _plan.Swatches.Add(swatch);
    }

    private void ReadSkin()
    {
        var name = _in.Word("the skin's name");
        _skin = [.. _plan.Swatches];
        if (!_plan.Skins.TryAdd(name, _skin))
            throw _in.Mistake($"there is a skin '{name}' already");
    }

    private void ReadSolid()
    {
        var both = _in.Take("both");
        if (_in.Take("bone") || _in.Take("point"))
            ReadBone(both);
        else
            ReadForm(both);
    }

    private void ReadBone(bool both)
    {
        var name = _in.Word("the bone's name");
        var parent = _in.Take("of") ? _in.Word("the parent's name") : "";
        var place = ReadPoint("the bone's place");
        if (both)
        {
            if (place.X <= 0)
                throw _in.Mistake("of a pair, give the right side (x above 0): the left one is its mirror image");
            AddBone(name + Right, parent, place);
            AddBone(name + Left, parent, place * new Vector3(-1, 1, 1));
        }
        else
            AddBone(name, parent, place);
        (_bone, _part) = (name, "");
    }

    private void AddBone(string name, string parent, Vector3 place)
    {
        if (_plan.Bones.Exists(bone => bone.Name == name))
            throw _in.Mistake($"there is a bone '{name}' already");
        if (_plan.Bones.Count == MostBones)
            throw _in.Mistake($"a body has at most {MostBones} bones and points");
        var above = parent == "" ? -1 : Bone(parent, name.EndsWith(Left, StringComparison.Ordinal) ? Left : Right);
        _plan.Bones.Add(new Bone(name, above, place));
    }

    private void ReadForm(bool both)
    {
        var (copies, mode) = (1, FormMode.Add);
        while (true)
        {
            if (_in.Take("around"))
                copies = (int)_in.Number("the number of copies");
            else if (_in.Take("cut"))
                mode = FormMode.Cut;
            else if (_in.Take("paint"))
                mode = FormMode.Paint;
            else if (_in.Take("both"))
                both = true;
            else
                break;
        }
        if (copies is < 1 or > 64)
            throw _in.Mistake("a form can stand 1 to 64 times around the middle");
        if (_plan.Bones.Count == 0)
        {
            AddBone("root", "", Vector3.Zero);
            _bone = "root";
        }
        var isPair = !_plan.Bones.Exists(bone => bone.Name == _bone);
        var form = ReadOptions(ReadKind() with { Mode = mode, Part = _part, Bone = Bone(_bone, Right) });
        for (var i = 0; i < copies; i++)
        {
            var copy = i == 0 ? form : form.TurnedAboutAxis(i * MathF.Tau / copies);
            _plan.Forms.Add(copy);
            if (both || isPair)
                _plan.Forms.Add(copy.Mirrored() with { Bone = Bone(_bone, Left) });
        }
    }

    private Form ReadKind()
    {
        var kind = _in.Word("a statement");
        var a = kind is "limb" or "ball" or "box" or "ring" ? ReadPoint("the place")
            : throw _in.Mistake($"'{kind}' is not understood: say colour, skin, detail, bone, point, part, drop, eyes, limb, ball, box or ring");
        switch (kind)
        {
            case "limb":
                var b = ReadPoint("the second end");
                var first = Radius("the radius at the first end");
                var last = _in.IsNumber ? Radius("the radius") : first;
                return new Form { Kind = FormKind.Limb, A = a, B = b, RadiusA = first, RadiusB = last, Swatch = ReadSwatch() };
            case "ball":
                var radius = Radius("the radius");
                var squash = _in.IsNumber ? new Vector3(radius, Radius("the height"), Radius("the depth")) / radius : Vector3.One;
                return new Form { Kind = FormKind.Limb, A = a, B = a, RadiusA = radius, RadiusB = radius, Squash = squash, Swatch = ReadSwatch() };
            case "box":
                var half = new Vector3(Radius("the width"), Radius("the height"), Radius("the depth")) / 2;
                var round = MathF.Min(half.X, MathF.Min(half.Y, half.Z)) * 0.4f;
                return new Form { Kind = FormKind.Box, A = a, B = a, Half = half, RadiusA = round, Swatch = ReadSwatch() };
            default:
                return new Form
                {
                    Kind = FormKind.Ring,
                    A = a,
                    B = a,
                    RadiusA = Radius("the radius"),
                    RadiusB = Radius("the thickness"),
                    Swatch = ReadSwatch()
                };
        }
    }

    private Form ReadOptions(Form form)
    {
        while (!_in.AtLineEnd)
        {
            if (_in.Take("soft"))
                form = form with { Soft = MathF.Max(_in.Number("the softness"), 0) };
            else if (_in.Take("sway"))
                form = form with { Sway = _in.Number("how far the wind moves it") };
            else if (_in.Take("rough"))
                form = form with { Roughness = _in.Number("the roughness"), RoughnessSize = MathF.Max(_in.NumberOr(0.3f), 0.01f) };
            else if (_in.Take("turn"))
            {
                var degrees = _in.Vector("the angle in degrees") * (MathF.PI / 180);
                form = form with { Turn = Quaternion.CreateFromYawPitchRoll(degrees.Y, degrees.X, degrees.Z) };
            }
            else if (_in.Take("squash"))
                form = form with { Squash = form.Squash * Vector3.Max(_in.Vector("the stretch"), new Vector3(0.05f)) };
            else if (form.Kind == FormKind.Limb && _in.Take("bend"))
                form = form with { Bend = _in.Vector("how far the middle is moved") };
            else if (form.Kind == FormKind.Limb && _in.Take("middle"))
                form = form with { Swell = Radius("the radius in the middle") - (form.RadiusA + form.RadiusB) / 2 };
            else if (form.Kind == FormKind.Box && _in.Take("round"))
                form = form with { RadiusA = Math.Clamp(_in.Number("the rounding"), 0, MathF.Min(form.Half.X, MathF.Min(form.Half.Y, form.Half.Z))) };
            else
                throw _in.Mistake($"'{_in.Peek}' is not understood: after the colour come soft, rough, sway, turn, squash, bend, middle or round");
        }
        return form;
    }

    // A place is three numbers, a bone, or "~" and the surface nearest to three numbers; the last two may have an offset: "knee + 0 .1 0".
    private Vector3 ReadPoint(string what)
    {
        if (_in.IsNumber)
            return _in.Vector(what);
        var place = _in.Take("~") ? OnSurface(_in.Vector(what)).Place : _plan.Bones[Bone(_in.Word(what), Right)].Position;
        return _in.Take("+") ? place + _in.Vector("the offset") : place;
    }

    private (Vector3 Place, Vector3 Normal) OnSurface(Vector3 near) =>
        _plan.Forms.Exists(static form => form is { Mode: FormMode.Add, IsPiece: false })
            ? new SolidField(_plan.Bones, _plan.Forms.Where(static form => !form.IsPiece)).Project(near)
            : throw _in.Mistake("there is no melted solid above this line to put it on");

    private byte ReadSwatch() => SwatchNamed(_in.Word("the colour"));

    private byte SwatchNamed(string name)
    {
        var index = _plan.Swatches.FindIndex(swatch => swatch.Name == name);
        return index >= 0 ? (byte)index : throw _in.Mistake($"there is no colour '{name}'; name it first: colour {name} #RRGGBB");
    }

    private float Radius(string what)
    {
        var size = _in.Number(what);
        return size > 0 ? size : throw _in.Mistake($"{what} must be above 0");
    }

    private int Bone(string name, string side)
    {
        var index = _plan.Bones.FindIndex(bone => bone.Name == name);
        if (index < 0)
            index = _plan.Bones.FindIndex(bone => bone.Name == name + side);
        return index >= 0 ? index : throw _in.Mistake($"there is no bone '{name}' above this line");
    }
}
