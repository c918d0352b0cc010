using Engine.Ui;
using Tovin.NuvoAudio.Tools;

namespace Tovin.NuvoAudio;

/// <summary>Binds UI sliders to the volumes of audio types. Enable it only after the audio manager has started.</summary>
public class SoundVolume : StageBehaviour
{
    public const int RoundingDigits = 3;

    [Stored] internal bool _applyOnEnable = false;
    [Stored] internal bool _onlyApplyOnce = false;
    [Stored] internal bool _resetOnDisable = false;
    [Stored] internal float _fadeTime;
    [Stored] internal SliderType _sliderType = SliderType.NuvoVolume;
    [Stored] internal bool _allowBoost = false;
    [Stored] internal Setting[] _settings = [];

    private bool hasApplyOnce;

    public delegate (SliderType SliderType, bool AllowBoost) GetSliderSetting();

    /// <summary>Sets the fade for applying on enable and resetting on disable. Slider changes apply at once.</summary>
    public void SetFadeTime(float fadeTime) => _fadeTime = fadeTime;

    protected override void OnEnabled()
    {
        GetSliderSetting? getter = null;
        // All are recorded before any is applied: two settings may cover the same type.
        foreach (Setting setting in _settings)
        {
            if (!setting.IsInit)
                setting.Init(getter ??= () => (_sliderType, _allowBoost));
            setting.AddSliderListener();
            if (_resetOnDisable)
                setting.RecordOrigin();
        }

        if (!_applyOnEnable || (_onlyApplyOnce && hasApplyOnce))
            return;
        foreach (Setting setting in _settings)
        {
            setting.ApplyVolumeToSystem(_fadeTime);
            setting.SetVolumeToSlider(notify: false);
        }

        hasApplyOnce = true;
    }

    protected override void OnDisabled()
    {
        foreach (Setting setting in _settings)
        {
            // When the program quits, the manager may be destroyed first.
            if (_resetOnDisable && SoundManager.Current is not null)
                setting.ResetToOrigin(_fadeTime);
            setting.RemoveSliderListener();
        }
    }

    [Stored]
    public class Setting
    {
        [Stored] internal NuvoAudioType _audioType = NuvoAudioType.Music;
        [Stored] internal float _volume = AudioConstant.FullVolume;
        [Stored] internal Slider? _slider = null;

        private GetSliderSetting? onGetSliderSetting;
        private float originalVolume;
        private Dictionary<NuvoAudioType, float>? systemOriginalVolumes;

        public bool IsInit => onGetSliderSetting != null;

        public SliderType SliderType => onGetSliderSetting?.Invoke().SliderType ?? default;

        public bool AllowBoost => onGetSliderSetting?.Invoke().AllowBoost ?? false;

        public void Init(GetSliderSetting getter) => onGetSliderSetting = getter;

        public void ApplyVolumeToSystem(float fadeTime) => NuvoAudio.SetVolume(_audioType, _volume, fadeTime);

        /// <summary>Moves the slider to the stored volume; with <paramref name="notify"/> that also applies the volume.</summary>
        public void SetVolumeToSlider(bool notify)
        {
            if (_slider == null)
                return;
            float position = (float)Math.Round(Utility.VolumeToSlider(SliderType, _volume, AllowBoost), RoundingDigits);
            if (notify)
                _slider.Position = position;
            else
                _slider.SetSilently(float.Lerp(_slider.Min, _slider.Max, position));
        }

        public void RecordOrigin()
        {
            originalVolume = _volume;
            systemOriginalVolumes = [];
            Utility.ForeachConcreteAudioType(new OriginVolumeRecorder(_audioType, systemOriginalVolumes));
            // A setting for all types changes the master volume, not those of the types.
            if (_audioType.ConvertEverythingFlag() == NuvoAudioType.All && SoundManager.Instance.TryGetMasterVolume(out float master))
                systemOriginalVolumes[NuvoAudioType.All] = master;
        }

        public void ResetToOrigin(float fadeTime)
        {
            if (systemOriginalVolumes == null)
                return;
            _volume = originalVolume;
            SetVolumeToSlider(notify: false);
            foreach (var (audioType, volume) in systemOriginalVolumes)
                NuvoAudio.SetVolume(audioType, volume, fadeTime);
            systemOriginalVolumes = null;
        }

        public void AddSliderListener() => _slider.OrNull()?.Changed.Add(OnValueChanged);

        public void RemoveSliderListener() => _slider.OrNull()?.Changed.Remove(OnValueChanged);

        /// <summary>Applies the slider's normalised position; the argument, which is in the slider's own range, is not used.</summary>
        public void OnValueChanged(float sliderValue)
        {
            if (_slider == null)
                return;
            _volume = Utility.SliderToVolume(SliderType, _slider.Position, AllowBoost);
            ApplyVolumeToSystem(0);
        }

        public static class NameOf
        {
            public const string AudioType = nameof(_audioType);
            public const string Volume = nameof(_volume);
            public const string Slider = nameof(_slider);
        }
    }

    public static class NameOf
    {
        public const string ApplyOnEnable = nameof(_applyOnEnable);
        public const string OnlyApplyOnce = nameof(_onlyApplyOnce);
        public const string ResetOnDisable = nameof(_resetOnDisable);
        public const string FadeTime = nameof(_fadeTime);
        public const string SliderType = nameof(_sliderType);
        public const string AllowBoost = nameof(_allowBoost);
        public const string Settings = nameof(_settings);
    }
}
