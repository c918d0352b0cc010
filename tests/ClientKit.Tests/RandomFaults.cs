/*
 * Lets the random tests change the state of a service at any moment, with at most one fault set at
 * a time.
 */
using Services;

namespace ClientKit.Tests;

internal static class RandomFaults
{
    /// <summary>Replaces a service's faults with a random one, or with none.</summary>
    public static void Disturb(this Traffic traffic, Random random, string[] nonsense)
    {
        traffic.ClearFaults();
        // Draws 4 and 5 match no case, so a third of the calls leave the service working.
        switch (random.Next(6))
        {
            case 0:
                traffic.Hold(afterwards: random.Next(2) == 0);
                break;
            case 1:
                traffic.Status = 503;
                break;
            case 2:
                traffic.Cut = true;
                break;
            case 3:
                traffic.Answer = nonsense[random.Next(nonsense.Length)];
                break;
        }
    }
}
