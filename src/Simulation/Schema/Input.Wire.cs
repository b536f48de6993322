using System.Buffers.Binary;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// The binary form in which a player's input is sent. Where the frame keeps a button's history, only its state is sent.
public partial struct Input
{
    /// <summary>The length of a sent input in bytes.</summary>
    public const int WireSize = 184;

    /// <summary>A stick reaches 1, or a little more in a corner. Lengths of huge vectors would overflow.</summary>
    private const int LongestStick = 2;

    /// <summary>Far outside of any map.</summary>
    private const int FarthestPoint = 1000;

    public static void Write(Span<byte> bytes, in Input input)
    {
        var writer = new Writer(bytes);
        writer.Put(input.Ability0.IsDown);
        writer.Put(input.Ability1.IsDown);
        writer.Put(input.Ability2.IsDown);
        writer.Put(input.Movement);
        writer.Put(input.AbilityAim);
        writer.Put(input.killstreakInput.KillstreakButton);
        writer.Put(input.killstreakInput.target._index);
        writer.Put(input.killstreakInput.target._version);
        writer.Put((int)input.killstreakInput.target._type);
        foreach (var location in input.killstreakInput.targetLocations.locations)
            writer.Put(location);
        writer.Put(input.UpgradeInput.Upgrade);
        writer.Put(input.UpgradeInput.AbilityNum);
        writer.Put(input.TargetPrefsInput.ChangedTargetingMode);
        writer.Put((int)input.TargetPrefsInput.TargetType);
        writer.Put((int)input.TargetPrefsInput.PetTargetType);
        writer.Put((int)input.TargetPrefsInput.TargetPriority);
        writer.Put(input.TapPing.IsDown);
        writer.Put(input.CampaignInput.Continue);
    }

    /// <summary>
    /// Reads an input that another machine sent. False when its length is wrong, when it names a choice that doesn't
    /// exist, or when it points farther than anybody can.
    /// </summary>
    public static bool TryRead(ReadOnlySpan<byte> bytes, out Input input)
    {
        input = default;
        if (bytes.Length != WireSize)
            return false;

        var reader = new Reader(bytes);
        input.Ability0 = reader.Bool();
        input.Ability1 = reader.Bool();
        input.Ability2 = reader.Bool();
        input.Movement = reader.Vector2();
        input.AbilityAim = reader.Vector2();
        input.killstreakInput.KillstreakButton = reader.Button();
        input.killstreakInput.target._index = reader.Int();
        input.killstreakInput.target._version = reader.Int();
        input.killstreakInput.target._type = (EntityTypes)reader.Int();
        for (var i = 0; i < KillstreakLocations.locationsSize; i++)
            input.killstreakInput.targetLocations.locations[i] = reader.Vector3();
        input.UpgradeInput.Upgrade = reader.Button();
        input.UpgradeInput.AbilityNum = reader.Int();
        input.TargetPrefsInput.ChangedTargetingMode = reader.Button();
        input.TargetPrefsInput.TargetType = (InputTargetType)reader.Int();
        input.TargetPrefsInput.PetTargetType = (CharacterType)reader.Int();
        input.TargetPrefsInput.TargetPriority = (TargetingPriority)reader.Int();
        input.TapPing = reader.Bool();
        input.CampaignInput.Continue = reader.Button();

        var isPossible = IsWithin(input.Movement, LongestStick) && IsWithin(input.AbilityAim, LongestStick)
            && input.killstreakInput.target._type is >= 0 and <= EntityTypes.UtilityAI
            && input.TargetPrefsInput.TargetType is >= 0 and <= InputTargetType.Structure
            && input.TargetPrefsInput.PetTargetType is >= 0 and <= CharacterType.Objective
            && input.TargetPrefsInput.TargetPriority is >= 0 and <= TargetingPriority.LowestPercentHealth;
        foreach (var location in input.killstreakInput.targetLocations.locations)
            isPossible &= IsWithin(location.X, FarthestPoint) && IsWithin(location.Y, FarthestPoint) && IsWithin(location.Z, FarthestPoint);
        if (!isPossible)
            input = default;
        return isPossible;
    }

    private static bool IsWithin(FPVector2 vector, int limit) => IsWithin(vector.X, limit) && IsWithin(vector.Y, limit);

    private static bool IsWithin(FP value, int limit) => value >= -limit && value <= limit;

    private ref struct Writer(Span<byte> bytes)
    {
        private Span<byte> _rest = bytes;

        public void Put(bool value)
        {
            _rest[0] = value ? (byte)1 : (byte)0;
            _rest = _rest[1..];
        }

        public void Put(int value)
        {
            BinaryPrimitives.WriteInt32LittleEndian(_rest, value);
            _rest = _rest[4..];
        }

        public void Put(FP value)
        {
            BinaryPrimitives.WriteInt64LittleEndian(_rest, value.RawValue);
            _rest = _rest[8..];
        }

        public void Put(FPVector2 value)
        {
            Put(value.X);
            Put(value.Y);
        }

        public void Put(FPVector3 value)
        {
            Put(value.X);
            Put(value.Y);
            Put(value.Z);
        }

        public void Put(Button value)
        {
            Put(value._frameUp);
            Put(value._frameDown);
            Put(value._frameCurrent);
        }
    }

    private ref struct Reader(ReadOnlySpan<byte> bytes)
    {
        private ReadOnlySpan<byte> _rest = bytes;

        public bool Bool()
        {
            var value = _rest[0] == 1;
            _rest = _rest[1..];
            return value;
        }

        public int Int()
        {
            var value = BinaryPrimitives.ReadInt32LittleEndian(_rest);
            _rest = _rest[4..];
            return value;
        }

        public FP Number()
        {
            var value = BinaryPrimitives.ReadInt64LittleEndian(_rest);
            _rest = _rest[8..];
            return FP.FromRaw(value);
        }

        public FPVector2 Vector2() => new(Number(), Number());
        public FPVector3 Vector3() => new(Number(), Number(), Number());
        public Button Button() => new() { _frameUp = Int(), _frameDown = Int(), _frameCurrent = Int() };
    }
}
