/*
 * Holds one value per kind, indexed by the enum, and tells the observers of that kind whenever the
 * value is replaced. An observer reads the value back with GetData and unregisters with the same
 * kind it registered for.
 */
namespace Brelun.Manipulation;

/// <summary>Keeps the last thing copied of each kind, and tells those who offer to paste it.</summary>
public sealed class Clipboard
{
    private readonly object?[] m_clipboardData = new object?[(int)CLIPBOARD_TYPE.COUNT];
    private readonly Observers<I_ClipboardObserver>[] m_clipboardObservers = [new()];

    /// <summary>
    /// COUNT is no kind but the length of m_clipboardData, so it stays last. A new kind also needs
    /// its own entry in m_clipboardObservers, which is written out by hand.
    /// </summary>
    public enum CLIPBOARD_TYPE { TRANSFORM, COUNT }

    public object? GetData(CLIPBOARD_TYPE type) => m_clipboardData[(int)type];

    public void SetData(object data, CLIPBOARD_TYPE type)
    {
        // Stored before the observers are told, since they read it back through GetData.
        m_clipboardData[(int)type] = data;
        m_clipboardObservers[(int)type].Tell(observer => observer.OnClipboardChanged(), "clipboard callback exception");
    }

    public void RegisterObserver(I_ClipboardObserver observer, CLIPBOARD_TYPE type)
    {
        if (!m_clipboardObservers[(int)type].Add(observer))
            Log.Error("Clipboard observer was already registered!");
    }

    public void UnRegisterObserver(I_ClipboardObserver observer, CLIPBOARD_TYPE type)
    {
        if (!m_clipboardObservers[(int)type].Remove(observer))
            Log.Error("Clipboard observer wasn't registered!");
    }
}

public interface I_ClipboardObserver
{
    void OnClipboardChanged();
}
