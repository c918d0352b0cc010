using System.Reflection;
using System.Runtime.ExceptionServices;

/// <summary>Creates objects of generic types.</summary>
internal static class Instances
{
    /// <summary>Like <c>new T()</c>, but throws the constructor's own exception instead of a <see cref="TargetInvocationException"/>.</summary>
    public static T New<T>() where T : new()
    {
        try
        {
            return new T();
        }
        catch (TargetInvocationException e) when (e.InnerException != null)
        {
            ExceptionDispatchInfo.Throw(e.InnerException);
            throw;
        }
    }
}
