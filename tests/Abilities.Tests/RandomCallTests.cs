using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

/// <summary>Entities of a pool fight with random content, whose callbacks throw, call back in, and switch entities off and on.</summary>
public sealed class RandomCallTests
{
    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void After_any_calls_each_entity_has_what_its_effects_and_abilities_give_it(int seed)
    {
        using var host = new HeadlessHost();
        var game = new Game(host, seed);
        for (int step = 0; step < 1500; step++)
            game.Step();
        game.End();
    }

    private sealed class Game
    {
        private const int Entities = 5, Effects = 24, Abilities = 8, Timelines = 3, MaxDepth = 4, MaxReactions = 60;

        private static readonly string[] Attributes = ["HP", "MP", "ATK", "Poise", "Rage", "Slow", "Haste"];
        private static readonly string[] ExpectedErrors = ["random failure", "keeps triggering itself"];

        // Fixed tags and granted tags differ, because a fixed tag replaces grants of the same tag.
        private static readonly GameplayTag[] Fixed = [Tag("F.A"), Tag("F.B")], Granted = [Tag("G.A"), Tag("G.B"), Tag("G.C"), Tag("G.D")];

        private readonly HeadlessHost host;
        private readonly Random random;
        private readonly List<AbilitySystemComponent> entities = [];
        private readonly List<GameplayEffectAsset> effects = [];
        private readonly List<AbilityAsset> abilities = [];
        private readonly Dictionary<AbilitySystemComponent, HashSet<GameplayTag>> fixedTags = [];
        private readonly List<Cue> cues = [];
        private readonly List<Ability.Spec> abilitySpecs = [];
        private readonly List<WeakReference> specs = [];
        private readonly HashSet<string> stopped = [];
        private readonly List<string> trace = [];
        private readonly int calmness;
        private int depth, reactions, checkedEntries;

        public Game(HeadlessHost host, int seed)
        {
            this.host = host;
            random = new Random(seed);
            calmness = 1 + random.Next(6);
            for (int i = 0; i < Effects; i++)
                effects.Add(EffectAsset("e" + i, (EffectsDurationPolicy)random.Next(1, 4)));
            for (int i = 0; i < Abilities; i++)
                abilities.Add(MakeAbility(i));
            effects.ForEach(Fill);
            effects.ForEach(effect => GameplayEffectCache.GetOrCreate(effect));
            for (int i = 0; i < Timelines; i++)
                abilities.Add(MakeTimeline(i));
            TimelineAbilityPlayer<TimelineAbility>.OnTargetSelection = (_, _, _) => React("selection");
            for (int i = 0; i < Entities; i++)
                entities.Add(MakeEntity("entity" + i));
        }

        public void Step()
        {
            trace.Clear();
            reactions = 0;
            switch (random.Next(8))
            {
                case < 2:
                    GameplayAbilitySystem.GAS.Speed = Any([1, 1, 1, 5, 0, float.NaN]);
                    host.Step(random.NextSingle() * 0.1f);
                    break;
                case 2:
                    AbilitySystemComponent reborn = Any(entities);
                    reborn.Enabled = true;
                    if (reborn != null)
                        reborn.SceneObject.Active = true;
                    break;
                default:
                    Call();
                    break;
            }

            Check();
            // Content that multiplies from frame to frame would only make the test slow.
            foreach (AbilitySystemComponent crowded in entities.Where(entity => entity.GameplayEffectContainer.GameplayEffects().Count > 100).ToArray())
                crowded.ClearGameplayEffect();
        }

        public void End()
        {
            reactions = MaxReactions;
            foreach (AbilitySystemComponent entity in entities)
                entity.SceneObject.Active = false;
            Check();
            Assert.All(cues, cue => Assert.Equal(cue.Added, cue.Removed));
            abilitySpecs.Clear();
            host.Step();
            GC.Collect();
            // The abilities keep their last cooldown effect.
            Assert.InRange(specs.Count(spec => spec.IsAlive), 0, Entities * (Abilities + Timelines));
        }

        private AbilitySystemComponent MakeEntity(string name)
        {
            AbilitySystemComponent entity = Entity(name);
            fixedTags[entity] = [];
            foreach (string attributeName in Attributes)
            {
                AttributeBase attribute = entity.AttrSet<AS_Fight>()![attributeName]!;
                attribute.RegisterPostBaseValueChange((_, _, _) => React("base " + attributeName));
                attribute.RegisterPostCurrentValueChange((_, _, _) => React("current " + attributeName));
            }

            entity.GameplayEffectContainer.RegisterOnGameplayEffectContainerIsDirty(() => React("dirty"));
            entity.GameplayEffectContainer.ResisterOnGameplayEffectAdd(spec =>
            {
                specs.Add(new WeakReference(spec));
                React("added");
            });
            entity.GameplayEffectContainer.ResisterOnGamePlayEffectRemove(_ => React("removed"));
            return entity;
        }

        private T Any<T>(IReadOnlyList<T> values) => values[random.Next(values.Count)];

        private T[] Some<T>(IReadOnlyList<T> values, int oneIn) => [.. values.Where(_ => random.Next(oneIn) == 0)];

        private void React(string origin)
        {
            if (depth == MaxDepth || reactions == MaxReactions || random.Next(calmness) > 0)
                return;
            depth++;
            reactions++;
            try
            {
                trace.Add($"{new string(' ', depth * 2)}{origin}:");
                Call();
                if (random.Next(3) == 0)
                {
                    trace.Add(new string(' ', depth * 2) + "throws");
                    throw new InvalidOperationException("random failure in " + origin);
                }
            }
            finally
            {
                depth--;
            }
        }

        private void Call()
        {
            AbilitySystemComponent entity = Any(entities), other = Any(entities);
            List<GameplayEffectSpec> present = entity.GameplayEffectContainer.GameplayEffects();
            switch (random.Next(25))
            {
                case < 7 or 10:
                    GameplayEffectAsset effect = Any(effects);
                    if (IsResting(other))
                        break;
                    Note($"{entity.Name} applies {effect.Name} to {other.Name}");
                    entity.ApplyGameplayEffectTo(GameplayEffectCache.GetOrCreate(effect), other);
                    break;
                case 7 when present.Count > 0:
                    GameplayEffectSpec spec = Any(present);
                    Note($"remove {spec.GameplayEffect.GameplayEffectName} of {entity.Name}");
                    entity.RemoveGameplayEffect(spec);
                    break;
                case 8 when random.Next(4) == 0:
                    Note("clear " + entity.Name);
                    entity.ClearGameplayEffect();
                    break;
                case 9 when random.Next(2) == 0:
                    Note((entity.SceneObject.Active ? "off " : "on ") + entity.Name);
                    entity.SceneObject.Active = !entity.SceneObject.Active;
                    break;
                case 11:
                case 12:
                case 13:
                    string ability = Any(abilities).UniqueName;
                    if (IsResting(entity))
                        break;
                    Note($"{entity.Name} activates {ability}");
                    entity.TryActivateAbility(ability);
                    break;
                case 14:
                    ability = Any(abilities).UniqueName;
                    Note($"{entity.Name} ends {ability}");
                    entity.TryEndAbility(ability);
                    break;
                case 15:
                    ability = Any(abilities).UniqueName;
                    Note($"{entity.Name} cancels {ability}");
                    entity.TryCancelAbility(ability);
                    break;
                case 16:
                    AbilityAsset asset = Any(abilities);
                    Note($"{entity.Name} learns {asset.UniqueName}");
                    entity.GrantAbility(AbilityFactory.Create(asset)!);
                    break;
                case 17 when random.Next(3) == 0:
                    ability = Any(abilities).UniqueName;
                    Note($"{entity.Name} forgets {ability}");
                    entity.RemoveAbility(ability);
                    break;
                case 18:
                    GameplayTag tag = Any(Fixed);
                    Note($"{entity.Name} gets {tag}");
                    fixedTags[entity].Add(tag);
                    entity.AddFixedTag(tag);
                    break;
                case 19:
                    tag = Any(Fixed);
                    Note($"{entity.Name} loses {tag}");
                    fixedTags[entity].Remove(tag);
                    entity.RemoveFixedTag(tag);
                    break;
                case 20:
                    string name = Any(Attributes);
                    Note($"set {name} of {entity.Name}");
                    entity.SetBase(name, random.Next(200));
                    break;
                case 21:
                    Note("remove by tag from " + entity.Name);
                    entity.RemoveGameplayEffectWithAnyTags(new GameplayTagSet(Any(Granted)));
                    break;
                case 22:
                    Note("tick " + entity.Name);
                    entity.Tick();
                    break;
                case 23 when random.Next(4) == 0:
                    Note((entity.Enabled ? "disable " : "enable ") + entity.Name);
                    entity.Enabled = !entity.Enabled;
                    break;
                case 24 when random.Next(4) == 0 && entity.IsActive:
                    Note((entity.IsDisabled ? "revive " : "end ") + entity.Name);
                    if (entity.IsDisabled)
                        entity.Enable();
                    else
                        entity.Disable();
                    break;
                case 24 when random.Next(10) == 0:
                    Note("replace " + entity.Name);
                    int index = entities.FindIndex(candidate => ReferenceEquals(candidate, entity));
                    entities[index] = MakeEntity(entity.Name);
                    EngineObject.DestroyNow(entity.SceneObject);
                    fixedTags.Remove(entity);
                    break;
            }
        }

        /// <summary>A resting entity may be prepared for its next life, which this game doesn't do.</summary>
        private static bool IsResting(AbilitySystemComponent entity) => entity.IsDisabled && !entity.IsDying;

        private void Note(string text) => trace.Add(new string(' ', depth * 2 + 1) + text);

        private void Check()
        {
            string story = string.Join('\n', trace);
            depth = MaxDepth;
            // What else the stopped call would have switched on or computed follows with the next change.
            if (host.Entries.Skip(checkedEntries).Any(entry => entry.Text.Contains("keeps triggering itself")))
            {
                entities.ForEach(entity => entity.GameplayEffectContainer.RefreshGameplayEffectState());
                entities.ForEach(entity => entity.GameplayEffectContainer.GameplayEffectDirty());
            }

            for (; checkedEntries < host.Entries.Count; checkedEntries++)
            {
                LogEntry entry = host.Entries[checkedEntries];
                if (entry.Text.Contains("keeps triggering itself"))
                    stopped.Add(entry.Text.Split('"')[1]);
                Assert.True(ExpectedErrors.Any(entry.Text.Contains), $"{entry.Text}\n{string.Join('\n', entry.StackTrace.Split('\n').Take(12))}\n{story}");
            }

            foreach (AbilitySystemComponent entity in entities)
            {
                foreach (string error in Errors(entity))
                    Assert.Fail($"{entity.Name}: {error}\n{story}");
            }

            depth = 0;
        }

        private IEnumerable<string> Errors(AbilitySystemComponent entity)
        {
            List<GameplayEffectSpec> present = entity.GameplayEffectContainer.GameplayEffects();
            AbilitySpec[] active = [.. entity.AbilityContainer.AbilitySpecs().Values.Where(spec => spec.IsActive)];
            bool isOn = !entity.IsDisabled;
            if (entity.IsActive != GameplayAbilitySystem.GAS.AbilitySystemComponents.Contains(entity) || isOn && !entity.IsActive)
                yield return "is half switched off";
            if (!isOn && (present.Count > 0 || active.Length > 0))
                yield return $"is off, but has {present.Count} effects and {active.Length} active abilities";

            HashSet<GameplayTag> tags = [.. fixedTags[entity]];
            foreach (GameplayEffectSpec spec in present)
            {
                string name = spec.GameplayEffect.GameplayEffectName;
                if (spec.Owner != entity || !spec.IsAdded || !spec.IsApplied)
                    yield return $"has the removed effect {name}";
                if (spec.IsActive != spec.GameplayEffect.CanRunning(entity) && !stopped.Contains(name))
                    yield return $"{name} is {(spec.IsActive ? "" : "not ")}active";
                if (spec.IsActive)
                    tags.UnionWith(spec.GameplayEffect.TagContainer.GrantedTags.Tags);
            }

            foreach (AbilitySpec spec in active)
                tags.UnionWith(spec.Ability.Tag.ActivationOwnedTag.Tags);
            foreach (GameplayTag tag in (GameplayTag[])[.. Fixed, .. Granted])
            {
                if (entity.HasTag(tag) != tags.Contains(tag))
                    yield return $"has {(tags.Contains(tag) ? "not " : "")}the tag {tag}";
            }

            // The attributes of a destroyed source aren't tracked any more.
            bool isComputable = isOn && present.TrueForAll(spec => spec.Source != null);
            foreach (string attribute in isComputable ? Attributes : [])
            {
                float value = Expected(entity.AttrSet<AS_Fight>()![attribute]!, present);
                if (MathF.Abs(value - entity.Current(attribute)) > 0.001f * Math.Max(1, MathF.Abs(value)))
                    yield return $"has {attribute} {entity.Current(attribute)} instead of {value}";
            }

            foreach (Ability.Spec spec in abilitySpecs)
            {
                if (spec.Owner == entity && spec.IsRunning != spec.IsActive)
                    yield return $"the ability {spec.Ability.Name} is {(spec.IsActive ? "active, but not running" : "running, but not active")}";
            }
        }

        private static float Expected(AttributeBase attribute, List<GameplayEffectSpec> present)
        {
            float value = attribute.BaseValue;
            bool isFirst = true;
            foreach (GameplayEffectSpec spec in present.Where(spec => spec.IsActive))
            {
                foreach (GameplayEffectModifier modifier in spec.Modifiers.Where(modifier => modifier.AttributeName == attribute.Name))
                {
                    float magnitude = modifier.CalculateMagnitude(spec, modifier.ModiferMagnitude);
                    value = attribute.CalculateMode switch
                    {
                        CalculateMode.MinValueOnly when !isFirst => Math.Min(value, magnitude),
                        CalculateMode.MaxValueOnly when !isFirst => Math.Max(value, magnitude),
                        _ => modifier.Operation.Apply(value, magnitude),
                    };
                    isFirst = false;
                }
            }

            return Math.Clamp(value, attribute.MinValue, attribute.MaxValue);
        }

        private void Fill(GameplayEffectAsset effect)
        {
            effect.Duration = random.NextSingle();
            effect.Period = random.Next(3) == 0 ? 0.1f : 0;
            bool isInstant = effect.IsInstantPolicy();
            // An effect can't contain itself.
            List<GameplayEffectAsset> earlier = effects.GetRange(0, effects.IndexOf(effect));
            AbilityAsset[] gifts = [.. abilities.Where(ability => IsEarlier(ability.Cost) && IsEarlier(ability.Cooldown))];
            effect.PeriodExecution = isInstant ? null : earlier.Find(other => other.IsInstantPolicy() && random.Next(4) == 0);
            effect.GrantedTags = Some(Granted, 4);
            effect.RemoveGameplayEffectsWithTags = Some(Granted, 12);
            effect.ApplicationRequiredTags = Some(Fixed, 10);
            effect.ApplicationImmunityTags = Some(Granted, 12);
            effect.OngoingRequiredTags = Some([.. Fixed, .. Granted], 12);
            if (random.Next(3) == 0)
            {
                var type = (StackingType)random.Next(3);
                effect.Stacking = new()
                {
                    stackingType = type,
                    stackingCodeName = type.ToString() + random.Next(2),
                    limitCount = random.Next(4),
                    durationRefreshPolicy = (DurationRefreshPolicy)random.Next(2),
                    expirationPolicy = (ExpirationPolicy)random.Next(2),
                    periodResetPolicy = (PeriodResetPolicy)random.Next(2),
                    stackDurationHandlingPolicy = (EStackDurationHandlingPolicy)random.Next(4),
                    denyOverflowApplication = random.Next(2) == 0,
                    clearStackOnOverflow = random.Next(2) == 0,
                    overflowEffects = Some(earlier, 20),
                };
            }

            effect.Modifiers = [.. Some(isInstant ? ["HP", "MP", "ATK", "Poise"] : Attributes, 4).Select(MakeModifier)];
            effect.CueOnExecute = MakeCue("execute");
            effect.CueOnAdd = MakeCue("add");
            effect.CueOnActivate = MakeCue("activate");
            effect.CueOnDeactivate = MakeCue("deactivate");
            effect.CueOnRemove = MakeCue("remove");
            if (random.Next(3) == 0)
            {
                effect.CueDurational = [.. Enumerable.Range(0, 2).Select(_ =>
                {
                    var cue = DataObject.Create<Cue>();
                    cue.React = origin => React("cue's " + origin);
                    cues.Add(cue);
                    return cue;
                })];
            }

            if (gifts.Length > 0 && random.Next(4) == 0)
            {
                effect.GrantedAbilities = [.. Enumerable.Range(0, 2).Select(_ => new GrantedAbilityConfig
                {
                    AbilityAsset = Any(gifts),
                    ActivationPolicy = (GrantedAbilityActivationPolicy)random.Next(3),
                    DeactivationPolicy = (GrantedAbilityDeactivationPolicy)random.Next(2),
                    RemovePolicy = (GrantedAbilityRemovePolicy)random.Next(5),
                })];
            }

            if (random.Next(4) == 0)
            {
                (effect.TriggerCompareType, effect.TriggerAttributeName) = (AttributeTriggerCompareType.Value, "AS_Fight.HP");
                (effect.than, effect.thanValue) = (GETAttributeTriggerthan.LessThan, random.Next(100));
                effect.SourceThanExecution = Some(effects, 20);
                effect.OwnerThanExecution = Some(effects, 20);
                effect.OwnerThanAbility = Some(abilities, 10);
            }

            bool IsEarlier(GameplayEffectAsset? other) => other == null || earlier.Contains(other);
        }

        private GameplayEffectModifier MakeModifier(string attribute)
        {
            if (attribute is "Slow" or "Haste")
                return Change(attribute, GEOperation.Override, random.Next(200));
            if (attribute == "Rage")
                return Change(attribute, GEOperation.Add, random.Next(9));
            if (random.Next(3) > 0)
                return Change(attribute, Any([GEOperation.Add, GEOperation.Minus]), random.Next(30));
            var tracking = DataObject.Create<AttributeBasedModCalculation>();
            tracking.captureType = AttributeBasedModCalculation.GEAttributeCaptureType.Track;
            tracking.attributeCalcType = AttributeBasedModCalculation.GEAttributeCalcType.Current;
            tracking.attributeFromType = (AttributeBasedModCalculation.AttributeFrom)random.Next(2);
            tracking.attributeName = "AS_Fight." + Any(["Rage", "Haste"]);
            tracking.OnAttributeNameChanged();
            tracking.k = 0.25f;
            return Change(attribute, GEOperation.Add, 0, tracking);
        }

        private GameplayCueInstant[] MakeCue(string origin) => random.Next(3) == 0 ? [DelegateCue.Make(_ => React("cue on " + origin))] : [];

        private TimelineAbilityAsset MakeTimeline(int index)
        {
            var asset = DataObject.Create<TimelineAbilityAsset>();
            (asset.UniqueName, asset.FrameCount) = ("t" + index, 10);
            asset.ActivationOwnedTags = Some(Granted, 4);
            asset.InstantCues.Add(new() { markEvents = [new() { startFrame = 1, cues = [.. MakeCue("mark")] }] });
            var hit = new ReleaseGameplayEffectMarkEvent { startFrame = random.Next(5), gameplayEffectAssets = [Any(effects), Any(effects)] };
            hit.SaveTargetCatcher(new CatchEveryone());
            asset.ReleaseGameplayEffect.Add(new() { markEvents = [hit] });
            var clip = new ReleaseDurationGameplayEffectClipEvent { startFrame = random.Next(5), durationFrame = 3, gameplayEffectAsset = Any(effects) };
            clip.SaveTargetCatcher(new CatchEveryone());
            asset.ReleaseDurationGameplayEffect.Add(new() { clipEvents = [clip] });
            asset.BuffGameplayEffects.Add(new() { clipEvents = [new() { startFrame = random.Next(5), durationFrame = 3, gameplayEffect = Any(effects) }] });
            return asset;
        }

        private AbilityAsset MakeAbility(int index)
        {
            var asset = DataObject.Create<Ability.Asset>();
            asset.UniqueName = "a" + index;
            asset.React = origin => React("ability's " + origin);
            asset.Created = abilitySpecs.Add;
            asset.AssetTags = Some(Granted, 4);
            asset.ActivationOwnedTags = Some(Granted, 4);
            asset.CancelAbilityTags = Some(Granted, 10);
            asset.BlockAbilityTags = Some(Granted, 10);
            asset.ActivationBlockedTags = Some(Granted, 10);
            asset.CooldownTime = 0.1f;
            asset.Cost = random.Next(2) == 0 ? Any(effects) : null;
            asset.Cooldown = random.Next(2) == 0 ? Any(effects) : null;
            return asset;
        }
    }

    /// <summary>A durational cue that counts its starts and ends.</summary>
    internal sealed class Cue : GameplayCueDurational
    {
        [NotStored] public Action<string> React = _ => { };
        [NotStored] public int Added, Removed;

        public override GameplayCueDurationalSpec CreateSpec(GameplayCueParameters parameters) => new Spec(this, parameters);

        private sealed class Spec(Cue cue, GameplayCueParameters parameters) : GameplayCueDurationalSpec<Cue>(cue, parameters)
        {
            private bool isAdded;

            public override void SetSpeed(float speed) { }

            public override void OnAdd()
            {
                Assert.False(isAdded);
                isAdded = true;
                cue.Added++;
                cue.React("add");
            }

            public override void OnRemove()
            {
                // Another cue's start may have removed the effect.
                if (!isAdded)
                    return;
                isAdded = false;
                cue.Removed++;
                cue.React("remove");
            }

            public override void OnGameplayEffectActivate() => cue.React("activate");

            public override void OnGameplayEffectDeactivate() => cue.React("deactivate");

            public override void OnTick() => cue.React("tick");
        }
    }

    /// <summary>An ability that notices a run without an end. Its hooks react, and it sometimes ends at once.</summary>
    internal sealed class Ability(AbilityAsset asset) : AbstractAbility<Ability.Asset>(asset)
    {
        public override AbilitySpec CreateSpec(AbilitySystemComponent owner)
        {
            var spec = new Spec(this, owner);
            AbilityAsset!.Created(spec);
            return spec;
        }

        internal sealed class Asset : AbilityAssetT<Ability>
        {
            [NotStored] public Action<string> React = _ => { };
            [NotStored] public Action<Spec> Created = _ => { };
        }

        internal sealed class Spec : AbilitySpec<Ability>
        {
            private readonly Asset asset;

            public Spec(Ability ability, AbilitySystemComponent owner) : base(ability, owner)
            {
                asset = ability.AbilityAsset!;
                RegisterEndAbility(() => asset.React("end listener"));
                RegisterCancelAbility(() => asset.React("cancel listener"));
            }

            public bool IsRunning { get; private set; }

            public override void ActivateAbility(params object[] args)
            {
                IsRunning = true;
                asset.React("activation");
                if (ActiveCount % 3 == 0)
                    TryEndAbility();
            }

            public override void CancelAbility() => Stop("cancellation");

            public override void EndAbility() => Stop("end");

            protected override void AbilityTick() => asset.React("tick");

            private void Stop(string origin)
            {
                IsRunning = false;
                asset.React(origin);
            }
        }
    }
}
