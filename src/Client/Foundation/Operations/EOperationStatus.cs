/*
 * Starting an operation moves it from None to Processing; Succeed and Failed both count as done.
 */
namespace QUON.Common;

public enum EOperationStatus
{
    None = 0,
    Processing = 1,
    Succeed = 2,
    Failed = 3,
}
