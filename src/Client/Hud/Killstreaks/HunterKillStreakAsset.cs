using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>A killstreak that is called on one enemy hero, chosen by portrait.</summary>
public sealed unsafe class HunterKillStreakAsset : KillstreakDataAsset
{
    public Sprite? DefaultPortrait;
    public Sprite? DefaultDisabled;

    private readonly List<SingleTargetHostElement> newTargets = [];

    private SingleTargetHost Host => field ??= new();

    public override void TargetingUI(int playerIndex, MiniMapCameraTap? mapTap)
    {
        newTargets.Clear();
        if (LockstepGame.Frame is not { } frame)
        {
            Log.Warning("Cannot Open Targeting UI, Lockstep is not running!");
            return;
        }
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            if (character->CharacterStatus.Team != ViewHelper.localTeam && character->CharacterData.Type() == CharacterType.Hero)
                newTargets.Add(new(Host, character->EntityRef, DefaultPortrait, DefaultDisabled));
        }
        Host.SetTargets(newTargets);
        if (Host.Count == 0)
        {
            Log.Warning("Cannot Open Targeting UI, Host has no targets to show");
            return;
        }
        Host.Host();
        LocalInput.killstreakInput = this;
    }

    public override KillstreakInput GetInput(int player) => Host.GetInput();

    /// <summary>Waits for one of its targets to be chosen.</summary>
    public sealed class SingleTargetHost : ITargetUIHost
    {
        private readonly List<SingleTargetHostElement> m_targets = [];
        private KillstreakInput input;

        public string UITitle => "Choose Target";
        public IEnumerable<ITargetButtonUIHost> Targets => m_targets;
        public int Count => m_targets.Count;

        public void SetTargets(IEnumerable<SingleTargetHostElement>? targets)
        {
            m_targets.Clear();
            m_targets.AddRange(targets ?? []);
        }

        public void Host()
        {
            // Called again while the picker is open, this shows the new targets: clicks on the old ones no longer count.
            if (this.GetHoster() is not { } hoster || hoster.Host is not null && hoster.Host != this)
                return;
            hoster.Host = this;
            hoster.OpenUI();
        }

        public void UnHost()
        {
            if (this.GetHoster() is not { } hoster || hoster.Host != this)
                return;
            hoster.CloseUI();
            hoster.Host = null;
        }

        public void OnClick(ITargetButtonUIHost target)
        {
            if (target is not SingleTargetHostElement chosen || !m_targets.Contains(chosen))
                return;
            foreach (var element in m_targets)
                element.IsSelected = element == chosen;
            (input.target, input.KillstreakButton) = (chosen.CharacterRef, true);
        }

        public KillstreakInput GetInput()
        {
            var call = input;
            if (!call.KillstreakButton.IsDown)
                return call;
            input = default;
            UnHost();
            return call;
        }
    }

    /// <summary>An enemy hero as a target. The dead are shown with the time until they are back.</summary>
    public sealed class SingleTargetHostElement(ITargetUIHost host, EntityRefCharacter character, Sprite? portrait, Sprite? disabled)
        : ITargetButtonUIHost
    {
        public EntityRefCharacter CharacterRef { get; } = character;
        public ITargetUIHost Host => host;
        public Sprite? DisabledSprite => disabled;
        public bool IsSelected { get; set; }

        public string Tooltip => Character != null ? PlayerNames.Of(Character) : "";

        public Sprite? PortraitSprite =>
            (Character != null ? Looks.Of<SkinDataAsset>(Character->CharacterData)?.MapSprite_128 : null) ?? portrait;

        public bool IsInteractible => Character != null && !Character->CharacterStatus.IsDead;
        public bool UpdateNextFrame => HasCounter;
        public bool HasCounter => Character != null && Character->CharacterStatus.IsDead;
        public double Counter => Character != null ? Character->CharacterStatus.RespawnTimer.AsDouble : 0;

        private Character* Character => LockstepGame.Frame is { } frame ? frame.GetCharacter(CharacterRef) : null;

        public void OnClick()
        {
            if (IsInteractible)
                Host.OnClick(this);
        }
    }
}
