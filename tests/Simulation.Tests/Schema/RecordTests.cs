using System.Reflection;
using System.Runtime.CompilerServices;
using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Schema;

public sealed class RecordTests
{
    // Bytes between fields hold whatever the memory held before, and so would make equal frames differ.
    [Theory]
    [InlineData(typeof(Globals))]
    [InlineData(typeof(Ability))]
    [InlineData(typeof(Camp))]
    [InlineData(typeof(CampaignEntity))]
    [InlineData(typeof(Character))]
    [InlineData(typeof(Fatality))]
    [InlineData(typeof(Killstreak))]
    [InlineData(typeof(UtilityAI))]
    public void RecordsHaveNoGapsBetweenTheirFields(Type record) => Assert.Equal(SizeOfFields(record), SizeOf(record));

    // A rollback restores the frame, and not what a system has kept for itself.
    [Fact]
    public void SystemsKeepNoState() => Assert.DoesNotContain(
        SystemSetup.CreateSystems()
            .SelectMany(static system => system.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)),
        static field => !field.IsInitOnly);

    [Fact]
    public void AnInputRecordTravelsAs184BytesAndArrivesWhole()
    {
        var sent = new Input
        {
            Ability1 = true,
            Movement = new(FP.Half, -1),
            AbilityAim = new(2, -2),
            killstreakInput = new()
            {
                KillstreakButton = true,
                target = new() { _index = 3, _version = 2, _type = EntityTypes.Character },
                targetLocations = new(new FPVector3(1, 2, 3), new FPVector3(4, 5, 6)),
            },
            UpgradeInput = new() { Upgrade = true, AbilityNum = 2 },
            TargetPrefsInput = new() { ChangedTargetingMode = true, PetTargetType = CharacterType.Objective },
            TapPing = true,
            CampaignInput = new() { Continue = true },
        };
        var bytes = new byte[Input.WireSize];
        Input.Write(bytes, sent);

        Assert.Equal(228, SizeOf(typeof(Input)));
        Assert.True(Input.TryRead(bytes, out var received));
        // Released buttons come as released, no longer as never touched.
        (sent.Ability0, sent.Ability2) = (false, false);
        Assert.Equal(Bytes(sent), Bytes(received));
        Assert.False(Input.TryRead(bytes.AsSpan(1), out _));
    }

    [Theory]
    [InlineData(55, 8)]
    [InlineData(159, 3)]
    [InlineData(163, 3)]
    [InlineData(170, 255)]
    [InlineData(5, 3)]
    [InlineData(34, 255)]
    [InlineData(62, 4)]
    [InlineData(126, 4)]
    public void AChoiceThatDoesNotExistOrCannotBeReachedIsNoInput(int place, byte value)
    {
        var bytes = new byte[Input.WireSize];
        Assert.True(Input.TryRead(bytes, out _));
        bytes[place] = value;
        Assert.False(Input.TryRead(bytes, out var input));
        Assert.Equal(Bytes(default(Input)), Bytes(input));
    }

    private static byte[] Bytes<T>(T value) where T : unmanaged =>
        System.Runtime.InteropServices.MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value)).ToArray();

    private static int SizeOf(Type type) =>
        (int)typeof(Unsafe).GetMethod(nameof(Unsafe.SizeOf))!.MakeGenericMethod(type).Invoke(null, null)!;

    private static int SizeOfFields(Type type)
    {
        if (type.IsPrimitive || type.IsEnum)
            return SizeOf(type);
        var length = type.GetCustomAttribute<InlineArrayAttribute>()?.Length ?? 1;
        return length * type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .Sum(field => SizeOfFields(field.FieldType));
    }
}
