/*
 * Carries the version service's status code, message and payload; callers test IsSuccess before
 * relying on data.
 */
namespace QUON.Common;

/// <summary>A whole reply of the version service.</summary>
public class UpdateVersionResponse
{
    public int retCode { get; set; }

    public string? retMsg { get; set; }

    public UpdateVersion? data { get; set; }

    public bool IsSuccess() => retCode == 0;

    /// <summary>
    /// A retCode without a matching enum member comes back as ERR_ERROR.
    /// </summary>
    public int GetErrorCode() => Enum.IsDefined((EUpdateVersionErrorCode)retCode) ? retCode : (int)EUpdateVersionErrorCode.ERR_ERROR;

    public override string ToString() => $"retCode: {retCode}, retMsg: {retMsg}, data: {data}, IsSuccess: {IsSuccess()}";
}
