namespace KXSDK.Interface;

/// <summary>Where the native side passes an event on to.</summary>
public enum KXReportType
{
    Facebook = 20,
    Appsflyer = 200,
    Adjust = 201,
    Firebase = 202,
    BI = 203,
    GravityEngine = 204,
}
