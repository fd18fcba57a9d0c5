namespace Brelun.Core;

/// <summary>What differs between device families.</summary>
public sealed class DeviceConfiguration
{
    public enum ApplicationMode { STANDING, TABLE }

    public DeviceTooltipData tooltipDatabase = new();
    public bool seeThroughDisplay = true;
    public ApplicationMode defaultApplicationMode = ApplicationMode.STANDING;
    public float keyboardScale = 1;

    /// <summary>Its user has real keys: those of the interface stay folded until somebody asks for them.</summary>
    public bool hasRealKeyboard = true;

    public bool grabToggleIsDefault = true;
    public bool grabToggleIsForced;
    public bool allowGrabToggleInPlayMode;
    public bool menuButtonTogglesVisibility;
    public GameSettings.TextureQuality defaultTextureQuality = GameSettings.TextureQuality.HALF;

    /// <summary>Largest part of the way that a grabbed object goes towards the hand in one frame.</summary>
    public float additionalGrabLerpFactor = 0.95f;

    /// <summary>Shipped folder of sample saves.</summary>
    public string samplesDirectory = "samples";

    /// <summary>Shipped layout that is loaded at the first start.</summary>
    public string defaultScene = "table_med";

    /// <summary>The best step in which it plays films, counted from the smallest picture on.</summary>
    internal int bestFilmStep = 4;

    public int defaultPhysicsQuality = 1;

    /// <summary>Key of the latest version in the remote configuration; empty for none.</summary>
    public string versionCheckKey = "";

    /// <summary>Key of the message of the day in the remote configuration.</summary>
    public string motdKey = "MOTD";
}

public sealed class DeviceTooltipData
{
    public TooltipEntry[] m_tooltipEntries = [];
}
