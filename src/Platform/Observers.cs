namespace Platform;

/// <summary>
/// Those who want to hear of something, told in the order they came. One that fails is logged and does not stop the
/// others. Who comes or goes while they are told counts from the next time on; who was destroyed is forgotten.
/// </summary>
public sealed class Observers<T> where T : class
{
    private T[] m_all = [];

    public int Count => m_all.Length;

    public bool Contains(T observer) => Array.IndexOf(m_all, observer) >= 0;

    /// <summary>Takes in somebody who wants to be told. False when it is there already.</summary>
    /// <param name="first">It is told before all who are there now.</param>
    public bool Add(T observer, bool first = false)
    {
        if (Contains(observer))
            return false;
        m_all = first ? [observer, .. m_all] : [.. m_all, observer];
        return true;
    }

    /// <summary>Tells somebody nothing any more. False when it was never there; who was destroyed may have been forgotten already.</summary>
    public bool Remove(T observer)
    {
        int index = Array.IndexOf(m_all, observer);
        if (index >= 0)
            m_all = [.. m_all[..index], .. m_all[(index + 1)..]];
        return index >= 0 || !IsThere(observer);
    }

    /// <param name="failure">What the log says when one of them fails.</param>
    public void Tell(Action<T> tell, string failure = "An observer failed") => Tell(tell, static (observer, tell) => tell(observer), failure);

    /// <summary>Tells everybody news that may come in every frame: a call that gets them from here captures nothing, so it leaves no garbage.</summary>
    public void Tell<TNews>(TNews news, Action<T, TNews> tell, string failure = "An observer failed")
    {
        bool someAreGone = false;
        foreach (T observer in m_all)
        {
            if (!IsThere(observer))
            {
                someAreGone = true;
                continue;
            }
            try
            {
                tell(observer, news);
            }
            catch (Exception e)
            {
                Log.Error(failure, e);
            }
        }
        if (someAreGone)
            m_all = Array.FindAll(m_all, IsThere);
    }

    private static bool IsThere(T observer) => (observer is Delegate method ? method.Target ?? method : observer).IsAlive();
}
