using System.Collections.Concurrent;

namespace Thornmaw.Services;

/// <summary>Does slow work on a thread of its own, so that requests never wait behind it. A driven server does it at once.</summary>
internal sealed class Worker : IDisposable
{
    private readonly BlockingCollection<Task> _jobs = [];
    private readonly Thread? _thread;
    private readonly Action _finished;

    /// <param name="finished">Called on the worker's thread after each job.</param>
    public Worker(string name, bool isDriven, Action finished)
    {
        _finished = finished;
        if (isDriven)
            return;
        _thread = new Thread(Run) { Name = name, IsBackground = true, Priority = ThreadPriority.BelowNormal };
        _thread.Start();
    }

    public Task<T> Start<T>(Func<T> work)
    {
        var job = new Task<T>(work);
        if (_thread is null)
            Do(job);
        else
            _jobs.Add(job);
        return job;
    }

    /// <summary>Finishes the jobs that wait.</summary>
    public void Dispose()
    {
        _jobs.CompleteAdding();
        _thread?.Join();
    }

    private void Run()
    {
        foreach (var job in _jobs.GetConsumingEnumerable())
            Do(job);
    }

    private void Do(Task job)
    {
        job.RunSynchronously(TaskScheduler.Default);
        _finished();
    }
}
