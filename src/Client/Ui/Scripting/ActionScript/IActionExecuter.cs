namespace Kp.ActionScript;

/// <summary>Controls a running action tree; implemented by the game.</summary>
public interface IActionExecuter
{
    void Pause();

    void Resume();

    void Stop();
}

/// <summary>Evaluates a parameter that is a formula.</summary>
public delegate double CalculateDelegate(string statement);
