namespace KXSDK.Interface;

/// <summary>The analytics service that the native side forwards an event to.</summary>
public enum KXReportType
{
    Facebook = 20,
    Appsflyer = 200,
    Adjust = 201,
    Firebase = 202,
    BI = 203,
    GravityEngine = 204,
}
