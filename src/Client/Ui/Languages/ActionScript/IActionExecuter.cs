namespace Kp.ActionScript;

/// <summary>What runs a tree of actions.</summary>
public interface IActionExecuter
{
    void Pause();

    void Resume();

    void Stop();
}

/// <summary>Turns a parameter that is a formula into its value.</summary>
public delegate double CalculateDelegate(string statement);
