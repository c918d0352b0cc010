using Engine.Scene;
using Plugins.ORVKStageMailSDK;

/// <summary>Holds the live mail client's requests, replies, pages and push events. Each field is a JSON key, written in declaration order.</summary>
public class SerializableConfig : StageBehaviour
{
    /// <summary>The body of every request.</summary>
    public abstract class RequestEnvelope<TParam>
    {
        public string? appId;
        public string? roleId;
        public string? timestamp;
        public string? sign;
        public int serverId;
        public string? type;
        public string? cmd;
        public TParam? param;
    }

    public class MailRequest : RequestEnvelope<MailParam>;

    public class GetMailListRequest : RequestEnvelope<MailListParam>;

    public class GetMailListLockRequest : RequestEnvelope<MailListLockParam>;

    public class DeleteMailRequest : RequestEnvelope<DeleteMailType>;

    public class MailGetDataRequest : RequestEnvelope<MailGetDataParam>;

    public class MaillockRequest : RequestEnvelope<MaillockParam>;

    public class MailContentRequest : RequestEnvelope<GetMailContent>;

    public class MailDataRequest : RequestEnvelope<GetMailData>;

    public class MailToPlayerRequest : RequestEnvelope<MailSendData>;

    public class StatisticsMailToPlayerRequest : RequestEnvelope<StatisticMailParm>;

    public class GetMailStatisticInfoRequest : RequestEnvelope<GetMailStatisticInfoParm>;

    public class StatisticsMailRequest : RequestEnvelope<StatisticsMailParmParm>;

    public class MailParam
    {
        public long timeBeforeNow;
        public long afterTimestamp;
    }

    public class MailListParam
    {
        public int[]? typeList;
        public bool needMailContent;
        public long fromTime;
        public int order;
        public int count;
        public bool filterLockMail;

        public MailListParam()
        {
        }

        public MailListParam(int[]? typeList, bool needMailContent, long fromTime, int order, int count, bool filterLockMail)
        {
            this.typeList = typeList;
            this.needMailContent = needMailContent;
            this.fromTime = fromTime;
            this.order = order;
            this.count = count;
            this.filterLockMail = filterLockMail;
        }
    }

    public class MailListLockParam
    {
        public bool needMailContent;
        public long fromTime;
        public int count;
        public int order;

        public MailListLockParam()
        {
        }

        /// <summary>A <paramref name="fromTime"/> of 0 or less means now.</summary>
        public MailListLockParam(bool needMailContent, long fromTime, int count, int order)
        {
            this.needMailContent = needMailContent;
            this.fromTime = fromTime > 0 ? fromTime : TimeHelper.ClientNow();
            this.count = count;
            this.order = order;
        }
    }

    public class DeleteMailType
    {
        public int[]? typeList;
    }

    public class MailGetDataParam
    {
        public string[]? mailIdList;
        public int[]? mailTypeList;
    }

    public class MaillockParam
    {
        public string[]? mailIdList;

        /// <summary>"true" to lock, "false" to unlock.</summary>
        public string? status;
    }

    public class GetMailContent
    {
        public string[]? mailContentIdList;
    }

    public class GetMailData
    {
        public bool needMailContent;
        public string[]? mailIdArray;
    }

    public class GetMailStatisticInfoParm
    {
        public string? statisticId;
        public long creatorId;
    }

    public class StatisticsMailParmParm
    {
        public string? statisticId;
        public long creatorId;
        public string? reply;
        public string? replyFromMailId;
    }

    public class MailResponse
    {
        public MailData? data;
        public string? retCode;
    }

    public class MailData
    {
        public List<ORVKMailData>? mailList;
    }

    public class DeleteMailResponse
    {
        public DeleteMailData? data;
        public string? retCode;

        /// <summary>The caller's marks, filled in by the client.</summary>
        public int[]? mark;
    }

    public class DeleteMailIdsResponse
    {
        public DeleteMailData? data;
        public string? retCode;
    }

    public class DeleteMailData
    {
        public List<string>? delSuccList;
    }

    public class OperationResponse
    {
        public OperationResponseData? data;
        public string? retCode;

        /// <summary>For lock commands, the state that was asked for; filled in by the client.</summary>
        public bool isLock;
    }

    public class OperationResponseData
    {
        public List<string>? failList;
        public List<string>? succList;
    }

    /// <summary>A page of mails. The mark, types and order are those of the query.</summary>
    public class ORVKQueryMailListInfo
    {
        public string? mark;
        public int[]? mailTypes;
        public List<ORVKMailData>? mailList;
        public int order;
        public string? retCode;
    }

    /// <summary>A page of locked mails. The mark is that of the query.</summary>
    public class ORVKQueryMailListLockInfo
    {
        public string? mark;
        public List<ORVKMailData>? mailList;
        public string? retCode;
    }

    /// <summary>A pushed message whose event isn't known yet. <see cref="EventJson"/> is not part of the message, whose key is "event".</summary>
    public class MailSocketMessage
    {
        public string? cmd;
        public string? type;
        public string? EventJson;
        public string? r;
    }

    public class NewMailEvent
    {
        public string? EventJson;
        public List<ORVKMailData>? param;
        public string? r;
        public int s;
        public string? type;
    }

    public class UpdateMailEvent
    {
        public string? EventJson;
        public List<string>? param;
        public string? r;
        public int s;
        public string? type;
    }

    public class RedPointCountEvent
    {
        public string? EventJson;
        public RedPointParam? param;
        public string? r;
        public string? type;
    }

    /// <summary>The keys of both maps are mail types as decimal text.</summary>
    public class RedPointParam
    {
        public Dictionary<string, int>? countByType;
        public Dictionary<string, int>? unreadCount;
        public int unreadSum;
    }
}
