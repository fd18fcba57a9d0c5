namespace Platform.Jobs;

/// <summary>Work for another thread.</summary>
[AnyThread]
public interface I_Job
{
    void Execute();
}
