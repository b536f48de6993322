using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

/// <summary>Parts of views that no template has at the moment, put together as one would.</summary>
public sealed unsafe class SparePartTests : PlayedMatch
{
    [Fact]
    public void WhatStandsInTheSceneFindsItsCharacterAndShowsItselfToItsTeam()
    {
        Open("pyro");
        var statue = Build<EntityPrefabRoot>();
        var mapper = Build<EnityRefCharacterMapper>(mapper =>
            (mapper.remappedEntityPrefab, mapper.teamFilter, mapper.typeFilter, mapper.subTypeFilter) =
            (statue, Team.Red, CharacterType.Objective, CharacterSubType.Nexus));
        Frames(1);
        Assert.Equal((Foe("nexus")->EntityRef, false), (statue.EntityRef, mapper.Enabled));

        var signs = Build<LockstepTeamSceneObjectFilter>(static signs =>
            (signs.BlueTeamObjects, signs.RedTeamObjects, signs.NoneTeamObjects) = ([new("Blue")], [new("Red")], [new("Nobody's")]));
        Assert.Equal((true, false, false), (signs.BlueTeamObjects[0].ActiveSelf, signs.RedTeamObjects[0].ActiveSelf, signs.NoneTeamObjects[0].ActiveSelf));
    }

    [Fact]
    public void ALeapMadeOfActionsWarnsWhereItEndsAndStrikesThoseWhoStandThere()
    {
        Open("duskraptor");
        var enemy = Face(6, 0);
        Frames(3);
        Use("duskraptor-leap", new(FP.One * 6 / 9, 0));
        var leap = FindLeap();
        var landing = leap->AbilityResources.EndPosition.ToWorld();

        var told = new List<string>();
        var reaction = new Sequence { ClearOtherSequences = false };
        reaction.SequenceData.Add(new() { SequenceType = SequenceType.SetBool, String = "Struck", Bool = true });
        var victim = ViewOf(enemy).characterAnimator!;
        var view = Build<AbilityActionRoot>(root =>
        {
            root.entityPrefabRoot = root.SceneObject.AddComponent<EntityPrefabRoot>();
            root.entityPrefabRoot.EntityRef = leap->EntityRef;
            var hit = root.SceneObject.AddComponent<GotHitRigBased>();
            hit.GotHitSequence.Add(new() { AnimatorRig = victim.Controller, GotHitSequence = reaction });
            root.GotHitSequence = hit;
            var warning = root.SceneObject.AddComponent<GroundTargetRampUp>();
            var blow = root.SceneObject.AddComponent<MoveAttackAction>();
            (warning.AbilityActionRoot, warning.Graphic) = (root, new("Warning", root.Transform, active: false));
            (blow.AbilityActionRoot, blow.Graphic) = (root, new("Blow", root.Transform, active: false));
            blow.OnActionSequence.AddListener(() => told.Add("acts"));
            blow.OnHitSequence.AddListener(() => told.Add("hits"));
            blow.OnMovementEnd.AddListener(() => told.Add("lands"));
        });
        Frames(1);
        var sign = Objects.FindAll<GroundTargetRampUp>().Single().Graphic!;
        Assert.Equal((true, landing), (sign.ActiveInHierarchy, sign.Transform.Position));
        Until(() => !view.IsAlive(), seconds: 2);
        Assert.Equal(["acts", "acts", "lands", "hits"], told);
        Frames(2);
        Assert.True(victim.GetBool(Animator.Hash("Struck")));
    }

    private static Ability* FindLeap()
    {
        var all = LockstepGame.Frame!.GetAllAbilities();
        while (all.Next())
        {
            if (all.Current->Sender == Hero->EntityRef)
                return all.Current;
        }
        throw new InvalidOperationException("The hero does not leap.");
    }
}
