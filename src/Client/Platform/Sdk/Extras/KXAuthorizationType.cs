/*
 * Selects the permission that RequestAuthorization prompts for or Authorized checks.
 */
namespace KXSDK;

/// <summary>A system permission.</summary>
public enum KXAuthorizationType
{
    Tracking = 0,
    Notification = 1,
    Microphone = 2,
    Camera = 3,
}
