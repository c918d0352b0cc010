/*
 * Counts down from the number of assets as each one completes or fails, and invokes the callback
 * when the count reaches zero. Both LoadBatch overloads start with Begin, which resets this state,
 * and end with TryCallBack, which covers batches that are empty or already complete. Requests that
 * finish later arrive through OnLoadAsset.
 */
using QUON.Resource;

namespace varn;

/// <summary>Loads several assets and invokes one callback when all are done, with true if all succeeded. Release them with <see cref="ReleaseAll"/>.</summary>
public class AssetRequestBatch
{
    private readonly List<AssetRequest> mRequestList = [];
    private Action<bool>? mCallBack;
    private int mTotalLoadCnt;
    private bool mLoadResultFlag;
    private bool mCallBackLock;

    public List<AssetRequest> GetRequestsList() => mRequestList;

    public void LoadBatch(List<string> resKeyList, ResourceType resType, Action<bool>? callBack, bool async = true)
    {
        Begin(callBack, resKeyList.Count);
        // Synchronous loads complete within the loop. The lock delays the callback until all
        // requests are in mRequestList, where it can find or release them.
        mCallBackLock = !async;
        try
        {
            foreach (string key in resKeyList)
            {
                AssetRequest? request = async
                    ? AssetsManager.LoadAssetAsync(key, resType, OnLoadAsset)
                    : AssetsManager.LoadAssetSync(key, resType, OnLoadAsset);
                if (request == null)
                    Count(succeeded: false);
                else
                    mRequestList.Add(request);
            }
        }
        finally
        {
            // Left set after an exception, the lock would silence a later batch of existing
            // requests, which doesn't reset it.
            mCallBackLock = false;
        }

        TryCallBack();
    }

    /// <summary>Waits for existing requests and takes over the caller's reference to each.</summary>
    public void LoadBatch(List<AssetRequest?>? arList, ResourceType resType, Action<bool>? callBack)
    {
        Begin(callBack, arList?.Count ?? 0);
        foreach (AssetRequest? request in arList ?? [])
        {
            if (request != null)
                mRequestList.Add(request);
            // A finished request wouldn't invoke a newly added callback by itself, so it is
            // counted at once. With one loaded, one null and one loading, the count goes from 3 to
            // 1, and the last completion reports false.
            if (request is { isDone: false, isError: false })
                request.AddCompleteCallBack(OnLoadAsset);
            else
                Count(request is { isError: false });
        }

        TryCallBack();
    }

    public void ReleaseAll()
    {
        foreach (AssetRequest request in mRequestList)
        {
            // A late callback would be counted for the next batch.
            request.RemoveCompleteCallBack(OnLoadAsset);
            request.Release();
        }

        mRequestList.Clear();
    }

    public void OnLoadAsset(AssetRequest? ar)
    {
        Count(ar is { isError: false });
        TryCallBack();
    }

    private void Begin(Action<bool>? callBack, int count)
    {
        // Also drops the previous batch's callback if it is still pending.
        ReleaseAll();
        mCallBack = callBack;
        mTotalLoadCnt = count;
        mLoadResultFlag = true;
    }

    private void Count(bool succeeded)
    {
        mLoadResultFlag &= succeeded;
        mTotalLoadCnt--;
    }

    private void TryCallBack()
    {
        if (mCallBackLock || mTotalLoadCnt > 0 || mCallBack == null)
            return;
        Action<bool> callBack = mCallBack;
        // Cleared before the call, so that the callback runs once and may start a new batch here
        // without losing that batch's callback.
        mCallBack = null;
        callBack(mLoadResultFlag);
    }
}
