using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class DrawnTemplateTests : EngineTest
{
    private readonly ContentFolder _content = new();

    public override void Dispose()
    {
        _content.Dispose();
        base.Dispose();
    }

    /// <summary>What artists write into a file must survive loading, copying for a pool, and a step of the world.</summary>
    [Fact]
    public void AHeroFromAFileWearsItsSkinMovesAndBreathesFire()
    {
        _content.Write("bodies/worm.body", """
            detail 20
            colour hide #00FF00
            skin Red
            colour hide #FF0000
            bone hips 0 1 0
            ball hips .3 hide
            point mouth of hips 0 1 .5
            """);
        _content.Write("animation/worm.animator", """
            clip Bow 1 hold
              at 1
                hips turn 90 0 0
            state Bow
            """);
        _content.Write("effects/Flame.xml", """
            <Material Shader="Glow" Color="#FF8000" />
            """);
        _content.Write("heroes/Worm.xml", """
            <Template Name="Worm">
              <SkinnedMeshRenderer BodyName="worm" Skin="Red" />
              <Animator Controller="animation/worm" />
              <Object Name="Mouth"><BonePoint Bone="mouth" />
                <ParticleSystem Look="Flame" StartColor="#FFFFFF" Rate="60" Lifetime="5 5" StartSpeed="0 0" Shape="Point"
                    SharedMaterials="effects/Flame" ColorOverLife="0 #FFFFFF, 1 #000000" SizeOverLife="0 1, 1 0">
                  <Bursts><Item Time="0" Count="5" /></Bursts>
                </ParticleSystem>
              </Object>
              <Object Name="Ring"><Projector Mark="Ring" Size="2 2" Color="#00FF00" /></Object>
            </Template>
            """);

        var worm = Resources.Load<SceneObject>("heroes/Worm")!.Instantiate();
        worm.Transform.Position = new(10, 0, 0);
        GameLoop.Step(1);
        GameLoop.Step(1);

        var body = worm.GetComponent<SkinnedMeshRenderer>()!;
        Assert.Equal("#FF0000", body.Material.Palette![0].Color.ToString());
        var flame = worm.GetComponentInChildren<ParticleSystem>()!;
        // A nod by a quarter of a circle takes the mouth from half a metre ahead to half a metre below.
        Assert.Equal(0, Vector3.Distance(new(10, 0.5f, 0), flame.Transform.Position), 0.01f);
        // Sixty a second, and a burst at the start of each of two rounds.
        Assert.Equal(130, flame.Live.Length);
        Assert.Equal("#FF8000", flame.SharedMaterial!.Color.ToString());
        Assert.Equal(GroundMark.Ring, worm.GetComponentInChildren<Projector>()!.Mark);
    }
}
