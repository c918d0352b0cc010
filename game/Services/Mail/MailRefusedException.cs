namespace Services.Mail;

/// <summary>A command is refused; the message becomes the reply's "retCode".</summary>
internal sealed class MailRefusedException(string retCode) : Exception(retCode);
