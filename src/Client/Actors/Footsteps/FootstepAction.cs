namespace Footsteps;

public enum FootstepAction
{
    Walk = 0,
    Run = 1,
    Land = 2,
}
