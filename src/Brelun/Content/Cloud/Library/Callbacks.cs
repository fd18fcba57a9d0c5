using Platform.Web;

namespace Brelun.Sketchfab;

public delegate void UpdateCallback();
public delegate void TextRequestCallback(string response);
public delegate void DataRequestCallback(byte[] response);
public delegate void HeaderRequestCallback(IReadOnlyDictionary<string, string> response);

/// <param name="resultCode">0 when no answer came.</param>
public delegate void ResultCodeCallback(long resultCode);

public delegate void WebRequestCallback(WebTransfer request);

/// <param name="progress">0 to 1.</param>
public delegate void ProgressCallback(float progress);

/// <summary>The user's picture has arrived.</summary>
public delegate void RefreshCallback();

public delegate void SketchfabModelCallback(SketchfabModel model);
