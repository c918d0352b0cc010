namespace QUON.Common;

/// <summary>A reply of the version service: a result code around the version record.</summary>
public class UpdateVersionResponse
{
    public int retCode { get; set; }

    public string? retMsg { get; set; }

    public UpdateVersion? data { get; set; }

    public bool IsSuccess() => retCode == 0;

    public int GetErrorCode() => Enum.IsDefined((EUpdateVersionErrorCode)retCode) ? retCode : (int)EUpdateVersionErrorCode.ERR_ERROR;

    public override string ToString() => $"retCode: {retCode}, retMsg: {retMsg}, data: {data}, IsSuccess: {IsSuccess()}";
}
